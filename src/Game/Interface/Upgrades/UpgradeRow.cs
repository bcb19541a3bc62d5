using System.Globalization;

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
    /// <summary>A longer time would only put him off: what it brings says more.</summary>
    const double ShortTime = 5;

    /// <summary>"Pays back in 4 min", and never in less than one. What helps only while the game is closed says how long that takes. Empty: nobody knows, or it takes more than one.</summary>
    public static string SayPaysBack(this Gains gains, NightWork night, UpgradeModel upgrade) =>
        NightWork.IsRaisedBy(upgrade) ? night.SecondsToPayBack(upgrade) is { } seconds ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("UPGRADE_PAYS_BACK_NIGHT"), StepWording.TimeOf(seconds)) : ""
        : gains.MinutesToPayBack(upgrade) is <= ShortTime and var minutes ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("UPGRADE_PAYS_BACK"), StepWording.TimeOf(Math.Max(minutes, 1) * 60)) : "";

    /// <summary>One level, if he can pay it.</summary>
    public static void Buy(this World world, UpgradeModel upgrade)
    {
        if (upgrade.UpgradeAvailability.Type != UpgradeAvailabilityType.Available) return;
        world.PublishNextFrame(new SpendCurrenciesOnUpgradeEvent(upgrade.Construction ?? upgrade.Key, upgrade.Key, upgrade.UpgradePrices));
        world.Execute(new UpgradeCommand(upgrade.Key, upgrade.Construction ?? "", false));
    }

    /// <summary>Each row has its place, where the hand finds it again. What is finished comes last, but not before the next start: else another row would stand where he has just bought something.</summary>
    public static List<UpgradeModel> InOrder(this IEnumerable<UpgradeModel> upgrades, HashSet<string> sold)
    {
        using (Reactive.Untracked())
        {
            List<UpgradeModel> rows = [.. upgrades.OrderBy(upgrade => IsFinished(upgrade) && !sold.Contains(upgrade.UpgradeDisplayKey)).ThenBy(static upgrade => upgrade.OrderInMenu)];
            sold.UnionWith(rows.Where(static upgrade => !IsFinished(upgrade)).Select(static upgrade => upgrade.UpgradeDisplayKey));
            return rows;
        }

        static bool IsFinished(UpgradeModel upgrade) => upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl;
    }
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
