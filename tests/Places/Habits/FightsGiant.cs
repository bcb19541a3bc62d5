/*
 * Offers a free call of a boss at a den, and medal upgrades at a hall, then leads the player past
 * any uncaught boss he can reach. Offers are worked out anew on each reading, and their callbacks
 * do the work only when one is taken. Begin has to run first, as it fetches the models. The field
 * next ties Call to the offers: it holds back every den until the pause is over.
 */
using System.Numerics;

namespace Grellix.Tests;

/// <summary>Calls the giant of a den now and then, catches him, and spends what he leaves on medals.</summary>
public sealed class FightsGiant : PlayerHabit
{
    /// <summary>From one to the next.</summary>
    const double Seconds = 600;

    readonly Filter giants = World.Default.Filter.With<UnitComponent>().With<PositionComponent>().Without<UnitIsCatchedMarker>().Build();

    ConstructionsModel constructions = null!;
    UnitZonesModel zones = null!;
    MedalUpgradesModel medals = null!;
    CurrenciesModel currencies = null!;
    QuestsModel quests = null!;
    double next;

    public override IEnumerable<SimulatedPlayer.Offer> Offers
    {
        get
        {
            // No stretch or no rows means no offers at all, neither dens nor medals.
            if (Player.Stretch is not { } stretch || Player.Rows.Count == 0) yield break;
            foreach (var den in constructions.LocationValues)
                if (stretch.Contains(den.Key) && den is { Lvl: > 0, SpawnUnitZoneZoneKey: { Length: > 0 } ring } && Clock.Time >= next && zones.Get(ring).UnitCount == 0) yield return new(ring, den.Pos, den.Radius, new() { [CurrencyKeys.Money] = 0 }, true, () => Call(ring));
            // Medals are offered only when they can be paid at once, and not while an available
            // quest counts the same currency, since buying would spend what it asks for.
            foreach (var hall in constructions.LocationValues)
                foreach (var shop in medals.Values)
                    if (stretch.Contains(hall.Key) && hall is { Lvl: > 0, WorldUIKey: CoreConstants.WorldUIKeys.MEDAL_SHOP } && shop.CanUpgradeCount > 0 && currencies.CanPay(shop.UpgradePrices) && !IsForQuest(shop.SubCategory))
                        yield return new(shop.Key, hall.Pos, hall.Radius, shop.UpgradePrices, true, () => World.Default.Execute(new MedalUpgradeCommand(shop.Key, 1)));
        }
    }

    public override Vector3? Goal
    {
        get
        {
            // The first reachable boss in the filter's order wins, not the nearest.
            foreach (var giant in giants)
                if (giant.Get<UnitComponent>().model.Def.isBoss && Player.CanReach(giant.Get<PositionComponent>().position)) return Player.Beyond(giant.Get<PositionComponent>().position);
            return null;
        }
    }

    protected override void Begin()
    {
        constructions = Game.Get<ConstructionsModel>();
        zones = Game.Get<UnitZonesModel>();
        medals = Game.Get<MedalUpgradesModel>();
        currencies = Game.Get<CurrenciesModel>();
        quests = Game.Get<QuestsModel>();
    }

    bool IsForQuest(string currency) => quests.GetAllAvailableQuests().Exists(quest => quest.Def.currencyGoal.ContainsKey(currency));

    void Call(string ring)
    {
        // Counted from the call, not from the catch: called at 100, the next is offered from 700
        // on, and only if the ring is empty.
        next = Clock.Time + Seconds;
        World.Default.InitiateFlowOfTap(new SpawnBossFlow(ring)).Forget();
    }
}
