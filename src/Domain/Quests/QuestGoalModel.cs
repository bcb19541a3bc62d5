namespace Grellix.Domain;

public enum GoalType
{
    Currency = 0,
    Quest = 1,
    ConstructionLevel = 2,
    BiomAdaptation = 3,
    UpgradeCategories = 4,
    LocationLevel = 5,
}

/// <summary>The goals of one quest. Progress counts what the creature carries, handing in doesn't.</summary>
public sealed class QuestGoalModel : Model<QuestDef, QuestData>
{
    readonly QuestsModel quests;
    readonly CurrenciesModel currencies;
    readonly HeroesModel heroes;
    readonly ConstructionsModel constructions;
    readonly BiomsModel bioms;
    readonly LocationsModel locations;
    readonly UpgradesModel upgrades;
    readonly AppSharedFormulaContext formulas;
    readonly Computed<List<GoalModel>> goals;
    readonly Computed<bool> hasEnoughWithCargo, canFinish;
    readonly Computed<int> goalsCompleted;
    readonly Computed<BigDouble> target, currentWithCargo, currentWithoutCargo;

    public QuestGoalModel(
        Lifetime lifetime, QuestDef def, QuestData data, QuestsModel quests, CurrenciesModel currencies, HeroesModel heroes, ConstructionsModel constructions,
        BiomsModel bioms, LocationsModel locations, UpgradesModel upgrades, AppSharedFormulaContext formulas) : base(lifetime, def, data)
    {
        this.quests = quests;
        this.currencies = currencies;
        this.heroes = heroes;
        this.constructions = constructions;
        this.bioms = bioms;
        this.locations = locations;
        this.upgrades = upgrades;
        this.formulas = formulas;

        List<GoalModel> all =
        [
            .. GoalsOf(GoalType.Currency, def.currencyGoal.Keys), .. GoalsOf(GoalType.Quest, def.questGoal), .. GoalsOf(GoalType.ConstructionLevel, def.constructionGoal.Keys),
            .. GoalsOf(GoalType.BiomAdaptation, def.biomGoal.Keys), .. GoalsOf(GoalType.UpgradeCategories, def.upgradeCategoryGoal.Keys),
            .. GoalsOf(GoalType.LocationLevel, def.locationLevelGoal.Keys),
        ];
        goals = new(lifetime, () => all.FindAll(IsThere));
        hasEnoughWithCargo = new(lifetime, () => Goals.TrueForAll(static goal => goal.HasEnoughWithCargo));
        canFinish = new(lifetime, () => !IsFinished && (Goals.Count > 0 || all.Count == 0) && Goals.TrueForAll(static goal => goal.HasEnoughWithoutCargo));
        goalsCompleted = new(lifetime, () => Goals.Count(static goal => goal.HasEnoughWithoutCargo));
        target = new(lifetime, () => Goals.Sum(static goal => goal.TargetAmount));
        currentWithCargo = new(lifetime, () => Goals.Select(static goal => BigDouble.Min(goal.CurrentAmountWithCargo, goal.TargetAmount)).Sum());
        currentWithoutCargo = new(lifetime, () => Goals.Select(static goal => BigDouble.Min(goal.CurrentAmountWithoutCargo, goal.TargetAmount)).Sum());
    }

    public string Key => Def.key;
    public QuestModel Model => quests.Get(Key);

    /// <summary>Those that can be worked on. What isn't there yet isn't asked for.</summary>
    public List<GoalModel> Goals => goals.Value;

    /// <summary>The one to work on, or the first one if all are reached.</summary>
    public GoalModel? NextGoal => Goals.Find(static goal => !goal.HasEnoughWithCargo) ?? Goals.FirstOrDefault();

    /// <summary>Nobody works on it, only on the quests that it is made of.</summary>
    public bool WaitsForOthers => NextGoal is { Type: GoalType.Quest, HasEnoughWithCargo: false };

    public int GoalsCount => Goals.Count;
    public int GoalsCompletedWithoutCargo => goalsCompleted.Value;
    public bool HasEnoughWithCargo => hasEnoughWithCargo.Value;

    /// <summary>It can be handed in now.</summary>
    public bool CanFinish => canFinish.Value;

    /// <summary>A tap is enough, wherever the player is: there is nothing to choose, and what was to be brought has arrived.</summary>
    public bool CanHandInAnywhere =>
        CanFinish && Model is { IsFinished: false, CanStart: true, AllowRv: false, IsMainQuestAtQuester: false, LiesAt: null } quest
        && (quest.IsStarted || quest.ConstructionStart == quest.ConstructionFinish);

    /// <summary>The list has a button that takes its reward, or two, if a film can pay more.</summary>
    public bool CanClaimInList => CanHandInAnywhere || (CanFinish && Model is { IsFinished: false, AllowRv: true, CanStart: true });

    public bool IsFinished => Data.QuestFinished.Value;

    /// <summary>What is taken when it is handed in. Of what is reached no more than he still has.</summary>
    public Dictionary<string, BigDouble> Price => Goals.Where(static goal => goal.Type == GoalType.Currency)
        .Select(goal => (goal.Key, Amount: goal.HasEnoughWithoutCargo ? BigDouble.Min(goal.TargetAmount, currencies.Get(goal.Key).Amount) : goal.TargetAmount))
        .Where(static price => price.Amount > BigDouble.Zero).ToDictionary(static price => price.Key, static price => price.Amount);

    /// <summary>What of it he could use for something else, too. So he has to know that he gives it.</summary>
    public Dictionary<string, BigDouble> Given => Price.Where(price => !currencies.Get(price.Key).IsQuestCategory).ToDictionary();

    // In these sums no goal counts for more than its target, or one could make up for another.
    public BigDouble GoalTargetAmount => target.Value;
    public BigDouble GoalCurrentAmountWithCargo => currentWithCargo.Value;
    public BigDouble GoalCurrentAmountWithoutCargo => currentWithoutCargo.Value;

    /// <summary>The share that is done, counting what is carried. Without a goal all is, once it is open.</summary>
    public float Progress => GoalTargetAmount > BigDouble.Zero ? (GoalCurrentAmountWithCargo / GoalTargetAmount).ToFloatUnsafe() : Model.CanStart ? 1 : 0;

    public GoalModel GetGoal(string goalKey) => Goals.Find(goal => goal.Key == goalKey) ?? throw new InvalidOperationException("Goal not exist");

    IEnumerable<GoalModel> GoalsOf(GoalType type, IEnumerable<string> keys) => keys.Select(key => new GoalModel(this, key, type));

    bool IsThere(GoalModel goal) => goal.Type switch
    {
        GoalType.Quest => quests.TryGet(goal.Key, out var quest) && quest.IsEnabled,
        GoalType.ConstructionLevel => constructions.TryGet(goal.Key, out var construction) && construction.IsActive,
        _ => true,
    };

    BigDouble AmountOf(GoalModel goal, bool withCargo) => goal.Type switch
    {
        GoalType.Currency when IsFinished => TargetOf(goal), // it was paid
        GoalType.Currency => CollectedOf(currencies.Get(goal.Key)) + (withCargo ? heroes.CarriedAnywhere(goal.Key) : BigDouble.Zero),
        GoalType.Quest => quests.TryGet(goal.Key, out var quest) && quest.IsFinished ? 1 : 0,
        GoalType.ConstructionLevel => constructions.Get(goal.Key).Lvl,
        GoalType.BiomAdaptation => bioms.Get(goal.Key).AdaptationPercent.RoundToIntUnsafe(),
        GoalType.UpgradeCategories => upgrades.GetUpgradesBySubcategory(goal.Key).Sum(static upgrade => upgrade.Lvl) + Def.levelsCountFrom.Sum(building => Math.Max(0, constructions.Get(building.Key).Lvl - building.Value)),
        GoalType.LocationLevel => locations.Get(goal.Key).CurrentLevel,
        _ => 0,
    };

    /// <summary>All that he ever had of it, so that no goal is lost with what is spent.</summary>
    static BigDouble CollectedOf(CurrencyModel currency) => BigDouble.Max(currency.Amount, currency.TotalCollected);

    int TargetOf(GoalModel goal) => goal.Type switch
    {
        GoalType.Currency => Multiply(Def.currencyGoal[goal.Key]),
        GoalType.Quest => 1,
        GoalType.ConstructionLevel => Def.constructionGoal[goal.Key],
        GoalType.BiomAdaptation => Def.biomGoal[goal.Key],
        GoalType.UpgradeCategories => Def.upgradeCategoryGoal[goal.Key],
        GoalType.LocationLevel => locations.Get(goal.Key).GetNewLevelForOldLevel(Def.locationLevelGoal[goal.Key]),
        _ => 0,
    };

    int Multiply(int amount) =>
        Def.goalMultiplierExpression is { } multiplier ? (int)Math.Round((double)(multiplier.Calc(formulas).ToFloatUnsafe() * amount), MidpointRounding.ToEven) : amount;

    /// <summary>One goal: something to own, to finish or to bring to a level.</summary>
    public sealed class GoalModel
    {
        readonly QuestGoalModel quest;
        readonly Computed<BigDouble> currentWithCargo, currentWithoutCargo;
        readonly Computed<int> target;

        internal GoalModel(QuestGoalModel quest, string key, GoalType type)
        {
            this.quest = quest;
            (Key, Type) = (key, type);
            currentWithCargo = new(quest.Lifetime, () => quest.AmountOf(this, withCargo: true));
            currentWithoutCargo = new(quest.Lifetime, () => quest.AmountOf(this, withCargo: false));
            target = new(quest.Lifetime, () => quest.TargetOf(this));
        }

        /// <summary>Of the currency, quest, construction, biome, upgrades' category or location.</summary>
        public string Key { get; }

        public string QuestKey => quest.Key;
        public GoalType Type { get; }
        public BigDouble CurrentAmountWithCargo => currentWithCargo.Value;
        public BigDouble CurrentAmountWithoutCargo => currentWithoutCargo.Value;
        public int TargetAmount => target.Value;
        public bool HasEnoughWithCargo => CurrentAmountWithCargo >= TargetAmount;
        public bool HasEnoughWithoutCargo => CurrentAmountWithoutCargo >= TargetAmount;
    }
}
