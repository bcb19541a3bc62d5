namespace Grellix.Game;

/// <summary>A row of a menu that is about one upgrade.</summary>
public interface IUpgradeRow
{
    string UpgradeKey { get; }
}

/// <summary>What each such row tells its template.</summary>
public interface IUpgradeRowState : IViewState
{
    string UpgradeKey { get; }

    int Lvl { get; }

    /// <summary>-1 if it has no end.</summary>
    int MaxLvl { get; }

    int RequiredTier { get; }

    bool IsPercentUpgrade { get; }

    bool IsUnlocked { get; }

    BigDouble CurrentValue { get; }

    BigDouble NextValue { get; }
}

public static class UpgradeRows
{
    /// <summary>Of a level that makes others better.</summary>
    const double UsualGain = 0.05;

    /// <summary>Each row has its place, where the hand finds it again. What is finished comes last.</summary>
    public static List<UpgradeModel> InOrder(this IEnumerable<UpgradeModel> upgrades)
    {
        using (Reactive.Untracked())
            return [.. upgrades.OrderBy(static upgrade => upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl).ThenBy(static upgrade => upgrade.OrderInMenu)];
    }

    /// <summary>What to buy next of all that a building sells: what the line at the top asks for, else what makes him the most better for its part of his purse. First comes what he can pay, then what helps to earn.</summary>
    public static string? FindBest(this UpgradesModel upgrades, string building, GuidanceModel guidance, CurrenciesModel currencies)
    {
        var rows = upgrades.GetUpgradesByConstruction(building).FindAll(static row => row is { HideInConstruction: false, IsHardUpgrade: false, LevelingUnitKey: null or "", IsUnlocked: true, IsUnlockedLevelBased: true, UpgradePrices.Count: > 0 }
            && row.UpgradeAvailability.Type is UpgradeAvailabilityType.Available or UpgradeAvailabilityType.NoEnoughCurrency);
        var wanted = guidance.Own?.About;
        return rows.Exists(row => row.Key == wanted) ? wanted : rows.MaxBy(row => (row.IsForSale, Investments.HelpsToEarn(row.Def.heroUpgrade), GainOf(row) / PartOf(row)))?.Key;

        double PartOf(UpgradeModel row) => row.UpgradePrices.Max(price => (price.Value / BigDouble.Max(currencies.Get(price.Key).Amount, 1)).ToDoubleUnsafe());
    }

    static double GainOf(UpgradeModel row) => row.PayOfCarried is var (now, next) ? (next - now).ToDoubleUnsafe() : row.PlayerChange is { } change ? GainTexts.ShareOf(change).ToDoubleUnsafe() : UsualGain;
}

public abstract class UpgradeRowState<TWidget>(UpgradesModel upgrades) : ViewState<TWidget>, IUpgradeRowState where TWidget : Widget, IUpgradeRow
{
    public UpgradeModel Model => upgrades.Get(Widget.UpgradeKey);

    public string UpgradeKey => Widget.UpgradeKey;

    public virtual int Lvl => Model.ShownLvl;

    public int MaxLvl => Model.ShownMaxLvl;

    public int RequiredTier => Model.Def.requiredConstructionLevel;

    public bool IsPercentUpgrade => Model.BoostIsPercent;

    public bool IsUnlocked => Model.IsUnlocked;

    public virtual BigDouble CurrentValue => Model.CurrentBoostValue;

    public virtual BigDouble NextValue => Model.CurrentBoostValue + Model.UpgradeDeltaValue;
}
