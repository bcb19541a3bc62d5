namespace Grellix.Domain;

/// <summary>One upgrade: how far it may go now, what the next level costs, and what it gives.</summary>
/// <remarks>The caps of its levels form tiers. Each level of its construction opens one more.</remarks>
public sealed class UpgradeModel : Model<UpgradeDef, UpgradeData>
{
    const double SecondsOfPromise = 1800;

    /// <summary>The basic upgrades of the creature. Formulas can read their prices.</summary>
    static readonly HashSet<string> basicKeys = ["Capacity", "HP", "Catching_Radius", "Catching_Speed", "Catching_Tentacles", "Move_Speed", "Group_Attack"];

    readonly AppSharedFormulaContext formulas;
    readonly HeroesModel heroes;
    readonly LocationsModel locations;
    readonly CurrenciesModel currencies;
    readonly ConstructionsModel constructions;
    readonly MinesModel mines;
    readonly ITimeService time;
    readonly GameData gameData;
    readonly Computed<(int Initial, int Max)> tierRange;
    readonly Computed<Dictionary<string, BigDouble>> upgradePrices;
    readonly Computed<UpgradeAvailability> upgradeAvailability;
    readonly Computed<BigDouble> currentBoostValue, upgradeDeltaValue;
    readonly Computed<bool> isUnlocked;
    BigDoubleBoostDef? boostInfo;
    (int Lvl, GameTime Since) promise = (-1, default);

    public UpgradeModel(
        Lifetime lifetime, UpgradeDef def, UpgradeData data, AppSharedFormulaContext formulas, HeroesModel heroes, LocationsModel locations, CurrenciesModel currencies,
        ConstructionsModel constructions, MinesModel mines, ITimeService time, GameData gameData) : base(lifetime, def, data)
    {
        this.formulas = formulas;
        this.heroes = heroes;
        this.locations = locations;
        this.currencies = currencies;
        this.constructions = constructions;
        this.mines = mines;
        this.time = time;
        this.gameData = gameData;
        CurrLvlCtx = new FormulaContext<BigDouble>(formulas, name => FindVariable(name, 0));
        NextLvlCtx = new FormulaContext<BigDouble>(formulas, name => FindVariable(name, 1));

        tierRange = new Computed<(int, int)>(lifetime, GetTierRange);
        upgradePrices = new Computed<Dictionary<string, BigDouble>>(lifetime, GetUpgradePrices);
        upgradeAvailability = new Computed<UpgradeAvailability>(lifetime, GetUpgradeAvailability);
        currentBoostValue = new Computed<BigDouble>(lifetime, () => (DefaultValue + BoostFormula.Calc(CurrLvlCtx)) * OutputMultiplier);
        upgradeDeltaValue = new Computed<BigDouble>(lifetime, () =>
            (BoostFormula.Calc(NextLvlCtx) - DecreaseNextValue - (BoostFormula.Calc(CurrLvlCtx) - DefaultValue)) * OutputMultiplier);
        isUnlocked = new Computed<bool>(lifetime, () => Def.activePredicate?.Calc(formulas) ?? true);

        if (IsBasic) formulas.RegisterVariable($"upgrade_cost_{Key}", () => UpgradePrices.GetValueOrDefault(CurrencyKeys.Money, BigDouble.Zero));
        if (HasConstruction) formulas.RegisterVariable($"upgrade_tier_not_capped_{Key}", () => LvlOnTier < MaxLvlOnTier ? 1 : 0);
    }

    /// <summary>The collection that the upgrade belongs to.</summary>
    internal UpgradesModel? Upgrades { get; set; }

    /// <summary>What its formulas read, "n" being the current level.</summary>
    public FormulaContext<BigDouble> CurrLvlCtx { get; }

    /// <summary>The same one level later.</summary>
    public FormulaContext<BigDouble> NextLvlCtx { get; }

    public string Key => Def.key;
    public bool IsBasic => IsBasicKey(Key);
    public string? SubCategory => Def.subCategory;
    public string? Construction => Def.construction;
    public string? MineKey => Def.mineKey;
    public string? MineCurrency => Def.mineCurrency;
    public string? HeroGroup => Def.heroGroup;
    public string? PrimaryCurrency => Def.primaryCurrency;
    public string Style => Def.style;
    public string BgStyle => Def.bgStyle;
    public string? ProbabilityKey => Def.probabilityKey;
    public string? VisualGroup => Def.visualGroup;
    public string? LevelingUnitKey => Def.levelingUnitKey;
    public string? UpgradeUi => Def.upgradeUi;
    public string? UpgradeMaxedUi => Def.upgradeMaxedUi;
    public string? UpgradeBlockedUi => Def.upgradeBlockedUi;
    public string UpgradeDisplayKey => Def.upgradeDisplayKey ?? Key;
    public List<DropDef> Drops => Def.drops;
    public Dictionary<string, FormulaBigDouble> Price => Def.price;
    public float DefaultValue => Def.defaultValue;
    public float DecreaseNextValue => Def.decreaseNextValue;
    public float UiMultiplier => Def.uiMultiplier;
    public bool IsTempBoost => Def.isTempBoost;
    public bool ResetOnPrestige => Def.resetOnPrestige;
    public bool HideInConstruction => Def.hideInConstruction;
    public bool IgnoreForConstructionUpgrade => Def.ignoreForConstructionUpgrade;
    public bool IsHardUpgrade => Price.ContainsKey(CurrencyKeys.HardCurrency);

    public bool HasConstruction => !string.IsNullOrEmpty(Construction);
    public ConstructionModel ConstructionModel => constructions.Get(Construction!);
    public int Lvl => Data.Lvl.Value;

    /// <summary>The level of its construction, though a tier is opened only by some of them. Early in a start one that is younger than the saved game isn't there yet.</summary>
    public int Tier => constructions.TryGet(Construction, out var construction) ? construction.Lvl : 0;

    public bool IsLockedByConstructionLevel => HasConstruction && Tier < Def.requiredConstructionLevel;

    /// <summary>It belongs to those whose levels its construction asks for.</summary>
    public bool CountsForConstruction => !IsLockedByConstructionLevel && !IgnoreForConstructionUpgrade && !IsHardUpgrade;

    public int TierInitialLvl => tierRange.Value.Initial;
    public int TierMaxLvl => tierRange.Value.Max;
    public int MaxLvlOnTier => TierMaxLvl - TierInitialLvl;
    public int LvlOnTier => Lvl - TierInitialLvl;

    /// <summary>For templates: of an old game that has more levels than there are today, no more than those.</summary>
    public int ShownLvl => Math.Min(LvlOnTier, MaxLvlOnTier);

    /// <summary>For templates: -1 if it has no end.</summary>
    public int ShownMaxLvl => MaxLvlOnTier is var most and < int.MaxValue ? most : -1;

    public int MinShowLvl => Def.showLevels.Count < 2 ? 0 : Def.showLevels[0];
    public int MaxShowLvl => Def.showLevels.Count < 2 ? int.MaxValue : Def.showLevels[1];
    public bool CanShow => !HasConstruction || (Tier >= MinShowLvl && Tier < MaxShowLvl);

    /// <summary>What the next level costs, by currency.</summary>
    public Dictionary<string, BigDouble> UpgradePrices => upgradePrices.Value;

    public UpgradeAvailability UpgradeAvailability => upgradeAvailability.Value;

    /// <summary>The player can buy a level now, and may be led to it. What no menu shows, or a giant raises, comes by other means.</summary>
    public bool IsForSale => UpgradeAvailability.Type == UpgradeAvailabilityType.Available && IsOffered;

    /// <summary>The same, whether he can pay for it or not.</summary>
    public bool IsOffered => !HideInConstruction && string.IsNullOrEmpty(LevelingUnitKey) && IsUnlocked && IsUnlockedLevelBased && UpgradeAvailability.IsOnSale && !WaitsForOthers;

    /// <summary>Another level would change nothing: no chance is more than always.</summary>
    public bool IsComplete => Def.heroUpgrade?.doubleResourceChance is not null && PlayerChange is { Now: var now } change && change.Parameter.IsChance() && now >= 1;

    /// <summary>There is something that it is good for.</summary>
    public bool IsUnlocked => isUnlocked.Value;
    public bool IsActive => IsUnlocked;

    /// <summary>The modifier that stands for the upgrade in the interface.</summary>
    public BigDoubleBoostDef BoostInfo => boostInfo ??= Def.GetPrimaryBoost();

    public FormulaBigDouble BoostFormula => BoostInfo.Formula ?? FormulaBigDouble.Zero;
    public bool BoostIsPercent => BoostInfo.IsPercentBoost || Def.hasPercentOutput || BoostInfo == Def.artefactPlanUpgrades?.additionalModifierPercent; // which is given in percent
    public BoostInfo BoostItemInfo => BoostInfos.Upgrade(Key, Def);
    public int OutputMultiplier => Def.hasPercentOutput ? 100 : 1;

    public BigDouble CurrentBoostValue => currentBoostValue.Value;

    /// <summary>What a level costs that comes so many levels after the next one.</summary>
    public BigDouble PriceAfter(int levels, string currency) => Price.TryGetValue(currency, out var price) ? price.Calc(ContextAfter(levels)) : BigDouble.Zero;

    /// <summary>What the next levels cost together.</summary>
    public Dictionary<string, BigDouble> SumOfPrices(int levels) =>
        UpgradePrices.ToDictionary(static price => price.Key, price => Enumerable.Range(0, levels).Aggregate(BigDouble.Zero, (sum, level) => sum + PriceAfter(level, price.Key)));

    /// <summary>What it gave so many levels ago.</summary>
    public BigDouble BoostValueBefore(int levels) => (DefaultValue + BoostFormula.Calc(ContextAfter(-levels))) * OutputMultiplier;

    /// <summary>What the next level makes of the creature that is steered, from whatever source that comes. None if it strengthens something else.</summary>
    public HeroChange? PlayerChange => PlayerChangeBetween(0, 1);

    /// <summary>What the next level makes of a helper. None if nobody whom it strengthens is there.</summary>
    public HeroChange? HelperChange => Def.heroKey is { } key ? ChangeOf(heroes.LocationHeroes.FirstOrDefault(hero => hero.IsBot && hero.Key == key), 0, 1) : null;

    /// <summary>The same for other levels, counted from the one that he has.</summary>
    public HeroChange? PlayerChangeBetween(int from, int to) => ChangeOf(heroes.LocationPlayerOrNone, from, to);

    /// <summary>What the next level makes of the pay for each catch, also if it is about something else as well. None: it leaves that as it is.</summary>
    public HeroChange? PayChange => ChangeOf(heroes.LocationPlayerOrNone, 0, 1, Def.heroUpgrade?.unitCost is null ? HeroParameter.BonusMoneyPercent : HeroParameter.UnitCostPercent);

    HeroChange? ChangeOf(HeroModel? hero, int from, int to, HeroParameter? only = null)
    {
        if (Def is not { heroUpgrade: { } group, boostTargetTags: null or { Count: 0 } } || hero is null) return null;
        if (Def.heroKey is { } key ? key != hero.Key : HeroGroup is not null && HeroGroup != hero.Group) return null;
        var boosts = group.GetAllBoostsValid();
        if ((only is null ? boosts.FirstOrDefault() : boosts.FirstOrDefault(boost => boost.parameter == only)) is not ({ Formula: { } formula } boost, var parameter)) return null;
        var payee = parameter == HeroParameter.BonusMoneyPercent ? heroes.Player : hero; // Coins are earned at home
        var value = payee.ShownValue(parameter);
        return new HeroChange(parameter, After(from), After(to)) { RestOfPay = payee.RestOfPay(parameter), IsForHome = parameter == HeroParameter.BonusMoneyPercent && (payee != hero || !string.IsNullOrEmpty(hero.BiomKey)) };

        BigDouble After(int levels) => levels == 0 ? value.Value : value.ValueAfter(boost.BoostType, formula.Calc(CurrLvlCtx), formula.Calc(ContextAfter(levels)));
    }

    /// <summary>What a larger load adds to the pay for each catch, now and one level later. None: it is about something else.</summary>
    public (BigDouble Now, BigDouble Next)? PayOfLoad => Def.heroUpgrade is { cargoCapacity: not null } load && (load.bonusMoney ?? load.unitCost) is { Formula: { } formula } pay
        ? (formula.Calc(CurrLvlCtx) * pay.Share, formula.Calc(NextLvlCtx) * pay.Share) : null;

    /// <summary>The same for whom a helper carries: that is what he feels of it. None: he carries, or it is about something else.</summary>
    public (BigDouble Now, BigDouble Next)? PayOfCarried => heroes.Carrier is not null ? PayOfLoad : null;

    /// <summary>What it adds to a night of the crabs, in minutes of the player's own income.</summary>
    public double NightMinutes => Def.nightMinutes?.Calc(CurrLvlCtx).ToDoubleUnsafe() ?? 0;

    /// <summary>The same one level later.</summary>
    public double NextNightMinutes => Def.nightMinutes?.Calc(NextLvlCtx).ToDoubleUnsafe() ?? 0;

    /// <summary>What the next level adds.</summary>
    public BigDouble UpgradeDeltaValue => upgradeDeltaValue.Value;

    /// <summary>The same as the player sees it: of a mine, all that it produces more.</summary>
    public BigDouble UpgradeDisplayDeltaValue => IsMineProductionUpgrade && mines.TryGet(MineKey, out var mine)
        ? GetMineDisplayNextValue(mine) - GetMineDisplayCurrentValue(mine)
        : UpgradeDeltaValue;

    /// <summary>The same in words: "+2", "+12.5%", or "−4%" if it lowers something.</summary>
    public string DisplayDeltaText
    {
        get
        {
            var (sign, amount) = (UpgradeDisplayDeltaValue < BigDouble.Zero ? "−" : "+", BigDouble.Abs(UpgradeDisplayDeltaValue));
            return BoostIsPercent ? string.Create(BigDouble.Culture, $"{sign}{amount.ToDoubleUnsafe():0.##}%") : $"{sign}{BigString.ToString(amount)}";
        }
    }

    public bool IsMineProductionUpgrade => !string.IsNullOrEmpty(MineKey) && Def.mineUpgrade is { } boosts && (boosts.capacity is not null || boosts.rate is not null);

    /// <summary>It may go by where he is, so a page asks when it opens.</summary>
    public BigDouble OrderInMenu => Def.orderInMenu?.Calc(formulas) ?? BigDouble.Zero;
    public HeroModel PlayerHero => heroes.LocationPlayer;

    /// <summary>Levels paid with rewarded videos have a pause between them, whichever upgrade it was.</summary>
    public bool IsOnCooldown => time.SecondsLeft(gameData.RVUpgradesLastUpdateTime.Value, Def.rvCooldown) > 0;

    public bool ShouldShowRV => MayHaveRV && Def.rvCondition?.Calc(formulas) == true;

    /// <summary>The player has seen that a rewarded video pays for this level. He may count on it for a while, though he has earned the price by now.</summary>
    public bool IsRVPromised => MayHaveRV && promise.Lvl == Lvl && time.SecondsLeft(promise.Since, SecondsOfPromise) > 0;

    public int UnlocksAtDisplayLevel =>
        locations.Current is { HasNewLevelSystem: true } location ? location.GetNewLevelForOldLevel(Def.unlocksAtLevel) : Def.unlocksAtLevel;

    public bool IsUnlockedLevelBased => locations.Current.CurrentLevel >= UnlocksAtDisplayLevel;

    public Func<int, BigDouble> IncomeFunc => HasBronzeCurves ? UpgradeCurves.BronzeIncome : UpgradeCurves.Income;
    public Func<int, BigDouble> PriceFunc => HasBronzeCurves ? UpgradeCurves.BronzePrice : UpgradeCurves.Price;
    bool HasBronzeCurves => Construction == "PolarMine_Bronze";

    /// <summary>Scales the price curve so that the levels of the tier together cost the maximum price of the mine.</summary>
    public BigDouble PriceKoef => MaxLvlOnTier <= 1 ? BigDouble.Zero : mines.Get(MineKey!).MaxPrice / GetPriceSum(MaxLvlOnTier - 1);

    /// <summary>Scales the income curve so that the last level of the tier gives the maximum income of the mine.</summary>
    public BigDouble IncomeKoef => MaxLvlOnTier <= 0 ? BigDouble.Zero : mines.Get(MineKey!).MaxIncome / IncomeFunc(MaxLvlOnTier);

    bool MayHaveRV => !IsOnCooldown && gameData.RVUpgradesWatchedCounter.Value < (Upgrades?.RVCap ?? 0);

    public void PromiseRV()
    {
        if (!IsRVPromised) promise = (Lvl, time.Now);
    }

    internal static bool IsBasicKey(string key) => basicKeys.Contains(key);

    public BigDouble GetMineDisplayCurrentValue(MineModel mine) =>
        Def.mineUpgrade?.capacity is not null ? mine.ProductionCapacity : mine.ProductionRate * mine.TimeDivider;

    public BigDouble GetMineDisplayNextValue(MineModel mine) => CurrentBoostValue == BigDouble.Zero
        ? UpgradeDeltaValue
        : GetMineDisplayCurrentValue(mine) * (CurrentBoostValue + UpgradeDeltaValue) / CurrentBoostValue;

    BigDouble GetPriceSum(int level)
    {
        if (!HasBronzeCurves) return UpgradeCurves.PriceSum(level);
        double n = level;
        return n * (n + 1) * (2 * n + 1) / 6 + n;
    }

    FormulaContext<BigDouble> ContextAfter(int levels) => levels switch { 0 => CurrLvlCtx, 1 => NextLvlCtx, _ => new(formulas, name => FindVariable(name, levels)) };

    // Made when a formula names them: most upgrades use two or three.
    Func<BigDouble>? FindVariable(string name, int step) => name switch
    {
        "n" => () => Lvl + step,
        "n_tier" => () => LvlOnTier + step,
        "tier" => () => Tier,
        "metal_price" => () => PriceFunc(Lvl + step),
        "metal_income" => () => IncomeFunc(Lvl + step),
        "metal_capacity" => () => IncomeFunc(Lvl + step + 1),
        "metal_price_coef" => () => PriceKoef,
        "metal_income_coef" => () => IncomeKoef,
        "hero_health" => () => PlayerHero.Health,
        "hero_damage" => () => PlayerHero.CatchingSpeed,
        "hero_speed" => () => PlayerHero.MovementSpeed,
        "hero_load" => () => PlayerHero.CargoSize,
        "hero_group_fishing" => () => PlayerHero.RodsGroup,
        _ => null,
    };

    (int, int) GetTierRange()
    {
        var caps = Def.maxLvl;
        if (!HasConstruction) return (0, caps.Count == 0 ? int.MaxValue : caps[^1]);
        if (IsLockedByConstructionLevel || !constructions.TryGet(Construction, out var construction)) return (0, 0);
        if (caps.Count == 0) return (0, int.MaxValue);
        if (caps.Count == 1) return (0, caps[0]);

        var opened = construction.Lvl - Def.requiredConstructionLevel + 1 - construction.Def.initialLvl;
        for (var tier = 0; tier < caps.Count; tier++)
        {
            if (Lvl >= caps[tier] && tier < opened) continue;
            var initial = tier == 0 ? 0 : caps[tier - 1];
            return (tier == caps.Count - 1 && initial == caps[tier] ? 0 : initial, caps[tier]);
        }

        return (0, int.MaxValue); // past its last cap an upgrade has no end
    }

    Dictionary<string, BigDouble> GetUpgradePrices()
    {
        var prices = new Dictionary<string, BigDouble>(Price.Count);
        foreach (var (currency, formula) in Price)
            if (formula.Calc(CurrLvlCtx) is var price && price != BigDouble.Zero)
                prices[currency] = price;
        return prices;
    }

    /// <summary>Without an end it would take what the others need: while the same building sells something else for the same currency, and there isn't enough for both, nobody is led to it. He can buy it all the same.</summary>
    public bool WaitsForOthers => Def.comesLast && AreOthersLeft();

    bool AreOthersLeft()
    {
        var others = Upgrades?.GetUpgradesByConstruction(Construction!).FindAll(static other => other is { Def.comesLast: false, HideInConstruction: false, IsUnlocked: true, IsUnlockedLevelBased: true }
            && other.UpgradeAvailability.Type is not (UpgradeAvailabilityType.Blocked or UpgradeAvailabilityType.AtMaxLvl)) ?? [];
        foreach (var (currency, price) in UpgradePrices)
        {
            var kept = BigDouble.Zero;
            foreach (var other in others) kept += other.UpgradePrices.GetValueOrDefault(currency, BigDouble.Zero);
            if (kept > BigDouble.Zero && !currencies.Get(currency).IsEnoughWithAutoCollect(price + kept)) return true;
        }

        return false;
    }

    UpgradeAvailability GetUpgradeAvailability()
    {
        if (IsLockedByConstructionLevel) return UpgradeAvailability.Blocked;
        if (LvlOnTier >= MaxLvlOnTier || IsComplete) return UpgradeAvailability.AtMaxLvl;
        foreach (var (currency, price) in UpgradePrices)
            if (!currencies.Get(currency).IsEnoughWithAutoCollect(price))
                return UpgradeAvailability.NoEnoughCurrency(currency);
        return UpgradeAvailability.Available;
    }
}
