namespace Grellix.Domain;

/// <summary>An offer that begins when something happens in play, and is there for a while. What its type adds stands in the other files of this class.</summary>
public sealed partial class ContextualOfferModel : Model<ContextualOfferDef, ContextualOfferData>
{
    readonly AppSharedFormulaContext formulas;
    readonly LocationsModel locations;
    readonly StoreItemsModel storeItems;
    readonly TimedEventsModel events;
    readonly CurrenciesModel currencies;
    readonly UpgradesModel upgrades;
    readonly GamePropertiesModel properties;
    readonly ITimeService time;
    readonly UdPurchasesRepo purchased;
    readonly Atom<bool> shouldPopUp;
    readonly Computed<int> secondsBeforeEnd, secondsToNextDay;
    readonly Computed<List<RollingOfferModel>> rollingOfferModels;
    readonly Computed<List<MoreSamePriceOfferModel>> moreSamePriceOfferModels;
    readonly Computed<List<DiscoOfferModel>> discoOfferModels;

    public ContextualOfferModel(
        Lifetime lifetime, ContextualOfferDef def, ContextualOfferData data, AppSharedFormulaContext formulas, LocationsModel locations, StoreItemsModel storeItems, TimedEventsModel events,
        CurrenciesModel currencies, UpgradesModel upgrades, GamePropertiesModel properties, ITimeService time, UdPurchasesRepo purchased, RollingOffersModel rollingOffers,
        MoreSamePriceOffersModel moreSamePriceOffers, DiscoOffersModel discoOffers) : base(lifetime, def, data)
    {
        this.formulas = formulas;
        this.locations = locations;
        this.storeItems = storeItems;
        this.events = events;
        this.currencies = currencies;
        this.upgrades = upgrades;
        this.properties = properties;
        this.time = time;
        this.purchased = purchased;
        shouldPopUp = new Atom<bool>(lifetime, false);
        secondsBeforeEnd = new Computed<int>(lifetime, () => (int)Math.Clamp(TimeBeforeEnd.TotalSeconds, 0, int.MaxValue));
        secondsToNextDay = new Computed<int>(lifetime, DayBasedTimeRemainingUntilNextClaim);
        rollingOfferModels = new Computed<List<RollingOfferModel>>(lifetime, () => rollingOffers.Values.FindAll(one => one.Linker == Linker));
        moreSamePriceOfferModels = new Computed<List<MoreSamePriceOfferModel>>(lifetime, () => moreSamePriceOffers.Values.FindAll(one => one.Linker == Linker));
        discoOfferModels = new Computed<List<DiscoOfferModel>>(lifetime, () => discoOffers.Values.FindAll(one => one.Linker == Linker));
    }

    public string Key => Def.key;
    public TriggerCategory TriggerPoint => Def.triggerPoint;
    public ContextualOfferType Type => Def.type;
    public ContextualOfferPlacement Placement => Def.placement;
    public string? Group => Def.group;
    public string? Linker => Def.linker;
    public string? ItemTemplate => Def.itemTemplate;
    public string? ButtonTemplate => Def.buttonTemplate;
    public string? PopupTemplate => Def.popupTemplate;
    public string? StoreHeaderTemplate => Def.storeHeaderTemplate;
    public bool HasStoreHeader => StoreHeaderTemplate is not null;
    public int StoreHeaderPage => Def.storeHeaderPage;
    public string? StoreCategoryOnOpen => Def.storeCategoryOnOpen;
    public string? FocusConstructionOnClose => Def.focusConstructionOnClose;
    public string? FocusMessage => Def.focusMessage;
    public string? DiscountTagAmount => Def.discountTagAmount;
    public BigDouble OldDropAmount => Def.oldDropAmount ?? BigDouble.Zero;
    public bool PopupOnStart => Def.showOnSessionStart;
    public bool Repeatable => Def.repeatable;
    public float DurationHours => Def.durationHours;
    public string? KilledByUnit => Def.killedByUnit;
    public string? PopupKey => Def.popupKey;
    public string? QuestKey => Def.questKey;
    public float ExpNeeded => Def.expNeeded;
    public GameTime StartTimeFromDef => Def.startTime ?? default;
    public bool IsSale => Type == ContextualOfferType.Sale;
    public bool IsDateTimeOffer => TriggerPoint == TriggerCategory.DateTime;
    public bool IsContextualEvent => !string.IsNullOrEmpty(Def.contextualEventKey);

    public bool IsActive => Data.IsActive.Value;
    public bool IsExpired => Data.IsExpired.Value;
    public GameTime StartTime => Data.StartTime.Value;

    /// <summary>The level of the home island when it began last. 0: it never did.</summary>
    public int StartLevel => Data.StartLevel.Value;

    /// <summary>It wants to open its page by itself. Forgotten when the game closes.</summary>
    public bool ShouldPopUp { get => shouldPopUp.Value; set => shouldPopUp.Value = value; }

    /// <summary>The player looks at it. Meanwhile it doesn't end.</summary>
    public bool IsPageOpen { get; set; }

    public string StoreItemKey => Def.storeItemKey;
    public StoreItemModel StoreItem => storeItems.Get(StoreItemKey);
    public List<string> AdditionalStoreItemIds => Def.additionalStoreItems;
    public List<StoreItemModel> AdditionalStoreItems => AdditionalStoreItemIds.ConvertAll(storeItems.Get);

    /// <summary>Its cards, in the order of their table.</summary>
    public List<RollingOfferModel> RollingOfferModels => rollingOfferModels.Value;

    /// <summary>Its steps, in their order.</summary>
    public List<MoreSamePriceOfferModel> MoreSamePriceOfferModels => moreSamePriceOfferModels.Value;

    /// <summary>Its cells: 12 for each of its two boards. Each also says how the spin of the same number is paid.</summary>
    public List<DiscoOfferModel> DiscoOfferModels => discoOfferModels.Value;

    /// <summary>An event's offer means nothing to who doesn't know the event.</summary>
    public bool MayShowItself => IsAvailable && (!events.TryGet(Def.contextualEventKey, out var own) || own.IsIntroduced);

    /// <summary>The player can have something of it now.</summary>
    public bool IsAvailable => IsActive && !IsExpired && BuysLeft > 0;

    public int BuysLeft
    {
        get
        {
            if (IsDayBased) return IsDayBasedTimeRunOut ? 0 : 1;
            if (Type == ContextualOfferType.OnePlusOne) return AdditionalStoreItemIds.Count == 0 ? 0 : Free.Def.canBuyCount - Free.BuyCount;
            return StoreItem.Def.canBuyCount == 0 ? int.MaxValue : StoreItem.Def.canBuyCount - TotalPurchasesOfItemAndAdditionalItems();
        }
    }

    /// <summary>One half of a pair is bought, so the other one is a present now.</summary>
    public bool FreeAvailable => Type == ContextualOfferType.OnePlusOne && AdditionalStoreItemIds.Count > 0 && StoreItem.BuyCount > Free.BuyCount;

    /// <summary>The next thing that can be taken there costs nothing.</summary>
    public bool IsNextFree => FreeAvailable || !IsDiscoFinished && SpinCell?.Def.type == DiscoOfferDef.OfferType.Free
        || RollingOfferModels.Exists(static card => card is { Place: 0, Type: RollingOfferType.Free })
        || MoreSamePriceOfferModels.ElementAtOrDefault(CumulativeRewardClaims)?.Type == MoreSamePriceOfferDef.OfferType.Free;

    StoreItemModel Free => storeItems.Get(AdditionalStoreItemIds[0]);

    public GameTime DateTimeEndTime => StartTimeFromDef.Add(Duration);

    /// <summary>An event's offer ends with the event, as that stands now.</summary>
    public GameTime EndTime
    {
        get
        {
            if (IsActiveDayBased) return StartTimeDayBased.Add(Duration);
            if (IsDateTimeOffer && !IsDayBased) return DateTimeEndTime;
            var end = StartTime.Add(Duration);
            return events.TryGet(Def.contextualEventKey, out var own) && own.FinishDate < end ? own.FinishDate : end;
        }
    }

    public TimeSpan TimeBeforeEnd => EndTime - time.Now;
    public int SecondsBeforeEnd => secondsBeforeEnd.Value;
    public bool ShouldExpire => IsDayBased ? IsDayBasedTimeRunOut : TimeBeforeEnd <= TimeSpan.Zero || IsDiscoFinished || events.TryGet(Def.contextualEventKey, out var own) && !own.IsActive;
    public bool ShouldEndByCondition => IsDayBased ? IsDayBasedTimeRunOut : Def.endCondition?.Calc(formulas) == true;

    /// <summary>It began in the future, or its last day was bought there: the clock was put back.</summary>
    public bool HasWrongTime => IsActive && (IsActiveDayBased ? DaysSinceFirst < DayBasedCurrentSavedDayIndex - 1 : StartTime > time.Now);

    /// <summary>Whether an offer with times of its own may begin now.</summary>
    public bool CanBeStarted => IsDateTimeOffer && !IsActive && !IsExpired && time.InPast(StartTimeFromDef) && time.InFuture(DateTimeEndTime) && IsSegmentConditionMet && IsTriggerConditionMet;

    public bool IsSegmentConditionMet => Def.userSegmentationPredicate?.Calc(formulas) ?? true;
    public bool IsTriggerConditionMet => (Def.conditionPredicate?.Calc(formulas) ?? true) && IsPayerConditionMet && IsLevelConditionMet;
    public bool IsPayerConditionMet => Def.payer is not { } payer || payer == purchased.Lookup.Count > 0;

    /// <summary>A group that began within its levels goes on above them.</summary>
    public bool IsLevelConditionMet
    {
        get
        {
            var level = locations.Main.Level;
            if (level < Def.minLevel) return false;
            return Def.maxLevel is not { } most || level <= most || Offers?.GetGroupStartLevel(Group) is { } start && start > 0 && start <= most;
        }
    }

    internal ContextualOffersModel? Offers { get; set; }

    TimeSpan Duration => TimeSpan.FromHours(DurationHours);

    public override void Initialize()
    {
        base.Initialize();
        formulas.RegisterVariable($"CO_{Key}_active", () => IsActive ? 1 : 0);
        if (HasLoadingBar && DropsOnLevelCompletion.Count != RewardsCountPerLevel.Sum()) Log.Error("Drops count must match the sum of all reward levels!!!");
        if (DayBasedTotalDays > 0 && DayBasedTotalDays != (DayBasedFollowingDayStoreItemKeys?.Length ?? 0) + 1)
            Log.Error("DayBasedTotalDays must match the following days store item keys + 1 !!!");
    }

    /// <summary>Begins from the start, whatever is left of an earlier time. Within a command.</summary>
    public void Start()
    {
        Data.IsActive.Value = true;
        Data.StartTime.Value = time.Now;
        Data.StartLevel.Value = locations.Main.Level;
        Data.ClearProgress();
        ShouldPopUp = true;
    }

    /// <summary>Higher ones open first.</summary>
    public int GetPopupPriority() => !IsDayBased ? Def.popupPriority : IsActiveDayBased ? -99999 : 99999;

    public int TotalPurchasesOfItemAndAdditionalItems()
    {
        var total = StoreItem.BuyCount;
        foreach (var key in AdditionalStoreItemIds) total += storeItems.Get(key).BuyCount;
        return total;
    }
}
