using System.Numerics;

namespace Grellix.Engine;

/// <summary>When a thing is drawn.</summary>
public enum DrawPass
{
    /// <summary>Has a body and hides what is behind it.</summary>
    Solid,

    /// <summary>Flat on the ground, in the order of the files: later ones lie over earlier ones.</summary>
    Ground,

    /// <summary>Over all solid things before which it stands, the farthest first: pictures, texts, lines, particles.</summary>
    Overlay,
}

/// <summary>Makes its object visible. Switched off by <see cref="Script.Enabled"/>.</summary>
[OwnObject]
public abstract class Renderer : Script
{
    public Color color = Color.White;

    Material? material;
    bool ownsMaterial;

    /// <summary>In the order of the files, also if it is switched on much later.</summary>
    internal readonly int Number = RenderWorld.Current.NextNumber();
    internal MergedScenery.Member? Merged;

    /// <summary>Less than 1 while it hides what is kept in sight.</summary>
    internal float Opacity = 1;

    /// <summary>It moves, but belongs to the place.</summary>
    internal bool IsScenery { get; private set; }

    /// <summary>How far the wind bends it (<see cref="Shapes.Swaying"/>).</summary>
    internal float Sway { get; private set; }

    /// <summary>What others may use, too.</summary>
    public Material SharedMaterial
    {
        get => material ?? UsualMaterial;
        set => (material, ownsMaterial) = (value, false);
    }

    /// <summary>Rises when a material that isn't the usual one changes.</summary>
    internal int MaterialVersion => material?.Version ?? 0;

    /// <summary>This renderer's own; the first call copies the shared one.</summary>
    public Material Material
    {
        get
        {
            if (!ownsMaterial) (material, ownsMaterial) = (SharedMaterial.Copy(), true);
            return material!;
        }
    }

    /// <summary>In the world.</summary>
    public abstract Bounds Bounds { get; }

    protected virtual Material UsualMaterial => Material.Usual;

    protected internal virtual DrawPass Pass => DrawPass.Solid;

    /// <summary>Rises when a still thing has to be merged again, for other reasons than its place, colour or material.</summary>
    protected internal int Shape { get; protected set; }

    /// <summary>Adds its triangles. Called for each camera that sees the layer; still things are asked once.</summary>
    protected internal abstract void Draw(DrawList list);

    protected override void OnEnabled()
    {
        IsScenery = Object.GetAbove<Shapes.Scenery>() is not null;
        Sway = Object.GetAbove<Shapes.Swaying>()?.far ?? 0;
        RenderWorld.Current.Add(this);
    }

    protected override void OnDisabled() => RenderWorld.Current.Remove(this);

    protected override void OnRestored() => Shape++;
}
