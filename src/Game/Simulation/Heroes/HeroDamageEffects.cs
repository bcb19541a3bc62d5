/*
 * Makes a hero's renderers glow for a moment. FlashHero finds the provider through the scene
 * object and calls Flash, which gathers the renderers and sets the time to zero. OnFrame then
 * fades their emission from flashColor to black until the duration is over.
 */
namespace Grellix.Game;

/// <summary>On a hero: how it flashes from a blow.</summary>
public struct HeroDamageEffectsComponent
{
    public SceneObject sceneObject;

    /// <summary>Those that flash. Empty: all that can.</summary>
    public List<Renderer> renderers;
    public HeroDamageEffectsProvider? damageEffectsProvider;

    public void FlashHero()
    {
        // Looked up only while it is null. Without a scene object or a provider nothing flashes.
        damageEffectsProvider ??= sceneObject?.Get<HeroDamageEffectsProvider>();
        damageEffectsProvider?.Flash();
    }
}

public sealed class HeroDamageEffectsProvider : EntityProvider<HeroDamageEffectsComponent>
{
    const string Emission = "_Emission";

    /// <summary>How the flash goes out.</summary>
    public Curve flashCurve = Curves.OutQuad;
    public Color flashColor = Color.Black;

    /// <summary>Seconds.</summary>
    public float duration = 0.3f;

    readonly List<Renderer> flashing = [];
    /// <summary>
    /// Infinity lies past the duration, so OnFrame does nothing before the first Flash.
    /// </summary>
    float time = float.PositiveInfinity;

    /// <summary>Starts anew if it flashes already.</summary>
    public void Flash()
    {
        flashing.Clear();
        if (Data.renderers.Count > 0) flashing.AddRange(Data.renderers);
        else Object.GetAllBelow(flashing, inactive: true);
        flashing.RemoveAll(static renderer => !renderer.IsAlive || !renderer.SharedMaterial.Has(Emission));
        time = 0;
    }

    protected override void OnCreated()
    {
        component.sceneObject ??= Object;
        component.renderers ??= [];
    }

    protected override void OnFrame()
    {
        if (time >= duration) return;
        time += Clock.DeltaTime;
        // The frame that passes the end sets plain black, so no glow stays behind: of 0.3 seconds,
        // 0.15 gives the curve 0.5, and 0.31 gives black.
        var glow = time < duration ? Color.Lerp(flashColor, Color.Black, flashCurve(time / duration)) : Color.Black;
        foreach (var renderer in flashing)
            if (renderer.IsAlive) renderer.Material.Set(Emission, glow);
    }
}
