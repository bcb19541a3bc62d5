/*
 * Plays a timed event: he hunts its currency, carries it home, buys at the event's building and
 * collects the track's rewards. Feast finds the running event and Track its progression; without a
 * track, Goal falls back to units that carry extra currency. Goal only says where to go, while Act
 * buys and collects by command. Between readings, Goal remembers the ring he hunts in and whether
 * he is heading home. Begin must have fetched the models.
 */
using System.Numerics;

namespace Grellix.Tests;

/// <summary>Catches what a feast brings, takes it home, buys in the tent and collects the rewards. In a star shower it goes after those that carry something.</summary>
public sealed class VisitsFeasts : PlayerHabit
{
    /// <summary>A full ring. Nobody runs for a single one.</summary>
    const int WorthTheWay = 4;

    readonly Filter carriers = World.Default.Filter.With<UnitExtraCurrencyComponent>().With<PositionComponent>().Without<UnitIsCatchedMarker>().Build();

    TimedEventsModel events = null!;
    TimedEventProgressionsModel tracks = null!;
    UnitZonesModel rings = null!;
    UpgradesModel upgrades = null!;
    ConstructionsModel constructions = null!;
    CurrenciesModel currencies = null!;
    UnitZoneModel? visited;
    /// <summary>
    /// Once set it holds until he carries nothing of the track's currency, so new prey doesn't turn
    /// him round halfway.
    /// </summary>
    bool isOnWayHome;

    public override Vector3? Goal
    {
        get
        {
            if (!Player.VisitsFeasts) return null;
            if (Track is not { } track) return NearestCarrier;
            // A purchase that is already possible comes before all hunting.
            if (ForSale is { Construction: { } tent }) return constructions.Get(tent).Pos;
            var carried = Player.Hero.CurrentCurrencies.GetValueOrDefault(track.TargetCurrency, BigDouble.Zero);
            if (visited is not { IsActive: true, ActiveUnitCount: > 0 }) // he stays until it is empty
                visited = rings.LocationValues.Where(ring => ring.IsActive && ring.Unit.Def.cost.ContainsKey(track.TargetCurrency) && Player.CanReach(ring.Pos))
                    .OrderByDescending(static ring => ring.ActiveUnitCount >= WorthTheWay).ThenBy(ring => Vector3.DistanceSquared(ring.Pos, Player.Hero.Position)).FirstOrDefault();
            // He turns home with something to unload once the ring is empty or the load suffices.
            // With 42 banked and the next reward at 50, carrying 8 is enough.
            isOnWayHome = carried > 0 && (isOnWayHome || visited is not { ActiveUnitCount: > 0 } || IsWanted(track, carried)); // nor does he turn back when the next ones come
            // He heads for a single unit of the ring if one is found, else for its middle. With no
            // ring and nothing carried there is no goal.
            return isOnWayHome ? constructions.Get(ConstructionModel.HomeKey).Pos : visited is { } ring ? Player.Nearest(ring.UnitKey, ring.Pos) ?? ring.Pos : null;
        }
    }

    /// <summary>What he carries is enough for the next reward, or for what the tent sells.</summary>
    bool IsWanted(TimedEventProgressionModel track, BigDouble carried) =>
        track.NextReward is { } next && track.TargetCurrencyAmount < next.progress && track.TargetCurrencyAmount + carried >= next.progress
        || Feast?.Construction is { } tent && upgrades.GetUpgradesByConstruction(tent).Exists(row => row.UpgradePrices.Any(price => currencies.Get(price.Key).Amount is var owned && owned < price.Value && owned + Player.Hero.CurrentCurrencies.GetValueOrDefault(price.Key, BigDouble.Zero) >= price.Value));

    Vector3? NearestCarrier
    {
        get
        {
            // Stays null if no carrier can be reached.
            Vector3? nearest = null;
            foreach (var carrier in carriers)
                if (carrier.Get<PositionComponent>().position is var place && Player.CanReach(place) && !(nearest is { } other && Vector3.DistanceSquared(other, Player.Hero.Position) < Vector3.DistanceSquared(place, Player.Hero.Position))) nearest = place;
            return nearest;
        }
    }

    /// <summary>
    /// The first upgrade that is available, not the cheapest; null without an event or its
    /// building.
    /// </summary>
    UpgradeModel? ForSale => Feast?.Construction is { } key ? upgrades.GetUpgradesByConstruction(key).Find(static upgrade => upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available) : null;

    TimedEventModel? Feast => events.Values.Find(static one => one is { IsActive: true, Type: TimedEventType.Normal });

    TimedEventProgressionModel? Track => tracks.TryGet(Feast?.Progression, out var track) ? track : null;

    public override bool Act()
    {
        if (!Player.VisitsFeasts) return false;
        // This doesn't end the call, so buying and collecting can follow at once.
        if (events.ActiveMultiprogress is { IsIntroduced: false } shower) World.Default.Execute(new EventFinishShowIntroCommand(shower)); // nothing falls before he has read its page
        if (Track is not { } track) return false;
        // He has to stand within the building's radius. One purchase ends the call, so rewards
        // wait for a later one.
        if (ForSale is { } upgrade && constructions.Get(upgrade.Construction!) is var tent && Vector3.Distance(tent.Pos, Player.Hero.Position) < tent.Radius)
        {
            World.Default.Execute(new UpgradeCommand(upgrade.Key, tent.Key, false));
            return true;
        }

        // Rewards need no place: they are collected wherever he is.
        if (!track.HasRewardsToCollect) return false;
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
        currencies = Game.Get<CurrenciesModel>();
    }
}
