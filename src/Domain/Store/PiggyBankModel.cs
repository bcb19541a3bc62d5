namespace Grellix.Domain;

/// <summary>A jar that fills by itself: a share of all that is earned of a currency goes in as well. Money opens it.</summary>
public sealed class PiggyBankModel(Lifetime lifetime, PiggyBankDef def, PiggyBankData data, AppSharedFormulaContext formulas, ITimeService time) : Model<PiggyBankDef, PiggyBankData>(lifetime, def, data)
{
    const string Explained = "explained";

    public string Key => Def.key;
    public string Category => Def.category;
    public string StoreItemKey => Def.storeItemKey;
    public string CurrencyInputKey => Def.currencyInputKey;
    public string CurrencyOutputKey => Def.currencyOutputKey;
    public string? NextPiggyBank => Def.nextPiggyBank;
    public int Capacity => Def.capacity;
    public BigDouble Milestone => Def.milestone;
    public float CurrencyExchangeRate => Def.currencyExchangeRate;
    public string? CustomButtonUi => Def.customButtonUi;
    public string? CustomInfoPopupUi => Def.infoPopupUi;
    public string? PopupUi => Def.popupUi;
    public DropDef? ExtraDropsIfCap => Def.extraDropsIfCap;

    /// <summary>Its time begins when its condition holds first, in place of a date.</summary>
    public bool IsContextual => !string.IsNullOrEmpty(Def.contextualEventKey);

    public GameTime DateTimeEndTime => Def.startDate.Add(TimeSpan.FromHours(Def.lifetime));

    public GameTime FinishDate => IsContextual ? Data.StartDate.Value.Add(TimeSpan.FromHours(Def.lifetime)) : DateTimeEndTime;

    public TimeSpan TimeBeforeEnd => FinishDate - time.Now;

    public int SecondsBeforeEnd => (int)Math.Clamp(TimeBeforeEnd.TotalSeconds, 0, int.MaxValue);

    /// <summary>With the parts of a piece, which nobody sees.</summary>
    public BigDouble CurrentCapacity => Data.CurrentCapacity.Value;

    /// <summary>What is shown and paid out. The rest stays in the jar.</summary>
    public BigDouble WholeCapacity => BigDouble.Floor(CurrentCapacity);

    public bool IsActive => Data.IsActive.Value;

    /// <summary>It has opened by itself since the game was started.</summary>
    public bool OpenAtTheBeginning { get; private set; }

    /// <summary>The page that is open has opened by itself.</summary>
    public bool AutoOpen { get; private set; }

    /// <summary>The player has seen what it is. So it never opens by itself again.</summary>
    public bool IsExplained => Data.FinishedDates.ContainsKey(Explained);

    public bool IsSegmentConditionMet => Def.userSegmentation?.Calc(formulas) != false;

    public bool IsTriggerConditionMet => Def.conditionPredicate?.Calc(formulas) != false;

    public bool CanBeStarted =>
        !IsActive && !Data.IsPurchased.Value && time.InPast(Def.startDate) && time.InFuture(DateTimeEndTime) && IsSegmentConditionMet && IsTriggerConditionMet;

    /// <summary>Such a jar comes once.</summary>
    public bool CanBeContextuallyStarted => IsContextual && !IsActive && !Data.IsExpired.Value && IsSegmentConditionMet && IsTriggerConditionMet;

    public bool IsExpired => TimeBeforeEnd.TotalSeconds < 1 || Data.IsPurchased.Value;

    public bool IsAnyAchievementReached => CurrentCapacity >= Milestone;

    public bool IsFull => CurrentCapacity >= Capacity;

    public void SetOpenAtTheBeginning(bool value) => OpenAtTheBeginning = value;

    public void SetAutoOpen(bool value) => AutoOpen = value;

    public void Start() => (Data.IsActive.Value, Data.StartDate.Value) = (true, time.Now);

    /// <param name="amount">What was earned. Only a share of it goes in.</param>
    public void AddCurrency(BigDouble amount) => Data.CurrentCapacity.Value = BigDouble.Min(CurrentCapacity + amount * CurrencyExchangeRate, Capacity);

    /// <summary>What falls in while the player pays stays there.</summary>
    public void Collect(BigDouble paid) => Data.CurrentCapacity.Value = BigDouble.Max(CurrentCapacity - paid, BigDouble.Zero);

    public void MarkAsExplained() => Data.FinishedDates.GetOrCreate(Explained, out _);
}

/// <summary>All jars.</summary>
public sealed class PiggyBanksModel : KeyedSingleInstanceModel<PiggyBankDef, PiggyBankData, PiggyBankModel>
{
    const string Additional = "Additional";

    static readonly string[] days = ["Event_Day_4", "Event_Day_3", "Event_Day_2", "Event_Day_1"];

    readonly Computed<List<PiggyBankModel>> active;

    public PiggyBanksModel(
        Lifetime lifetime, Func<PiggyBankDef, PiggyBankData, PiggyBankModel> factory, LookupCollection<PiggyBankDef> defs, GameData gameData, AppSharedFormulaContext formulas)
        : base(lifetime, factory, defs, gameData.PiggyBanks.Lookup)
    {
        active = new Computed<List<PiggyBankModel>>(lifetime, () => Values.FindAll(IsAvailable));
        formulas.RegisterVariable("Event_Day_Highest_Purchase", () => GetHighestEventDayPurchased(gameData));
    }

    public new List<PiggyBankModel> Values => base.Values;

    public static bool IsAvailable(PiggyBankModel model) => model.IsActive;

    /// <summary>The same list until one begins or ends: it is asked for in each frame.</summary>
    public List<PiggyBankModel> GetActivesPiggyBankModel() => active.Value;

    public void TriggerDateTime(string piggyBankKey)
    {
        if (TryFindBank(piggyBankKey) is { } bank) Trigger(bank);
    }

    public static void Trigger(PiggyBankModel model)
    {
        if (model.IsSegmentConditionMet && model.IsTriggerConditionMet) model.Start();
    }

    /// <summary>The last day of an event for which the player has bought its pack. 0 if none.</summary>
    public static int GetHighestEventDayPurchased(GameData gameData)
    {
        for (var i = 0; i < days.Length; i++)
            if (gameData.Purchases.Lookup.Keys().Any(key => IsOfDay(key, days[i]))) return days.Length - i;
        return 0;
    }

    /// <summary>For commands, which do nothing for a jar that the game doesn't know.</summary>
    internal PiggyBankModel? TryFindBank(string key)
    {
        if (TryGet(key, out var bank)) return bank;
        Log.Error($"Piggy Bank {key} can't be found");
        return null;
    }

    static bool IsOfDay(string purchase, string day) =>
        purchase == day || purchase.Contains($"{day}_", StringComparison.Ordinal) && !purchase.Contains(Additional, StringComparison.Ordinal);
}

public sealed class PiggyBankModule : KeyedModelModule<PiggyBankDef, PiggyBankData, PiggyBankModel, PiggyBanksModel>;
