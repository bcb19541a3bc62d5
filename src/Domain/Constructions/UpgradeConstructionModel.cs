namespace Grellix.Domain;

/// <summary>What the next level of a construction costs and asks for.</summary>
public sealed class UpgradeConstructionModel : Model<ConstructionDef, ConstructionData>
{
    readonly AppSharedFormulaContext formulas;
    readonly UpgradesModel upgrades;
    readonly ConstructionsModel constructions;
    readonly CurrenciesModel currencies;
    readonly ProgressUpgradesModel progressUpgrades;
    readonly ConstructionsProgressModel builds;
    readonly Computed<Dictionary<string, BigDouble>> upgradePrices, wholePrices, upgradeSubCategoryRequirements;
    readonly Computed<(int Levels, long Caps, int TierStarts)> counted;
    readonly Computed<UpgradeAvailability> upgradeAvailability;
    readonly Computed<bool> isNextLevelReward;

    public UpgradeConstructionModel(
        Lifetime lifetime, ConstructionDef def, ConstructionData data, AppSharedFormulaContext formulas, UpgradesModel upgrades, ConstructionsModel constructions,
        CurrenciesModel currencies, ProgressUpgradesModel progressUpgrades, ConstructionsProgressModel builds, UnitFarmsModel farms) : base(lifetime, def, data)
    {
        this.formulas = formulas;
        this.upgrades = upgrades;
        this.constructions = constructions;
        this.currencies = currencies;
        this.progressUpgrades = progressUpgrades;
        this.builds = builds;
        upgradePrices = new Computed<Dictionary<string, BigDouble>>(lifetime, () => OfNextLevel(Def.upgradePrice));
        wholePrices = new Computed<Dictionary<string, BigDouble>>(lifetime, () => farms.GetUnlockPrice(Key) is { Count: > 0 } farmPrice ? farmPrice : UpgradePrices);
        upgradeSubCategoryRequirements = new Computed<Dictionary<string, BigDouble>>(lifetime, () => OfNextLevel(Def.upgradeSubcategoriesRequirements));
        counted = new Computed<(int, long, int)>(lifetime, CountUpgrades);
        upgradeAvailability = new Computed<UpgradeAvailability>(lifetime, GetUpgradeAvailability);
        isNextLevelReward = new Computed<bool>(lifetime, () => Model.Lvl > 0 && progressUpgrades.Values.Exists(track => track.ConstructionKey == Key && track.NextLevel is not null));
    }

    public string Key => Def.key;
    public ConstructionModel Model => constructions.Get(Key);

    /// <summary>By currency.</summary>
    public Dictionary<string, BigDouble> UpgradePrices => upgradePrices.Value;

    /// <summary>The same, but what must be bought first counts: with a farm comes its building.</summary>
    public Dictionary<string, BigDouble> WholePrices => wholePrices.Value;

    /// <summary>Levels that the upgrades of a sub-category must have together.</summary>
    public Dictionary<string, BigDouble> UpgradeSubCategoryRequirements => upgradeSubCategoryRequirements.Value;

    /// <summary>Levels of all upgrades that count. Of an old game that has more than there are today, no more than those.</summary>
    public int CurrentUpgrades => counted.Value.Levels;

    /// <summary>Levels that they must have together: the caps of their tiers.</summary>
    public long TotalUpgrades => counted.Value.Caps;

    /// <summary>Levels that they can ever have together, also of those that something else opens later.</summary>
    public long AllUpgrades => upgrades.GetUpgradesByConstruction(Key)
        .Sum(static upgrade => upgrade is { IgnoreForConstructionUpgrade: false, IsHardUpgrade: false, Def.maxLvl: { Count: > 0 } caps } ? (long)caps[^1] : 0);

    public long TotalUpgradesRegardlessOfConstructionLevel => upgrades.GetUpgradesByConstruction(Key).Sum(upgrade => (long)upgrade.TierMaxLvl);
    public int UpgradesTierInitialLevel => counted.Value.TierStarts;
    public int CurrentUpgradesOnTier => CurrentUpgrades - UpgradesTierInitialLevel;
    public long TotalUpgradesOnTier => TotalUpgrades - UpgradesTierInitialLevel;
    public UpgradeAvailability UpgradeAvailability => upgradeAvailability.Value;

    /// <summary>He can buy its next level now. What running research has taken lies there until it ends, but can't be spent.</summary>
    public bool IsPayable
    {
        get
        {
            if (UpgradeAvailability.Type != UpgradeAvailabilityType.Available) return false;
            foreach (var (key, price) in WholePrices)
                if (!currencies.Get(key).IsEnoughWithAutoCollect(price)) return false;
            return true;
        }
    }

    /// <summary>He hasn't got what its next level costs, but with what he carries he has.</summary>
    public bool IsPaidWithLoadOf(HeroModel player)
    {
        if (!UpgradeAvailability.IsOnSale) return false;
        var isMissing = false;
        foreach (var (key, price) in WholePrices)
        {
            var owned = currencies.Get(key).Amount;
            if (owned + player.Carried(key) < price) return false;
            isMissing |= owned < price;
        }

        return isMissing;
    }

    /// <summary>Its next level is paid, and takes its time.</summary>
    public bool IsUnderWay => builds.TryGet(Key, out var build) && build is { IsStarted: true, IsFinished: false };

    /// <summary>Its next level can be bought, or is ready if it takes its time. What its track of rewards brings isn't sold.</summary>
    public bool HasLevelNotifier => IsUnderWay
        ? builds.Get(Key).CanBeFinished
        : IsPayable && !isNextLevelReward.Value;

    /// <summary>Its next level is sold, or comes with upgrades, and one of those can be paid.</summary>
    public bool CanGoOn => !isNextLevelReward.Value || upgrades.GetUpgradesByConstruction(Key).Exists(static upgrade => upgrade is { CountsForConstruction: true, IsForSale: true });

    /// <summary>One for each level that is left behind.</summary>
    public List<DropDef> DropRewards => Def.dropRewards;

    bool IsFullyUpgraded => UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl && CurrentUpgrades >= TotalUpgrades
        && progressUpgrades.Values.Find(track => track.ConstructionKey == Key)?.AllCollected != false;

    public override void Initialize()
    {
        base.Initialize();
        formulas.RegisterVariable($"fully_upgraded_{Key}", () => IsFullyUpgraded ? 1 : 0);
    }

    /// <summary>What its levels cost together, from so many after this one up to another.</summary>
    public BigDouble SumOfPrices(string currency, int skipped, int upTo)
    {
        var sum = BigDouble.Zero;
        if (!Def.upgradePrice.TryGetValue(currency, out var prices)) return sum;
        for (var level = Data.Lvl.Value + skipped; level < upTo; level++) sum += PriceOfReward(level, currency) ?? prices[level - Def.initialLvl];
        return sum;
    }

    /// <summary>What one buys in it until its track of rewards brings the level after this one. Null: that one is sold itself.</summary>
    BigDouble? PriceOfReward(int level, string currency)
    {
        if (level == Def.initialLvl || progressUpgrades.Values.Find(track => track.ConstructionKey == Key) is not { NextLevel: { } reward } track) return null;
        var bought = new Dictionary<UpgradeModel, int>();
        foreach (var row in upgrades.GetUpgradesByConstruction(Key))
            if (!row.IsHardUpgrade && row.Def.requiredConstructionLevel <= level) bought[row] = Model.Lvl > 0 ? 0 : DropRewards.OfType<UpgradeDropDef>().Where(gift => gift.key == row.Key).Sum(static gift => gift.levels);
        var sum = BigDouble.Zero;
        for (var left = (reward.progress - track.TargetAmount).ToDoubleUnsafe() - bought.Values.Sum(); left > 0 && bought.Count > 0; left--)
        {
            var next = bought.Keys.MinBy(row => row.PriceAfter(bought[row], currency))!;
            sum += next.PriceAfter(bought[next]++, currency);
        }

        return sum;
    }

    // The lists begin with the first level that can be bought.
    Dictionary<string, BigDouble> OfNextLevel(Dictionary<string, FormulaBigDoubleList> lists)
    {
        var index = Data.Lvl.Value - Def.initialLvl;
        var values = new Dictionary<string, BigDouble>(lists.Count);
        foreach (var (key, list) in lists)
            if (list[index] is var value && value != BigDouble.Zero)
                values[key] = value;
        return values;
    }

    (int, long, int) CountUpgrades()
    {
        var (levels, caps, tierStarts) = (0, 0L, 0);
        foreach (var upgrade in upgrades.GetUpgradesByConstruction(Key))
        {
            if (!upgrade.CountsForConstruction) continue;
            levels += Math.Min(upgrade.Lvl, upgrade.TierMaxLvl);
            tierStarts += upgrade.TierInitialLvl;
            if (upgrade.IsUnlocked) caps += upgrade.TierMaxLvl;
        }

        return (levels, caps, tierStarts);
    }

    UpgradeAvailability GetUpgradeAvailability()
    {
        var construction = Model;
        if (!construction.CanBuild) return UpgradeAvailability.Blocked;
        if (construction.AtMaxLvl) return UpgradeAvailability.AtMaxLvl;
        if (!construction.IgnoreUpgradesOnUpgrade && CurrentUpgrades < TotalUpgrades) return UpgradeAvailability.Blocked;
        if (FindMissing() is { } missing) return UpgradeAvailability.NoEnoughCurrency(missing);

        foreach (var (subCategory, required) in UpgradeSubCategoryRequirements)
        {
            var upgradesOfCategory = upgrades.GetUpgradesBySubcategory(subCategory);
            if (upgradesOfCategory.Count == 0) return UpgradeAvailability.Blocked;
            if (upgradesOfCategory.Sum(upgrade => (long)upgrade.Lvl) < required) return UpgradeAvailability.NoEnoughUpgrades(subCategory);
        }

        return UpgradeAvailability.Available;
    }

    /// <summary>What automatic mines hold is collected before it is paid.</summary>
    string? FindMissing()
    {
        foreach (var (key, price) in WholePrices)
            if (currencies.Get(key) is var currency && !currency.IsEnough(price) && !currency.IsEnoughWithAutoCollect(price))
                return key;
        return null;
    }
}

/// <summary>The same constructions as <see cref="ConstructionsModel"/>, as something to level up.</summary>
public sealed class UpgradeConstructionsModel(
    Lifetime lifetime, Func<ConstructionDef, ConstructionData, UpgradeConstructionModel> factory, LookupCollection<ConstructionDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<ConstructionDef, ConstructionData, UpgradeConstructionModel>(lifetime, factory, defs, gameData.Constructions.Lookup)
{
    public new List<UpgradeConstructionModel> Values => base.Values;

    /// <summary>Whether the next level of a building waits for the player.</summary>
    public bool HasLevelNotifier(string key) => TryGet(key, out var building) && building.HasLevelNotifier;
}

public sealed class UpgradeConstructionModule : KeyedModelModule<ConstructionDef, ConstructionData, UpgradeConstructionModel, UpgradeConstructionsModel>;
