/*
 * Runs a chain of offer cards: a card is paid for, its reward is collected, and the cards move to
 * their new places. A tap reaches RollingOfferItemState.Take, which gives the reward for nothing,
 * for a purchase or for a film, and calls OnClaim only if it was really taken.
 * RollingOfferItemsState.Move then copies the new places from the models, and the next render of
 * RollingOfferItemsView compares them with those it drew last and tweens the difference. State and
 * view share the same second constants, so IsMoving, which blocks claims, falls when the tweens
 * end.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The cards of a chain, like lanterns on one string. Only the first one can be taken; then it goes to the end, and all others move up.</summary>
public sealed record RollingOfferItemsWidget(ContextualOfferModel ContextualOfferModel) : Widget
{
    /// <summary>Where the stars of a card fly to.</summary>
    public IRectTransformRegistry? Stars { get; init; }

    /// <summary>All hang still again.</summary>
    public Action? OnMoved { get; init; }
}

public interface IRollingOfferItemsState : IViewState
{
    IReadOnlyDictionary<string, ChildHolder?> Cards { get; }

    /// <summary>Where each card hangs, as the player sees it: what was taken moves only when its reward's page is closed.</summary>
    int[] Places { get; }

    Element? Stars { get; }

    /// <summary>How many stars the card brings that was taken last.</summary>
    int Points { get; }
}

public sealed class RollingOfferItemsState : ViewState<RollingOfferItemsWidget>, IRollingOfferItemsState
{
    /// <summary>The taken card goes out, the others move up, and it lights up again at the end.</summary>
    public const float OutSeconds = 0.25f, MoveSeconds = 0.7f, LightSeconds = 0.2f;

    /// <summary>
    /// A copy of the models' places, refreshed only in InitState and Move. Cards bound straight to
    /// the models would move as soon as a model's place changes, even under an open reward page.
    /// </summary>
    readonly Atom<int[]> places = new([]);
    readonly Dictionary<string, ChildHolder?> cards = [];

    /// <summary>Some chain moves. Its page waits until it hangs still.</summary>
    [field: ThreadStatic]
    public static bool IsMoving { get; private set; }

    public override string View => UiConstants.Views.RollingOffers.Chain;

    public IReadOnlyDictionary<string, ChildHolder?> Cards => cards;

    public int[] Places => places.Value;

    public Element? Stars => Widget.Stars?.RectTransform;

    public int Points { get; private set; }

    List<RollingOfferModel> Models => Widget.ContextualOfferModel.RollingOfferModels;

    protected override void InitState()
    {
        IsMoving = false;
        places.Value = SavedPlaces();
        for (var i = 0; i < Models.Count; i++)
        {
            // A for loop has one variable for all its rounds, so the lambda below needs a copy of
            // its own. With i itself, each card would later ask for the model behind the last one.
            var card = i;
            // The lock follows the place that is shown, not the one in the model, so the next card
            // opens only when the chain starts to move.
            cards.Add($"card{card + 1}", Child(() => new RollingOfferItemWidget(Models[card], Widget.ContextualOfferModel) { IsLocked = Places[card] != 0, OnClaim = model => Move(model).Forget() }));
        }
    }

    /// <summary>
    /// If the page goes away during a move, Move returns without lowering the flag. Without this
    /// line no card could be claimed until another chain is set up.
    /// </summary>
    protected override void Dispose() => IsMoving = false;

    async Task Move(RollingOfferModel taken)
    {
        IsMoving = true;
        // Set before the places, since the render that follows the new places reads Points for the
        // stars.
        Points = Widget.ContextualOfferModel.PointsOf(taken);
        places.Value = SavedPlaces();
        // 0.25 + 0.7 + 0.2 = 1.15 seconds, the whole way of the taken card, in unscaled time like
        // the tweens.
        await Wait.UnscaledSeconds(OutSeconds + MoveSeconds + LightSeconds);
        if (Lifetime.IsEnded) return;
        IsMoving = false;
        Widget.OnMoved?.Invoke();
    }

    /// <summary>
    /// The index is the card and the value its place. When the first of four cards goes to the end,
    /// 0, 1, 2, 3 becomes 3, 0, 1, 2.
    /// </summary>
    int[] SavedPlaces() => [.. Models.Select(static card => card.Place)];
}

public sealed class RollingOfferItemsView : AutoView<IRollingOfferItemsState>
{
    const string Star = "star";
    const float StarSeconds = 0.6f;

    /// <summary>From one card to the next, across and down.</summary>
    public float columnWidth = 420, rowHeight = 350;

    /// <summary>How far the string swings out where it turns into the next row, and how deep a card dips on its way.</summary>
    public float bend = 110, dip = 24;

    /// <summary>
    /// The places drawn last. Activate empties them, so the first render has nothing to move from
    /// and puts the cards down without a tween, as it does when the number of cards changes.
    /// </summary>
    int[] shown = [];

    protected override void Activate()
    {
        base.Activate();
        shown = [];
    }

    protected override void Render()
    {
        base.Render();
        Render(State.Cards);
        var places = State.Places;
        if (shown.Length == places.Length) Move(shown, places);
        else
            for (var card = 0; card < places.Length; card++) Put(card, PointOf(places[card]));
        shown = places;
    }

    /// <summary>
    /// A card that leaves place 0 is the taken one and goes round; any other card with a new place
    /// slides. Cards that stay, or that the template lacks, are passed over.
    /// </summary>
    void Move(int[] before, int[] after)
    {
        for (var card = 0; card < after.Length; card++)
        {
            if (Element.Find($"card{card + 1}") is not { } lantern || before[card] == after[card]) continue;
            if (before[card] == 0) GoRound(lantern, PointOf(after[card]));
            else Slide(lantern, PointOf(before[card]), PointOf(after[card]));
        }
    }

    /// <summary>
    /// The card shrinks to nothing, jumps to its end unseen, waits while the others slide, and
    /// grows again. The second tween starts when the first completes, so its delay is only
    /// MoveSeconds.
    /// </summary>
    void GoRound(Element lantern, Vector2 end)
    {
        // Stars fly only if there is a bar and it has a layer; the card goes round either way.
        if (State.Stars is { Layer: not null } bar) CurrencyFeedbackUI.ShowBetween(lantern, bar, StarSeconds, State.Points, Star);
        Tween.Number(1, 0, RollingOfferItemsState.OutSeconds, size => Scale(lantern, size)).With(Curves.InQuad).Unscaled().Of(lantern).OnCompleted(() =>
        {
            lantern.at = end;
            Tween.Number(0, 1, RollingOfferItemsState.LightSeconds, size => Scale(lantern, size)).With(Curves.OutQuad).After(RollingOfferItemsState.MoveSeconds).Unscaled().Of(lantern);
        });
    }

    /// <summary>
    /// The sine is 0 at both ends and 1 halfway, so the swing never shifts the end point. In a
    /// chain of four, place 2 to place 1 changes rows: from (-210, 175) to (210, -175), with the
    /// middle pushed out to (-110, 0). Place 1 to place 0 stays in its row and dips by 24 instead.
    /// The tween starts after OutSeconds, when the taken card has gone.
    /// </summary>
    void Slide(Element lantern, Vector2 from, Vector2 to)
    {
        var swing = from.Y == to.Y ? new Vector2(0, dip) : new Vector2(MathF.Sign(from.X) * bend, 0);
        Tween.Number(0, 1, RollingOfferItemsState.MoveSeconds, share =>
        {
            lantern.at = Vector2.Lerp(from, to, share) + swing * MathF.Sin(share * MathF.PI);
            lantern.ChangeLook();
        }).With(Curves.Smooth).After(RollingOfferItemsState.OutSeconds).Unscaled().Of(lantern);
    }

    /// <summary>Rows of two, all in the middle of the page.</summary>
    Vector2 PointOf(int place)
    {
        // Rounded up, so five cards take three rows.
        var rows = (State.Places.Length + 1) / 2;
        // Whole division gives the row and the remainder the column. With four cards, place 0 lies
        // at (-210, -175) and place 3 at (210, 175).
        return new Vector2((place % 2 - 0.5f) * columnWidth, (place / 2 - (rows - 1) / 2f) * rowHeight);
    }

    void Put(int card, Vector2 point)
    {
        if (Element.Find($"card{card + 1}") is not { } lantern) return;
        lantern.at = point;
        lantern.ChangeLook();
    }

    static void Scale(Element lantern, float size)
    {
        lantern.scale = new Vector2(size);
        lantern.ChangeLook();
    }
}

/// <summary>One card: what it gives, and what it costs.</summary>
public sealed record RollingOfferItemWidget(RollingOfferModel Model, ContextualOfferModel ContextualOfferModel) : Widget
{
    public bool IsLocked { get; init; }

    /// <summary>It was taken, and its reward was seen.</summary>
    public Action<RollingOfferModel>? OnClaim { get; init; }
}

public interface IRollingOfferItemState : IViewState
{
    int RewardCount { get; }

    List<OfferSlot> Slots { get; }

    bool IsFree { get; }

    bool IsPaid { get; }

    /// <summary>A scene pays for it.</summary>
    bool IsRV { get; }

    bool RVAvailable { get; }

    bool IsLocked { get; }

    string LocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool IsTooDear { get; }

    int Points { get; }

    void Claim();
}

public sealed class RollingOfferItemState(CurrenciesModel currencies, GamePropertiesModel properties, IAdvertising advertising, IAnalytics analytics, IStore store, World world)
    : ViewState<RollingOfferItemWidget>, IRollingOfferItemState
{
    public static string FreePrice => LocalizationService.Localize("OFFER_FREE");

    /// <summary>
    /// Held from the tap until Take ends, with the reward's page in between. OnClaim raises
    /// IsMoving before the finally block lowers this, so no second tap slips in between the two.
    /// </summary>
    bool isClicked;

    public override string View => Widget.ContextualOfferModel.ItemTemplate ?? UiConstants.Views.RollingOffers.ItemView;

    public int RewardCount => Model.Drops.Count;

    public List<OfferSlot> Slots => Model.Drops.SlotsOf(currencies);

    public bool IsFree => Model.Type == RollingOfferType.Free;

    public bool IsPaid => Model.Type == RollingOfferType.Paid;

    public bool IsRV => Model.Type == RollingOfferType.RV;

    public bool RVAvailable => advertising.IsRewardedAvailable;

    public bool IsLocked => Widget.IsLocked;

    /// <summary>
    /// A card that is paid for with a film shows the free price as well.
    /// </summary>
    public string LocalizedPrice => IsPaid ? store.PriceText(Model.StoreItem) : FreePrice;

    public bool IsTooDear => IsPaid && store.IsTooDear(Model.StoreItem);

    public int Points => Model.PointsReward;

    RollingOfferModel Model => Widget.Model;

    public void Claim()
    {
        if (!IsLocked && !isClicked && !RollingOfferItemsState.IsMoving) Take().Forget();
    }

    /// <summary>Goods, star, count and places are written together, when it is paid.</summary>
    async Task Take()
    {
        isClicked = true;
        try
        {
            var (model, offer, isTaken) = (Model, Widget.ContextualOfferModel, false);
            var taking = new BatchCommand();
            taking.Add(new TakeRollingOfferCommand(offer.Key, model.Key));
            var newCollectScreen = !properties.Get(GameProperties.Booleans.BypassNewCollectScreen);
            // Started only for free cards and film cards. A purchase carries the drops, the
            // command and a callback of its own, so running this flow as well would hand out the
            // reward a second time.
            var reward = new GeneralDropFlow(model.Key, "rolling_offer", model.Drops, newCollectScreen, ScreenType.General, done => isTaken = done) { CommitWith = taking };
            if (IsFree) await world.InitiateFlowOfTap(reward);
            else if (IsPaid)
                await world.InitiateFlowOfTap(new PurchaseStoreItemByIapFlow(
                    model.StoreItem!, "rolling_offer_popup", true, (isBought, _) => isTaken = isBought, model.Drops, newCollectScreen, increaseCounter: true, offer.Key)
                { CommitWith = taking });
            else
            {
                // The film's callback only starts the collecting, so its task is kept and awaited
                // afterwards. If the film wasn't watched, the completed task stays and isTaken
                // remains false.
                Task collecting = Task.CompletedTask;
                await world.InitiateFlowOfTap(new ShowRewardedAdWithCallbackFlow(
                    new RvAnalyticData("rolling_offer_rv", "event_resources", "", true), isWatched => collecting = isWatched ? world.InitiateFlow(reward, checkSingle: false) : collecting));
                await collecting;
            }

            // Nothing was taken, so no event is sent and the chain hangs still; the card can be
            // tapped again.
            if (!isTaken) return;
            analytics.Send(new OfferRewardEvent(model.Key, offer.CumulativeRewardClaims, IsPaid ? model.StoreItem : "Free"));
            Widget.OnClaim?.Invoke(model);
        }
        finally
        {
            isClicked = false;
        }
    }
}

public sealed class RollingOfferItemView : AutoView<IRollingOfferItemState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("is_rv", () => State.IsRV),
        this.Variable("rv_available", () => State.RVAvailable, true),
        .. this.Slots(() => State.Slots),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("claim", () => State.Claim())];
}
