/*
 * Turns a construction's definition and saved data into live values. The constructor fills a
 * formula context and wraps the definition's formulas in computed fields, which the properties
 * below read. Initialize then registers the base boosts, so the investigation speed, the
 * investigation count and the prestige reward depend on it having run. Nothing here writes the
 * saved level or counts; the only state that changes here is the last used investigation speed.
 * The two names put into the shared formula context let formulas elsewhere ask for this
 * construction's level.
 */
using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;

namespace Grellix.Domain;

/// <summary>One construction: its place, its level, the mines and farms that it hosts, its investigations and its prestige.</summary>
public sealed partial class ConstructionModel : Model<ConstructionDef, ConstructionData>
{
    [KeysOf(typeof(ConstructionDef))] public const string HomeKey = "upgrades";

    /// <summary>It raises what the home pays.</summary>
    public const string MarketKey = "black_market";

    readonly MinesModel mines;
    readonly AppSharedFormulaContext formulas;
    readonly BiomsModel bioms;
    readonly GamePropertiesModel properties;
    readonly CurrenciesModel currencies;
    /// <summary>
    /// Adds to the shared context the names that mean this very construction, such as "n" for its
    /// level. A formula that needs them must be calculated with this context and not with the
    /// shared one.
    /// </summary>
    readonly FormulaContext<BigDouble> currLvlCtx;
    readonly Computed<bool> isActive, hasUpgradeUI, showUpgradesProgress, hasAnyActiveMine;
    readonly Computed<List<string>> hostedMines, hostedFarms;
    readonly Computed<float> visualScale;
    readonly Computed<BigDouble> rollPrice, minAmountForPrestige;
    readonly Computed<Dictionary<string, BigDouble>> prestigePrice;
    /// <summary>
    /// Kept in memory and not in the saved data, so after each start it is zero again until
    /// RecalculateInvestigationSpeed runs.
    /// </summary>
    readonly Atom<BigDouble> prevInvestigationSpeed;

    public ConstructionModel(
        Lifetime lifetime, ConstructionDef def, ConstructionData data, MinesModel mines, UnitFarmsModel farms, AppSharedFormulaContext formulas, BiomsModel bioms,
        CurrenciesModel currencies, GamePropertiesModel properties) : base(lifetime, def, data)
    {
        this.mines = mines;
        this.formulas = formulas;
        this.bioms = bioms;
        this.properties = properties;
        this.currencies = currencies;
        Boosts = new BoostCollection<ConstructionParameter>(lifetime);
        prevInvestigationSpeed = new Atom<BigDouble>(lifetime, default);

        currLvlCtx = new FormulaContext<BigDouble>(formulas);
        // The variables are functions, read when a formula is calculated, so a formula sees the
        // level of that time and not the one at construction.
        currLvlCtx.RegisterVariable("n", () => Lvl);
        currLvlCtx.RegisterVariable("has_any_active_mine_in_construction", () => HasAnyActiveMine ? 1 : 0);
        currLvlCtx.RegisterVariable("roll_count", () => Data.RollCount.Value.Value);
        // The name is made from the biom's key, so "x" gives "x_Ratio". The biom itself is looked
        // up only when a formula asks for the ratio.
        if (Biom is not null) currLvlCtx.RegisterVariable($"{Biom}_Ratio", () => BiomModel!.AdaptationRatio);
        // These go into the shared context under the construction's own key: "upgrades" at level 3
        // gives upgrades_Built = 1 and upgrades_Level = 3. NeededConstruction searches for the
        // same two endings, so they have to change together.
        formulas.RegisterVariable($"{Key}_Built", () => Lvl > 0 ? 1 : 0);
        formulas.RegisterVariable($"{Key}_Level", () => Lvl);

        // A missing condition counts as fulfilled, here and in the two below. This one may use
        // "n", while the other two are calculated with the shared context.
        isActive = new Computed<bool>(lifetime, () => Def.activePredicate?.Calc(currLvlCtx) ?? true);
        hasUpgradeUI = new Computed<bool>(lifetime, () => Def.upgradeExpression?.Calc(formulas) ?? true);
        showUpgradesProgress = new Computed<bool>(lifetime, () => Def.showProgressCondition?.Calc(formulas) ?? true);
        hostedMines = new Computed<List<string>>(lifetime, () => [.. mines.GetByConstruction(Key).Select(mine => mine.Key)]);
        hostedFarms = new Computed<List<string>>(lifetime, () => [.. farms.Values.Where(farm => farm.Def.constructionKey == Key).Select(farm => farm.Key)]);
        hasAnyActiveMine = new Computed<bool>(lifetime, () => mines.GetByConstruction(Key).Any(mine => mine.IsActive));
        // The fixed scale of the definition counts only where there is no expression.
        visualScale = new Computed<float>(lifetime, () => Def.scaleExpression?.Calc(currLvlCtx).ToFloatUnsafe() ?? Def.visualScale);
        // Only the first entry of the price table counts. RollCurrency takes the first key of the
        // same table, so price and currency belong together; an empty table gives zero and "".
        rollPrice = new Computed<BigDouble>(lifetime, () => Def.rollPrice.Values.FirstOrDefault()?.Calc(currLvlCtx) ?? BigDouble.Zero);
        minAmountForPrestige = new Computed<BigDouble>(lifetime, () => Def.minAmountForPrestige?.Calc(currLvlCtx) ?? BigDouble.Zero);
        prestigePrice = new Computed<Dictionary<string, BigDouble>>(lifetime, () =>
        {
            // Needs a prestige currency, so HasPrestige has to be checked before PrestigePrice is
            // read.
            var currency = currencies.Get(PrestigeCurrency!);
            // With a minimum of 100, a collected 250 costs 250, and a collected 40 still costs
            // 100.
            return new() { [currency.Key] = BigDouble.Max(MinAmountForPrestige, currency.CollectedBeforeReset) };
        });
    }

    public BoostCollection<ConstructionParameter> Boosts { get; }

    public string Key => Def.key;
    public string Location => Def.location;
    public ConstructionCategory Category => Def.category;
    public FeatureType FeatureType => Def.featureType;

    /// <summary>The construction that takes deliveries for this one.</summary>
    public string SaleConstructionKey => string.IsNullOrEmpty(Def.saleConstructionKey) ? Key : Def.saleConstructionKey;

    /// <summary>
    /// True for the home itself and for each construction that sends its deliveries there.
    /// </summary>
    public bool IsHomeBuilding => Key == HomeKey || SaleConstructionKey == HomeKey;
    public string? OpenConstruction => Def.openConstruction;
    public string? Biom => Def.biomKey;
    public BiomModel? BiomModel => Biom is null ? null : bioms.Get(Biom);
    public Vector3 Pos => new(Def.posX, 0, Def.posZ);
    public float Radius => Def.radius;
    public float VisualScale => visualScale.Value;
    public string Template => Def.template;
    public string? WorldUiTemplate => Def.worldUiTemplate;
    public string? WorldUIKey => Def.worldUiKey;
    public string? HeaderUiKey => Def.headerUiKey;
    public List<string> AdditionalWorldUIKeys => Def.additionalWorldUIKeys;
    public string? SpawnUnitZoneZoneKey => Def.spawnUnitZoneKey;
    public int RequiredComputerLevel => Def.requiredComputerLevel;
    public DropDef? DropOnPCAssemble => Def.dropOnPCAssemble;
    public bool IgnoreUpgradesOnUpgrade => Def.ignoreUpgradesOnUpgrade;
    public bool HasWorldPointer => Def.hasWorldPointer;

    public int Lvl => Data.Lvl.Value;

    /// <summary>Its next level is also paid with what he carries.</summary>
    public bool TakesLoad => Def.takesLoad && Lvl == 0;

    public int PrestigeCount => Data.PrestigeCount.Value;
    public int ActiveInvestigationsCount => Data.ActiveInvestigationsCount.Value;
    public int MaxLvl => Def.maxLvl;
    /// <summary>
    /// With a first level of 1 and a maximum of 5, level 0 leads to 1, level 2 to 3, and level 5
    /// stays at 5. Math.Clamp throws if the first level is above the maximum.
    /// </summary>
    public int NextLvl => Math.Clamp(Lvl + 1, Def.initialLvl, MaxLvl);
    /// <summary>
    /// A saved level above the maximum counts as the maximum too.
    /// </summary>
    public bool AtMaxLvl => Lvl >= MaxLvl;

    /// <summary>There are levels to buy at all.</summary>
    public bool CanBeUpgraded => Def.initialLvl < MaxLvl;

    public bool IsActive => isActive.Value;
    /// <summary>
    /// Calculated anew at each read, with the shared context, so the condition names constructions
    /// by key, as in "upgrades_Level &gt;= 3".
    /// </summary>
    public bool CanBuild => Def.buildCondition?.Calc(formulas) ?? true;

    /// <summary>The construction that its <c>build_condition</c> asks for, if it asks for one.</summary>
    public string? NeededConstruction => NeededLevel().Match(Def.buildCondition?.Expression ?? "") is { Success: true } needed ? needed.Groups[1].Value : null;

    public bool HasUpgradeUI => hasUpgradeUI.Value;
    public bool ShowUpgradesProgress => showUpgradesProgress.Value;

    /// <summary>Keys of the mines that it hosts.</summary>
    public List<string> Mines => hostedMines.Value;

    /// <summary>Keys of the unit farms that it hosts.</summary>
    public List<string> Farms => hostedFarms.Value;

    public bool HasAnyActiveMine => hasAnyActiveMine.Value;

    /// <summary>What the next roll of the computer costs, in <see cref="RollCurrency"/>.</summary>
    public BigDouble RollPrice => rollPrice.Value;

    public string RollCurrency => Def.rollPrice.Keys.FirstOrDefault() ?? "";

    /// <summary>
    /// One of the two formulas is enough.
    /// </summary>
    public bool HasInvestigation => Def.activeInvestigationCount is not null || Def.investigationSpeed is not null;

    /// <summary>
    /// The construction's own boosts are multiplied by the game-wide property, so a change of
    /// either makes ShouldRecalculateInvestigationSpeed true.
    /// </summary>
    public BigDouble InvestigationSpeed =>
        Boosts.GetValue(ConstructionParameter.InvestigationSpeed) * properties.Get(GameProperties.Floats.InvestigationSpeed);

    public BigDouble MaxActiveInvestigationsCount => Boosts.GetValue(ConstructionParameter.InvestigationCount);

    /// <summary>The speed by which the running investigations were last timed. At the start it is none.</summary>
    public BigDouble PrevInvestigationSpeed
    {
        get => prevInvestigationSpeed.Value;
        set
        {
            if (prevInvestigationSpeed.Value != value) prevInvestigationSpeed.Value = value;
        }
    }

    /// <summary>The investigations add themselves.</summary>
    public List<string> InvestigationKeys { get; } = [];

    public bool HasPrestige => !string.IsNullOrEmpty(PrestigeCurrency);
    public string? PrestigeCurrency => Def.prestigeCurrency;
    public string? PrestigeRewardCurrency => Def.prestigeRewardCurrency;
    public BigDouble MinAmountForPrestige => minAmountForPrestige.Value;
    public BigDouble PrestigeRewardAmount => Boosts.GetValue(ConstructionParameter.PrestigeReward);
    /// <summary>
    /// HasPrestige comes first because the currency can't be looked up without a key.
    /// </summary>
    public bool CanUsePrestige => HasPrestige && currencies.Get(PrestigeCurrency!).IsEnoughCollectedBeforeReset(MinAmountForPrestige);

    /// <summary>Prestige takes all that was collected, and never less than the minimum.</summary>
    public Dictionary<string, BigDouble> PrestigePrice => prestigePrice.Value;

    public bool HasFocusScale => !string.IsNullOrEmpty(Def.focusScale);

    /// <summary>
    /// "1.5;2;1" gives (1.5, 2, 1). Fewer than three parts, or no text at all, give a scale of one,
    /// and parts after the third are ignored. A part that is no number throws.
    /// </summary>
    public Vector3 FocusScale
    {
        get
        {
            var parts = Def.focusScale?.Split(';') ?? [];
            return parts.Length < 3 ? Vector3.One : new Vector3(Parse(parts[0]), Parse(parts[1]), Parse(parts[2]));

            // The invariant culture reads "1.5" alike on devices whose language writes a decimal
            // comma.
            static float Parse(string part) => float.Parse(part, CultureInfo.InvariantCulture);
        }
    }

    public override void Initialize()
    {
        base.Initialize();
        // Both base values are calculated right here, so what their formulas refer to must be
        // ready by now.
        RegisterBase(ConstructionParameter.InvestigationSpeed, Def.investigationSpeed);
        RegisterBase(ConstructionParameter.InvestigationCount, Def.activeInvestigationCount);

        // What was collected decides about the reward, so it has to be worked out when it is asked for.
        if (Def.prestigeRewardAmount is { } reward)
            Boosts.RegisterBoost(Lifetime, ConstructionParameter.PrestigeReward, new BigDoubleBoostDef { additive = reward }, currLvlCtx, BoostInfos.Initial);
    }

    /// <summary>
    /// Stays true until RecalculateInvestigationSpeed stores the new speed. Whoever needs the old
    /// speed to convert remaining time has to read it before that call.
    /// </summary>
    public bool ShouldRecalculateInvestigationSpeed() => PrevInvestigationSpeed != InvestigationSpeed;

    public void RecalculateInvestigationSpeed() => PrevInvestigationSpeed = InvestigationSpeed;

    // It keeps the value of this start, whatever level the construction reaches.
    void RegisterBase(ConstructionParameter parameter, FormulaBigDouble? formula)
    {
        if (formula is not null) Boosts.RegisterAdditiveValue(Lifetime, parameter, formula.Calc(currLvlCtx), BoostInfos.Initial);
    }

    /// <summary>
    /// Match takes the first name in the condition, so a second needed construction isn't seen. The
    /// group may hold underscores: "black_market_Level" yields "black_market".
    /// </summary>
    [GeneratedRegex(@"\b(\w+)_(?:Level|Built)\b")]
    private static partial Regex NeededLevel();
}
