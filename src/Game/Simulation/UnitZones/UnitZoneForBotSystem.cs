/*
 * Shares out zones between the kinds of catchers by setting UnitZoneForBotMarker. Every frame old
 * reservations are dropped; about once a second Manage compares the number for each kind with its
 * target and adds one zone or lets go of those too many. FindZoneToReserve weighs the free zones,
 * draws one and reserves it only if a complete path leads there.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Bots of this kind hunt here, since that moment.</summary>
public struct UnitZoneForBotMarker
{
    public float reservedTime;
    public CatcherBehaviour behaviour;
}

/// <summary>Reserves some zones for each kind of catcher: those whose units it drains in about ten seconds, and to which a way leads.</summary>
public sealed class UnitZoneForBotSystem(
    World world, BotsModel bots, HeroesModel heroes, UnitsModel units, ConstructionsModel constructions, FogAreasModel fogAreas, BotReturnHomeStateSystem homes) : GameSystem
{
    const int MIN_RESERVED_ZONES = 2, MAX_RESERVED_ZONES = 4;
    const float REACHABLE_CHECK_DISPOSE_TIME = 5, RESERVED_TIME = 60, SearchRate = 1;
    const float BestDrainSeconds = 10, LongestDrainSeconds = 180;

    readonly Filter free = world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>().With<UnitZoneActiveMarker>().With<UnitZoneUnlockedMarker>()
        .Without<UnitZoneExpiredMarker>().Without<UnitZoneForBotMarker>().Build();
    readonly Filter reserved = world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>().With<UnitZoneForBotMarker>().Build();
    readonly List<(Entity Zone, float Weight)> candidates = [];
    /// <summary>
    /// Until when a zone is passed over after no way to it was found.
    /// </summary>
    readonly Dictionary<Entity, double> unreachable = [];
    readonly GroundPath way = new();
    double nextSearch;

    public override void Update(float dt)
    {
        foreach (var zone in reserved)
            if (zone.Has<UnitZoneExpiredMarker>() || Clock.Time - zone.Get<UnitZoneForBotMarker>().reservedTime > RESERVED_TIME) zone.Remove<UnitZoneForBotMarker>();

        if (Clock.Time < nextSearch) return;
        nextSearch = Clock.Time + SearchRate;
        Manage(CatcherBehaviour.Simple, bots.CatchersCount);
        Manage(CatcherBehaviour.Winter, bots.WinterCatchersCount);
    }

    public override void Dispose()
    {
        unreachable.Clear();
        nextSearch = 0;
    }

    void Manage(CatcherBehaviour behaviour, int count)
    {
        // Below zero, surplus is the number still lacking. With 3 catchers the target is 3: 2
        // reserved zones give -1 and a search for one more, 5 give 2 and the loop below lets two
        // go. Even without catchers the target is 2, and 9 of them get no more than 4.
        var target = Math.Clamp(count, MIN_RESERVED_ZONES, MAX_RESERVED_ZONES);
        var surplus = -target;
        foreach (var zone in reserved)
            if (zone.TryGet<UnitZoneForBotMarker>(out var reservation) && reservation.behaviour == behaviour) surplus++;

        if (surplus < 0) FindZoneToReserve(behaviour);
        foreach (var zone in reserved)
        {
            if (surplus <= 0) return;
            if (!zone.TryGet<UnitZoneForBotMarker>(out var reservation) || reservation.behaviour != behaviour) continue;
            zone.Remove<UnitZoneForBotMarker>();
            surplus--;
        }
    }

    void FindZoneToReserve(CatcherBehaviour behaviour)
    {
        if (FindCatcher(behaviour) is not { } hero) return;
        candidates.Clear();
        foreach (var entity in free)
        {
            var zone = entity.Get<UnitZoneComponent>().model;
            if (entity.Has<UnitZoneForBotMarker>() || (unreachable.TryGetValue(entity, out var until) && Clock.Time < until)) continue;
            if (!units.TryGet(zone.UnitKey, out var unit) || BotTargetingSystem.IsSpecial(unit, hero) || !hero.HasEnoughCargoFor(unit.Size)) continue;
            if (unit.Def.armor is not null || unit.AdBlockBehaviour != UnitAdBlockBehaviour.None || fogAreas.IsCatchingLockedAtPosition(zone.Pos)) continue; // they would stand before closed doors
            var seconds = (unit.MaxHealth / hero.CatchingSpeed).ToFloatUnsafe();
            // The weight peaks at 1 for 10 seconds and falls on both sides: 5 seconds give 0.5,
            // and 40 give sqrt(10 / 40) = 0.5 too. Above 180 it is 0, though the zone stays in the
            // list.
            candidates.Add((entity, seconds > LongestDrainSeconds ? 0 : MathF.Min(seconds / BestDrainSeconds, MathF.Sqrt(BestDrainSeconds / seconds))));
        }

        if (candidates.Count == 0) return;
        var chosen = RandomUtils.GetRandomElementWithIntervals(candidates, static candidate => candidate.Weight).Zone;
        // The path is sought just for the zone drawn, not for each candidate. If there is none,
        // this search reserves nothing, and the zone is left out for 5 seconds so that the next
        // draws try others.
        if (!IsReachable(hero, chosen)) unreachable[chosen] = Clock.Time + REACHABLE_CHECK_DISPOSE_TIME;
        else
        {
            unreachable.Remove(chosen);
            chosen.Set(new UnitZoneForBotMarker { reservedTime = (float)Clock.Time, behaviour = behaviour });
        }
    }

    /// <summary>
    /// The first hero of a kind stands for all of it: his speed, cargo and delivery place decide
    /// which zones suit.
    /// </summary>
    HeroModel? FindCatcher(CatcherBehaviour behaviour)
    {
        for (var i = 0; i < heroes.AllValues.Count; i++)
            if (heroes.AllValues[i].CatcherBehaviour == behaviour) return heroes.AllValues[i];
        return null;
    }

    /// <summary>
    /// Measured from beside the place where the hero delivers, not from where he stands. A path
    /// that ends short of the zone doesn't count.
    /// </summary>
    bool IsReachable(HeroModel hero, Entity zone) =>
        world.Ground.Path(homes.FindBeside(constructions.Get(hero.DeliveryConstruction)), zone.Get<UnitZoneComponent>().position, way) && way.Status == PathStatus.Complete;
}
