using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Gives each building the look of its level, and plays an effect when it reaches the next one.</summary>
public sealed class ConstructionLevelVisualSystem(World world) : GameSystem
{
    readonly Filter constructions = world.Filter.With<ConstructionComponent>().With<ConstructionVisualLevelComponent>().Build();
    readonly EventStream<ConstructionUpgradedEvent> upgrades = world.Events<ConstructionUpgradedEvent>();
    SceneObject? pendingEffect;

    public override void Update(float dt)
    {
        foreach (var construction in constructions) ShowLevel(ref construction.Get<ConstructionVisualLevelComponent>(), construction.Get<ConstructionComponent>().model.Lvl);

        foreach (var upgrade in upgrades)
        {
            if (!world.System<ConstructionGeneratorSystem>().TryFind(upgrade.constructionKey, out var construction)) continue;
            if (!construction.TryGet<ConstructionVisualLevelComponent>(out var looks)) continue;
            var index = construction.Get<ConstructionComponent>().model.Lvl - 1;
            if (index >= 0 && index < looks.levelVfx.Count) pendingEffect = looks.levelVfx[index] ?? pendingEffect;
        }

        if (pendingEffect is null || App.Current.Navigator is { Count: > 1 }) return; // a page covers it
        if (pendingEffect.IsAlive)
        {
            pendingEffect.Active = true;
            pendingEffect.Get<Particles>()?.Play();
        }

        pendingEffect = null;
    }

    public override void Dispose() => pendingEffect = null;

    internal static void ShowLevel(ref ConstructionVisualLevelComponent looks, int level)
    {
        if (looks.activeLevel == level) return;
        looks.activeLevel = level;
        if (looks.beforeBuildObject is { } before) before.Active = level == 0;
        var look = Math.Min(level, looks.levels.Count); // more levels than looks: the last one stays
        for (var i = 0; i < looks.levels.Count; i++) looks.levels[i].Active = look == i + 1;
    }
}
