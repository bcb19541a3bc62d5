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
    /// <summary>So many are seen at once.</summary>
    const int InSight = 4;

    /// <summary>Each row has its place, where the hand finds it again. What is finished comes last. Only the best one comes first if one would have to look for it.</summary>
    public static List<UpgradeModel> InOrder(this IEnumerable<UpgradeModel> upgrades, Func<string?> findBest)
    {
        using (Reactive.Untracked())
        {
            var rows = upgrades.OrderBy(static upgrade => upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl).ThenBy(static upgrade => upgrade.OrderInMenu).ToList();
            var best = findBest();
            if (rows.FindIndex(row => row.Key == best) is >= InSight and var hidden)
            {
                rows.Insert(0, rows[hidden]);
                rows.RemoveAt(hidden + 1);
            }

            return rows;
        }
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
