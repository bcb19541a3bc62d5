/*
 * Measures the unit template of each zone outside mini games and reports a herd whose animals
 * would cover more than MostCovered of their ring.
 */
namespace Grellix.Game;

/// <summary>A herd leaves a third of its ring free, or nobody could tell its animals apart.</summary>
sealed class HerdsRule : TemplatesRule
{
    const float MostCovered = 2 / 3f;

    protected override void Check(CheckedTables tables)
    {
        foreach (var zone in tables.Def.UnitZones.Items)
            if (!zone.isMiniGameZone && tables.Def.Units.TryGet(zone.unitKey, out var unit))
                Look(tables, zone, "unit_count", unit.template, animal => FindMistake(zone, unit, animal));
    }

    static string? FindMistake(UnitZoneDef zone, UnitDef unit, SceneObject animal)
    {
        if (zone.unitCount == 1) return null;
        var radius = UnitOutline.RadiusOf(animal) * unit.visualScale;
        // Pi cancels out between the circles: 8 animals of radius 1 in a ring of 3 cover 8/9 and
        // are reported with 89%, while 5 cover 5/9 and pass.
        var covered = zone.unitCount * radius * radius / (zone.maxPatrolArea * zone.maxPatrolArea);
        return covered > MostCovered ? $"is so large that {zone.unitCount} cover {covered:0%} of their ring" : null;
    }
}
