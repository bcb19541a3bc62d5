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

    /// <summary>Who taps on at the same place doesn't read each price. It costs no more than so many times the last one, or this part of what he has.</summary>
    const double Rise = 2, UnreadPart = 0.25;

    readonly UpgradesModel upgrades;
    readonly CurrenciesModel currencies;
    readonly NextPurchase purchase;
    readonly World world;
    readonly Computed<(List<UpgradeModel> Levels, Dictionary<string, BigDouble> Prices)> plan;
    readonly ChildHolder prices;
    readonly Atom<Dictionary<string, BigDouble>?> lastPaid = new(null);
    bool? hadRoom;

    public SeveralLevelsState(UpgradesModel upgrades, CurrenciesModel currencies, NextPurchase purchase, World world)
    {
        (this.upgrades, this.currencies, this.purchase, this.world) = (upgrades, currencies, purchase, world);
        plan = new(Lifetime, Plan);
        prices = Child(() => new GridFlowWidget { MostPerLine = 2, CrossAlignment = Alignment.Center, Gap = new(14, 0), Children = [.. plan.Value.Prices.Where(static price => price.Value > BigDouble.Zero).Select(static price => new CurrencyCompactWidget(price.Key, price.Value, null) { Key = price.Key, CostColor = true })] });
    }

    public override string View => UiConstants.Views.Upgrades.SeveralLevels;

    public int Levels => plan.Value.Levels.Count;

    public string Which => string.Join("  ", plan.Value.Levels.CountBy(static upgrade => upgrade.UpgradeDisplayKey).Select(static one => $"<sprite name={one.Key}> +{one.Value}"));

    public bool IsShown => HasRoom && Levels >= Fewest;

    public bool HasRoom => hadRoom ??= Levels >= Fewest;

    public WidgetState Prices => prices.State;

    public void Buy()
    {
        var bought = plan.Value;
        lastPaid.Value = bought.Prices;
        foreach (var upgrade in bought.Levels) world.Buy(upgrade);
    }

    /// <summary>First the marked row, and then always the level that costs the smallest part of what is left. What his goal needs stays in the purse, as it does for the mark.</summary>
    (List<UpgradeModel> Levels, Dictionary<string, BigDouble> Prices) Plan()
    {
        var (levels, paid, besideGoal) = (new List<UpgradeModel>(), new Dictionary<string, BigDouble>(), new Dictionary<string, BigDouble>());
        var rows = Widget.UpgradeKeys.Select(upgrades.Get).ToList();
        var best = rows.Find(row => purchase.FindAt(row.Construction!) == row.Key);
        var candidates = rows.FindAll(IsOneOfMany);
        while (true)
        {
            var isFirst = levels.Count == 0 && best is not null;
            var isForGoal = isFirst && purchase.IsForGoal(best!);
            var next = isFirst ? best : candidates.Where(IsSpared).MinBy(PartOf);
            if (next is null || !(isForGoal || IsSpared(next)) || PartOf(next) > (levels.Count < Fewest ? 1 : levels.Count < Most ? SmallPart : OutgrownPart)) return (levels, paid);
            if (With(paid, next) is var sum && IsSurprising(sum)) return levels.Count < Fewest ? ([], []) : (levels, paid);
            if (!isForGoal) besideGoal = With(besideGoal, next);
            paid = sum;
            levels.Add(next);
            if (next.LvlOnTier + Count(next) >= next.MaxLvlOnTier) candidates.Remove(next);
        }

        int Count(UpgradeModel upgrade) => levels.Count(one => one == upgrade);

        BigDouble PriceOf(UpgradeModel upgrade, string currency) => upgrade.PriceAfter(Count(upgrade), currency);

        bool IsSurprising(Dictionary<string, BigDouble> sum) => lastPaid.Value is { } last && sum.Any(price => price.Value > BigDouble.Max(last.GetValueOrDefault(price.Key) * Rise, currencies.Get(price.Key).Amount * UnreadPart));

        bool IsSpared(UpgradeModel upgrade) => purchase.IsSpared(With(besideGoal, upgrade));

        Dictionary<string, BigDouble> With(Dictionary<string, BigDouble> prices, UpgradeModel upgrade)
        {
            var sum = new Dictionary<string, BigDouble>(prices);
            foreach (var currency in upgrade.Price.Keys) sum[currency] = sum.GetValueOrDefault(currency) + PriceOf(upgrade, currency);
            return sum;
        }

        double PartOf(UpgradeModel upgrade) => upgrade.Price.Keys.Max(currency => PriceOf(upgrade, currency) == BigDouble.Zero ? 0 : // high levels cost no Caviar any more
            currencies.Get(currency).Amount - paid.GetValueOrDefault(currency) is var left && left > BigDouble.Zero ? (PriceOf(upgrade, currency) / left).ToDoubleUnsafe() : 2);
    }

    static bool IsOneOfMany(UpgradeModel upgrade) => upgrade is { IsUnlocked: true, WaitsForOthers: false, IsUnlockedLevelBased: true, IsHardUpgrade: false, Price.Count: > 0, MaxLvlOnTier: > 1, UpgradeAvailability.Type: UpgradeAvailabilityType.Available };
}

public sealed class SeveralLevelsView : AutoView<ISeveralLevelsState>
{
    public ViewPanel prices = new();

    protected override AutoViewEventBinding[] Events => [this.Event("buy", () => State.Buy())];
}
