namespace Grellix.Game;

/// <summary>A tentacle that catches.</summary>
public struct FishingRodComponent
{
    public SceneObject sceneObjectInternal;
    public Renderer renderer;

    /// <summary>Shown instead while the hero catches faster.</summary>
    public Renderer boosterRenderer;
    public Material defaultMaterial;

    /// <summary>The unit that it holds, or none.</summary>
    public Entity fishingTarget;
    public Entity heroEntity;
}

/// <summary>On the template of a tentacle: its two looks.</summary>
public sealed class FishingRodConfig : Script
{
    public Renderer renderer = null!;
    public Renderer boostRenderer = null!;
}
