namespace Grellix.Domain;

/// <summary>One task of the ranks. It has no date, and pays Laurels.</summary>
public sealed class AscendModel : Model<AscendDef, AscendData>
{
    readonly Computed<bool> hasCondition;
    readonly Computed<BigDouble> reached;
    readonly Atom<bool> isAnimating = new(false);

    public AscendModel(
        Lifetime lifetime, AscendDef def, AscendData data, AppSharedFormulaContext formulas, ConstructionsModel constructions, UpgradeConstructionsModel upgrades, QuestsModel quests)
        : base(lifetime, def, data)
    {
        TaskKeys = string.IsNullOrEmpty(def.TaskKey) ? [] : def.TaskKey.Split(',');
        hasCondition = new(lifetime, () => def.conditionExpression?.Calc(formulas) ?? true);
        reached = new(lifetime, () => def.TaskType switch
        {
            AscendTaskType.FullyUpgrade => Greatest(key => upgrades.TryGet(key, out var building) ? building.CurrentUpgrades : 0),
            AscendTaskType.LevelUpConstruction => Greatest(key => constructions.TryGet(key, out var building) ? building.Lvl : 0),
            AscendTaskType.CompleteQuest => TaskKeys.Count(key => quests.TryGet(key, out var quest) && quest.IsFinished),
            _ => 0,
        });

        int Greatest(Func<string, int> value) => TaskKeys.Select(value).DefaultIfEmpty().Max();
    }

    public string Key => Def.Key;
    public string[] TaskKeys { get; }
    public bool IsClaimed => Data.Claimed.Value;
    public BigDouble Progress => Data.Progress.Value;
    public bool IsCompleted => Progress >= Def.TaskTarget;
    public bool HasCondition => hasCondition.Value;
    public bool CanClaim => IsCompleted && !IsClaimed;

    /// <summary>What the player has already, whenever he got it. 0 for tasks that count what he does.</summary>
    public BigDouble Reached => BigDouble.Min(reached.Value, Def.TaskTarget);

    /// <summary>Its Laurels are flying, so it is still shown.</summary>
    public bool IsAnimating
    {
        get => isAnimating.Value;
        set => isAnimating.Value = value;
    }

    public string AnalyticsMisssionName => $"ASC_{Def.Tier}_{Def.TaskType}{(Def.TaskTarget >= 2 ? $"_{Def.TaskTarget}" : "")}{(TaskKeys.Length > 0 ? $"_{Def.TaskKey}" : "")}";
}

/// <summary>All tasks of the ranks, in the order of their table.</summary>
public sealed class AscendsModel : KeyedSingleInstanceModel<AscendDef, AscendData, AscendModel>
{
    const int LevelByDefault = 5;

    readonly LookupCollection<AscendDef> defs;
    readonly GameData gameData;
    readonly AppSharedFormulaContext formulas;
    readonly Computed<List<AscendModel>> all, open, active, behind;
    readonly Computed<bool> canClaim;
    FirebaseVariable<int>? minLevel;

    public AscendsModel(
        Lifetime lifetime, Func<AscendDef, AscendData, AscendModel> factory, LookupCollection<AscendDef> defs, GameData gameData, AscendTiersModel tiers, AppSharedFormulaContext formulas)
        : base(lifetime, factory, defs, gameData.Ascend.Lookup)
    {
        (this.defs, this.gameData, this.formulas) = (defs, gameData, formulas);
        all = new(lifetime, () => [.. defs.Items.Select(def => TryGet(def.Key, out var task) ? task : null).OfType<AscendModel>()]);
        open = new(lifetime, () => tiers.Completed ? [] : all.Value.FindAll(task => !task.IsClaimed && task.HasCondition && task.Def.Tier <= tiers.CurrentTier));
        active = new(lifetime, () => all.Value.FindAll(task => task.IsAnimating || open.Value.Contains(task)));
        behind = new(lifetime, () => AscendUnlocked ? open.Value.FindAll(static task => task.Progress < task.Reached) : []);
        canClaim = new(lifetime, () => AscendUnlocked && open.Value.Exists(static task => task.CanClaim));
    }

    /// <summary>The level at which ranks begin, by the old count.</summary>
    public int MinLevel => minLevel ??= new("ascend_min_level", LevelByDefault);

    public bool AscendUnlocked => gameData.AscendUnlocked.Value;
    public List<AscendModel> AllValues => all.Value;

    /// <summary>What is done now counts for these. Behind the highest rank Laurels buy nothing, so there are none.</summary>
    public List<AscendModel> Open => open.Value;

    /// <summary>Those that the player sees.</summary>
    public List<AscendModel> GetAllActiveTasks => active.Value;

    /// <summary>Those that don't know yet what the player has.</summary>
    public List<AscendModel> Behind => behind.Value;

    public bool CanClaim => canClaim.Value;
    public int ClaimedCount => all.Value.Count(static task => task.IsClaimed);

    public int GetAscendIndex(AscendModel task) => all.Value.IndexOf(task);

    public override void Initialize()
    {
        base.Initialize();
        foreach (var def in defs.Items) formulas.RegisterVariable($"{def.Key}_claimed", () => TryGet(def.Key, out var task) && task.IsClaimed ? 1 : 0);
    }
}

/// <summary>One of the three rewards on the way to the next rank.</summary>
public sealed class AscendTierModel(Lifetime lifetime, AscendTierDef def, AscendTierData data) : Model<AscendTierDef, AscendTierData>(lifetime, def, data)
{
    public bool IsClaimed => Data.Claimed.Value;
    public int Tier => Def.Tier;
    public int PointsRequired => Def.PointsRequired;

    /// <summary>What was paid in this session. Until then its amounts may still depend on the income.</summary>
    public Drop[]? Paid { get; set; }

    /// <summary>What it pays, or has paid.</summary>
    public List<OfferSlot> GetRewards(CurrenciesModel currencies) => Paid is { } paid
        ? [.. paid.Select(static drop => new OfferSlot(true, drop.BigDoubleAmount, drop.ItemKey))]
        : [.. Def.drops.OfType<CurrencyDropDef>().Select(def => new OfferSlot(true, currencies.CalculateAmount(def, inRange: true), def.currency))];
}

/// <summary>The rank, and what leads to the next one.</summary>
public sealed class AscendTiersModel : KeyedSingleInstanceModel<AscendTierDef, AscendTierData, AscendTierModel>
{
    readonly CurrenciesModel currencies;
    readonly Computed<List<AscendTierModel>> all, current, claimable;
    readonly Computed<int> currentTier;

    public AscendTiersModel(
        Lifetime lifetime, Func<AscendTierDef, AscendTierData, AscendTierModel> factory, LookupCollection<AscendTierDef> defs, GameData gameData, CurrenciesModel currencies)
        : base(lifetime, factory, defs, gameData.AscendTier.Lookup)
    {
        this.currencies = currencies;
        all = new(lifetime, () => [.. defs.Items.OrderBy(static def => def.PointsRequired).Select(def => TryGet(def.Key, out var row) ? row : null).OfType<AscendTierModel>()]);
        currentTier = new(lifetime, () => all.Value.Find(static row => !row.IsClaimed)?.Tier ?? (all.Value.Count > 0 ? all.Value[^1].Tier + 1 : 1));
        current = new(lifetime, () => all.Value.FindAll(row => row.Tier == CurrentTier));
        claimable = new(lifetime, () => gameData.AscendUnlocked.Value ? all.Value.FindAll(row => !row.IsClaimed && SeenLaurels >= row.PointsRequired) : []);
    }

    public CurrencyModel AscendCurrencyModel => currencies.Get(CurrencyKeys.AscendCurrency);

    /// <summary>Without those that still fly.</summary>
    public BigDouble SeenLaurels => AscendCurrencyModel.AmountWithDelayedVisualization;

    /// <summary>The lowest rank whose rewards aren't all paid.</summary>
    public int CurrentTier => currentTier.Value;

    /// <summary>There is no further rank.</summary>
    public bool Completed => current.Value.Count == 0;

    public int MilestoneNumber => all.Value.Count(static row => row.IsClaimed);
    public List<AscendTierModel> AllValues => all.Value;
    public List<AscendTierModel> GetAllCurrentTiers => current.Value;

    /// <summary>Reached, and not yet paid.</summary>
    public List<AscendTierModel> Claimable => claimable.Value;

    public string CurrentMedalImageKey => CoreConstants.Ascend.RANK_PREFIX + CurrentTier;
    public string CurrentProfileImageKey => CoreConstants.Ascend.PROFILE_PREFIX + CurrentTier;
    public string NextMedalImageKey => CoreConstants.Ascend.RANK_PREFIX + (CurrentTier + 1);

    public bool IsLastTierModel(AscendTierModel row) => all.Value.FindLast(other => other.Tier == row.Tier) == row;

    /// <summary>The last rank-up that was paid.</summary>
    public AscendTierModel? GetLastAscendClaimed() => all.Value.FindLast(row => row.IsClaimed && IsLastTierModel(row));

    /// <summary>The Laurels with which a rank begins.</summary>
    public int GetRequiredCurrencyForTier(int tier) => all.Value.FindLast(row => row.Tier < tier)?.PointsRequired ?? 0;
}

public sealed class AscendModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
        module.ProvidesKeyedModel<AscendTierDef, AscendTierData, AscendTierModel, AscendTiersModel>();
        module.ProvidesKeyedModel<AscendDef, AscendData, AscendModel, AscendsModel>();
    }

    public override async Task Install(Resolver resolver)
    {
        await resolver.RegisterKeyedModel<AscendTierDef, AscendTierData, AscendTierModel, AscendTiersModel>();
        await resolver.RegisterKeyedModel<AscendDef, AscendData, AscendModel, AscendsModel>();
    }
}
