namespace Grellix.Domain;

/// <summary>A gate that the player opens for a while. It doesn't close on him.</summary>
public sealed class GateTimerModel : Model<GateTimerDef, GateTimerData>
{
    /// <summary>So much longer it stays open for whoever stands in it.</summary>
    internal const float PatienceSeconds = 5;

    readonly AppSharedFormulaContext formulas;
    readonly CurrenciesModel currencies;
    readonly QuestGoalsModel quests;
    readonly GameData gameData;
    readonly Computed<double> timer;
    readonly Computed<bool> canUnlock;

    public GateTimerModel(
        Lifetime lifetime, GateTimerDef def, GateTimerData data, AppSharedFormulaContext formulas, CurrenciesModel currencies, QuestGoalsModel quests, GameData gameData,
        ITimeService time) : base(lifetime, def, data)
    {
        this.formulas = formulas;
        this.currencies = currencies;
        this.quests = quests;
        this.gameData = gameData;
        Predicate = new FormulaPredicate(def.conditionExpression);
        timer = new Computed<double>(lifetime, () => Math.Max(0, time.SecondsUntil(Data.CloseDate.Value, Math.Max(BaseTimer, PatienceSeconds))));
        canUnlock = new Computed<bool>(lifetime, () => CanPay && HasRequiredLevel && QuestCompleted);
    }

    public string Key => Def.key;
    public float BaseTimer => Def.timer;

    /// <summary>Once open, it stays so.</summary>
    public bool IsInfinity => BaseTimer == 0;

    public float Radius => Def.radius;
    public string Condition => Def.conditionExpression;
    public FormulaPredicate Predicate { get; }
    public string? QuestKey => Def.questKey;
    public string WorldUiTemplate => Def.worldUiTemplate;
    public Dictionary<string, BigDouble> Cost => Def.cost;

    /// <summary>Paid for.</summary>
    public bool IsUnlocked => Data.IsUnlocked.Value;

    public bool IsOpened => Data.IsOpened.Value;

    /// <summary>Seconds until it closes.</summary>
    public double Timer => timer.Value;

    public bool HasRequiredLevel => Predicate.Calc(formulas);

    /// <summary>The quest is finished or could be finished now.</summary>
    public bool QuestCompleted
    {
        get
        {
            if (string.IsNullOrEmpty(QuestKey) || gameData.IsQuestCompleted(QuestKey)) return true;
            return quests.TryGet(QuestKey, out var quest) && quest.CanFinish;
        }
    }

    public bool CanUnlock => canUnlock.Value;

    public bool CanPay => currencies.CanPay(Cost);
}
