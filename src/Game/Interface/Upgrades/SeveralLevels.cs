namespace Grellix.Game;

/// <summary>Buys some levels at once that cost little of what the player has: whoever comes back in the evening has earned many of them. A handful a tap, so that each tap is felt and something is left to want. What he has outgrown comes on top, all of it.</summary>
public sealed record SeveralLevelsWidget(IReadOnlyList<string> UpgradeKeys) : Widget;

public interface ISeveralLevelsState : IViewState
{
    int Levels { get; }

    /// <summary>Which ones: the picture of each upgrade, and how many levels of it.</summary>
    string Which { get; }

    /// <summary>He can pay two levels together.</summary>
    bool IsShown { get; }

    /// <summary>It was there when the page opened. Its room stays, and it never comes later, so that no row moves under the hand.</summary>
    bool HasRoom { get; }

    WidgetState Prices { get; }

    void Buy();
}

public sealed class SeveralLevelsState : ViewState<SeveralLevelsWidget>, ISeveralLevelsState
{
    const int Fewest = 2, Most = 5;

    /// <summary>None but the first two costs more than this part of what is left: for larger things one decides oneself.</summary>
    const double SmallPart = 0.15;

    /// <summary>What costs less than this part is worth no tap of its own any more.</summary>
    const double OutgrownPart = 0.02;

    readonly UpgradesModel upgrades;
    readonly CurrenciesModel currencies;
    readonly NextPurchase purchase;
    readonly World world;
    readonly Computed<(List<UpgradeModel> Levels, Dictionary<string, BigDouble> Prices)> plan;
    readonly ChildHolder prices;
    bool? hadRoom;

    public SeveralLevelsState(UpgradesModel upgrades, CurrenciesModel currencies, NextPurchase purchase, World world)
    {
        (this.upgrades, this.currencies, this.purchase, this.world) = (upgrades, currencies, purchase, world);
        plan = new(Lifetime, () => Plan(withBest: true) is { Levels.Count: >= Fewest } best ? best : Plan(withBest: false));
        prices = Child(() => new RowWidget { Gap = 14, Children = [.. plan.Value.Prices.Where(static price => price.Value > BigDouble.Zero).Select(static price => new CurrencyCompactWidget(price.Key, price.Value, null) { Key = price.Key, CostColor = true })] });
    }

    public override string View => UiConstants.Views.Upgrades.SeveralLevels;

    public int Levels => plan.Value.Levels.Count;

    public string Which => string.Join("  ", plan.Value.Levels.CountBy(static upgrade => upgrade.UpgradeDisplayKey).Select(static one => $"<sprite name={one.Key}> +{one.Value}"));

    public bool IsShown => HasRoom && Levels >= Fewest;

    public bool HasRoom => hadRoom ??= Levels >= Fewest;

    public WidgetState Prices => prices.State;

    public void Buy()
    {
        foreach (var upgrade in plan.Value.Levels.ToList())
        {
            if (upgrade.UpgradeAvailability.Type != UpgradeAvailabilityType.Available) continue;
            world.PublishNextFrame(new SpendCurrenciesOnUpgradeEvent(upgrade.ConstructionModel.Key, upgrade.Key, upgrade.UpgradePrices));
            world.Execute(new UpgradeCommand(upgrade.Key, upgrade.ConstructionModel.Key, false));
        }
    }

    /// <summary>The one that is best to buy, if it leaves enough for another, and then always the level that costs the smallest part of what is left. Two are his choice, as each row is. For more, the price of his goal stays in the purse.</summary>
    (List<UpgradeModel> Levels, Dictionary<string, BigDouble> Prices) Plan(bool withBest)
    {
        var (levels, paid) = (new List<UpgradeModel>(), new Dictionary<string, BigDouble>());
        var candidates = Widget.UpgradeKeys.Select(upgrades.Get).Where(IsOneOfMany).ToList();
        while (candidates.Count > 0)
        {
            var (part, next) = candidates.Select(upgrade => (PartOf(upgrade), upgrade)).MinBy(one => (!withBest || levels.Count > 0 || one.Item1 > 1 || one.upgrade.Key != purchase.FindAt(one.upgrade.Construction!), one.Item1));
            if (part > (levels.Count < Fewest ? 1 : levels.Count < Most ? SmallPart : OutgrownPart)) break;
            foreach (var currency in next.Price.Keys) paid[currency] = paid.GetValueOrDefault(currency) + PriceOf(next, currency);
            levels.Add(next);
            if (next.LvlOnTier + Count(next) >= next.MaxLvlOnTier) candidates.Remove(next);
        }

        return (levels, paid);

        int Count(UpgradeModel upgrade) => levels.Count(one => one == upgrade);

        BigDouble PriceOf(UpgradeModel upgrade, string currency) => upgrade.PriceAfter(Count(upgrade), currency);

        BigDouble PartOf(UpgradeModel upgrade) => upgrade.Price.Keys.Max(currency => PriceOf(upgrade, currency) == BigDouble.Zero ? BigDouble.Zero : // high levels cost no Caviar any more
            currencies.Get(currency).Amount - (levels.Count < Fewest ? BigDouble.Zero : purchase.PriceOfGoal(currency)) - paid.GetValueOrDefault(currency) is var left && left > BigDouble.Zero ? PriceOf(upgrade, currency) / left : 2);
    }

    static bool IsOneOfMany(UpgradeModel upgrade) => upgrade is { IsUnlocked: true, WaitsForOthers: false, IsUnlockedLevelBased: true, IsHardUpgrade: false, Price.Count: > 0, MaxLvlOnTier: > 1, UpgradeAvailability.Type: UpgradeAvailabilityType.Available };
}

public sealed class SeveralLevelsView : AutoView<ISeveralLevelsState>
{
    public ViewPanel prices = new();

    protected override AutoViewEventBinding[] Events => [this.Event("buy", () => State.Buy())];
}
