/*
 * Loads the scene of each location, brings it to the state in which the most ways are open, and
 * measures there whether the table's places can be walked to. The outer Check prepares the scene
 * and leaves it again. The inner one reads World.Default.Ground, so buildings must stand and gates
 * be gone before it is called. CanReach looks for ways from a list of starts, and what fails is
 * reported with the row and the column to look at.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>New creatures start in the middle of their place. From there a way must lead to each building and each zone, once all gates stand open; or else from where a teleport ends.</summary>
sealed class OpenGroundRule : TablesRule
{
    const float Farthest = 1000;

    protected override void Check(CheckedTables tables)
    {
        foreach (var location in tables.Def.Locations.Items)
        {
            // A location without a scene among the assets is passed over, and nothing of it is
            // reported.
            if (!Assets.Has(AssetKind.Scenes, location.locationScene)) continue;
            var scene = Scenes.Add(location.locationScene).Result;
            foreach (var later in Scenes.GetAll<ConditionActivator>(inactive: true)) later.target.Active = true; // as piers
            var buildings = tables.Def.Constructions.Items.FindAll(building => building.location == location.key);
            foreach (var building in buildings) PutUp(building);
            foreach (var gate in Scenes.GetAll<GateProvider>()) gate.component.door.Object.Active = false;
            foreach (var gate in Scenes.GetAll<GateTimerProvider>()) gate.component.door.Object.Active = false;
            Check(location, buildings, tables);
            Scenes.Leave(scene);
        }
    }

    static void Check(LocationDef location, List<ConstructionDef> buildings, CheckedTables tables)
    {
        var ground = World.Default.Ground;
        // The origin comes first, then the ends of teleports whose construction stands here: one
        // that ends at x 30, z 40 gives (0, 0, 0) and (30, 0, 40).
        var starts = tables.Def.Teleports.Items.Where(teleport => buildings.Exists(building => building.key == teleport.construction))
            .Select(static teleport => new Vector3(teleport.targetPosX, 0, teleport.targetPosZ)).Prepend(default).ToList();
        if (tables.Def.Heroes.Items.Exists(hero => hero.heroType == HeroType.Player && hero.location == location.key) && !ground.Nearest(default, 0.01f, out _))
            tables.Report(location, "location_scene", $"{location.key}: There is no open ground at (0, 0, 0), where its creature starts");

        foreach (var teleport in tables.Def.Teleports.Items)
            if (buildings.Exists(building => building.key == teleport.construction) && !ground.Nearest(new Vector3(teleport.targetPosX, 0, teleport.targetPosZ), 0.01f, out _))
                tables.Report(teleport, "target_pos_x", $"{teleport.key}: It doesn't end on open ground");

        foreach (var building in buildings)
        {
            var place = new Vector3(building.posX, 0, building.posZ);
            if (!CanReach(place, building.radius * building.visualScale, starts)) tables.Report(building, "radius", $"{building.key}: Nobody can come near enough to it");
        }

        // These spawners are measured against the main location alone, as no location is read from
        // their rows.
        if (location.key == CoreConstants.Locations.MAIN)
            foreach (var spawner in tables.Def.BoostersSpawns.Items)
                if (!ground.Nearest(new Vector3(spawner.positionX, 0, spawner.positionZ), 0.01f, out _)) tables.Report(spawner, "position_x", $"{spawner.key}: It isn't on open ground");

        foreach (var zone in tables.Def.UnitZones.Items)
        {
            // A zone that spawns only in reachable places needs no way to its middle.
            if (zone.location != location.key || zone.isMiniGameZone || zone.spawnOnlyInReachable) continue;
            var middle = new Vector3(zone.posX, 0, zone.posZ);
            if (!CanReach(middle, zone.spawnRadius, starts)) tables.Report(zone, "pos_x", $"{zone.key}: No way leads to it");
            else if (!ground.Nearest(middle, 0.01f, out _)) tables.Report(zone, "pos_x", $"{zone.key}: Its middle isn't open ground, and so no helper ever hunts there");
        }
    }

    static bool CanReach(Vector3 place, float radius, List<Vector3> starts)
    {
        var (ground, path) = (World.Default.Ground, new GroundPath());
        // The open ground must lie strictly within the radius: with radius 4 and scale 1.5, ground
        // 5.9 away will do and 6 won't. A complete way from one start is enough.
        return ground.Nearest(place, Farthest, out var open) && Vector3.Distance(place, open) < radius
            && starts.Exists(start => ground.Path(start, open, path) && path.Status == PathStatus.Complete);
    }

    static void PutUp(ConstructionDef building)
    {
        // Without a template nothing is put up. The scale multiplies the template's own, so 2 and
        // 1.5 make 3.
        var instance = Template.Find(building.template)?.Instantiate(new Vector3(building.posX, 0, building.posZ), Quaternion.Identity);
        if (instance is not null) instance.Transform.LocalScale *= building.visualScale;
    }
}
