namespace Grellix.Domain;

/// <summary>One task of a day.</summary>
public sealed class DailyMissionTasksModel : Model<DailyMissionTasksDef, DailyMissionTasksData>
{
    readonly LocationsModel locations;
    readonly ConstructionsModel constructions;
    readonly Computed<bool> isReached;

    public DailyMissionTasksModel(
        Lifetime lifetime, DailyMissionTasksDef def, DailyMissionTasksData data, DailyMissionsModels programmes, ConstructionsModel constructions, LocationsModel locations)
        : base(lifetime, def, data)
    {
        this.locations = locations;
        this.constructions = constructions;
        ConstructionKeys = def.constructionKey.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        isReached = new(lifetime, () => def.taskGoal switch
        {
            TaskGoal.DAILY_LOGIN => programmes.TryGet(out var programme) && programme.CurrentSavedDayIndex == DayIndex,
            TaskGoal.EVOLVE_ZENTHAR => Array.Exists(ConstructionKeys, key => constructions.TryGet(key, out var building) && building.Lvl >= def.goalLvlToMatch),
            TaskGoal.LEVEL_UP => locations.Main.Level >= def.goalLvlToMatch,
            _ => false,
        });
    }

    public string Key => Def.key;
    public string[] ConstructionKeys { get; }
    public TaskGoal TaskGoal => Def.taskGoal;
    public int DayIndex => Data.DayIndex.Value;
    public int Id => Data.Id.Value;
    public int Goal => Math.Max(Math.Max((int)Def.taskGoalValue, Data.EarnedGoal.Value), 1);
    public int CurrentGoalAmount => Math.Clamp(Data.CurrentGoalAmount.Value, 0, Goal);
    public bool IsGoalAchieved => Data.IsGoalAchieved.Value;
    public bool IsClaimed => Data.IsClaimed.Value;
    public bool IsReadyToBeClaimed => IsGoalAchieved && !IsClaimed;

    /// <summary>What the player has, not what he does, fulfils it now.</summary>
    public bool IsReached => isReached.Value;

    /// <summary>The level that it asks for, as the player counts it. Where the creature grows that is its size in per cent.</summary>
    public int ShownGoalLevel => TaskGoal == TaskGoal.LEVEL_UP && locations.Main.HasNewLevelSystem ? locations.Main.GetNewLevelForOldLevel(Def.goalLvlToMatch)
        : ConstructionKeys is [var key] && constructions.TryGet(key, out var building) && building.Def.SizeAt(Def.goalLvlToMatch) is { } size ? size.RoundToIntUnsafe() : Def.goalLvlToMatch;

    /// <summary>What the claim pays at once. It fills the bar.</summary>
    public CurrencyDropDef Stamps => (CurrencyDropDef)Def.drops[0];

    /// <summary>Purchases count ahead of their day, since nobody makes them twice.</summary>
    public bool CountsEarly => TaskGoal is TaskGoal.IAP or TaskGoal.BUY_CARGO_BOT or TaskGoal.BUY_CATCHER_BOT or TaskGoal.BUY_SHOP_UPGRADE or TaskGoal.UPGRADE_BOT;
}

/// <summary>The tasks of the running programme, in the order of their table.</summary>
public sealed class DailyMissionTasksModels : KeyedSingleInstanceModel<DailyMissionTasksDef, DailyMissionTasksData, DailyMissionTasksModel>
{
    const int MostToEarn = 1_000_000_000;

    readonly LookupCollection<DailyMissionTasksDef> defs;
    readonly DailyMissionsModels programmes;
    readonly CurrenciesModel currencies;
    readonly AppSharedFormulaContext formulas;
    readonly Computed<List<DailyMissionTasksModel>> all, open, reached;
    readonly Computed<DailyMissionTasksModel?> unclaimed;

    public DailyMissionTasksModels(
        Lifetime lifetime, Func<DailyMissionTasksDef, DailyMissionTasksData, DailyMissionTasksModel> factory, LookupCollection<DailyMissionTasksDef> defs, GameData gameData,
        DailyMissionsModels programmes, CurrenciesModel currencies, AppSharedFormulaContext formulas)
        : base(lifetime, factory, defs, gameData.DailyMissionTasksData.Lookup)
    {
        (this.defs, this.programmes, this.currencies, this.formulas) = (defs, programmes, currencies, formulas);
        all = new(lifetime, () => programmes.TryGet(out var programme) ? GetTasks(programme) : []);
        open = new(lifetime, () => all.Value.FindAll(task => !task.IsGoalAchieved && (task.CountsEarly || IsUnlocked(task))));
        reached = new(lifetime, () => open.Value.FindAll(static task => task.IsReached));
        unclaimed = new(lifetime, () => all.Value.Find(task => task.IsReadyToBeClaimed && IsUnlocked(task)));
    }

    public List<DailyMissionTasksModel> GetAllDailies() => all.Value;

    /// <summary>What is done now counts for these.</summary>
    public List<DailyMissionTasksModel> Open => open.Value;

    /// <summary>Those of them that are fulfilled without anything being done.</summary>
    public List<DailyMissionTasksModel> Reached => reached.Value;

    /// <summary>The first whose reward can be taken.</summary>
    public DailyMissionTasksModel? Unclaimed => unclaimed.Value;

    public bool HasUnclaimedTasks => Unclaimed is not null;

    /// <summary>All that the programme's tasks pay.</summary>
    public BigDouble TotalStamps => all.Value.Aggregate(BigDouble.Zero, static (sum, task) => sum + task.Stamps.amount!.Value);

    /// <summary>What fills the bar, nothing without a programme.</summary>
    public CurrencyModel? StampCurrency => all.Value is [var first, ..] && currencies.TryGet(first.Stamps.currency, out var currency) ? currency : null;

    /// <summary>The bar, from 0 to 1.</summary>
    /// <param name="seen">Without the Stamps that still fly.</param>
    public float GetProgress(bool seen = false)
    {
        if (StampCurrency is not { } stamps || TotalStamps is var total && total <= BigDouble.Zero) return 0;
        return Math.Clamp(((seen ? stamps.AmountWithDelayedVisualization : stamps.Amount) / total).ToFloatUnsafe(), 0, 1);
    }

    public bool IsReady(DailyMissionsModel programme, int milestone, bool seen = false) =>
        !programme.GetIsMilestoneDataRewardedById(milestone) && GetProgress(seen) >= programme.GetMilestoneProgressNeeded(milestone) - 0.0001f;

    public bool HasReadyChest(bool seen = false)
    {
        if (!programmes.TryGet(out var programme)) return false;
        for (var chest = 1; chest < programme.TotalMilestones; chest++)
            if (IsReady(programme, chest, seen)) return true;
        return false;
    }

    public bool IsUnlocked(DailyMissionTasksModel task) => programmes.TryGet(out var programme) && programme.IsUnlockedByDayIndex(task.DayIndex);

    /// <summary>Whoever earns more is asked for more. It stays from the task's own day on.</summary>
    public void SetGoalByIncome(DailyMissionTasksModel task) =>
        task.Data.EarnedGoal.Value = currencies.TryGet(task.Def.currencyKey, out var wanted) ? (int)Math.Min(wanted.EarnedLately.ToDoubleUnsafe() * task.Def.taskGoalMinutes, MostToEarn) : 0;

    /// <summary>There is still a chest that Stamps open. The first one in the table is never shown.</summary>
    public bool HasClosedChest => programmes.TryGet(out var programme) && Enumerable.Range(1, Math.Max(0, programme.TotalMilestones - 1)).Any(chest => !programme.GetIsMilestoneDataRewardedById(chest));

    /// <summary>It pays something for which he has a use.</summary>
    public bool IsWorthIt(DailyMissionTasksModel task) => task.Def.drops.Count > 1 || HasClosedChest;

    public bool IsOfToday(DailyMissionTasksModel task) => programmes.TryGet(out var programme) && programme.CurrentSavedDayIndex == task.DayIndex;

    public List<DailyMissionTasksModel> GetDailyMissionTasksPerDay(int day) => GetAllDailies().FindAll(task => task.DayIndex == day);

    /// <summary>Those of a programme, also of one that hasn't begun.</summary>
    public List<DailyMissionTasksModel> GetTasks(DailyMissionsModel programme) =>
        [.. defs.Items.Where(def => programme.DailyMissionTasksKeys.Contains(def.connectorKey)).Select(def => TryGet(def.key, out var task) ? task : null).OfType<DailyMissionTasksModel>()];

    public override void Initialize()
    {
        base.Initialize();
        foreach (var def in defs.Items) formulas.RegisterVariable($"{def.key}_claimed", () => TryGet(def.key, out var task) && task.IsClaimed ? 1 : 0);
    }
}

public sealed class DailyMissionsModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
        module.ProvidesKeyedModel<DailyMissionsDef, DailyMissionsData, DailyMissionsModel, DailyMissionsModels>();
        module.ProvidesKeyedModel<DailyMissionTasksDef, DailyMissionTasksData, DailyMissionTasksModel, DailyMissionTasksModels>();
    }

    public override async Task Install(Resolver resolver)
    {
        await resolver.RegisterKeyedModel<DailyMissionsDef, DailyMissionsData, DailyMissionsModel, DailyMissionsModels>();
        await resolver.RegisterKeyedModel<DailyMissionTasksDef, DailyMissionTasksData, DailyMissionTasksModel, DailyMissionTasksModels>();
    }
}
