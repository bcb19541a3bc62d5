/*
 * Joins upgrade definitions with their saved data and answers questions about them by location,
 * construction and sub-category. The constructor sets up computed lists, groups and a level sum,
 * all drawn from Values, and the public members read from these. Initialize links each upgrade
 * back to this model and picks up the cap for rewarded videos. Lists are handed out as they are,
 * not copied, so callers must only read them.
 */
namespace Grellix.Domain;

/// <summary>All upgrades of the game.</summary>
public sealed class UpgradesModel : KeyedSingleInstanceModel<UpgradeDef, UpgradeData, UpgradeModel>
{
    const double SecondsPerDay = 24 * 60 * 60;

    /// <summary>
    /// Shared answer for keys without upgrades; adding to it would make upgrades appear under each
    /// unknown key.
    /// </summary>
    static readonly List<UpgradeModel> none = [];

    readonly GameData gameData;
    readonly ITimeService time;
    readonly Computed<List<UpgradeModel>> locationValues;
    readonly Computed<Dictionary<string, List<UpgradeModel>>> byConstruction, bySubcategory;
    readonly Computed<long> totalLevels;

    public UpgradesModel(Lifetime lifetime, Func<UpgradeDef, UpgradeData, UpgradeModel> factory, LookupCollection<UpgradeDef> defs, GameData gameData, ITimeService time)
        : base(lifetime, factory, defs, gameData.Upgrades.Lookup)
    {
        this.gameData = gameData;
        this.time = time;
        locationValues = new Computed<List<UpgradeModel>>(lifetime, () => Values.FindAll(upgrade => upgrade.Def.location == gameData.CurrentLocation.Value));
        byConstruction = new Computed<Dictionary<string, List<UpgradeModel>>>(lifetime, () => Group(upgrade => upgrade.Construction));
        bySubcategory = new Computed<Dictionary<string, List<UpgradeModel>>>(lifetime, GroupBySubcategory);
        // Counts present levels above the initial one: level 4 with initialLvl 1 gives 3. Max
        // keeps an upgrade that was reset to 0 from counting as -1. The cast to long makes the sum
        // run in 64 bits.
        totalLevels = new Computed<long>(lifetime, () => Values.Sum(upgrade => (long)Math.Max(0, upgrade.Lvl - upgrade.Def.initialLvl)));
    }

    public List<UpgradeModel> AllValues => Values;

    /// <summary>Those of the location where the player is.</summary>
    public List<UpgradeModel> LocationValues => locationValues.Value;

    /// <summary>Those of the home building.</summary>
    public List<UpgradeModel> MainUpgrades => GetUpgradesByConstruction(ConstructionModel.HomeKey);

    /// <summary>All levels that were ever gained.</summary>
    public long TotalLevels => totalLevels.Value;

    public bool HasAnyUpgrade => HasAnyUpgradeAt(ConstructionModel.HomeKey);

    public bool HasAnyUpgradeAt(string construction) => GetUpgradesByConstruction(construction).Exists(static upgrade => upgrade is { IsHardUpgrade: false, IsForSale: true });

    /// <summary>How many levels rewarded videos may pay for. One of the basic upgrades says it, the last one that does.</summary>
    public int RVCap { get; private set; }

    /// <summary>A day after the last of them, they count anew.</summary>
    public bool AreWatchedVideosOver => gameData.RVUpgradesWatchedCounter.Value > 0 && time.SecondsLeft(gameData.RVUpgradesLastUpdateTime.Value, SecondsPerDay) == 0;

    public override void Initialize()
    {
        // Set up ahead of base.Initialize. Each basic upgrade overwrites RVCap, which is harmless
        // as long as they agree, and UpgradesRule reports those that don't. Without a basic
        // upgrade it stays 0.
        ProcessEach(Lifetime, upgrade =>
        {
            upgrade.Upgrades = this;
            if (upgrade.IsBasic) RVCap = upgrade.Def.rvCap;
        });
        base.Initialize();
    }

    public List<UpgradeModel> GetUpgradesByConstruction(string construction) => byConstruction.Value.GetValueOrDefault(construction, none);

    public List<UpgradeModel> GetUpgradesBySubcategory(string subCategory) => bySubcategory.Value.GetValueOrDefault(subCategory, none);

    /// <summary>What is in "creature/health" is in "creature", too.</summary>
    Dictionary<string, List<UpgradeModel>> GroupBySubcategory()
    {
        Dictionary<string, List<UpgradeModel>> groups = [];
        // Cuts the path at its last slash until nothing is left: "a/b/c" files the upgrade under
        // "a/b/c", "a/b" and "a". Without a slash LastIndexOf gives -1, which Max turns into 0, so
        // the category becomes empty and the loop ends. A null sub-category joins no group.
        foreach (var upgrade in Values)
            for (var category = upgrade.SubCategory ?? ""; category.Length > 0; category = category[..Math.Max(category.LastIndexOf('/'), 0)])
            {
                if (!groups.TryGetValue(category, out var group)) groups[category] = group = [];
                group.Add(upgrade);
            }

        return groups;
    }

    /// <summary>
    /// Upgrades with a null or empty key are left out, as a dictionary takes no null key. Within a
    /// group they keep the order of Values.
    /// </summary>
    Dictionary<string, List<UpgradeModel>> Group(Func<UpgradeModel, string?> keyOf) =>
        Values.Where(upgrade => !string.IsNullOrEmpty(keyOf(upgrade))).GroupBy(keyOf).ToDictionary(group => group.Key!, group => group.ToList());
}

public sealed class UpgradesModule : KeyedModelModule<UpgradeDef, UpgradeData, UpgradeModel, UpgradesModel>;
