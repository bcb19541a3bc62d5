/*
 * Opens the page that sells an event's pass and compass, and decides which offer it makes. The
 * state works out what the player owns from the items that the store items drop, and from that and
 * the end of the event it shows at most one of three cards: both together, the pass alone or the
 * compass alone. A purchase runs as a flow of its own and reports back through OnEnd, which closes
 * the page once something was bought. The view fills the cards with prices and with the currencies
 * that come besides.
 */
using System.Globalization;

namespace Grellix.Game;

/// <summary>Offers what still makes sense of pass and compass, until the page is closed.</summary>
public readonly record struct OpenMultiprogressPurchasePassPopupFlow(string EventKey) : IFlow;

public sealed class OpenMultiprogressPurchasePassPopupFlowRunner : IFlowRunner<OpenMultiprogressPurchasePassPopupFlow>
{
    /// <summary>
    /// The permission to interrupt lasts as long as the page is awaited and ends with it, also when
    /// the await throws.
    /// </summary>
    public async Task Execute(FlowContext context, OpenMultiprogressPurchasePassPopupFlow flow)
    {
        // What is bought there runs beside this flow.
        using (context.AllowFlowInterruption(this)) await NavigatorRoutes.PushOpenMultiprogressPurchasePassPopup(context.RootNavigator, flow.EventKey);
    }
}

/// <summary>Sells the pass, which opens the premium side of all stages, and the compass, which leads to the nearest carrier.</summary>
public sealed record MultiProgressTimeEventPurchasePassPopupWidget(string EventKey) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMultiProgressTimeEventPurchasePassPopupState : IViewState
{
    string EventKey { get; }

    string CompassPremiumPassLocalizedPrize { get; }

    string PremiumPassLocalizedPrize { get; }

    string CompassPassLocalizedPrize { get; }

    /// <summary>The player can't pay now what the page offers.</summary>
    bool IsTooDear { get; }

    bool ShowCompassPass { get; }

    bool ShowPremiumPass { get; }

    bool ShowPremiumCompassPass { get; }

    /// <summary>What comes with the compass besides, from 1. Nothing: that place is empty.</summary>
    CurrencyDropDef? GetCompassPassExtra(int index);

    CurrencyDropDef? GetCompassPremiumPassExtra(int index);

    void Close();

    void PurchaseCompassPass();

    void PurchasePremiumCompassPass();

    void PurchasePremiumPass();
}

public sealed class MultiProgressTimeEventPurchasePassPopupState(
    MultiprogressEventProgressesModel progresses, IStore store, World world, TimedEventsModel events, StoreItemsModel storeItems, ItemsModel items, IAnalytics analytics,
    MultiprogressEventSegmentsModel segments) : ViewState<MultiProgressTimeEventPurchasePassPopupWidget>, IMultiProgressTimeEventPurchasePassPopupState
{
    public override string View => TimedEvent.Def.multiprogressPurchasePopup ?? UiConstants.Views.TimedEvents.MultiprogressPurchasePassPopupView;

    public string EventKey => Widget.EventKey;

    public TimedEventModel TimedEvent => events.Get(EventKey);

    public MultiprogressEventSegmentModel Segment => segments.Get(TimedEvent.MultiprogressSegment!);

    public string CompassPremiumPassLocalizedPrize => store.PriceText(Segment.StoreItemKeyPremiumCompass);

    public string PremiumPassLocalizedPrize => store.PriceText(Segment.StoreItemKeyPremium);

    public string CompassPassLocalizedPrize => store.PriceText(Segment.StoreItemKeyCompass);

    /// <summary>
    /// Asks for the price of the card that is shown, in the same order of choice as the Show
    /// properties. When no card is shown, it asks for the compass.
    /// </summary>
    public bool IsTooDear => store.IsTooDear(ShowPremiumCompassPass ? Segment.StoreItemKeyPremiumCompass : ShowPremiumPass ? Segment.StoreItemKeyPremium : Segment.StoreItemKeyCompass);

    /// <summary>
    /// The three Show properties exclude each other. Owning nothing gives this card, the pass alone
    /// gives the compass card, the compass alone gives the pass card, and owning both gives none.
    /// </summary>
    public bool ShowPremiumCompassPass => !IsFinished && !HasPass && !HasCompass;

    /// <summary>
    /// After the end a compass has nothing left to find, so one who owns nothing is offered only
    /// the pass, which still opens the premium side of the stages he reached.
    /// </summary>
    public bool ShowPremiumPass => !HasPass && (IsFinished || HasCompass);

    public bool ShowCompassPass => !IsFinished && HasPass && !HasCompass;

    /// <summary>
    /// An inactive event counts as finished here, unlike on the event's page, where finished also
    /// requires that it runs.
    /// </summary>
    bool IsFinished => !TimedEvent.IsActive || progresses.IsFinished(TimedEvent);

    bool HasPass => HasItemFromPurchase(Segment.StoreItemKeyPremium!);

    bool HasCompass => HasItemFromPurchase(Segment.StoreItemKeyCompass!);

    public CurrencyDropDef? GetCompassPassExtra(int index) => GetExtra(Segment.StoreItemKeyCompass!, index);

    public CurrencyDropDef? GetCompassPremiumPassExtra(int index) => GetExtra(Segment.StoreItemKeyPremiumCompass!, index);

    public void Close() => Widget.OnClose?.Invoke();

    public void PurchaseCompassPass() => Purchase(Segment.StoreItemKeyCompass!, hasPass: false, hasCompass: true);

    public void PurchasePremiumCompassPass() => Purchase(Segment.StoreItemKeyPremiumCompass!, hasPass: true, hasCompass: true);

    public void PurchasePremiumPass() => Purchase(Segment.StoreItemKeyPremium!, hasPass: true, hasCompass: false);

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);

    /// <summary>
    /// The flags say what the store item contains: hasCompass decides what is committed along with
    /// the purchase, hasPass what is reported afterwards.
    /// </summary>
    void Purchase(string storeItemKey, bool hasPass, bool hasCompass)
    {
        // Stays null for the pass alone, so nothing is committed besides. With a compass in the
        // purchase, the command to follow it goes along.
        BatchCommand? besides = null;
        if (hasCompass)
        {
            besides = new BatchCommand();
            besides.Add(new FollowCompassCommand());
        }

        // Not awaited: the flow that opened this page is still waiting for it to close, and the
        // result comes through the callback.
        var flow = new PurchaseStoreItemByIapFlow(storeItemKey, $"multiprogress_purchase_{storeItemKey}", waitForCollect: true, isBought => OnEnd(isBought, hasPass), offerId: EventKey) { CommitWith = besides };
        world.InitiateFlow(flow, checkSingle: false).Forget();
    }

    /// <summary>
    /// If nothing was bought the page stays open, so he can try again. The report carries the
    /// number of stages already achieved, such as 4 when he buys the pass after the fourth.
    /// </summary>
    void OnEnd(bool isBought, bool hasPass)
    {
        if (!isBought) return;
        if (hasPass) analytics.Send(new EventPremiumStarted(EventKey, progresses.GetProgressBySegment(TimedEvent.MultiprogressSegment).Count(static stage => stage.IsAchieved)));
        Close();
    }

    /// <summary>
    /// Only item drops decide; currencies are skipped, as they can be spent. A store item that
    /// drops a compass and two currencies is owned once the compass is there. One without any item
    /// drop would count as owned, and its card would not be offered.
    /// </summary>
    bool HasItemFromPurchase(string storeItemKey) => storeItems.Get(storeItemKey).ExtraDrops.TrueForAll(drop => drop is not ItemDropDef item || items.Has(item.key));

    /// <summary>
    /// Counts only the currencies, from 1: in a list of an item, then two currencies, index 1 is
    /// the first currency. Past the end it gives null.
    /// </summary>
    CurrencyDropDef? GetExtra(string storeItemKey, int index) => storeItems.Get(storeItemKey).ExtraDrops.OfType<CurrencyDropDef>().ElementAtOrDefault(index - 1);
}

public sealed class MultiProgressTimeEventPurchasePassPopupView : AutoView<IMultiProgressTimeEventPurchasePassPopupState>
{
    /// <summary>
    /// So many places each card has. A further currency in the store item would be given but not
    /// shown here.
    /// </summary>
    const int Extras = 3;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("compass_premium_pass/prize", () => State.CompassPremiumPassLocalizedPrize),
        this.Variable("meteor_pass/prize", () => State.PremiumPassLocalizedPrize),
        this.Variable("meteor_compass/prize", () => State.CompassPassLocalizedPrize),
        .. Extra("meteor_compass", index => State.GetCompassPassExtra(index)),
        .. Extra("compass_premium_pass", index => State.GetCompassPremiumPassExtra(index)),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("close", () => State.Close()),
        this.Event("purchase_premium_compass_pass", () => State.PurchasePremiumCompassPass()),
        this.Event("purchase_premium_pass", () => State.PurchasePremiumPass()),
        this.Event("purchase_compass_pass", () => State.PurchaseCompassPass()),
    ];

    IEnumerable<AutoViewVariableBinding> Extra(string card, Func<int, CurrencyDropDef?> drop)
    {
        for (var i = 1; i <= Extras; i++)
        {
            // The loop has a single variable i that the lambdas would share, and all of them would
            // read 4 after it ends. The copy keeps each one's own index; the number is written as
            // 01, 02, 03 for the variable names.
            var (index, number) = (i, i.ToString("D2", CultureInfo.InvariantCulture));
            yield return this.Variable($"{card}/has_extra_{number}", () => drop(index) is not null);
            // An empty place still has to give a key and an amount, so it gets a filler with
            // amount 0; has_extra tells the view that nothing is there.
            yield return this.Variable($"{card}/extra_resource_{number}_key", () => drop(index)?.currency ?? CurrencyKeys.Caviar);
            yield return this.Variable($"{card}/extra_amount_{number}_amount", () => (drop(index)?.amount ?? BigDouble.Zero).RoundToIntUnsafe());
        }
    }
}
