namespace Grellix.Game;

/// <summary>On a building: shows whether it can be built already, and swells when it grows.</summary>
public sealed class BuildingSite : Script
{
    /// <summary>One of the two is shown until it is built.</summary>
    public SceneObject? locked, free;

    /// <summary>Hears the trigger "grown".</summary>
    public Animator? animator;

    ConstructionModel? model;
    int level;

    protected override void OnFrame()
    {
        if (!EntityProvider.TryGetEntity(Object, out var own) || !own.TryGet<ConstructionComponent>(out var construction)) return;
        if (model != construction.model) (model, level) = (construction.model, construction.model.Lvl);

        if (model.Lvl != level) animator?.SetTrigger("grown");
        level = model.Lvl;
        if (level > 0) return;
        locked?.Active = !model.CanBuild;
        free?.Active = model.CanBuild;
    }
}
