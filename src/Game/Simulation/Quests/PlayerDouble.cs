/*
 * Puts a copy of the player's skin under this object while the script is enabled, and hides the
 * creature itself for as long. OnEnabled builds the copy and keeps in hidden and shadow what it
 * has taken from the creature. OnFrame trades the copy's legs for other arms by height, and
 * OnDisabled gives everything back from those two fields.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Plays the player's creature in a film, as large as it is and in what it wears. Meanwhile the creature itself isn't seen.</summary>
public sealed class PlayerDouble : Script
{
    /// <summary>Legs only know the ground. In the air these arms are seen instead.</summary>
    public SceneObject? armsInAir;

    /// <summary>It looks out of a window.</summary>
    public bool hasOnlyFace;

    const float Ground = 0.5f;

    readonly Filter players = World.Default.Filter.With<PlayerHeroMarker>().With<SceneObjectComponent>().With<HeroSkinComponent<HeroSkinBodyKey>>().Build();
    readonly List<Script> hidden = [];
    List<Renderer> legs = [];
    SceneObject? look;
    Entity player;
    ShadowSourceComponent? shadow;

    protected override void OnEnabled()
    {
        if (!players.TryFirst(out player)) return;
        var creature = player.Get<SceneObjectComponent>().sceneObject;
        look = World.Default.Get<TemplateCache>().Get(player.Get<HeroSkinComponent<HeroSkinBodyKey>>().skinTemplatePath).Instantiate(Transform);
        look.Transform.LocalPosition = default;
        look.Transform.LocalRotation = Quaternion.Identity;
        look.Get<SkinColors>()?.Paint(Object);
        legs = [.. look.GetAllBelow<GrellixLegProvider>().SelectMany(static leg => leg.Object.GetAllBelow<Renderer>())];
        if (hasOnlyFace) KeepFace(look);
        else Transform.LocalScale = creature.Transform.Scale;

        foreach (var part in creature.GetAllBelow<Renderer>()) Hide(part);
        foreach (var part in creature.GetAllBelow<KeptInSight>()) Hide(part);
        // Has to be read before the component is removed, for OnDisabled sets this value again.
        if (player.TryGet<ShadowSourceComponent>(out var own)) shadow = own;
        player.Remove<ShadowSourceComponent>();
    }

    protected override void OnFrame()
    {
        if (armsInAir is null) return;
        // At a height of 0.5 the legs are still seen, at 0.6 the arms.
        armsInAir.Active = Transform.Position.Y > Ground;
        foreach (var leg in legs) leg.Enabled = !armsInAir.Active;
    }

    protected override void OnDisabled()
    {
        look?.Destroy();
        look = null;
        legs = [];
        // The creature may have lost parts during the film, so each is asked whether it still
        // lives.
        foreach (var part in hidden)
            if (part.Object.IsAlive) part.Enabled = true;
        hidden.Clear();
        if (shadow is { } own && player.IsAlive) player.Set(own);
        shadow = null;
    }

    void KeepFace(SceneObject look)
    {
        if (look.Find("Face") is not { } face) return;
        foreach (var part in look.GetAllBelow<Renderer>())
            if (!part.Transform.IsBelow(face.Transform)) part.Enabled = false;
        // Moves the look until the face lies at this object's origin: a face at (0, 3, 0) puts the
        // look at (0, -3, 0).
        look.Transform.LocalPosition = -Transform.ToLocal(face.Transform.Position);
    }

    void Hide(Script part)
    {
        // What was off already isn't noted, or OnDisabled would switch it on.
        if (!part.Enabled) return;
        part.Enabled = false;
        hidden.Add(part);
    }
}
