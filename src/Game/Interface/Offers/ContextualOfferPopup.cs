/*
 * Drives the page of one offer, be it a single item, a pair, a pack by days, a chain of cards or a
 * stair. The view binds its variables and events to IContextualOfferPopupState; the state reads
 * the model by OfferKey and sends the purchases of its own buttons through one private Buy,
 * guarded by the buying flag. The callers of Buy decide what follows: close and open the drops,
 * stay, or close after the reward. InitState creates the computed drops, so it must run before any
 * slots are read. In a chain, moving cards put off closing, and OnCardsMoved pays the full bar
 * before it closes.
 */
namespace Grellix.Game;

/// <summary>The page of an offer: what it sells, what of it was bought, and how long it is there.</summary>
public sealed record ContextualOfferPopupWidget(string OfferKey) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IContextualOfferPopupState : IViewState
{
    /// <summary>The cards of a chain, or the steps of a stair.</summary>
    WidgetState RollingOfferState { get; }

    int SecondsBeforeEnd { get; }

    int CurrentRewardPoints { get; }

    int MaxRewardPoints { get; }

    float RewardPointsNormalized { get; }

    /// <summary>Of the day that will be bought, if it is a pack by days.</summary>
    string LocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool IsTooDear { get; }

    string OldLocalizedPrice { get; }

    int BuysLeft { get; }

    /// <summary>One half of a pair is bought, the other one can be taken.</summary>
    bool FreeAvailable { get; }

    bool LeveledRollingRewardIsCurrency { get; }

    bool Buying { get; }

    List<OfferSlot> Slots { get; }

    List<UpgradeOfferSlot> UpgradeSlots { get; }

    List<HeroSkinOfferSlot> HeroSkinSlots { get; }

    string? DiscountTagAmount { get; }

    BigDouble OldDropAmount { get; }

    string LeveledRollingOfferRewardCurrencyIconKey { get; }

    string LeveledRollingOfferRewardUpgradesIconKey { get; }

    int LeveledRollingOfferRewardsCount { get; }

    string LeveledRollingOfferRewardAmountStr { get; }

    BigDouble LeveledRollingOfferRewardAmount { get; }

    bool IsActiveDayBased { get; }

    bool DayBasedCanClaim { get; }

    int DayBasedSecondsUntilNextAvailableClaim { get; }

    /// <summary>Where the stars of the cards fly to.</summary>
    IRectTransformRegistry Stars { get; }

    List<OfferSlot> GetAdditionalItem(int index);

    string GetLocalizedPrizeForAdditionalItem(int additionalStoreItemIndex);

    bool IsAdditionalItemTooDear(int additionalStoreItemIndex);

    bool IsDayClaimed(int dayIndex);

    bool IsDayAvailable(int dayIndex);

    void Buy();

    void Buy(int additionalStoreItemIndex);

    void BuyNoClose_OnePlusOne();

    void BuyFree_OnePlusOne();

    void Buy_DayBased();

    void Close();

    void OpenStore();
}

public sealed class ContextualOfferPopupState : ViewState<ContextualOfferPopupWidget>, IContextualOfferPopupState
{
    const string Location = "offer_popup";

    [Inject] readonly ContextualOffersModel offers = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly LookupCollection<PurchaseDef> purchases = null!;
    [Inject] readonly IStore store = null!;
    [Inject] readonly World world = null!;

    /// <summary>
    /// True from the press until the purchase flow has ended, however it ends. One flag serves all
    /// buttons of the page.
    /// </summary>
    readonly Atom<bool> buying = new(false);
    readonly ChildHolder rollingOffer;
    /// <summary>
    /// Assigned in InitState, as it needs the lifetime and the offer of the widget. The three slot
    /// lists all derive from it and so always describe the same drops.
    /// </summary>
    Computed<List<DropDef>> drops = null!;
    /// <summary>
    /// Remembers a Close that came while cards were moving; OnCardsMoved carries it out.
    /// </summary>
    bool wantsToClose;

    public ContextualOfferPopupState() => rollingOffer = Child(BuildRollingOffer);

    public override string View => Offer.PopupTemplate ?? UiConstants.Views.ContextualOffer.Popup;

    public WidgetState RollingOfferState => rollingOffer.State;

    public int SecondsBeforeEnd => Offer.SecondsBeforeEnd;

    /// <summary>
    /// Capped for display only: 130 points with 100 required show as 100, while the model keeps its
    /// 130.
    /// </summary>
    public int CurrentRewardPoints => Math.Min(Offer.PointsAccumulated, MaxRewardPoints);

    public int MaxRewardPoints => Offer.CurrentPointsProgressRequirement;

    public float RewardPointsNormalized => Offer.RewardedPointsProgress;

    /// <summary>
    /// A pack by days is priced by the item of its current day. IsTooDear must choose its item by
    /// the same rule, or the price and its warning would speak of different items.
    /// </summary>
    public string LocalizedPrice => store.PriceText(Offer.IsDayBased ? Offer.DayBasedCurrentStoreItem : Offer.StoreItemKey);

    public bool IsTooDear => store.IsTooDear(Offer.IsDayBased ? Offer.DayBasedCurrentStoreItem : Offer.StoreItemKey);

    public string OldLocalizedPrice => Offer.Def.oldPurchaseKey.Length > 0 ? store.PriceText(Offer.Def.oldPurchaseKey) : "";

    public int BuysLeft => Offer.BuysLeft;

    public bool FreeAvailable => Offer.FreeAvailable;

    public bool LeveledRollingRewardIsCurrency => Offer.IsRewardCurrency;

    public bool Buying => buying.Value;

    public List<OfferSlot> Slots => drops.Value.SlotsOf(currencies);

    public List<UpgradeOfferSlot> UpgradeSlots => UpgradesOf(drops.Value);

    public List<HeroSkinOfferSlot> HeroSkinSlots => SkinsOf(drops.Value);

    public string? DiscountTagAmount => Offer.DiscountTagAmount;

    public BigDouble OldDropAmount => Offer.OldDropAmount;

    public string LeveledRollingOfferRewardCurrencyIconKey => Offer.LeveledRollingOfferRewardCurrencyIconKey;

    public string LeveledRollingOfferRewardUpgradesIconKey => Offer.LeveledRollingOfferRewardUpgradesIconKey;

    public int LeveledRollingOfferRewardsCount => Offer.LeveledRollingOfferRewardsCount;

    public string LeveledRollingOfferRewardAmountStr => Offer.LeveledRollingOfferRewardAmountStr;

    public BigDouble LeveledRollingOfferRewardAmount => Offer.LeveledRollingOfferRewardAmount;

    public bool IsActiveDayBased => Offer.IsActiveDayBased;

    public bool DayBasedCanClaim => Offer.IsNextDayOpen;

    public int DayBasedSecondsUntilNextAvailableClaim => Offer.DayBasedSecondsUntilNextAvailableClaim;

    /// <summary>
    /// Shared by both sides: the view writes the place of its star element into it, and the chain
    /// widget gets the same object, so the cards know where to send their stars.
    /// </summary>
    public IRectTransformRegistry Stars { get; } = new RectTransformViewRegistry();

    ContextualOfferModel Offer => offers.Get(Widget.OfferKey);

    /// <summary>
    /// The view asks for three items whatever the offer has, so an index past the end gives an
    /// empty list. The bound comes from the ids but the item from AdditionalStoreItems, so the two
    /// lists must run in parallel.
    /// </summary>
    public List<OfferSlot> GetAdditionalItem(int index) => index < Offer.AdditionalStoreItemIds.Count ? DropsOf(Offer.AdditionalStoreItems[index]).SlotsOf(currencies) : [];

    public string GetLocalizedPrizeForAdditionalItem(int additionalStoreItemIndex) =>
        additionalStoreItemIndex < Offer.AdditionalStoreItemIds.Count ? store.PriceText(Offer.AdditionalStoreItemIds[additionalStoreItemIndex]) : "";

    public bool IsAdditionalItemTooDear(int additionalStoreItemIndex) => store.IsTooDear(Offer.AdditionalStoreItemIds.ElementAtOrDefault(additionalStoreItemIndex));

    public bool IsDayClaimed(int dayIndex) => Offer.GetIsDayClaimed(dayIndex);

    public bool IsDayAvailable(int dayIndex) => Offer.GetIsDayAvailable(dayIndex);

    public void Buy() => BuyAndClose(Offer.StoreItemKey).Forget();

    /// <summary>
    /// The index counts from zero and must exist in the offer; unlike the readers above, this
    /// doesn't fall back on something empty.
    /// </summary>
    public void Buy(int additionalStoreItemIndex) => BuyAndClose(Offer.AdditionalStoreItemIds[additionalStoreItemIndex]).Forget();

    /// <summary>
    /// Buys the paid half of a pair and leaves the page open, so that the free half can then be
    /// taken by TakeFree. While that one is still waiting, a press does nothing.
    /// </summary>
    public void BuyNoClose_OnePlusOne()
    {
        if (!FreeAvailable && Offer.StoreItem.CanBuyByCount) Buy(Offer.StoreItemKey, waitForCollect: true).Forget(); // its free half first
    }

    public void BuyFree_OnePlusOne() => TakeFree().Forget();

    public void Buy_DayBased() => BuyDay().Forget();

    public void Close()
    {
        // Closing now would cut off the cards and the levels they may still fill. The wish is
        // kept, and OnCardsMoved calls Close again after paying.
        if (RollingOfferItemsState.IsMoving)
        {
            wantsToClose = true;
            return;
        }

        if (Offer.FocusConstructionOnClose is { } construction) world.InitiateFlow(new FocusConstructionFlow(construction, Offer.FocusMessage)).Forget();
        offers.SendEvent(Offer, "close_button", "closed");
        // Before OnClose, because it still reads the offer and what was bought through the widget
        // of this page.
        ShowWhatItWears();
        Widget.OnClose?.Invoke();
    }

    public void OpenStore()
    {
        offers.SendEvent(Offer, "open_store", "opened");
        // Read before the page is told to close, so that the store flow needs nothing more from
        // the offer afterwards.
        var category = Offer.StoreCategoryOnOpen;
        Widget.OnClose?.Invoke();
        world.InitiateFlowOfTap(new OpenIAPStoreFlow(new ShopAnalyticsData("ContextualOffer", category ?? "", ""), category)).Forget();
    }

    protected override void InitState()
    {
        // Going back takes the same way as the close button and so also waits for the cards and
        // sends the event.
        Context.Route?.OnBack(Lifetime, Close);
        // A pack of three days yields the drops of days 0, 1 and 2 one after the other, so the
        // slot numbers run on across the days. Any other offer makes a single pass with day 0.
        drops = new Computed<List<DropDef>>(Lifetime, () => [.. Enumerable.Range(0, Offer.IsDayBased ? Offer.DayBasedTotalDays : 1).SelectMany(day => DropsOf(Offer.GetDayStoreItem(day)))]);
        if (Offer.Type != ContextualOfferType.RollingOffer) return;

        world.Execute(new HangRollingOffersCommand(Offer.Key));
        PayFullBar().Forget(); // what an end of the game has left open
    }

    /// <summary>Once the cards hang still. Pays each level of the bar that is complete.</summary>
    async Task OnCardsMoved()
    {
        // Awaited first, so that a postponed close can't overtake the reward of a level that is
        // complete.
        await PayFullBar();
        if (wantsToClose) Close();
    }

    /// <summary>
    /// Goes on level by level while the bar is full, since one purchase can fill more than one. It
    /// stops when a reward was not paid, which would otherwise repeat endlessly with the bar still
    /// full, and when the page has ended.
    /// </summary>
    async Task PayFullBar()
    {
        var isPaid = true;
        while (isPaid && Offer.IsBarFull && !Lifetime.IsEnded)
        {
            // Not executed here but handed to the reward flow as CommitWith, so that raising the
            // level and subtracting its points belong to the reward.
            var level = new BatchCommand();
            level.Add(new HandleOfferProgressionCommand(ProgressionType.Level, Offer, null, SubtractCurrentLevelPoints: true, 0));
            var reward = new GeneralDropFlow("rolling-offer-progression-drops", "rolling_offer", Offer.GetLeveledRollingOfferRewards(), true, ScreenType.General, done => isPaid = done) { CommitWith = level };
            // The await stands on the left, so isPaid is read only after the callback has had its
            // chance to change it. Both the result of the flow and the callback must say yes for
            // the loop to go on.
            isPaid = await world.InitiateFlowOfTap(reward) && isPaid;
        }
    }

    /// <summary>
    /// Only chains and stairs have a child here; other types give null. The last claim in a stair
    /// closes the page through Close, with its event and its checks.
    /// </summary>
    Widget? BuildRollingOffer() => Offer.Type switch
    {
        ContextualOfferType.RollingOffer => new RollingOfferItemsWidget(Offer) { Stars = Stars, OnMoved = () => OnCardsMoved().Forget() },
        ContextualOfferType.MoreForSamePrice => new RowWidget
        {
            Children = [.. Offer.MoreSamePriceOfferModels.Select((step, index) => new MoreSamePriceOfferItemWidget(step, Offer, index) { Key = step.Key, OnFinalClaim = Close })],
            MainAlignment = Alignment.Center,
            CrossAlignment = Alignment.End,
            MainSize = AxisSize.Greatest,
            Gap = 20,
        },
        _ => null,
    };

    /// <summary>One of what lies there is taken, then the page goes behind that of the reward.</summary>
    async Task BuyAndClose(string storeItemKey)
    {
        // A purchase that failed, or was refused because another is running, leaves the page as it
        // is.
        if (!await Buy(storeItemKey, waitForCollect: false)) return;
        // Started without waiting for it, so the page can close while the drops are being opened.
        world.InitiateFlow(new DropOpeningFlow(), checkSingle: false).Forget();
        Widget.OnClose?.Invoke();
    }

    async Task TakeFree()
    {
        // The first additional item is the free half, so an offer without one can only be logged.
        // The page closes only after a successful take; if the other half is not yet bought,
        // nothing happens.
        if (Offer.AdditionalStoreItemIds.Count == 0) Log.Error($"1+1 Offer {Offer.Key} does not have 1 additional store item");
        else if (FreeAvailable && await Buy(Offer.AdditionalStoreItemIds[0], waitForCollect: true, location: "one_plus_one_free_reward_key")) Widget.OnClose?.Invoke();
    }

    /// <summary>Item, price and day are those of the tap, also if a midnight lies behind the question.</summary>
    async Task BuyDay()
    {
        // Held in a local, so that everything after the purchase still refers to the offer that
        // was tapped.
        var offer = Offer;
        if (!offer.IsNextDayOpen || !offer.IsActive) return;

        // A count of bought days, not an index. With 0 saved it becomes 1, and the command also
        // sets the start time; with 2 saved in a pack of three it becomes 3, and the batch also
        // expires the offer.
        var bought = offer.DayBasedCurrentSavedDayIndex + 1;
        var day = new BatchCommand();
        day.Add(new SetDayBasedContextualOfferCurrentDayIndexCommand(offer.Key, bought, InitializeStartTime: bought == 1, 0));
        if (bought == offer.DayBasedTotalDays) day.Add(new ExpireOfferCommand(offer.Key));
        // The batch goes along with the purchase, so the day doesn't move on if nothing was
        // bought. The notification is for a day still to come: scheduled after days 1 and 2 of
        // three, not after the last.
        if (await Buy(offer.DayBasedCurrentStoreItem, waitForCollect: true, day) && bought < offer.DayBasedTotalDays) world.Execute(new ScheduleWelcomePackNotificationCommand(offer));
    }

    /// <summary>One at a time: a second press during the question does nothing.</summary>
    async Task<bool> Buy(string storeItemKey, bool waitForCollect, BatchCommand? commitWith = null, string location = Location)
    {
        // False tells the caller that nothing was bought, so it neither closes nor opens anything.
        // There is no await between this check and setting the flag, so a second press can't slip
        // in between.
        if (Buying) return false;
        buying.Value = true;
        // Only the callback of the flow can make this true; a flow that ends without calling it
        // counts as not bought.
        var isBought = false;
        try
        {
            offers.SendEvent(Offer, $"buy_button_{storeItemKey}", "bought");
            await world.InitiateFlowOfTap(new PurchaseStoreItemByIapFlow(storeItemKey, location, waitForCollect, success => isBought = success, offerId: Widget.OfferKey) { CommitWith = commitWith });
            return isBought;
        }
        finally
        {
            // In the finally, because a purchase that throws would otherwise leave all buttons of
            // this page dead.
            buying.Value = false;
        }
    }

    /// <summary>Once for each day that has brought something to wear or to grow by.</summary>
    void ShowWhatItWears()
    {
        // Compares the days bought with the days already handled. With 2 bought and 1 handled it
        // goes on; at the next close 2 is not less than 2 and it returns. With none bought and 0
        // handled it also returns, before a day of -1 could be asked for.
        var (offer, bought) = (Offer, Offer.DayBasedCurrentSavedDayIndex);
        if (!offer.IsDayBased || offer.Data.CurrentDayIndexForShownZentharCosmetics.Value >= bought) return;
        // Looks only at the latest day: the count minus one is its index, so 2 bought days mean
        // day 1. The event comes in the next frame, after Close has told the page to go.
        if (DropsOf(offer.GetDayStoreItem(bought - 1)).Exists(static drop => drop is UpgradeDropDef or HeroSkinDropDef)) world.PublishNextFrame(new DayBasedPackBoughtEvent());
        // Sent even if the day brought nothing to wear, so the same day is not examined at each
        // close.
        world.Execute(new SetDayBasedContextualOfferCurrentDayIndexCommand(offer.Key, bought, false, bought));
    }

    /// <summary>
    /// What the purchase itself brings comes first, then the extras of the item. An item without a
    /// known purchase still gives its extras, and a missing item gives an empty list.
    /// </summary>
    List<DropDef> DropsOf(StoreItemModel? item) =>
        item is null ? [] : [.. purchases.TryGet(item.IapPurchaseKey ?? "", out var purchase) ? purchase.drops : [], .. item.ExtraDrops];

    /// <summary>
    /// Unknown upgrades are dropped before Get is called. The text carries its sign and unit: a
    /// delta of 5 becomes "+5%" for a percentage and "+5" otherwise.
    /// </summary>
    List<UpgradeOfferSlot> UpgradesOf(List<DropDef> drops) =>
        [.. drops.OfType<UpgradeDropDef>().Where(drop => upgrades.TryGet(drop.key, out _)).Select(drop => upgrades.Get(drop.key)).Select(static upgrade =>
            new UpgradeOfferSlot(true, $"+{upgrade.UpgradeDeltaValue}{(upgrade.BoostIsPercent ? "%" : "")}", upgrade.UpgradeDisplayKey))];

    static List<HeroSkinOfferSlot> SkinsOf(List<DropDef> drops) => [.. drops.OfType<HeroSkinDropDef>().Select(static drop => new HeroSkinOfferSlot(true, drop.heroSkin))];
}

public sealed class ContextualOfferPopupView : AutoView<IContextualOfferPopupState>
{
    /// <summary>
    /// How many numbered places the view binds. Further entries of the upgrade and skin lists have
    /// no variable and are not shown.
    /// </summary>
    const int MostSlots = 6, MostAdditionalItems = 3, MostAdditionalSlots = 4;

    public ViewPanel rollingOffer = new();

    /// <summary>What the stars of a chain fill.</summary>
    public Engine.Templates.Element? stars;

    /// <summary>
    /// The names count days from one and the state counts from zero, so day two asks for index 1.
    /// Reading goes through functions, so each variable follows the state without being bound
    /// again.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("discount", () => State.DiscountTagAmount, "+54%"),
        .. this.Slots(() => State.Slots, MostSlots),
        .. Enumerable.Range(1, MostSlots).SelectMany(UpgradeAndSkinOf),
        .. Enumerable.Range(1, MostAdditionalItems).SelectMany(AdditionalItemOf),
        this.Variable("leveled_rolling_offer_reward_upgrade_icon_key", () => State.LeveledRollingOfferRewardUpgradesIconKey),
        this.Variable("leveled_rolling_offer_is_reward_currency", () => State.LeveledRollingRewardIsCurrency, true),
        this.Variable("day_based_is_active", () => State.IsActiveDayBased),
        this.Variable("day_based_is_day_one_claimed", () => State.IsDayClaimed(0)),
        this.Variable("day_based_is_day_two_claimed", () => State.IsDayClaimed(1)),
        this.Variable("day_based_is_day_three_claimed", () => State.IsDayClaimed(2)),
        this.Variable("day_based_is_day_two_available", () => State.IsDayAvailable(1)),
        this.Variable("day_based_is_day_three_available", () => State.IsDayAvailable(2)),
        this.Variable("day_based_seconds_until_next_claim", () => State.DayBasedSecondsUntilNextAvailableClaim, 3600),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("close", () => State.Close()),
        this.Event("buy", () => State.Buy()),
        this.Event("buy_day_based", () => State.Buy_DayBased()),
        this.Event("buyOffer01", () => State.Buy(0)),
        this.Event("buyOffer02", () => State.Buy(1)),
        this.Event("buyOffer03", () => State.Buy(2)),
        this.Event("open_store", () => State.OpenStore()),
        this.Event("buy_no_close", () => State.BuyNoClose_OnePlusOne()),
        this.Event("buy_free", () => State.BuyFree_OnePlusOne()),
    ];

    protected override void Render()
    {
        base.Render();
        // Written at each render, after the base has run, so the registry follows the element if
        // it is exchanged. It is null in a template without stars.
        State.Stars.RectTransform = stars;
    }

    /// <summary>
    /// Numbers start at one, hence the minus one. A number beyond the list gives a default slot:
    /// not active, with its missing texts turned into "0" and "". The local functions fetch the
    /// slot at each reading, so a changed list shows up by itself.
    /// </summary>
    IEnumerable<AutoViewVariableBinding> UpgradeAndSkinOf(int number)
    {
        UpgradeOfferSlot Upgrade() => State.UpgradeSlots.ElementAtOrDefault(number - 1);
        HeroSkinOfferSlot Skin() => State.HeroSkinSlots.ElementAtOrDefault(number - 1);
        return
        [
            this.Variable($"upgrade_slot{number}_active", () => Upgrade().active),
            this.Variable($"upgrade_slot{number}_amount", () => Upgrade().amount ?? "0"),
            this.Variable($"upgrade_slot{number}_key", () => Upgrade().key ?? ""),
            this.Variable($"hero_skin_slot{number}_active", () => Skin().active),
            this.Variable($"hero_skin_slot{number}_key", () => Skin().key ?? ""),
        ];
    }

    IEnumerable<AutoViewVariableBinding> AdditionalItemOf(int number)
    {
        // Both numbers start at one: item 2, slot 3 reads GetAdditionalItem(1) and there the
        // element at 2. If the item or the slot is missing, a default slot comes back and the
        // place stays inactive.
        OfferSlot Slot(int slot) => State.GetAdditionalItem(number - 1).ElementAtOrDefault(slot - 1);
        return
        [
            .. Enumerable.Range(1, MostAdditionalSlots).SelectMany(slot => new[]
            {
                this.Variable($"additional_item_{number}/key_{slot}", () => Slot(slot).key ?? "", "GoldenKey"),
                this.Variable($"additional_item_{number}/amount_{slot}", () => Slot(slot).amount, 10),
                this.Variable($"additional_item_{number}/active_{slot}", () => Slot(slot).active, slot == 1),
            }),
            this.Variable($"additional_item_{number}/localized_price", () => State.GetLocalizedPrizeForAdditionalItem(number - 1), "99"),
            this.Variable($"additional_item_{number}/is_too_dear", () => State.IsAdditionalItemTooDear(number - 1)),
        ];
    }
}
