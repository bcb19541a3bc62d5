/*
 * Checks the minigame tables against the main location's scene: Check loads it, tests the ground
 * at each planet's position, has HasWorld look for the planet's world object, and reports what is
 * missing before it leaves the scene.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Where a planet lies one can land, and sees it.</summary>
sealed class PlanetsRule : TablesRule
{
    const float LandingRoom = 4;

    protected override void Check(CheckedTables tables)
    {
        if (tables.Def.Minigames.Items.Count == 0 || !tables.Def.Locations.TryGet(CoreConstants.Locations.MAIN, out var home) || !Assets.Has(AssetKind.Scenes, home.locationScene)) return;

        // Waits here until the scene is there, because the ground and the tagged objects asked for
        // below are looked up in it.
        var scene = Scenes.Add(home.locationScene).Result;
        foreach (var planet in tables.Def.Minigames.Items)
        {
            if (World.Default.Ground.PieceAt(new Vector3(planet.posX, 0, planet.posZ), LandingRoom) < 0)
                tables.Report(planet, "planet_pos_x", $"{planet.key}: There is no GroundArea around that place");
            if (!HasWorld(planet))
                tables.Report(planet, "world_name_in_scene", $"{planet.key}: The object with the tag '{planet.worldsContainerTag}' has no '{planet.worldName}'");
        }

        Scenes.Leave(scene);
    }

    static bool HasWorld(MinigameDef planet)
    {
        if (Scenes.FindTagged(planet.worldsContainerTag, inactive: true) is not { } container) return false;
        // Names must match exactly, case included.
        foreach (var world in container.Transform.Children)
            if (world.Object.Name == planet.worldName) return true;
        return false;
    }
}
