/*
 * Steers the player by how frozen he is and keeps him from rings that are too cold. Goal leads to
 * the nearest reachable campfire or home while isThawing holds, and updates that field whenever it
 * is read. Avoids judges a ring by its temperature and the fires around it, regardless of his own
 * state.
 */
using System.Numerics;

namespace Grellix.Tests;

/// <summary>Hunts where it isn't too cold or where a fire warms, and goes to the next fire, or home, before the cold makes it slow.</summary>
public sealed class KeepsWarm : PlayerHabit
{
    const float Cold = 0.4f, Warm = 0.05f, Frost = -25;

    ConstructionsModel constructions = null!;
    CampfiresModel fires = null!;
    FreezeStatesModel states = null!;
    HeroesModel heroes = null!;
    ITemperatureMapProvider map = null!;
    bool isThawing;

    public override Vector3? Goal
    {
        get
        {
            if (!states.TryGet(FreezeStateKeys.Grellix, out var state)) return null;
            // Two thresholds keep him from turning back too early: at 0.3 he hunts on if he came
            // from below 0.4, but keeps warming if he had passed it, until 0.05.
            isThawing = state.FreezeRatio > (isThawing ? Warm : Cold);
            // The cast to a nullable lets MinBy return null when no place is left, where a plain
            // Vector3 would throw.
            return !isThawing ? null : constructions.LocationValues.Where(building => building is { IsActive: true, Lvl: > 0 } and ({ Category: ConstructionCategory.Campfire } or { IsHomeBuilding: true }) && Player.CanReach(building.Pos))
                .Select(static building => (Vector3?)building.Pos).MinBy(place => Vector3.DistanceSquared(place!.Value, heroes.LocationPlayer.Position));
        }
    }

    public override bool Avoids(UnitZoneModel zone) => Player.Rows.Count > 0 && map.GetTemperature(zone.Pos) < Frost
        && !fires.Values.Any(fire => fire.Construction.Lvl > 0 && Vector3.Distance(fire.Construction.Pos, zone.Pos) < fire.HeatRadius.ToFloatUnsafe());

    protected override void Begin()
    {
        constructions = Game.Get<ConstructionsModel>();
        fires = Game.Get<CampfiresModel>();
        map = Game.Get<ITemperatureMapProvider>();
        states = Game.Get<FreezeStatesModel>();
        heroes = Game.Get<HeroesModel>();
    }
}
