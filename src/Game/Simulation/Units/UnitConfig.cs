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

/// <summary>What the systems would miss in the template of a unit.</summary>
sealed class UnitTemplatesRule : TemplatesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var unit in tables.Def.Units.Items) Look(tables, unit, "template", unit.template, instance => FindMistake(unit, instance));
    }

    static string? FindMistake(UnitDef unit, SceneObject instance) =>
        instance.Get<UnitConfig>() is not { } config ? "has no UnitConfig"
        : unit.type == UnitType.ground && config.NavMeshAgent is null ? "can't walk: its UnitConfig names no NavMeshAgent"
        : instance.Get<AnimatorProvider>() is not { component.animator: { } animator } ? null
        : animator.Object == instance ? "needs its animator on an object below: that is switched off out of view"
        : FlagsFor(unit).FirstOrDefault(flag => !animator.clips.Exists(clip => clip.@while?.Names.Contains(flag) == true)) is { } missing ? $"has no clip for '{missing}'"
        : null;

    static IEnumerable<string> FlagsFor(UnitDef unit)
    {
        yield return "catching";
        if (unit.normalSpeed > 0) yield return "moving";
        if (unit.unitBehaviourType == UnitBehaviourType.escaper) yield return "escaping";
        if (unit.unitBehaviourType == UnitBehaviourType.attacker) yield return "attacking";
        if (unit.isScared == true) yield return "isScared";
    }
}
