/*
 * Runs the page of a prize wheel, from the tap on a button to the prize that the player sees. Buy
 * starts Spin, which draws a cell, lets the player pay in the way that the next spin asks for, and
 * has the win written. Only then does DiscoOffersModel tell the board in the view to run its
 * light, and the board calls ShowPrize at the end. ShowPrize opens the drops, deals the board and
 * frees the buttons. Between the written win and that deal, the claimed cells and the multiplier
 * are shown from delayed copies, so that the page doesn't give the prize away. A small second page
 * explains the wheel.
 */
using System.Globalization;

namespace Grellix.Game;

/// <summary>A wheel with twelve prizes. Each spin wins one that is left, and the prizes grow.</summary>
/// <param name="OfferKey">The offer.</param>
/// <param name="FlowContext">That of the flow that has opened the page. What the page starts runs inside it, and nothing else does.</param>
public sealed record ContextualOfferDiscoPopupWidget(string OfferKey, FlowContext FlowContext) : Widget
{
    /// <summary>
    /// Close calls it last, after a finished offer was expired and the closing was reported.
    /// </summary>
    public Action? OnClose { get; set; }
}

public interface IContextualOfferDiscoPopupState : IViewState
{
    string LocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool IsTooDear { get; }

    /// <summary>From the draw until its prize was seen.</summary>
    bool IsAnimationRunning { get; }

    /// <summary>Both boards are empty.</summary>
    bool OfferFinished { get; }

    bool IsFreeButtonActive { get; }

    bool IsPaidButtonActive { get; }

    /// <summary>A scene pays for the next spin.</summary>
    bool IsRvButtonActive { get; }

    int SecondsBeforeEnd { get; }

    float CurrentMultiplier { get; }

    /// <summary>Spins since the last step of the multiplier.</summary>
    int CurrentValue { get; }

    /// <summary>The place of the rarest prize, from 0.</summary>
    int JackpotIndex { get; }

    /// <summary>Spins of this step.</summary>
    int CurrentTotal { get; }

    float NextMultiplier { get; }

    /// <summary>
    /// Numbers in one text, counted through all boards and not from the start of the present one.
    /// It lags behind the written claims until the board is dealt.
    /// </summary>
    string IndexesClaimed { get; }

    /// <summary>
    /// Read straight from the offer, so it already counts a spin whose light is still running,
    /// unlike CurrentValue.
    /// </summary>
    int CurrentPurchase { get; }

    int CurrentPool { get; }

    bool MaxMultiplier { get; }

    List<List<DropDef>> Drops { get; }

    /// <summary>Tells what the board has to show.</summary>
    DiscoOffersModel DiscoOffers { get; }

    BigDouble AmountOf(int position, int drop);

    void Buy();

    void OpenInfo();

    void Close();

    void FinishOffer();
}

public sealed class ContextualOfferDiscoPopupState : ViewState<ContextualOfferDiscoPopupWidget>, IContextualOfferDiscoPopupState
{
    /// <summary>
    /// Has to outlast the deal of the cells on the board, which takes resetSpeed seconds, 3 by
    /// default. If that grows, this must grow too, or the buttons come back while cells are still
    /// being dealt.
    /// </summary>
    const float SecondsOfNewBoard = 3.5f;
    const string Tune = "MusicWheel";

    [Inject] readonly ContextualOffersModel offers = null!;
    [Inject] readonly DiscoOffersModel discoOffers = null!;
    [Inject] readonly IStore store = null!;
    [Inject] readonly IAnalytics analytics = null!;
    [Inject] readonly World world = null!;

    /// <summary>
    /// The two follow each other: isPaying holds from the draw until the payment has ended,
    /// isAnimationRunning from there until ShowPrize is through. Either one blocks Buy, but only
    /// isPaying blocks Close.
    /// </summary>
    readonly Atom<bool> isAnimationRunning = new(false), isPaying = new(false);

    // What the board shows. It changes when the light has stopped, not when the spin is written.
    readonly Atom<int> currentPurchaseDelayed = new(0);
    readonly Atom<string> claimedIndexesDelayed = new("");

    Computed<List<List<DropDef>>> drops = null!;

    public override string View => Offer.PopupTemplate ?? UiConstants.Views.ContextualOffer.Popup;

    /// <summary>
    /// Empty when no spin is left or when the spin has no store item.
    /// </summary>
    public string LocalizedPrice => SpinCell?.Def.storeItem is { } item ? store.PriceText(item) : "";

    public bool IsTooDear => store.IsTooDear(SpinCell?.Def.storeItem);

    public bool IsAnimationRunning => isAnimationRunning.Value;

    /// <summary>
    /// Waits for the light, so that the last prize is still shown before the page counts as
    /// finished.
    /// </summary>
    public bool OfferFinished => Offer.IsDiscoFinished && !IsAnimationRunning;

    public bool IsFreeButtonActive => IsSpinPaidBy(DiscoOfferDef.OfferType.Free);

    public bool IsPaidButtonActive => IsSpinPaidBy(DiscoOfferDef.OfferType.Paid);

    public bool IsRvButtonActive => IsSpinPaidBy(DiscoOfferDef.OfferType.RV);

    public int SecondsBeforeEnd => Offer.SecondsBeforeEnd;

    public float CurrentMultiplier => Multiplier.Current;

    public int CurrentValue => Multiplier.Value;

    public int JackpotIndex => Offer.JackpotIndex;

    public int CurrentTotal => Multiplier.Total;

    public float NextMultiplier => Multiplier.Next;

    public string IndexesClaimed => claimedIndexesDelayed.Value;

    public int CurrentPurchase => Offer.CumulativeRewardClaims;

    public int CurrentPool => Offer.CurrentDiscoOfferPool;

    public bool MaxMultiplier => CurrentMultiplier == NextMultiplier;

    public List<List<DropDef>> Drops => drops.Value;

    public DiscoOffersModel DiscoOffers => discoOffers;

    ContextualOfferModel Offer => offers.Get(Widget.OfferKey);

    DiscoOfferModel? SpinCell => Offer.SpinCell;

    /// <summary>
    /// Asks for the multiplier at the shown number of spins, not the written one. Otherwise the
    /// amounts on the cells could change while the light still runs.
    /// </summary>
    DiscoMultiplier Multiplier => Offer.GetDiscoMultiplier(currentPurchaseDelayed.Value);

    /// <summary>
    /// A cell or a drop that doesn't exist gives zero, so the view may ask for a second drop where
    /// a cell has only one.
    /// </summary>
    public BigDouble AmountOf(int position, int drop) => Drops.ElementAtOrDefault(position)?.ElementAtOrDefault(drop) is { } def ? Offer.GetDiscoAmount(def, CurrentMultiplier) : BigDouble.Zero;

    public void Buy()
    {
        // Spin runs without a pause up to its first await and sets isPaying before that, so a
        // second quick tap is already refused here.
        if (!IsAnimationRunning && !isPaying.Value && !Offer.IsDiscoFinished) Spin().Forget();
    }

    public void OpenInfo() => Widget.FlowContext.InitiateFlow(new OpenDiscoOfferInfoPopupFlow()).Forget();

    public void Close()
    {
        // A payment under way still has to report back to this page, so neither the button nor the
        // back key closes it meanwhile.
        if (isPaying.Value) return;
        // A finished offer is expired only on leaving, since the page reads from it as long as it
        // is open.
        if (Offer is { IsDiscoFinished: true, IsActive: true }) world.Execute(new ExpireOfferCommand(Offer.Key));
        offers.SendEvent(Offer, "close_button", "closed", Offer.CumulativeRewardClaims);
        Widget.OnClose?.Invoke();
    }

    public void FinishOffer() => Close();

    protected override void InitState()
    {
        Context.Route?.OnBack(Lifetime, Close);
        // Takes the cells of the present board out of the list of all: board 0 starts at cell 0,
        // board 1 at cell CellsOfBoard.
        drops = new Computed<List<List<DropDef>>>(Lifetime, () =>
            [.. Offer.DiscoOfferModels.Skip(Offer.CurrentDiscoOfferPool * ContextualOfferModel.CellsOfBoard).Take(ContextualOfferModel.CellsOfBoard).Select(static cell => cell.Drops)]);
        // If the page was left while the light ran, ShowPrize didn't deal the board. Dealing here
        // catches up on that and fills the delayed copies for the first time.
        DealBoard();
        PlaceMusic.Guest = Tune;
    }

    protected override void Dispose() => PlaceMusic.Guest = null;

    /// <summary>The cell is drawn before anybody is asked to pay. With the payment all of the spin is written; the light only shows it.</summary>
    async Task Spin()
    {
        var (offer, isPaid) = (Offer, false);
        // The claimed cells go into the draw. A negative index means that no cell was found, and
        // the spin ends before anything is reported or blocked.
        var index = offer.RandomizeIndex(offer.DiscoOfferClaimedIndexes);
        if (index < 0 || SpinCell is not { } spin) return;

        // Both are read before the win is written, because afterwards the offer already stands at
        // the next spin. With 4 claims so far, the tap and the reward are both reported as number
        // 5.
        var (payment, number) = (spin.Def.type == DiscoOfferDef.OfferType.Free ? "free" : spin.Def.storeItem, offer.CumulativeRewardClaims + 1);
        var win = new WinDiscoOfferCommand(offer.Key, index, spin.Def.type == DiscoOfferDef.OfferType.Free);
        offers.SendEvent(offer, $"buy_button_{payment}", "bought", number);
        isPaying.Value = true;
        // The finally below also runs when a flow throws. Without it, Buy and Close would stay
        // blocked for as long as the page is open.
        try
        {
            switch (spin.Def.type)
            {
                case DiscoOfferDef.OfferType.Free:
                    Win();
                    break;
                case DiscoOfferDef.OfferType.Paid:
                    // Here the win goes along with the purchase as its CommitWith, so Win isn't
                    // called. The callback only notes whether it was bought.
                    var spinning = new BatchCommand();
                    spinning.Add(win);
                    await Widget.FlowContext.InitiateFlow(new PurchaseStoreItemByIapFlow(spin.Def.storeItem!, "disco_offer", waitForCollect: false, isBought => isPaid = isBought, offerId: offer.Key) { CommitWith = spinning });
                    break;
                case DiscoOfferDef.OfferType.RV:
                    // A scene that wasn't watched to its end leaves isPaid false, and nothing is
                    // won.
                    await Widget.FlowContext.InitiateFlow(new ShowRewardedAdWithCallbackFlow(new RvAnalyticData("disco_offer_rv", "event_resources", "", true), isWatched =>
                    {
                        if (isWatched) Win();
                    }));
                    break;
            }
        }
        finally
        {
            isPaying.Value = false;
        }

        // If the page has ended meanwhile, a paid win stays written and the next opening shows it,
        // but there is no board left to run the light.
        if (!isPaid || Lifetime.IsEnded) return;
        analytics.Send(new OfferRewardEvent(offer.Key, number, payment));
        // Set before the board is told, and with no await since isPaying was cleared, so no tap
        // can slip in between. Only ShowPrize clears it, so the board has to call back.
        isAnimationRunning.Value = true;
        discoOffers.PlayAnimation(index, ShowPrize);

        void Win()
        {
            world.Execute(win);
            isPaid = true;
        }
    }

    async Task ShowPrize()
    {
        try
        {
            await Widget.FlowContext.InitiateFlow(new DropOpeningFlow());
            // Must be read before DealBoard, which may fill the empty board again. Only emptying
            // board 0 brings a new one.
            var isNewBoard = Offer is { CurrentDiscoOfferPool: 0, IsBoardEmpty: true };
            DealBoard();
            if (!isNewBoard) return;
            discoOffers.PlayResetAnimation();
            // Keeps the buttons away while the cells are dealt one by one.
            await Wait.UnscaledSeconds(SecondsOfNewBoard);
        }
        finally
        {
            isAnimationRunning.Value = false;
        }
    }

    /// <summary>First the board is dealt, then it is shown.</summary>
    void DealBoard()
    {
        world.Execute(new CheckDiscoOfferAndResetCommand(Widget.OfferKey));
        currentPurchaseDelayed.Value = Offer.CumulativeRewardClaims;
        claimedIndexesDelayed.Value = Offer.DiscoOfferClaimedIndexes;
    }

    /// <summary>
    /// A spin has one type, so at most one of the three buttons is active. A running payment
    /// doesn't hide it; Buy refuses the tap instead.
    /// </summary>
    bool IsSpinPaidBy(DiscoOfferDef.OfferType type) => !IsAnimationRunning && !Offer.IsDiscoFinished && SpinCell?.Def.type == type;
}

public sealed class ContextualOfferDiscoPopupView : AutoView<IContextualOfferDiscoPopupState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("claimed_indexes", () => State.IndexesClaimed, "3,7"),
        this.Variable("is_animation_playing", () => State.IsAnimationRunning),
        this.Variable("total_value", () => State.CurrentTotal, 5),
        this.Variable("spins_to_next", () => State.CurrentTotal - State.CurrentValue, 2),
        .. Enumerable.Range(0, ContextualOfferModel.CellsOfBoard).SelectMany(CellOf),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("open_info", () => State.OpenInfo()),
        this.Event("close", () => State.Close()),
        this.Event("buy", () => State.Buy()),
        this.Event("finish_offer", () => State.FinishOffer()),
    ];

    protected override void Activate()
    {
        base.Activate();
        // The light needs an element named Board that has a DiscoOfferAnimationController among
        // its parts. It listens to the model until the view ends.
        if (Element.Find("Board") is not { } board) return;
        foreach (var controller in board.parts.OfType<DiscoOfferAnimationController>()) controller.Follow(State.DiscoOffers, Element, ViewLifetime);
    }

    IEnumerable<AutoViewVariableBinding> CellOf(int position)
    {
        // Looks the drop up anew at each reading, so the same variables show the next board once
        // it is dealt.
        DropDef? Drop(int drop) => State.Drops.ElementAtOrDefault(position)?.ElementAtOrDefault(drop);
        // Templates count cells from 1: position 0 fills the variables that start with slot1_.
        var name = string.Create(CultureInfo.InvariantCulture, $"slot{position + 1}");
        // Claimed numbers run through all boards, so position 3 on board 1 is looked up as
        // CellsOfBoard + 3. The jackpot is compared with the bare position.
        return
        [
            this.Variable($"{name}_0_amount", () => State.AmountOf(position, 0), 5 * (position + 1)),
            this.Variable($"{name}_0_key", () => (Drop(0) as CurrencyDropDef)?.currency, CurrencyKeys.HardCurrency),
            this.Variable($"{name}_1_enabled", () => Drop(1) is not null),
            this.Variable($"{name}_1_amount", () => State.AmountOf(position, 1)),
            this.Variable($"{name}_1_key", () => Drop(1) is { } second ? (second as CurrencyDropDef)?.currency : ""),
            this.Variable($"{name}_is_claimed", () => ContextualOfferModel.IsNumberInListString(State.IndexesClaimed, State.CurrentPool * ContextualOfferModel.CellsOfBoard + position), position == 3),
            this.Variable($"{name}_is_jackpot", () => State.JackpotIndex == position, position == 11),
            this.Variable($"{name}_heap", () => HeapOf(State.AmountOf(position, 0)), HeapOf(5 * (position + 1))),
        ];
    }

    /// <summary>What it is worth can be told without reading: a crumb, a handful, a bag, a bucket.</summary>
    static string HeapOf(BigDouble amount) => amount < 10 ? "Gems_Crumb" : amount < 20 ? "Gems_Handful" : amount < 35 ? "Gems_Bag" : "Gems_Bucket";
}

/// <summary>Explains the wheel.</summary>
public readonly record struct OpenDiscoOfferInfoPopupFlow : IFlow;

public sealed class OpenDiscoOfferInfoPopupFlowRunner : IFlowRunner<OpenDiscoOfferInfoPopupFlow>
{
    public Task Execute(FlowContext context, OpenDiscoOfferInfoPopupFlow flow) => NavigatorRoutes.PushDiscoOfferInfoPopup(context.RootNavigator);
}

public sealed record DiscoOfferInfoPopupWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface IDiscoOfferInfoPopupState : IViewState
{
    void Close();
}

/// <summary>
/// The back key and the close button both end in OnClose, and nothing happens if that isn't set.
/// </summary>
public sealed class DiscoOfferInfoPopupState : ViewState<DiscoOfferInfoPopupWidget>, IDiscoOfferInfoPopupState
{
    public override string View => UiConstants.Views.DiscoOffer.InfoPopup;

    public void Close() => Widget.OnClose?.Invoke();

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class DiscoOfferInfoPopupView : AutoView<IDiscoOfferInfoPopupState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];
}
