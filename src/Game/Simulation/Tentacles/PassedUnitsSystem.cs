using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Animals that pay next to nothing are left alone, so that there is room for those that the player is after: in passing, and beside their ring. Who stops in it or goes after them catches them.
/// Who runs after a thief keeps his tentacles free for it, whatever grazes on the way, until one holds it.
/// </summary>
public sealed class PassedUnitsSystem(World world, UnitsModel kinds) : GameSystem
{
    /// <summary>Who has left the place where he was half a second ago so far behind doesn't stop here.</summary>
    const float SecondsBehind = 0.5f, FarBehind = 9;

    const float SecondsLeftAlone = 0.1f;

    /// <summary>Who is still among such animals after so long is after them, until he has been away from all for a while. Nobody sees his tentacles idle for a second.</summary>
    const float SecondsUntilWanted = 0.8f, SecondsUntilForgotten = 4;

    /// <summary>Who pays so many times as much for the same room makes others poor.</summary>
    const int MuchBetter = 2;

    /// <summary>A thief so many times as far away as tentacles reach is still being chased, and so long after the last step. Whom the next step isn't about has to be nearer.</summary>
    const float SightOfThief = 3, BesideThief = 1.5f;

    const float Ahead = 0.7f;

    const double SecondsOfChase = 1.5;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter free = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>()
        .Without<UnitCatchingMarker>().Without<BotHuntTargetMarker>().Without<BlockFishingTimerMarker>().Without<UnitExtraCurrencyComponent>().Build();
    readonly Filter near = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Build();
    readonly ComponentStore<UnitSpawnerBaseComponent> rings = world.Store<UnitSpawnerBaseComponent>();

    Vector3 behind;
    double metAt, seenAt = double.NegativeInfinity, chasedAt = double.NegativeInfinity;

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player) || player.Get<HeroComponent>() is not { active: true } hero) return;
        var place = hero.position;
        behind = Vector3.Lerp(behind, place, MathF.Min(dt / SecondsBehind, 1));
        var isPassing = Vector3.DistanceSquared(behind, place) > FarBehind * FarBehind;

        var reach = hero.model.CatchingRadius.ToFloatUnsafe();
        if (hero.velocity != default && IsThiefNear(hero.model.WantedUnit, place, Maths.Direction(hero.velocity with { Y = 0 }), reach)) chasedAt = Clock.Time;
        var isChasing = Clock.Time < chasedAt + SecondsOfChase;
        foreach (var entity in free)
        {
            var unit = entity.Get<UnitComponent>();
            if (!IsWithin(unit, place, reach)) continue;
            if (isChasing && unit.model.Key != hero.model.WantedUnit && unit.model is { IsHuntOnlyOnQuest: false, WasCaught: true, IgnoreInGps: false })
            {
                LeaveAlone(entity);
                continue;
            }

            if (!isPassing && IsInRing(unit.spawnerEntity, place)) continue;
            if (unit.model.Key != hero.model.WantedUnit && IsPoor(unit.model) && !AreWanted()) LeaveAlone(entity);
        }
    }

    static void LeaveAlone(Entity unit) => unit.Set(new BlockFishingTimerMarker { time = SecondsLeftAlone });

    bool IsThiefNear(string wanted, Vector3 place, Vector3 way, float reach)
    {
        foreach (var entity in near)
            if (entity.Get<UnitComponent>() is { model.IsHuntOnlyOnQuest: true, targetedRods.Count: 0 } unit
                && (unit.model.Key == wanted ? IsWithin(unit, place, reach * SightOfThief) : IsWithin(unit, place, reach * BesideThief) && IsAhead(unit.position - place, way))) return true;
        return false;
    }

    /// <summary>Whoever runs elsewhere is after other animals.</summary>
    internal static bool IsAhead(Vector3 there, Vector3 way) => Vector3.Dot(Maths.Direction(there with { Y = 0 }), way) > Ahead;

    internal static bool IsAnyNear(Filter units, UnitModel kind, Vector3 place, float within)
    {
        foreach (var entity in units)
            if (entity.Get<UnitComponent>() is var unit && unit.model == kind && IsWithin(unit, place, within)) return true;
        return false;
    }

    internal static bool IsWithin(in UnitComponent unit, Vector3 place, float distance) => Vector3.DistanceSquared(unit.position with { Y = place.Y }, place) < distance * distance;

    bool AreWanted()
    {
        if (Clock.Time > seenAt + SecondsUntilForgotten) metAt = Clock.Time;
        seenAt = Clock.Time;
        return seenAt > metAt + SecondsUntilWanted;
    }

    bool IsInRing(Entity spawner, Vector3 place) =>
        spawner.IsAlive && rings.TryGet(spawner, out var ring) && new GroundBox(ring.position, ring.patrolBox).Contains(place);

    /// <summary>The best animal that was ever caught, prizes apart, pays clearly more for the same room. Those that bite never are poor: one hunts them from afar. Nor do they make others poor: not everybody can live from them.</summary>
    bool IsPoor(UnitModel unit)
    {
        if (!unit.WasCaught || unit.Def.visibleAttackZone) return false;
        var (currency, pay) = unit.PrimaryCurrency;
        var all = kinds.AllValues;
        for (var i = 0; i < all.Count; i++) // without an enumerator, which would take memory for each animal
            if (all[i] is { WasCaught: true, IgnoreInGps: false, Def.visibleAttackZone: false } other && other.PrimaryCurrency is var best && best.Key == currency && best.Amount * unit.Size > pay * other.Size * MuchBetter)
                return true;
        return false;
    }
}
