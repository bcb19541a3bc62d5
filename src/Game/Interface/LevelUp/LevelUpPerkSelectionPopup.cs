/*
 * Lets the player take one of the drawn perks or claim them all, for nothing, for an advert or for
 * Gems, and exchange the cards for others. The view passes taps on to the state; the state checks
 * IsReady, settles the payment and only then runs the command that takes the perks. The state
 * reads level, cards and prices from LevelUpPerkSelectionModel, and OnClose is called once that
 * selection is no longer pending. View and state share CanInteract: the view locks it whenever
 * cards appear and opens it again in Update. For new cards the state calls back into the view
 * through PlayOpenAnimation.
 */
namespace Grellix.Game;

/// <summary>Three perks for a new level, of which the player takes one, or pays for all.</summary>
public sealed record LevelUpPerkSelectionPopupWidget(FlowContext FlowContext) : Widget
{
    public Action? OnClose { get; set; }
}

public interface ILevelUpPerkSelectionPopupState : IViewState
{
    int Level { get; }

    /// <summary>So many other new levels bring a choice after this one.</summary>
    int LevelsAfter { get; }

    /// <summary>That the player has.</summary>
    BigDouble Gems { get; }

    /// <summary>Something here does. Else nobody needs to know how many he has.</summary>
    bool CostsGems { get; }

    PerkPayment ClaimAllPayment { get; }

    int ReshuffleCost { get; }

    bool ShowReshuffle { get; }

    string ReshuffleColorKey { get; }

    /// <summary>So many levels wait that he may not want to choose for each.</summary>
    bool CanLeaveRest { get; }

    IReadOnlyList<WidgetState> Slots { get; }

    void ClaimAll();

    /// <summary>Takes the best card of this level and of all that wait.</summary>
    void LeaveRest();

    void Reshuffle();

    /// <summary>Not while the cards still move. The view says so.</summary>
    bool CanInteract { get; set; }

    /// <summary>Shows other cards. The view sets it.</summary>
    Action? PlayOpenAnimation { get; set; }
}

public sealed class LevelUpPerkSelectionPopupState : ViewState<LevelUpPerkSelectionPopupWidget>, ILevelUpPerkSelectionPopupState
{
    const string ShopName = "level-up-perk";

    /// <summary>Nobody minds two pages.</summary>
    const int LevelsToLeave = 2;

    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly GameData gameData = null!;
    [Inject] readonly IPylonGameProgression progression = null!;

    readonly World world;
    readonly LevelUpPerkSelectionModel selection;
    readonly IAdvertising advertising;
    readonly IAnalytics analytics;
    readonly CurrencyModel gems;
    readonly LevelUpPerkSlotDisplayBuilder builder;
    readonly ChildrenHolder slots;
    /// <summary>
    /// Starts as false, so that no tap counts until the view has found the cards at rest.
    /// </summary>
    readonly Atom<bool> canInteract;

    public LevelUpPerkSelectionPopupState(
        World world, LevelUpPerkSelectionModel selection, PerksModel perks, UpgradesModel upgrades, CurrenciesModel currencies, IAdvertising advertising, IAnalytics analytics)
    {
        (this.world, this.selection, this.advertising, this.analytics) = (world, selection, advertising, analytics);
        gems = currencies.Get(CurrencyKeys.HardCurrency);
        builder = new LevelUpPerkSlotDisplayBuilder(selection, perks, upgrades, currencies, advertising);
        canInteract = new Atom<bool>(Lifetime, false);
        // Each card knows only its index and a callback. SelectSlot looks up price and perk at the
        // tap, so the callbacks stay right after a reshuffle.
        slots = Children(() => Enumerable.Range(0, LevelUpPerkDrawService.SlotCount).Select(slot => new LevelUpPerkSlotWidget(slot, () => SelectSlot(slot))));
    }

    public override string View => UiConstants.Views.LevelUp.PerkSelectionPopup;

    /// <summary>
    /// The model counts from 0, the player from 1: index 4 is shown as level 5.
    /// </summary>
    public int Level => selection.LevelIndex + 1;

    public int LevelsAfter => locations.Current.EarnedLevels;

    public BigDouble Gems => gems.Amount;

    /// <summary>
    /// True as soon as one offer on the page has a price in Gems: the reshuffle, claiming all, or a
    /// single card. A reshuffle that is free or not on offer doesn't count.
    /// </summary>
    public bool CostsGems => ShowReshuffle && ReshuffleCost > 0 || ClaimAllPayment.ShowCrystalCost
        || Enumerable.Range(0, LevelUpPerkDrawService.SlotCount).Any(slot => builder.PaymentOf(selection.GetSlotPaymentType(slot), selection.GetSlotCrystalCost(slot)).ShowCrystalCost);

    public PerkPayment ClaimAllPayment => builder.PaymentOf(selection.GetClaimAllPaymentType(), selection.Settings.claimAllCrystalCost);

    public int ReshuffleCost => selection.ReshuffleCost;

    public bool ShowReshuffle => selection.CanReshuffle;

    public string ReshuffleColorKey => builder.IsAffordable(ReshuffleCost) ? UiConstants.ColorKeys.Default : UiConstants.ColorKeys.Blocked;

    /// <summary>
    /// Needs two more levels after this one and a free card here. With one level waiting it is
    /// false; with two it is true, unless each card costs something and BestFree is -1. BestFree
    /// walks the slots from the last to the first and MaxBy keeps the first maximum, so if slots 0
    /// and 2 are free and worth the same, slot 2 wins.
    /// </summary>
    public bool CanLeaveRest => LevelsAfter >= LevelsToLeave && BestFree >= 0;

    /// <summary>Of equal ones the last, which is the rarest. Less than 0: each costs something.</summary>
    int BestFree => Enumerable.Range(0, LevelUpPerkDrawService.SlotCount).Reverse().Where(slot => selection.GetSlotPaymentType(slot) == LevelUpPerkSelectionModel.PaymentFree).DefaultIfEmpty(-1).MaxBy(slot => slot < 0 ? default : builder.WorthOf(slot));

    public IReadOnlyList<WidgetState> Slots => slots.States;

    public bool CanInteract { get => canInteract.Value; set => canInteract.Value = value; }

    public Action? PlayOpenAnimation { get; set; }

    /// <summary>
    /// Guards each way to take or exchange cards: the view has unlocked them, no advert is running,
    /// and this level's choice is still open.
    /// </summary>
    bool IsReady => CanInteract && !selection.IsProcessing && selection.IsPending;

    public void SelectSlot(int slotIndex) => Pay(
        selection.GetSlotPaymentType(slotIndex), selection.GetSlotCrystalCost(slotIndex), selection.GetSlotRvType(slotIndex), selection.GetPerkKey(slotIndex),
        (rvWatched, useCrystalFallback) => world.Execute(new SelectLevelUpPerkCommand(slotIndex, rvWatched, useCrystalFallback)));

    public void ClaimAll() => Pay(
        selection.GetClaimAllPaymentType(), selection.Settings.claimAllCrystalCost, LevelUpAnalyticsEvent.GetAllValue, selection.GetPerkKeysJoined(),
        (rvWatched, useCrystalFallback) => world.Execute(new ClaimAllLevelUpPerksCommand(rvWatched, useCrystalFallback)));

    /// <summary>
    /// Takes the best free card, moves on to the next earned level, draws its cards and repeats. It
    /// ends when no further level is earned or when a draw has no free card.
    /// </summary>
    public void LeaveRest()
    {
        if (!IsReady || !CanLeaveRest) return;
        while (selection.IsPending && BestFree is >= 0 and var slot)
        {
            // Both flags are false because BestFree returns only slots that cost nothing.
            world.Execute(new SelectLevelUpPerkCommand(slot, RvWatched: false, UseCrystalFallback: false, IsRest: true));
            if (!locations.Current.CanLevelUp) break;
            // Must come before IncrementLevelCommand, for it reports the level that is being left.
            // The new selection in turn must start after the increment, because it is given the
            // index of the new level.
            LevelUpReport.Send(analytics, progression, locations.Current.CurrentLevel, gameData.Playtime.Minutes.Value); // the last one is reported when the page has closed
            world.Execute(new IncrementLevelCommand());
            world.Execute(new StartLevelUpPerkSelectionCommand(locations.Current.CurrentLevelIndex));
            world.Execute(new SendUserProfileCommand());
            world.Execute(new LevelUpTriggerCommand());
        }

        // If the loop stopped at a level without a free card, its selection is still pending and
        // the popup stays open, so that the player chooses there himself.
        if (!selection.IsPending) Widget.OnClose?.Invoke();
    }

    public void Reshuffle()
    {
        if (!IsReady || !ShowReshuffle) return;
        // A cost of 0 goes straight to the draw; from 1 on the top-up flow gets the draw as its
        // callback.
        if (ReshuffleCost < 1) DrawAnew();
        else TopUpAndBuy(ReshuffleCost, DrawAnew);

        void DrawAnew()
        {
            // The counter tells whether the command did anything. If it was 1 and is still 1, the
            // cards are the old ones, and neither the animation nor another advert report is due.
            var count = selection.Data.ReshuffleCount.Value;
            world.Execute(new ReshuffleLevelUpPerksCommand());
            if (selection.Data.ReshuffleCount.Value == count) return;
            PlayOpenAnimation?.Invoke();
            ReportAdverts();
        }
    }

    /// <summary>
    /// Reports the offers of the first cards. DrawAnew does the same for later ones, so each set of
    /// cards is reported once.
    /// </summary>
    protected override void InitState() => ReportAdverts();

    /// <param name="paymentType">How it is paid.</param>
    /// <param name="crystalCost">What it costs if it costs Gems.</param>
    /// <param name="rvType">What an advert would pay for.</param>
    /// <param name="perkKeys">The perks that are chosen.</param>
    /// <param name="choose">Pays and takes them; hears whether an advert was watched, and whether Gems replace one.</param>
    void Pay(string? paymentType, int crystalCost, string rvType, string perkKeys, Action<bool, bool> choose)
    {
        if (!IsReady) return;
        // Worked out once and kept for Choose, so the command is told of the same kind of payment
        // that decided between advert, Gems and nothing, even if the offer changes meanwhile.
        var payment = builder.PaymentOf(paymentType, crystalCost);
        if (payment.ShowRvIcon) WatchAdvert(new RvAnalyticData(LevelUpAnalyticsEvent.PerkAnalyticsKey, rvType, perkKeys, false), () => Choose(true)).Forget();
        else if (payment.ShowCrystalCost) TopUpAndBuy(crystalCost, () => Choose(false));
        else Choose(false);

        void Choose(bool rvWatched)
        {
            // For an advert payment, a watched advert gives (true, false) and Gems in its place
            // give (false, true). A card that never asked for an advert gives (false, false).
            choose(rvWatched, payment.IsRv && !rvWatched);
            if (!selection.IsPending) Widget.OnClose?.Invoke(); // it could be paid
        }
    }

    async Task WatchAdvert(RvAnalyticData data, Action onWatched)
    {
        // Makes IsReady false while the advert runs, so that a second tap starts nothing. Choose
        // doesn't ask IsReady again, or the reward of this very advert would be refused.
        selection.IsProcessing = true;
        try
        {
            await Widget.FlowContext.InitiateFlow(new ShowRewardedAdWithCallbackFlow(data, watched =>
            {
                if (watched) onWatched();
            }));
        }
        finally
        {
            // Also reached when the flow throws or the advert was broken off; otherwise the popup
            // would take no more taps.
            selection.IsProcessing = false;
        }
    }

    /// <summary>
    /// Hands the purchase over as a callback, so nothing is bought here: the flow decides whether
    /// and when it runs.
    /// </summary>
    void TopUpAndBuy(int crystalCost, Action buy) => Widget.FlowContext
        .InitiateFlow(new CheckPriceTopUpFlow(ShopName, new Dictionary<string, BigDouble> { [CurrencyKeys.HardCurrency] = crystalCost }, buy, WaitForCollect: true)).Forget();

    /// <summary>
    /// Sends one event for each card that is paid by advert, and one with the joined keys for
    /// claiming all, the latter only while a rewarded advert is available. Two such cards and an
    /// available claim-all make three events.
    /// </summary>
    void ReportAdverts()
    {
        for (var slot = 0; slot < LevelUpPerkDrawService.SlotCount; slot++)
            if (selection.GetSlotPaymentType(slot) == LevelUpPerkSelectionModel.PaymentRv)
                Report(selection.GetPerkKey(slot));
        if (selection.GetClaimAllPaymentType() == LevelUpPerkSelectionModel.PaymentRv && advertising.IsRewardedAvailable) Report(selection.GetPerkKeysJoined());

        void Report(string perkKeys) => analytics.Send(new AdChestAppearAnalyticsEvent(LevelUpAnalyticsEvent.PerkAnalyticsKey, perkKeys));
    }
}

public sealed class LevelUpPerkSelectionPopupView : AutoView<ILevelUpPerkSelectionPopupState>
{
    const string OpenClip = "LevelUpPerksPopUp";

    public ViewPanel slot0View = new();
    public ViewPanel slot1View = new();
    public ViewPanel slot2View = new();

    /// <summary>Nobody who is steering shall take a card unseen.</summary>
    public float interactionUnlockDelaySeconds = 1;

    /// <summary>
    /// What is left of the lock. It may fall below 0 while a finger stays down.
    /// </summary>
    float lockedSeconds;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("claim_all_cost", () => State.ClaimAllPayment.Cost),
        this.Variable("can_claim_all", () => State.ClaimAllPayment.CanPay),
        this.Variable("show_claim_all_rv_icon", () => State.ClaimAllPayment.ShowRvIcon),
        this.Variable("show_claim_all_crystal_cost", () => State.ClaimAllPayment.ShowCrystalCost),
        this.Variable("claim_all_color_key", () => State.ClaimAllPayment.ColorKey, UiConstants.ColorKeys.Default),
        this.Variable("show_reshuffle_crystal_cost", () => State.ReshuffleCost > 0),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("claim_all", ClaimAll), this.Event("leave_rest", () => State.LeaveRest()), this.Event("reshuffle", Reshuffle)];

    /// <summary>
    /// The state gets its callback here, and the first cards are locked without playing the clip
    /// from this class.
    /// </summary>
    protected override void Activate()
    {
        base.Activate();
        State.PlayOpenAnimation = Open;
        Lock();
    }

    protected override void Deactivate()
    {
        // Otherwise the state could start the clip on a view that is no longer active.
        State.PlayOpenAnimation = null;
        base.Deactivate();
    }

    protected override void Render()
    {
        base.Render();
        // The panels are fixed, so Slots must hold at least three states; a smaller SlotCount
        // would fail here.
        slot0View.Render(State.Slots[0]);
        slot1View.Render(State.Slots[1]);
        slot2View.Render(State.Slots[2]);
    }

    /// <summary>
    /// Unlocks when the delay is over and no pointer is down. With a delay of 1 second and a finger
    /// held for 3, that is the first update after it lifts.
    /// </summary>
    protected override void Update()
    {
        if (!HasState || State.CanInteract) return;
        lockedSeconds -= Clock.DeltaTime;
        if (lockedSeconds <= 0 && Input.Pointers.IsEmpty) State.CanInteract = true; // a press that began before doesn't choose
    }

    void ClaimAll()
    {
        // Only plays the refusal. The tap is still passed on, because the state may lead a player
        // who is short of Gems to the top-up flow.
        if (!State.ClaimAllPayment.CanPay) Element.SetTrigger("claim_refused");
        State.ClaimAll();
    }

    void Reshuffle()
    {
        if (State.ReshuffleColorKey == UiConstants.ColorKeys.Blocked) Element.SetTrigger("reshuffle_refused");
        State.Reshuffle();
    }

    void Open()
    {
        // New cards restart the whole delay, so a quick second tap can't take a card that has just
        // appeared.
        Lock();
        Element.PlayClip(OpenClip);
    }

    void Lock()
    {
        State.CanInteract = false;
        lockedSeconds = interactionUnlockDelaySeconds;
    }
}
