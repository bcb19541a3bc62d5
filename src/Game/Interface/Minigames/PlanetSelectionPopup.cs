/*
 * Shows the planets of one timed event with prices, rewards, milestones and an offer, and lets the
 * player set out from there. The flow runner reports the opening and pushes the page, whose state
 * looks up its sky by the event's key and reads the models anew for most values. On opening, the
 * state promises the rewards and pays the milestones that are due, one by one. A row checks
 * whether it may be bought, closes the page and starts FlyToPlanetFlow, which takes the price.
 * PlanetSlots turns drops into template variables for both the offer and the rows. The Ticket
 * counter at the end works without the page.
 */
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Shows the planets of a sky. Ends as soon as the page is there.</summary>
public readonly record struct OpenMinigamePlanetSelectionPopupFlow(TimedEventModel TimedEvent) : IFlow;

/// <summary>All planets of a sky, what each costs and pays, and how far the player has come.</summary>
public sealed record MinigamePlanetSelectionPopupWidget(TimedEventModel TimedEvent) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMinigamePlanetSelectionPopupState : IViewState
{
    string EventKey { get; }

    int SecondsLeft { get; }

    ComingSkies Coming { get; }

    /// <summary>When the first of them opens. Another one may still come before the others.</summary>
    string ComingWhen { get; }

    WidgetState GamesPanel { get; }

    WidgetState MilestonesPanel { get; }

    WidgetState CurrenciesPanel { get; }

    int CurrentProgress { get; }

    int MaxProgress { get; }

    float CurrentProgressPercent { get; }

    /// <summary>All are won: where it goes on.</summary>
    string NextSky { get; }

    /// <summary>The day when it opens.</summary>
    string NextSkyWhen { get; }

    /// <summary>He hasn't won any planet yet. All that comes later is left out: he reads where he flies, and what for.</summary>
    bool IsFirst { get; }

    bool OfferAvailable { get; }

    string OfferLocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool OfferIsTooDear { get; }

    IReadOnlyList<OfferSlot> OfferRewards { get; }

    /// <summary>How many he needs for the next planet and hasn't.</summary>
    int MissingTickets { get; }

    /// <summary>They count only at the launch pad.</summary>
    bool IsCarryingTickets { get; }

    /// <summary>0: one has landed.</summary>
    int SecondsToComet { get; }

    /// <summary>The capsule stands on Home Island.</summary>
    bool IsElsewhere { get; }

    void Close();

    void OpenInfo();

    /// <summary>Leads to where they land.</summary>
    void ShowComet();

    void PurchaseOffer();
}

public sealed class MinigamePlanetSelectionPopupState : ViewState<MinigamePlanetSelectionPopupWidget>, IMinigamePlanetSelectionPopupState
{
    /// <summary>Where he flies, and what the next flight costs.</summary>
    const int ShownAtFirst = 2;

    [Inject] readonly World world = null!;
    [Inject] readonly MinigamesModel minigames = null!;
    [Inject] readonly MinigameEventsModel skies = null!;
    [Inject] readonly TimedEventsModel events = null!;
    [Inject] readonly StoreItemsModel storeItems = null!;
    [Inject] readonly LookupCollection<PurchaseDef> purchases = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly IStore store = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly UnitsModel units = null!;
    [Inject] readonly Sources sources = null!;
    [Inject] readonly GuidanceModel guidance = null!;
    [Inject] readonly EventsCalendar calendar = null!;
    [Inject] readonly Tomorrow tomorrow = null!;

    readonly ChildHolder games, milestones, counters;
    /// <summary>
    /// This and coming are made at the first read and then kept, as they are bound to the Lifetime
    /// of this state. Their lambdas still ask for the current sky or event each time.
    /// </summary>
    TicketWait? tickets;
    ComingSkies? coming;

    public MinigamePlanetSelectionPopupState()
    {
        // Before the first win two rows are built at most, afterwards as many as there are
        // planets, since MaxProgress is their count. A sky of 5 shows rows 0 and 1 at first, and
        // later 0 to 4.
        games = Child(() => new ColumnWidget { Children = [.. Planets.Take(IsFirst ? ShownAtFirst : MaxProgress).Select(BuildRow)], Gap = 18 });
        milestones = Child(() => new RowWidget { Children = [.. Planets.Select((_, index) => BuildMilestone(index))] });
        counters = Child(() => new RowWidget
        {
            Children = skies.HasReviveTokenCurrentEvent && currencies.Get(CurrencyKeys.MinigameReviveToken).IsKnown ? [Counter(CurrencyKeys.MinigameTicket), Counter(CurrencyKeys.MinigameReviveToken)] : [Counter(CurrencyKeys.MinigameTicket)],
            MainAlignment = Alignment.Center,
            Gap = 20,
        });
    }

    public override string View => UiConstants.Views.Minigame.MinigamePlanetSelectionPopup;

    /// <summary>
    /// Null if no sky has the key of the event. What is built on it then falls back: no planets,
    /// progress 0, no offer, no next sky.
    /// </summary>
    public MinigameEventModel? EventModel => skies.GetByEventKey(EventKey);
    public string EventKey => Widget.TimedEvent.Key;
    /// <summary>
    /// An event may run out while the page is open. It then stays at 0 and doesn't go below.
    /// </summary>
    public int SecondsLeft => Math.Max(Widget.TimedEvent.SecondsBeforeEnd, 0);
    public ComingSkies Coming => coming ??= new ComingSkies(Lifetime, () => Widget.TimedEvent, events, calendar);
    public int CurrentProgress => EventModel?.PlanetsFinished ?? 0;
    public int MaxProgress => Planets.Count;
    /// <summary>
    /// A share from 0 to 1, not up to 100: 2 of 5 gives 0.4. The cast comes before the division,
    /// which would otherwise cut it to 0. Max turns 0 / 0 for an empty sky into 0 / 1.
    /// </summary>
    public float CurrentProgressPercent => (float)CurrentProgress / Math.Max(MaxProgress, 1);
    /// <summary>
    /// Progress 0 in this sky isn't enough. Who has caught the giant of any planet in minigames
    /// knows the way already, so a new sky shows him all its rows at once.
    /// </summary>
    public bool IsFirst => CurrentProgress == 0 && !minigames.Values.Any(WasWon);
    public string NextSky => EventModel is { GalaxyConquered: true } ? skies.FindUnseen(events) : "";
    public string NextSkyWhen => NextSkies.SayWhen(tomorrow, NextSky);
    /// <summary>
    /// Only the first coming event is asked for its day. If no number of days is known for its key,
    /// the text is empty.
    /// </summary>
    public string ComingWhen => tomorrow.DaysTo(Coming[0].Key) is { } days ? StepWording.DayOf(days) : "";
    public int MissingTickets => Tickets.Missing;
    public bool IsCarryingTickets => Tickets.IsCarrying;
    public int SecondsToComet => Tickets.Seconds;
    public bool IsElsewhere => !locations.Current.IsMain;

    /// <summary>What helps on the way. Who has been everywhere needs it no more.</summary>
    public StoreItemModel? StoreItem => EventModel is { GalaxyConquered: false } sky && storeItems.TryGet(sky.Def.popupStoreItem, out var item) ? item : null;
    /// <summary>
    /// An item alone doesn't bring up the offer: the revive token must be known as well. Price and
    /// rewards don't check this, so the template has to go by this value.
    /// </summary>
    public bool OfferAvailable => StoreItem is not null && currencies.Get(CurrencyKeys.MinigameReviveToken).IsKnown;
    public string OfferLocalizedPrice => StoreItem is { } item ? store.PriceText(item.Key) : "";
    /// <summary>
    /// Without an item the key handed over is null.
    /// </summary>
    public bool OfferIsTooDear => store.IsTooDear(StoreItem?.Key);
    /// <summary>
    /// The drops of the purchase come before the extra ones of the item. As only three slots are
    /// bound, the extras are cut first: of 2 and 2, the last one isn't seen. An unknown purchase
    /// leaves just the extras.
    /// </summary>
    public IReadOnlyList<OfferSlot> OfferRewards => StoreItem is not { } item ? []
        : PlanetSlots.Of(purchases.TryGet(item.IapPurchaseKey, out var purchase) ? [.. purchase.drops, .. item.ExtraDrops] : item.ExtraDrops, currencies);

    public WidgetState GamesPanel => games.State;
    public WidgetState MilestonesPanel => milestones.State;
    public WidgetState CurrenciesPanel => counters.State;

    TicketWait Tickets => tickets ??= new TicketWait(Lifetime, () => EventModel, currencies, heroes, sources);
    List<MinigameEventPlanetDef> Planets => EventModel?.Planets ?? [];

    public void Close() => Widget.OnClose?.Invoke();

    public void OpenInfo() => world.InitiateFlow(new OpenMinigameInfoFlow(), checkSingle: false).Forget();

    public void ShowComet()
    {
        // Goes by the currency of the next planet, whichever that is. Without a sky or a next
        // planet the tap does nothing.
        if (EventModel?.NextPlanet is { } next) QuestGuide.LeadTo(guidance.StepTo(next.costCurrency));
    }

    public void PurchaseOffer()
    {
        // The item is looked up again at the tap. If the sky has been conquered by then, StoreItem
        // is null and nothing is bought.
        if (StoreItem is { } item) world.InitiateFlowOfTap(new PurchaseStoreItemByIapFlow(item.Key, "offer_popup", offerId: EventKey)).Forget();
    }

    protected override void InitState()
    {
        Context.Route?.OnBack(Lifetime, Close);
        if (EventModel is { } sky) world.Execute(new PromisePlanetRewardsCommand(sky));
        // Not awaited, so the page needn't wait for the drops. The method watches the Lifetime
        // itself.
        ClaimMilestones().Forget();
    }

    /// <summary>One after the other, each with its mark in the same transaction. What fails is tried again when the page next opens.</summary>
    async Task ClaimMilestones()
    {
        // Lets InitState return before the first drop flow starts.
        await Wait.NextFrame();
        if (EventModel is not { } sky) return;
        // Orders count from 1, the list from 0. With 1 claimed, 3 planets won and 5 rewards,
        // orders 2 and 3 are paid from places 1 and 2. Min keeps the order within the list when
        // more planets are won than there are rewards. Once the page is gone no further drop is
        // started, and the next opening goes on after the last mark.
        for (var order = sky.LastMilestoneClaimed + 1; order <= Math.Min(sky.PlanetsFinished, sky.MilestoneRewards.Count) && !Lifetime.IsEnded; order++)
        {
            if (AmountOf(sky.MilestoneRewards[order - 1]) is null) continue;
            var mark = new BatchCommand();
            mark.Add(new MinigameSetMilestoneCommand(sky, order));
            await world.InitiateFlow(
                new GeneralDropFlow("minigame-milestone-drop", "galaxy-skirmora-panel", [sky.MilestoneRewards[order - 1]], true, ScreenType.General, null) { CommitWith = mark }, checkSingle: false);
        }
    }

    /// <summary>
    /// EventModel can't be null here, as the rows come from its own planets. A planet without a
    /// model gets an empty widget, so the rows after it keep their index, which is also their place
    /// in the sky.
    /// </summary>
    Widget BuildRow(MinigameEventPlanetDef planet, int index) => minigames.TryGet(planet.planet, out var model)
        ? new MinigamePlanetRowWidget(EventModel!, model, index) { Key = index, OnClose = Widget.OnClose }
        : new EmptyWidget();

    /// <summary>Each planet has its place, also one without a reward.</summary>
    Widget BuildMilestone(int index) => index < EventModel!.MilestoneRewards.Count && EventModel.MilestoneRewards[index] is CurrencyDropDef drop && AmountOf(drop) is { } amount
        ? new MinigameMilestoneWidget(EventModel, index + 1, drop.currency, amount)
        : new EmptyWidget();

    /// <summary>
    /// Judged by the giant of the planet, not by the progress of a sky. A giant that units doesn't
    /// have counts as not caught.
    /// </summary>
    bool WasWon(MinigameModel planet) => units.TryGet(planet.GiantKey, out var giant) && giant.WasCaught;

    /// <summary>
    /// Null for a drop that isn't a currency, and for one that comes to zero or less. The milestone
    /// bar and the claims both ask here, so what has no mark on the bar starts no drop flow either.
    /// </summary>
    BigDouble? AmountOf(DropDef drop) => drop is CurrencyDropDef money && currencies.CalculateAmount(money) is var amount && amount > BigDouble.Zero ? amount : null;

    static CurrencyWidget Counter(string key) => new(key, null) { Key = key, ViewReference = UiConstants.Views.Currencies.CurrencyNarrowView };
}

public sealed class MinigamePlanetSelectionPopupView : AutoView<IMinigamePlanetSelectionPopupState>
{
    /// <summary>The page has room for so many.</summary>
    const int ComingSkies = 4;

    public ViewPanel gamesPanel = new(), milestonesPanel = new(), currenciesPanel = new();

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("seconds_before_end", () => State.SecondsLeft, 1000),
        .. NextSkies.Variables(this, () => State.NextSky),
        .. PlanetSlots.Variables(this, () => State.OfferRewards),
        .. Enumerable.Range(0, ComingSkies).SelectMany(ComingVariables),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("quit_anyway", () => State.Close()),
        this.Event("close", () => State.Close()),
        this.Event("open_info", () => State.OpenInfo()),
        this.Event("show_comet", () => State.ShowComet()),
        this.Event("purchase_offer", () => State.PurchaseOffer()),
    ];

    /// <summary>
    /// Places count from 0, names in the template from 1: index 0 fills coming1_key and
    /// coming1_seconds.
    /// </summary>
    IEnumerable<AutoViewVariableBinding> ComingVariables(int index) =>
        [this.Variable($"coming{index + 1}_key", () => State.Coming[index].Key, ""), this.Variable($"coming{index + 1}_seconds", () => State.Coming[index].Seconds, 0)];
}

/// <summary>One planet with its price and what it pays.</summary>
public sealed record MinigamePlanetRowWidget(MinigameEventModel EventModel, MinigameModel Model, int Index) : Widget
{
    /// <summary>
    /// BuildRow puts the OnClose of the page here, so buying in a row closes the whole page.
    /// </summary>
    public Action? OnClose { get; set; }
}

public interface IMinigamePlanetRowState : IViewState
{
    string PlanetName { get; }

    /// <summary>
    /// Counts from 0 and is the place in the sky's planets. The view adds 1 for the template.
    /// </summary>
    int Index { get; }

    /// <summary>Only the next one can be flown to.</summary>
    bool Locked { get; }

    bool Finished { get; }

    BigDouble Price { get; }

    bool IsFree { get; }

    string PriceCurrencyKey { get; }

    bool CanBuy { get; }

    string ColorKey { get; }

    IReadOnlyList<OfferSlot> Slots { get; }

    /// <summary>Who has metal.</summary>
    string GiantKey { get; }

    string MetalKey { get; }

    int Metal { get; }

    /// <summary>What it is for, once he has tapped it.</summary>
    string MetalAbout { get; }

    void ExplainMetal();

    void Buy();
}

public sealed class MinigamePlanetRowState(World world, CurrenciesModel currencies, UnitsModel units, GameData gameData, LocationsModel locations) : ViewState<MinigamePlanetRowWidget>, IMinigamePlanetRowState
{
    /// <summary>
    /// Belongs to this row alone, so explaining one metal leaves the other rows as they are.
    /// </summary>
    readonly Atom<bool> isMetalExplained = new(false);

    public override string View => UiConstants.Views.Minigame.MinigamePlanetRow;

    public string PlanetName => Widget.Model.Key;
    public int Index => Widget.Index;
    public bool Finished => Index < Widget.EventModel.PlanetsFinished;
    /// <summary>
    /// True for planets already won too, not just for later ones. With 2 finished, rows 0 and 1 are
    /// finished and locked, row 2 is open, and row 3 is locked but not finished. A template has to
    /// look at Finished first to tell them apart.
    /// </summary>
    public bool Locked => Index != Widget.EventModel.PlanetsFinished;
    public BigDouble Price => Planet.cost;
    public bool IsFree => Price == BigDouble.Zero;
    public string PriceCurrencyKey => Planet.costCurrency;
    /// <summary>
    /// The price is compared in the planet's own currency. A free planet passes with an amount of
    /// 0, but the player must still be at the main location. Away from it the row takes the blocked
    /// colour, however much he has.
    /// </summary>
    public bool CanBuy => currencies.Get(PriceCurrencyKey).Amount >= Price && locations.Current.IsMain;
    public string ColorKey => CanBuy ? UiConstants.ColorKeys.Default : UiConstants.ColorKeys.Blocked;
    public string GiantKey => Widget.Model.GiantKey;
    /// <summary>
    /// If the giant is unknown or has no cost, Load is a default pair: its key is null, which
    /// becomes empty here, and Metal is 0.
    /// </summary>
    public string MetalKey => Load.Key ?? "";
    public int Metal => Load.Value.RoundToIntUnsafe();
    public string MetalAbout => isMetalExplained.Value ? LocalizationService.Localize(CurrencyState.About + MetalKey) : "";

    /// <summary>The income may become known only while the page is open.</summary>
    public IReadOnlyList<OfferSlot> Slots => PlanetSlots.Of(Widget.EventModel.GetRewards(Index, Widget.Model), currencies);

    /// <summary>
    /// Index must lie within the sky's planets. BuildRow sees to that, as it counts along the same
    /// list.
    /// </summary>
    MinigameEventPlanetDef Planet => Widget.EventModel.Planets[Index];

    /// <summary>What the giant carries.</summary>
    KeyValuePair<string, BigDouble> Load => units.TryGet(GiantKey, out var giant) ? giant.CurrentCost.FirstOrDefault() : default;

    /// <summary>
    /// A second tap hides the text again.
    /// </summary>
    public void ExplainMetal() => isMetalExplained.Value = !isMetalExplained.Value;

    /// <summary>The flight pays. If it can't, nobody starts, and the page stays.</summary>
    public void Buy()
    {
        // Asked again at the tap, since the template can send it for a row that is locked or too
        // dear. Only here does the page stay open. Past this line it closes before the flow has
        // tried to take the price.
        if (gameData.IsPlayingGalaxySkirmora || Locked || !CanBuy) return;
        Widget.OnClose?.Invoke();
        world.InitiateFlow(new FlyToPlanetFlow(Widget.EventModel, Index), checkSingle: false).Forget();
    }
}

public sealed class MinigamePlanetRowView : AutoView<IMinigamePlanetRowState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("index", () => State.Index + 1, 1),
        this.Variable("currency_key", () => State.PriceCurrencyKey, CurrencyKeys.MinigameTicket),
        this.Variable("giant_key", () => State.GiantKey, ""),
        this.Variable("metal_key", () => State.MetalKey, ""),
        .. PlanetSlots.Variables(this, () => State.Slots),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("buy", () => State.Buy()), this.Event("explain_metal", () => State.ExplainMetal())];
}

/// <summary>What so many won planets pay.</summary>
public sealed record MinigameMilestoneWidget(MinigameEventModel MinigameEventModel, int MilestoneOrder, string CurrencyIconKey, BigDouble Amount) : Widget;

public interface IMinigameMilestoneState : IViewState
{
    BigDouble Amount { get; }

    string IconKey { get; }

    bool IsDone { get; }
}

public sealed class MinigameMilestoneState : ViewState<MinigameMilestoneWidget>, IMinigameMilestoneState
{
    public override string View => UiConstants.Views.Minigame.MinigameMilestone;

    public BigDouble Amount => Widget.Amount;

    public string IconKey => Widget.CurrencyIconKey;

    /// <summary>
    /// Goes by what is claimed, not by what is won. With 3 planets won and 1 milestone claimed,
    /// order 2 isn't done until its drop has set the mark, so the marks appear in turn while the
    /// claims run.
    /// </summary>
    public bool IsDone => Widget.MinigameEventModel.LastMilestoneClaimed >= Widget.MilestoneOrder;
}

public sealed class MinigameMilestoneView : AutoView<IMinigameMilestoneState>;

/// <summary>The first three rewards of a list, as templates show them.</summary>
static class PlanetSlots
{
    /// <summary>
    /// A limit of the bindings only: Of returns every slot it finds.
    /// </summary>
    const int Shown = 3;

    /// <summary>
    /// Drops that give no slot are left out, and later ones move up. If the second of four gives
    /// none, the third drop stands in slot2 and the fourth in slot3.
    /// </summary>
    public static List<OfferSlot> Of(IEnumerable<DropDef> drops, CurrenciesModel currencies)
    {
        var slots = new List<OfferSlot>();
        foreach (var drop in drops)
        {
            var slot = default(OfferSlot);
            if (drop.TryGetOfferSlot(currencies, ref slot)) slots.Add(slot);
        }

        return slots;
    }

    public static IEnumerable<AutoViewVariableBinding> Variables<TState>(AutoView<TState> view, Func<IReadOnlyList<OfferSlot>> slots) where TState : class, IViewState
    {
        for (var i = 0; i < Shown; i++)
        {
            // The lambdas run long after this round. All rounds share i, which is 3 by the end, so
            // each round needs its own copy.
            var index = i;
            yield return view.Variable($"slot{i + 1}_active", () => Slot(index).active, true);
            yield return view.Variable($"slot{i + 1}_amount", () => Slot(index).amount, 100);
            yield return view.Variable($"slot{i + 1}_key", () => Slot(index).key ?? "", CurrencyKeys.HardCurrency);
        }

        // Asks for the list at each read, so rewards that become known later appear without new
        // bindings. A place past the end gives a default slot: with 2 rewards, slot3 is inactive
        // and its key is empty.
        OfferSlot Slot(int index) => slots() is var all && index < all.Count ? all[index] : default;
    }
}

/// <summary>Explains once more how it goes on planets.</summary>
public readonly record struct OpenMinigameInfoFlow : IFlow;

public sealed class OpenMinigameInfoFlowRunner(MinigamesSystem runs) : IFlowRunner<OpenMinigameInfoFlow>
{
    public Task Execute(FlowContext context, OpenMinigameInfoFlow flow)
    {
        // Set when the page is asked for, whether or not he reads to the end.
        runs.HasReadExplanation = true;
        return NavigatorRoutes.PushMinigameInfoPopup(context.RootNavigator);
    }
}

public sealed class OpenMinigamePlanetSelectionPopupFlowRunner(MinigameEventsModel skies, IAdvertising advertising, IAnalytics analytics) : IFlowRunner<OpenMinigamePlanetSelectionPopupFlow>
{
    public Task Execute(FlowContext context, OpenMinigamePlanetSelectionPopupFlow flow)
    {
        OpenEventMenuFlowRunner.Meet(context, flow.TimedEvent);
        // Only the report needs the sky. The page is pushed without one too, and is then empty.
        if (skies.GetByEventKey(flow.TimedEvent.Key) is { } sky)
        {
            var next = sky.NextPlanet;
            // The cast drops the fraction, so a cost of 2.9 is sent as 2. Without a next planet
            // the cost is 0 and the name is empty.
            analytics.Send(new GalaxySkirmoraUIAnalyticsEvent("popUp", flow.TimedEvent.Key, (int)(next?.cost.ToFloatUnsafe() ?? 0), next?.planet ?? "", advertising.IsRewardedAvailable));
        }

        return NavigatorRoutes.PushMinigamePlanetSelectionScreen(context.RootNavigator, flow.TimedEvent);
    }
}

/// <summary>How many Tickets the player has, within the button of a sky.</summary>
public sealed record MinigameTicketCountWidget : Widget;

public interface IMinigameTicketCountState : IViewState
{
    int TicketCount { get; }

    /// <summary>All planets are won: nobody needs Tickets today.</summary>
    bool IsWon { get; }
}

public sealed class MinigameTicketCountState(World world, CurrenciesModel currencies, MinigameEventsModel skies) : ViewState<MinigameTicketCountWidget>, IMinigameTicketCountState
{
    public override string View => UiConstants.Views.Minigame.MinigameTicketCount;

    public int TicketCount => currencies.Get(CurrencyKeys.MinigameTicket).AmountWithDelayedVisualization.RoundToIntUnsafe();

    /// <summary>
    /// Looks at all skies, not at a single event.
    /// </summary>
    public bool IsWon => !skies.HasPlanetToWin;

    protected override void InitState() => world.Events<DelayedCurrencyReceivedEventData>().Subscribe(Lifetime, batch =>
    {
        // The message comes for Tickets after the first ones, as long as none is spent. First 2
        // received: the total 2 isn't above 2, so nothing. Then 3 more: 5 is above 3 and 5 are
        // still there, so it comes. After a flight for 4 the amount is below the total, and it
        // stays away.
        foreach (var received in batch)
            if (received.currencyKey == CurrencyKeys.MinigameTicket && currencies.Get(received.currencyKey) is var tickets && tickets.TotalCollected > received.amount && tickets.TotalCollected <= tickets.Amount) // whoever has flown knows it
                world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.TICKET));
    });
}

public sealed class MinigameTicketCountView : AutoView<IMinigameTicketCountState>
{
    public Element? icon;

    /// <summary>Tickets have no other counter over the place, so they fly to this one.</summary>
    protected override void Update()
    {
        // Set again at each update, so the target follows the button when the layout moves.
        // Without a main menu there is nowhere to register it, and nothing happens.
        if (HasState && icon is not null) MainMenuWidget.GlobalKey.Current?.CurrenciesRegistry.Set(CurrencyKeys.MinigameTicket, (State.TicketCount > 0 ? icon : Element).Position); // without any it isn't shown
    }
}
