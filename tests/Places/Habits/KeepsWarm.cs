using System.Numerics;

namespace Grellix.Tests;

/// <summary>Goes to the next fire, or home, before the cold makes it slow, and stays until it has thawed.</summary>
public sealed class KeepsWarm : PlayerHabit
{
    const float Cold = 0.4f, Warm = 0.05f;

    ConstructionsModel constructions = null!;
    FreezeStatesModel states = null!;
    HeroesModel heroes = null!;
    bool isThawing;

    public override Vector3? Goal
    {
        get
        {
            if (!states.TryGet(FreezeStateKeys.Grellix, out var state)) return null;
            isThawing = state.FreezeRatio > (isThawing ? Warm : Cold);
            return !isThawing ? null : constructions.LocationValues.Where(building => building is { IsActive: true, Lvl: > 0 } and ({ Category: ConstructionCategory.Campfire } or { IsHomeBuilding: true }) && Player.CanReach(building.Pos))
                .Select(static building => (Vector3?)building.Pos).MinBy(place => Vector3.DistanceSquared(place!.Value, heroes.LocationPlayer.Position));
        }
    }

    protected override void Begin()
    {
        constructions = Game.Get<ConstructionsModel>();
        states = Game.Get<FreezeStatesModel>();
        heroes = Game.Get<HeroesModel>();
    }
}
