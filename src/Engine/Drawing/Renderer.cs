using System.Numerics;

namespace Grellix.Engine;

/// <summary>Makes its object visible. Switched off by <see cref="Script.Enabled"/>.</summary>
public abstract class Renderer : Script
{
    public Color color = Color.White;

    Material? material;
    bool ownsMaterial;

    /// <summary>What others may use, too. None: the plain look.</summary>
    public Material? SharedMaterial
    {
        get => material;
        set => (material, ownsMaterial) = (value, false);
    }

    /// <summary>This renderer's own; the first call copies the shared one.</summary>
    public Material Material
    {
        get
        {
            if (!ownsMaterial) (material, ownsMaterial) = (material?.Copy() ?? Material.ForSurfaces(), true);
            return material!;
        }
    }

    /// <summary>In the world.</summary>
    public abstract Bounds Bounds { get; }
}
