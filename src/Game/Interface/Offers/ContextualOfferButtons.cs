/*
 * Puts the buttons of running offers on the main menu, opens an offer on a tap and draws its
 * header in the shop. MainMenuContextualButtonState registers the offers that have a button
 * template with the context in InitState; Build then shows those that the context says have come,
 * filtered by placement, sorted, and cut by Offset and Count. Each button carries only the key of
 * its offer and looks the model up when it is read. A tap starts OpenContextualOfferFlow, and the
 * view keeps OfferButtonPlaces informed of where the button stands.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>The buttons of the offers that are there now.</summary>
public sealed record MainMenuContextualButtonWidget : Widget
{
    /// <summary>At most so many.</summary>
    public int Count { get; init; } = 99;

    /// <summary>So many are left out before the first one.</summary>
    public int Offset { get; init; }

    public ContextualOfferPlacement Placement { get; init; }
}

public sealed class MainMenuContextualButtonState(ContextualOffersModel offers, World world) : BuildState<MainMenuContextualButtonWidget>
{
    /// <summary>
    /// Keys of the two offers that RankOf puts above the others; they are compared without regard
    /// to case.
    /// </summary>
    const string First = "AfterQuest4DeathOfferNonPayer", Second = "AfterIceMeatAcquiredOfferNonPayer";

    /// <summary>Whoever runs on after a sale hunts again before he has read it.</summary>
    const float SecondsToLookUp = 2;

    static readonly Vector2 button = new(115, 125);

    protected override void InitState()
    {
        // The mark needs one offer that fulfils all of it: available, with a button, its next item
        // free, and already come. A free item in an offer still held back doesn't light it.
        Context.Register(HudMark.Offers, () => offers.Values.Exists(offer => offer is { IsAvailable: true, ButtonTemplate: not null, IsNextFree: true } && Context.HasCome(offer.Key)));
        // The conditions are handed over as functions and judged anew at each call. The third
        // argument holds for an offer that no longer wants to pop up, or has done so since it
        // began: with a start at 100, a last popup at 90 does not count, one at 120 does. Only an
        // offer triggered by death gets a command to leave it out. The last condition is true in
        // the caves, while RightMomentSystem is out, or with less than two seconds of rest.
        foreach (var offer in offers.Values)
            if (offer.ButtonTemplate is not null)
                Context.Register(
                    offer.Key, () => offer.MayShowItself, () => !offer.ShouldPopUp || offer.Data.LastPopupTime.Value >= offer.StartTime, () => new(offer.Type == ContextualOfferType.DiscoOffer ? UiConstants.Messages.WHEEL : UiConstants.Messages.OFFER, LocalizationService.Localize(offer.Key)),
                    offer.TriggerPoint == TriggerCategory.Death ? () => world.Execute(new LeaveOutOfferCommand(offer.Key)) : null, () => world.Get<BiomsModel>().Get(BiomKeys.Caves).PlayerInZone || world.System<RightMomentSystem>().IsOut || world.System<CalmSystem>().RestSeconds < SecondsToLookUp);
    }

    protected override Widget Build(BuildContext context)
    {
        // Filtering comes before Skip and Take, so Offset and Count refer to visible buttons only:
        // of A, B, C and D, an Offset of 1 with a Count of 2 shows B and C. The key on the
        // container ties it to its offer when the order changes.
        List<Widget> buttons =
        [
            .. offers.Values.Where(offer => offer.IsAvailable && context.HasCome(offer.Key) && offer.Placement == Widget.Placement && offer.ButtonTemplate is not null)
                .Order(Comparer<ContextualOfferModel>.Create(SortByPreference)).Skip(Widget.Offset).Take(Widget.Count)
                .Select(static offer => new ContainerWidget { Key = offer.Key, Width = button.X, Height = button.Y, Child = new ContextualOfferWidget(offer.Key) }),
        ];
        return buttons.Count == 0 ? new EmptyWidget() : new ColumnWidget { Children = buttons };
    }

    /// <summary>The two early ones stand above, the others by their end.</summary>
    internal static int SortByPreference(ContextualOfferModel offerX, ContextualOfferModel offerY) =>
        (RankOf(offerX), offerX.EndTime).CompareTo((RankOf(offerY), offerY.EndTime));

    /// <summary>
    /// The rank is compared before the end time: the first key with an end at 500 gives (0, 500)
    /// and stands above any other offer with (2, 100). Within the same rank the one that ends
    /// sooner comes first.
    /// </summary>
    static int RankOf(ContextualOfferModel offer) =>
        offer.Key.Equals(First, StringComparison.InvariantCultureIgnoreCase) ? 0 : offer.Key.Equals(Second, StringComparison.InvariantCultureIgnoreCase) ? 1 : 2;
}

/// <summary>Opens an offer, and tells how long it is there.</summary>
public sealed record ContextualOfferWidget(string OfferKey) : Widget;

public interface IContextualOfferState : IViewState
{
    string OfferKey { get; }

    /// <summary>Of a pack by days: until the next one.</summary>
    int SecondsBeforeEnd { get; }

    bool IsAvailable { get; }

    /// <summary>Something there costs nothing.</summary>
    bool HasMention { get; }

    void Open();
}

public sealed class ContextualOfferState(ContextualOffersModel offers, World world) : ViewState<ContextualOfferWidget>, IContextualOfferState
{
    public override string View => Offer.ButtonTemplate ?? UiConstants.Views.ContextualOffer.ButtonView;

    public string OfferKey => Widget.OfferKey;

    public int SecondsBeforeEnd => Offer.IsActiveDayBased ? Offer.DayBasedSecondsUntilNextAvailableClaim : Offer.SecondsBeforeEnd;

    public bool IsAvailable => Offer.IsAvailable;

    /// <summary>
    /// Depends on the mark that MainMenuContextualButtonState registers, so a free item alone is
    /// not enough.
    /// </summary>
    public bool HasMention => Offer.IsNextFree && Context.IsMarked(HudMark.Offers);

    ContextualOfferModel Offer => offers.Get(OfferKey);

    /// <summary>
    /// The button can still be pressed when its offer has just ended, hence the check. If the page
    /// is already open, the flow returns at once by IsPageOpen.
    /// </summary>
    public void Open()
    {
        if (!IsAvailable) return;
        offers.SendEvent(Offer, "offer_button", "opened");
        world.InitiateFlowOfTap(new OpenContextualOfferFlow(OfferKey)).Forget();
    }
}

public sealed class ContextualOfferView : AutoView<IContextualOfferState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];

    /// <summary>A page that is closed shrinks to here. The list may have to be scrolled for that.</summary>
    protected override void Update()
    {
        Element.HopIfNew(State.OfferKey);
        // Climbs through all parents without stopping at the first list, so that nested lists each
        // scroll the button into view.
        if (OfferButtonPlaces.IsSought(State.OfferKey))
            for (var around = Element.Parent; around is not null; around = around.Parent)
                if (around is Engine.Templates.Scroll list) list.Reveal(Element);
        // Half of width and height is the middle of the button, for 115 by 125 the point (57.5,
        // 62.5), turned into canvas coordinates. It is set at each update, after any scrolling was
        // asked for.
        OfferButtonPlaces.Set(State.OfferKey, Element.ToCanvas(new Vector2(Element.Bounds.Width, Element.Bounds.Height) / 2));
    }
}

/// <summary>An offer in the shop, above what that sells.</summary>
public sealed record ContextualOfferStoreHeaderWidget(ContextualOfferModel OfferModel) : Widget;

public interface IContextualOfferStoreHeaderState : IViewState
{
    int SecondsBeforeEnd { get; }

    string? DiscountTagAmount { get; }
}

public sealed class ContextualOfferStoreHeaderWidgetState : ViewState<ContextualOfferStoreHeaderWidget>, IContextualOfferStoreHeaderState
{
    /// <summary>
    /// Null if the offer has no template for the shop; unlike the button there is no common view to
    /// fall back on.
    /// </summary>
    public override string? View => Widget.OfferModel.StoreHeaderTemplate;

    public int SecondsBeforeEnd => Widget.OfferModel.SecondsBeforeEnd;

    public string? DiscountTagAmount => Widget.OfferModel.DiscountTagAmount;
}

public sealed class ContextualOfferStoreHeaderView : AutoView<IContextualOfferStoreHeaderState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("discount", () => State.DiscountTagAmount, "+54%")];
}
