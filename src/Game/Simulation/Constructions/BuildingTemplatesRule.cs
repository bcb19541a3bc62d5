using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>A building has a look for each of its levels, and none is larger than its place.</summary>
sealed class BuildingTemplatesRule : TemplatesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var building in tables.Def.Constructions.Items) Look(tables, building, "template", building.template, instance => FindMistake(building, instance));
    }

    static string? FindMistake(ConstructionDef building, SceneObject instance)
    {
        if (instance.Get<ConstructionConfig>() is null) return "has no ConstructionConfig";
        if (instance.Get<ConstructionVisualLevelProvider>() is not { component: var visual } || visual is { levels.Count: 0, levelVfx.Count: > 0 }) return null; // what its levels change stands in its template
        var looks = visual.levels;
        if (looks.Count < building.maxLvl) return $"has only {looks.Count} looks for {building.maxLvl} levels";
        for (var i = 0; i < looks.Count; i++)
            foreach (var part in looks[i].GetAllBelow<Renderer>(inactive: true))
                if (part is not (FlatShape or Particles) && Reach(part.Bounds) > building.radius)
                    return $"is larger than its place at level {i + 1}: '{part.Object.Name}' reaches {Reach(part.Bounds):0.#}";
        return null;
    }

    /// <summary>How far the middles of its sides lie from the axis.</summary>
    static float Reach(Bounds bounds)
    {
        var (middle, half) = (bounds.Center, (bounds.Max - bounds.Min) / 2);
        return MathF.Max(new Vector2(MathF.Abs(middle.X) + half.X, middle.Z).Length(), new Vector2(middle.X, MathF.Abs(middle.Z) + half.Z).Length());
    }
}
