using System.Numerics;

namespace Grellix.Tests;

/// <summary>Goes after those that carry what a quest asks for, also to rings that are far away. Whom the fog or a closed gate protects he leaves for later.</summary>
public sealed class HuntsForQuests : PlayerHabit
{
    /// <summary>Nobody waits so long for the next one.</summary>
    const float LongSeconds = 300;

    readonly Filter wanted = World.Default.Filter.With<ActiveQuestUnitMarker>().With<PositionComponent>().Build();

    HeroesModel heroes = null!;
    UnitZonesModel rings = null!;
    FogAreasModel fog = null!;

    public override Vector3? Goal
    {
        get
        {
            var (nearest, ground, here) = (default(Vector3?), World.Default.Ground, heroes.LocationPlayer.Position);
            foreach (var unit in wanted) Prefer(unit.Get<PositionComponent>().position);
            if (nearest is { } prey) return DoesAnyBite(prey) ? Player.Beyond(prey) : prey;
            foreach (var ring in rings.LocationValues)
                if (ring.IsActive && ring.Unit.IsCurrentCostContainsAnyQuestCurrency && (ring.HasActiveUnits || ring.SpawnTimeSeconds < LongSeconds)) Prefer(ring.Pos);
            return nearest;

            void Prefer(Vector3 place)
            {
                if (fog.IsCatchingLockedAtPosition(place) || ground.PieceAt(place, 100) != ground.PieceAt(here, 100)) return;
                if (nearest is not { } other || Vector3.DistanceSquared(place, here) < Vector3.DistanceSquared(other, here)) nearest = place;
            }
        }
    }

    /// <summary>Nobody stands there for long.</summary>
    bool DoesAnyBite(Vector3 place)
    {
        foreach (var unit in wanted)
            if (unit.Get<PositionComponent>().position == place && unit.Has<UnitComponent>() && unit.Get<UnitComponent>().model.Def.visibleAttackZone) return true;
        return false;
    }

    protected override void Begin()
    {
        heroes = Game.Get<HeroesModel>();
        rings = Game.Get<UnitZonesModel>();
        fog = Game.Get<FogAreasModel>();
    }
}
