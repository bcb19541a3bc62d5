using System.Numerics;

namespace Grellix.Tests;

/// <summary>Catches what a feast brings, takes it home, buys in the tent and collects the rewards.</summary>
public sealed class VisitsFeasts : PlayerHabit
{
    const int Handful = 6;

    TimedEventsModel events = null!;
    TimedEventProgressionsModel tracks = null!;
    UnitZonesModel rings = null!;
    UpgradesModel upgrades = null!;
    ConstructionsModel constructions = null!;
    HeroModel hero = null!;

    public override Vector3? Goal
    {
        get
        {
            if (!Player.VisitsFeasts || Track is not { } track) return null;
            var carried = hero.CurrentCurrencies.GetValueOrDefault(track.TargetCurrency, BigDouble.Zero);
            var ring = rings.LocationValues.Where(ring => ring is { IsActive: true, UnitCount: > 0 } && ring.Unit.Def.cost.ContainsKey(track.TargetCurrency) && Player.CanReach(ring.Pos))
                .MinBy(ring => Vector3.DistanceSquared(ring.Pos, hero.Position));
            if (carried >= Handful || ring is null && carried > 0) return constructions.Get(ConstructionModel.HomeKey).Pos;
            return ring?.Pos;
        }
    }

    public override IEnumerable<SimulatedPlayer.Offer> Offers => !Player.VisitsFeasts || Feast?.Construction is not { } key ? [] : upgrades.GetUpgradesByConstruction(key)
        .Where(static upgrade => upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available)
        .Select(upgrade => new SimulatedPlayer.Offer(upgrade.Key, constructions.Get(key).Pos, constructions.Get(key).Radius, upgrade.UpgradePrices, true,
            () => World.Default.Execute(new UpgradeCommand(upgrade.Key, key, false))));

    TimedEventModel? Feast => events.Values.Find(static one => one is { IsActive: true, Type: TimedEventType.Normal });

    TimedEventProgressionModel? Track => tracks.TryGet(Feast?.Progression, out var track) ? track : null;

    public override bool Act()
    {
        if (!Player.VisitsFeasts || Track is not { HasRewardsToCollect: true } track) return false;
        World.Default.Execute(new CollectAllEventProgressRewardsCommand(track.Key));
        return true;
    }

    protected override void Begin()
    {
        events = Game.Get<TimedEventsModel>();
        tracks = Game.Get<TimedEventProgressionsModel>();
        rings = Game.Get<UnitZonesModel>();
        upgrades = Game.Get<UpgradesModel>();
        constructions = Game.Get<ConstructionsModel>();
        hero = Game.Get<HeroesModel>().LocationPlayer;
    }
}
