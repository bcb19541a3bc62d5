namespace Grellix.Tests;

/// <summary>Buys the upgrades that his stretch names beside their building, and in passing those that make the creature better and cost little beside them, or nothing that the place wants.</summary>
public sealed class BuysRows : PlayerHabit
{
    const int Little = 5;

    UpgradesModel upgrades = null!;
    HeroesModel heroes = null!;

    public override IEnumerable<SimulatedPlayer.Offer> Offers
    {
        get
        {
            if (Player.Rows.Count == 0) return [];
            var wanted = Wanted.Where(upgrade => upgrade.Lvl < Player.Rows[upgrade.Key]).Select(OfferOf).OfType<SimulatedPlayer.Offer>().ToList();
            var least = wanted.Count > 0 ? wanted.Min(PriceOf) : 0;
            return wanted.Concat(upgrades.MainUpgrades.Where(upgrade => upgrade.SubCategory is "creature" or "health").Select(OfferOf).OfType<SimulatedPlayer.Offer>().Where(offer =>
                offer.CanPay && (Player.Currency != CurrencyKeys.Money || offer.Prices.GetValueOrDefault(CurrencyKeys.Money) * Little < least)));
        }
    }

    public override bool HasEverything => Wanted.All(upgrade => upgrade.Lvl >= Player.Rows[upgrade.Key]);

    /// <summary>Whoever has just come doesn't fill a large basket first when a few Coins are missing.</summary>
    public override bool WantsHome => Player.Rows.Count > 0 && Player.Purchases.Count == 0 && Player.CarriesPrice;

    IEnumerable<UpgradeModel> Wanted => Player.Rows.Keys.Select(upgrades.Get);

    protected override void Begin()
    {
        upgrades = Game.Get<UpgradesModel>();
        heroes = Game.Get<HeroesModel>();
    }

    static BigDouble PriceOf(SimulatedPlayer.Offer offer) => offer.Prices.Values.Max();

    SimulatedPlayer.Offer? OfferOf(UpgradeModel upgrade)
    {
        if (upgrade is not { IsUnlocked: true, IsUnlockedLevelBased: true, IsLockedByConstructionLevel: false, ConstructionModel.Lvl: > 0 }
            || upgrade.UpgradeAvailability.Type is not (UpgradeAvailabilityType.Available or UpgradeAvailabilityType.NoEnoughCurrency)) return null;
        var isAtHand = upgrade.Construction == ConstructionModel.HomeKey; // behind the button in the corner
        return new(upgrade.Key, isAtHand ? heroes.LocationPlayer.Position : upgrade.ConstructionModel.Pos, upgrade.ConstructionModel.Radius, upgrade.UpgradePrices,
            upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available, () => Buy(upgrade));
    }

    /// <summary>As the menu does.</summary>
    void Buy(UpgradeModel upgrade)
    {
        World.Default.PublishNextFrame(new SpendCurrenciesOnUpgradeEvent(upgrade.Construction!, upgrade.Key, upgrade.UpgradePrices));
        World.Default.Execute(new UpgradeCommand(upgrade.Key, upgrade.Construction!, false));
        if (Player.Rows.ContainsKey(upgrade.Key)) Player.Note(upgrade.Key, upgrade.Lvl);
    }
}
