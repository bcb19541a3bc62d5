namespace Grellix.Game;

/// <summary>A tentacle that catches.</summary>
public struct FishingRodComponent
{
    public SceneObject sceneObjectInternal;
    public Renderer renderer;

    /// <summary>Shown instead while the hero catches faster.</summary>
    public Renderer boosterRenderer;

    /// <summary>Seen while it reaches for nobody. Ropes have none.</summary>
    public Renderer? restingRenderer;
    public Material defaultMaterial;

    /// <summary>The unit that it holds, or none.</summary>
    public Entity fishingTarget;
    public Entity heroEntity;
}

/// <summary>On the template of a tentacle: its looks.</summary>
public sealed class FishingRodConfig : Script
{
    public Renderer renderer = null!;
    public Renderer boostRenderer = null!;
    public Renderer? restingRenderer;
}
