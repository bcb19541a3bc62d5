namespace Grellix.Game;

/// <summary>Buys some levels at once that cost little of what the player has: whoever comes back in the evening has earned many of them. A handful a tap, so that each tap is felt and something is left to want. What he has outgrown comes on top, all of it. Money of a feast is good for nothing else, so one tap spends all of it.</summary>
/// <param name="UpgradeKeys">Of all rows.</param>
/// <param name="Marked">The best of them, if another building sells it too. Else its own building says which one that is.</param>
public sealed record SeveralLevelsWidget(IReadOnlyList<string> UpgradeKeys, string? Marked = null) : Widget;

public interface ISeveralLevelsState : IViewState
{
    int Levels { get; }

    /// <summary>Which ones: the picture of each upgrade, and how many levels of it.</summary>
    string Which { get; }

    /// <summary>He can pay two levels together.</summary>
    bool IsShown { get; }

    /// <summary>He has just bought the last ones, and can't have read yet how much dearer the next ones are.</summary>
    bool IsUnread { get; }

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

    /// <summary>So long a price that has jumped has to stand until a tap may pay it.</summary>
    const float SecondsToRead = 1.5f;

    readonly UpgradesModel upgrades;
    readonly CurrenciesModel currencies;
    readonly NextPurchase purchase;
    readonly UnitsModel units;
    readonly World world;
    readonly Computed<(List<UpgradeModel> Levels, Dictionary<string, BigDouble> Prices)> plan;
    readonly ChildHolder prices;
    readonly Atom<bool> isUnread = new(false);

    /// <summary>The rows of his last taps.</summary>
    readonly Atom<List<UpgradeModel>> bought = new([]);

    bool? hadRoom;

    public SeveralLevelsState(UpgradesModel upgrades, CurrenciesModel currencies, NextPurchase purchase, UnitsModel units, World world)
    {
        (this.upgrades, this.currencies, this.purchase, this.units, this.world) = (upgrades, currencies, purchase, units, world);
        plan = new(Lifetime, Plan);
        prices = Child(() => new GridFlowWidget { MostPerLine = 2, CrossAlignment = Alignment.Center, Gap = new(14, 0), Children = [.. plan.Value.Prices.Where(static price => price.Value > BigDouble.Zero).Select(static price => new CurrencyCompactWidget(price.Key, price.Value, null) { Key = price.Key, CostColor = true })] });
    }

    public override string View => UiConstants.Views.Upgrades.SeveralLevels;

    public int Levels => plan.Value.Levels.Count;

    public string Which => string.Join("  ", plan.Value.Levels.CountBy(static upgrade => upgrade.UpgradeDisplayKey).Select(static one => $"<sprite name={one.Key}> +{one.Value}"));

    public bool IsShown => HasRoom && Levels >= Fewest;

    public bool IsUnread => isUnread.Value;

    public bool HasRoom => hadRoom ??= Levels >= Fewest;

    public WidgetState Prices => prices.State;

    public void Buy()
    {
        if (IsUnread) return;
        var (levels, paid) = plan.Value;
        if (!levels.TrueForAll(bought.Value.Contains)) bought.Value = [.. levels.Distinct()];
        foreach (var upgrade in levels) world.Buy(upgrade);
        if (!plan.Value.Prices.Any(price => IsSurprise(price.Value, paid.GetValueOrDefault(price.Key, BigDouble.Zero), price.Key))) return;
        isUnread.Value = true;
        Tween.Number(0, 1, SecondsToRead, static _ => { }).Of(this).While(Lifetime).Unscaled().OnCompleted(() => isUnread.Value = false);
    }

    /// <summary>Other money always is.</summary>
    bool IsSurprise(BigDouble price, BigDouble last, string currency) =>
        price > last * CostButtonState.QuickStep && (last == BigDouble.Zero || price > currencies.Get(currency).Amount * CostButtonState.LargePart);

    /// <summary>The same rows as with his last tap, as long as he can pay two levels of them. Else what the money of the marked row buys, or that with which most of the list is paid. Never two kinds of money, and never without the row that is marked for this one.</summary>
    (List<UpgradeModel> Levels, Dictionary<string, BigDouble> Prices) Plan()
    {
        var rows = Widget.UpgradeKeys.Select(upgrades.Get).Where(static row => row is { IsHardUpgrade: false, Price.Count: > 0 }).ToList();
        if (rows.Count == 0) return ([], []);
        var own = rows.Select(MoneyOf).CountBy(static money => money).MaxBy(static money => money.Value).Key;
        rows.RemoveAll(row => !IsOfUse(row));
        var best = rows.Find(row => Widget.Marked is { } marked ? row.Key == marked : purchase.FindAt(row.Construction!) == row.Key);
        var same = rows.FindAll(bought.Value.Contains);
        if (same.Count > 0 && best is not null && !same.Contains(best) && MoneyOf(best) == MoneyOf(same[0])) same.Add(best);
        return (same.Count == 0 ? null : FindHandful(same, MoneyOf(same[0]))) ?? FindHandful(rows, best is null ? own : MoneyOf(best)) ?? ([], []);

        (List<UpgradeModel>, Dictionary<string, BigDouble>)? FindHandful(List<UpgradeModel> among, string money)
        {
            var payable = among.FindAll(row => IsPayable(row) && row.UpgradePrices.All(price => price.Key == money || price.Value == BigDouble.Zero));
            var first = payable.Find(row => row == best);
            var handful = Gather(first, payable.FindAll(static row => row is { WaitsForOthers: false, MaxLvlOnTier: > 1 }), isGoalSpared: true);
            if (handful.Levels.Count < Fewest && money == own && (best is null || MoneyOf(best) == own)) handful = Gather(first, payable, isGoalSpared: false);
            return handful.Levels.Count < Fewest || (best is not null && MoneyOf(best) == money && !handful.Levels.Contains(best)) ? null : handful;
        }
    }

    static string MoneyOf(UpgradeModel upgrade) => upgrade.Price.Keys.First();

    bool IsOfFeast(UpgradeModel upgrade) => currencies.Get(MoneyOf(upgrade)).IsEvent;

    /// <summary>First the marked row, and then always the level that costs the smallest part of what is left. What his goal needs stays in the purse, as it does for the mark. If that leaves no two of them, he decides: it is the two cheapest.</summary>
    (List<UpgradeModel> Levels, Dictionary<string, BigDouble> Prices) Gather(UpgradeModel? first, List<UpgradeModel> candidates, bool isGoalSpared)
    {
        var (levels, paid, besideGoal) = (new List<UpgradeModel>(), new Dictionary<string, BigDouble>(), new Dictionary<string, BigDouble>());
        while (isGoalSpared || levels.Count < Fewest)
        {
            var isFirst = levels.Count == 0 && first is not null;
            var isForGoal = isFirst && purchase.IsForGoal(first!);
            var next = isFirst ? first : candidates.Where(IsSpared).MinBy(PartOf);
            if (next is null || !(isForGoal || IsSpared(next)) || PartOf(next) > (levels.Count < Fewest || IsOfFeast(next) ? 1 : levels.Count < Most ? SmallPart : OutgrownPart)) break;
            if (!isForGoal) besideGoal = With(besideGoal, next);
            paid = With(paid, next);
            levels.Add(next);
            if (next.LvlOnTier + Count(next) >= next.MaxLvlOnTier) candidates.Remove(next);
        }

        return (levels, paid);

        int Count(UpgradeModel upgrade) => levels.Count(one => one == upgrade);

        BigDouble PriceOf(UpgradeModel upgrade, string currency) => upgrade.PriceAfter(Count(upgrade), currency);

        bool IsSpared(UpgradeModel upgrade) => !isGoalSpared || purchase.IsSpared(With(besideGoal, upgrade));

        Dictionary<string, BigDouble> With(Dictionary<string, BigDouble> prices, UpgradeModel upgrade)
        {
            var sum = new Dictionary<string, BigDouble>(prices);
            foreach (var currency in upgrade.Price.Keys) sum[currency] = sum.GetValueOrDefault(currency) + PriceOf(upgrade, currency);
            return sum;
        }

        double PartOf(UpgradeModel upgrade) => upgrade.Price.Keys.Max(currency => PriceOf(upgrade, currency) == BigDouble.Zero ? 0 : // high levels cost no Caviar any more
            currencies.Get(currency).Amount - paid.GetValueOrDefault(currency) is var left && left > BigDouble.Zero ? (PriceOf(upgrade, currency) / left).ToDoubleUnsafe() : 2);
    }

    /// <summary>What counts elsewhere he buys row by row. Nobody knows what health is for before he has met somebody who fights back.</summary>
    bool IsOfUse(UpgradeModel upgrade) => purchase.IsOfUseHere(upgrade) && (upgrade.Def.heroUpgrade?.health is null || upgrade.Lvl > 0 || purchase.IsAdvised(upgrade) || units.AllValues.Any(static unit => unit is { FightsBack: true, WasCaught: true }));

    static bool IsPayable(UpgradeModel upgrade) => upgrade is { IsUnlocked: true, IsUnlockedLevelBased: true, IsHardUpgrade: false, Price.Count: > 0, UpgradeAvailability.Type: UpgradeAvailabilityType.Available };
}

public sealed class SeveralLevelsView : AutoView<ISeveralLevelsState>
{
    public ViewPanel prices = new();

    protected override AutoViewEventBinding[] Events => [this.Event("buy", () => State.Buy())];
}
