/*
 * Compares the zone table with the scenes. Each location's scene is added in turn, its zones apart
 * from those of minigames are checked against the objects found there, and the scene is left
 * again. A zone's ring must be found first; only then are the two conditions compared.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>What one sees of a zone, a disc on the ground, lies where its units live and comes when they do.</summary>
sealed class RingsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var location in tables.Def.Locations.Items)
        {
            if (!Assets.Has(AssetKind.Scenes, location.locationScene)) continue;
            var scene = Scenes.Add(location.locationScene).Result;
            var file = Assets.NameOf(AssetKind.Scenes, location.locationScene);
            foreach (var zone in tables.Def.UnitZones.Items)
                if (zone.location == location.key && !zone.isMiniGameZone) Check(zone, file, tables);
            Scenes.Leave(scene);
        }
    }

    static void Check(UnitZoneDef zone, string file, CheckedTables tables)
    {
        var middle = new Vector3(zone.posX, 0, zone.posZ);
        // Height is ignored, and the middle may be off by less than 1: for a zone at (10, 20) with
        // radius 5, a disc of radius 6 at (10.5, 20) passes, one at (11, 20) doesn't.
        var ring = Scenes.GetAll<Disc>(inactive: true).Find(disc => disc.radius >= zone.spawnRadius && Vector3.Distance(disc.Transform.Position with { Y = 0 }, middle) < 1);
        if (ring is null)
        {
            tables.Report(zone, "pos_x", $"{zone.key}: {file} has no ring around that place, a Disc with this middle");
            return;
        }

        if (zone.IsOfQuest(tables)) return;
        // The activator may switch the ring itself or something above it. No activator counts as
        // an empty condition, which agrees with a zone without a predicate.
        var shown = Scenes.GetAll<ConditionActivator>(inactive: true).Find(activator => ring.Transform == activator.target.Transform || ring.Transform.IsBelow(activator.target.Transform))?.condition ?? "";
        if (shown != (zone.activePredicate?.Expression ?? ""))
            tables.Report(zone, "condition_expression", $"{zone.key}: In {file} its ring has another condition: '{shown}'");
    }
}
