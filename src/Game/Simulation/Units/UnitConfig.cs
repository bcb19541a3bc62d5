using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>On the template of a unit: what the systems need to know of it.</summary>
[OncePerObject]
public sealed class UnitConfig : Script
{
    /// <summary>Flying ones need none.</summary>
    public NavAgent? NavMeshAgent;

    /// <summary>Shown over units that a quest asks for.</summary>
    public List<SceneObject> Notifiers = [];

    /// <summary>Whether it turns to where it goes.</summary>
    public bool hasRotation = true;
    public VirtualCamera? VirtualCamera;
    public Trail? TrailRenderer;
    public Vector3 HealthBarOffset;

    /// <summary>Tentacles glow in this colour while they hold it.</summary>
    public Color rodGlow = Color.Clear;
    public List<SceneObject> VisualSkins = [];

    /// <summary>The size of its shadow.</summary>
    public float shadowScale = 8;

    Material? rodMaterial;

    public Material? RodMaterial => rodMaterial ??= MakeRodMaterial();

    public Entity Entity { get; set; }

    Material? MakeRodMaterial()
    {
        if (rodGlow == Color.Clear) return null;
        var material = Material.ForSurfaces();
        material.Set("_Emission", rodGlow);
        return material;
    }
}
