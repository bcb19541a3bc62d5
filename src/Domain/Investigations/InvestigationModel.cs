namespace Grellix.Domain;

/// <summary>Research that a construction runs: it consumes a currency all the time and turns it into levels of upgrades.</summary>
/// <remarks>
/// The cost of a level is counted from the very first one on, so what was spent in all tells the level. While research runs,
/// what it has consumed since its start is only reserved; it is paid when the run is banked.
/// </remarks>
public sealed class InvestigationModel : Model<InvestigationDef, InvestigationData>
{
    readonly UpgradesModel upgrades;
    readonly ConstructionsModel constructions;
    readonly Atom<BigDouble> currentProgress;
    readonly Computed<BigDouble> upgradePrice;
    readonly FormulaContext<BigDouble> levelContext = new();
    UpgradeModel? firstUpgradeModel;
    int level;

    public InvestigationModel(Lifetime lifetime, InvestigationDef def, InvestigationData data, UpgradesModel upgrades, ConstructionsModel constructions)
        : base(lifetime, def, data)
    {
        this.upgrades = upgrades;
        this.constructions = constructions;
        currentProgress = new Atom<BigDouble>(lifetime, BigDouble.Zero);
        upgradePrice = new Computed<BigDouble>(lifetime, () => HasCost ? GetCost(FirstUpgradeModel.Lvl + 1) - Data.TotalSpentResourcesAmount.Value : BigDouble.Zero);
        levelContext.RegisterVariable("n", () => level);
    }

    public string Key => Def.key;
    public string ConstructionKey => Def.constructionKey;
    public List<string> UpgradeKeys => Def.upgradeKeys;
    public string? Template => Def.template;
    public int RequiredLevel => Def.requiredConstructionLevel;
    public List<DropDef>? DropRewards => Def.dropRewards;
    public bool PinToHeader => Def.pinToHeader;
    public string VisualGroup => Def.visualGroup;
    public int VisualGroupOrder => Def.visualGroupOrder;

    public bool IsActive => Data.IsActive.Value;
    public bool IsWaiting => Data.IsWaiting.Value;
    public bool GoesFirst => Data.GoesFirst.Value;

    /// <summary>Of the present run. If there is none, the end of the last one.</summary>
    public GameTime StartTime => Data.StartTime.Value;
    public ConstructionModel ConstructionModel => constructions.Get(ConstructionKey);
    public IEnumerable<UpgradeModel> UpgradeModels => UpgradeKeys.Where(key => upgrades.TryGet(key, out _)).Select(upgrades.Get);

    /// <summary>Its level is the level of the research.</summary>
    public UpgradeModel FirstUpgradeModel => firstUpgradeModel ??= UpgradeModels.First();

    public bool IsLockedByConstructionLevel => ConstructionModel.Lvl < RequiredLevel;
    public bool HasCost => Def.cost is { IsValid: true };

    /// <summary>What the next level still needs.</summary>
    public BigDouble UpgradePrice => upgradePrice.Value;

    /// <summary>The currency that it consumes.</summary>
    public string UpgradePriceKey
    {
        get
        {
            foreach (var (currency, _) in FirstUpgradeModel.UpgradePrices) return currency; // asked for in each frame
            return FirstUpgradeModel.Price.Keys.First();
        }
    }

    /// <summary>Seconds for the next level, at so much a minute.</summary>
    public BigDouble Duration =>
        ConstructionModel.PrevInvestigationSpeed is var speed && speed == BigDouble.Zero ? BigDouble.Zero : UpgradePrice / speed * 60;

    /// <summary>The part of the next level that the present run has added. The simulation keeps it up to date.</summary>
    public BigDouble CurrentProgress { get => currentProgress.Value; set => currentProgress.Value = value; }

    /// <summary>The next level is reached at 1.</summary>
    public BigDouble TotalProgress => Data.CurrentProgress.Value + CurrentProgress;

    /// <summary>What the next level needed when the present run began.</summary>
    public BigDouble LeftAtStart => (1 - Data.CurrentProgress.Value) * UpgradePrice;

    /// <summary>It rests, and so much is enough for its next level.</summary>
    public bool CanBeginWith(BigDouble amount) => CouldRun && HasPlace && amount >= (1 - TotalProgress) * UpgradePrice;

    /// <summary>It could run if there were a place for it.</summary>
    public bool CanBeLinedUp => CouldRun && !IsWaiting && !HasPlace;

    bool CouldRun => !IsActive && !IsLockedByConstructionLevel && HasCost && FirstUpgradeModel.UpgradeAvailability.Type != UpgradeAvailabilityType.AtMaxLvl;

    bool HasPlace => ConstructionModel.ActiveInvestigationsCount < ConstructionModel.MaxActiveInvestigationsCount;

    public override void Initialize()
    {
        base.Initialize();
        FirstUpgradeModel.CurrLvlCtx.RegisterVariable($"{Key}_total_spent", () => Data.TotalSpentResourcesAmount.Value);
        FirstUpgradeModel.NextLvlCtx.RegisterVariable($"{Key}_total_spent", () => Data.TotalSpentResourcesAmount.Value + UpgradePrice);
        ConstructionModel.InvestigationKeys.Add(Key);
    }

    /// <summary>What it costs to come from nothing to a level.</summary>
    public BigDouble GetCost(int atLevel)
    {
        level = atLevel;
        return HasCost ? Def.cost.Calc(levelContext) : BigDouble.Zero;
    }

    /// <summary>The highest level that so much pays for.</summary>
    public int GetLevel(BigDouble spent)
    {
        var (reached, beyond) = (0, 1_000_000);
        while (reached < beyond - 1)
        {
            var middle = (reached + beyond) / 2;
            if (GetCost(middle) > spent) beyond = middle;
            else reached = middle;
        }

        return reached;
    }
}

/// <summary>All research.</summary>
public sealed class InvestigationsModel(
    Lifetime lifetime, Func<InvestigationDef, InvestigationData, InvestigationModel> factory, LookupCollection<InvestigationDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<InvestigationDef, InvestigationData, InvestigationModel>(lifetime, factory, defs, gameData.Investigations.Lookup)
{
    public List<InvestigationModel> AllValues => Values;

    /// <summary>Of all research together.</summary>
    public int Levels
    {
        get
        {
            var levels = 0;
            foreach (var research in Values) levels += research.FirstUpgradeModel.Lvl; // asked for in each frame
            return levels;
        }
    }

    /// <summary>What a research still takes until its next level, together with all that runs beside it.</summary>
    public BigDouble LeftToPay(InvestigationModel research)
    {
        var left = BigDouble.Zero;
        foreach (var one in Values)
            if (one == research || one is { IsActive: true, GoesFirst: false } && one.UpgradePriceKey == research.UpgradePriceKey) left += (1 - one.TotalProgress) * one.UpgradePrice;
        return left;
    }
}

public sealed class InvestigationsModule : KeyedModelModule<InvestigationDef, InvestigationData, InvestigationModel, InvestigationsModel>;
