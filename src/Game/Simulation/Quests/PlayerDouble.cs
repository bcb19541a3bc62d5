using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Plays the player's creature in a film, as large as it is and in what it wears. Meanwhile the creature itself isn't seen.</summary>
public sealed class PlayerDouble : Script
{
    /// <summary>Without them it is a passenger.</summary>
    public bool hasLegs = true;

    readonly Filter players = World.Default.Filter.With<PlayerHeroMarker>().With<SceneObjectComponent>().With<HeroSkinComponent<HeroSkinBodyKey>>().Build();
    readonly List<Script> hidden = [];
    SceneObject? look;

    protected override void OnEnabled()
    {
        if (!players.TryFirst(out var player)) return;
        var creature = player.Get<SceneObjectComponent>().sceneObject;
        look = World.Default.Get<TemplateCache>().Get(player.Get<HeroSkinComponent<HeroSkinBodyKey>>().skinTemplatePath).Instantiate(Transform);
        look.Get<SkinColors>()?.Paint(look);
        look.Transform.LocalPosition = default;
        look.Transform.LocalRotation = Quaternion.Identity;
        if (hasLegs) Transform.LocalScale = creature.Transform.Scale;
        else foreach (var leg in look.GetAllBelow<GrellixLegProvider>()) leg.Object.Active = false;

        foreach (var part in creature.GetAllBelow<Renderer>()) Hide(part);
        foreach (var part in creature.GetAllBelow<KeptInSight>()) Hide(part);
    }

    protected override void OnDisabled()
    {
        look?.Destroy();
        look = null;
        foreach (var part in hidden) part.Enabled = true;
        hidden.Clear();
    }

    void Hide(Script part)
    {
        if (!part.Enabled) return;
        part.Enabled = false;
        hidden.Add(part);
    }
}
