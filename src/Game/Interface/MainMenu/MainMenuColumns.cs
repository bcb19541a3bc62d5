using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>What a video would bring. Each kind has a place of its own, so that no button jumps when another one goes.</summary>
public sealed record MainMenuLeftContainerWidget : Widget;

public interface IMainMenuLeftContainerState : IViewState
{
    WidgetState State { get; }
}

public sealed class MainMenuLeftContainerState : ViewState<MainMenuLeftContainerWidget>, IMainMenuLeftContainerState
{
    const float Button = 125, Booster = 190, Between = 15;

    readonly ChildHolder column;

    [Inject] readonly RVBingesModel binges = null!;
    [Inject] readonly RVOfferModel offer = null!;
    [Inject] readonly RVBoosterOfferModel boosterOffer = null!;
    [Inject] readonly IAdvertising advertising = null!;

    public MainMenuLeftContainerState() => column = Child(() => new ColumnWidget
    {
        MainAlignment = Alignment.End,
        MainSize = AxisSize.Greatest,
        CrossSize = AxisSize.Greatest,
        Children =
        [
            IsFilmThere && Context.HasCome(nameof(AdOfferWidget)) ? new AdOfferWidget() : Space(Button),
            Space(Between),
            IsBoosterThere && Context.HasCome(nameof(AdBoosterOfferWidget)) ? new AdBoosterOfferWidget() : Space(Booster),
            Space(Between),
            Binge is { } binge && Context.HasCome(nameof(RVBingeButtonWidget)) ? new RVBingeButtonWidget(binge.Key) : Space(Button),
        ],
    });

    public override string View => UiConstants.Views.MainMenu.MainMenuLeftContainer;

    public WidgetState State => column.State;

    bool IsFilmThere => advertising.IsRewardedAvailable && offer.IsAvailable;

    bool IsBoosterThere => advertising.IsRewardedAvailable && boosterOffer.IsAvailable;

    /// <summary>What is there when it begins runs down first.</summary>
    RVBingeModel? Binge => !offer.IsActive && !boosterOffer.IsActive && binges.TryFind(static binge => binge.IsAvailable, out var binge) ? binge : null;

    protected override void InitState()
    {
        Context.Register(nameof(AdOfferWidget), () => IsFilmThere);
        Context.Register(nameof(AdBoosterOfferWidget), () => IsBoosterThere);
        Context.Register(nameof(RVBingeButtonWidget), () => Binge is not null);
    }

    static ContainerWidget Space(float height) => new() { Height = height };
}

public sealed class MainMenuLeftContainerView : AutoView<IMainMenuLeftContainerState>
{
    public ViewPanel state = new();
}

/// <summary>Events above, offers below them, letters and the subscription at the bottom.</summary>
public sealed record MainMenuRightContainerWidget : Widget;

public interface IMainMenuRightContainerState : IViewState
{
    /// <summary>Always all in sight: no offer hides a feast.</summary>
    WidgetState Events { get; }

    int EventCount { get; }

    WidgetState StateTop { get; }

    WidgetState StateBottom { get; }

    bool IsUnfolded { get; }

    /// <summary>The menu is open, or about to close: each button has its name beside it.</summary>
    bool IsMenu { get; }
}

public sealed class MainMenuRightContainerState : ViewState<MainMenuRightContainerWidget>, IMainMenuRightContainerState
{
    readonly ChildHolder events, top, bottom;

    [Inject] readonly SubscriptionsModel plans = null!;

    public MainMenuRightContainerState()
    {
        events = Child(static () => new MainMenuEventButtonWidget());
        top = Child(static () => new ScrollListWidget { Children = [new MainMenuContextualButtonWidget(), new MainMenuPiggyBankButtonWidget()] });
        bottom = Child(() => new ColumnWidget // a list would cut marks and names
        {
            Children = [new MainMenuMailBoxButtonWidget(), .. plans.IsOffered && Context.HasCome(HudButton.Plans) ? (Widget[])[new SubscriptionButtonWidget()] : []],
        });
    }

    public override string View => UiConstants.Views.MainMenu.MainMenuRightContainer;

    public WidgetState Events => events.State;

    public int EventCount => ((MainMenuEventButtonState)events.State).AvailableEvents;

    public WidgetState StateTop => top.State;

    public WidgetState StateBottom => bottom.State;

    public bool IsUnfolded => Context.IsUnfolded();

    public bool IsMenu => Context.Find<IMainMenuContainerState>() is { HasFold: true, IsUnfolded: true };
}

public sealed class MainMenuRightContainerView : AutoView<IMainMenuRightContainerState>
{
    public ViewPanel events = new(), stateTop = new(), stateBottom = new();
}

/// <summary>Shows the element around only while the menu behind "More" is open: the names of its buttons.</summary>
public sealed class SeenInMenu : ViewPart
{
    /// <summary>Or only while it isn't.</summary>
    public bool inverse;

    protected override void Bind(Element around, ViewBinder binder)
    {
        around.IsShown = inverse;
        Frame.On(FrameStep.Interface, binder.Lifetime, () =>
        {
            if (MainMenuWidget.GlobalKey.Current is { IsMenuOpen: var isOpen } && (isOpen != inverse) is var isSeen && isSeen != around.IsShown) around.IsShown = isSeen;
        });
    }
}

/// <summary>Shows the element around only while a button is new: its name. That waits for a card or a line of news.</summary>
public sealed class SeenWhileNew : ViewPart
{
    public HudButton button;

    /// <summary>Or only while it isn't.</summary>
    public bool inverse;

    protected override void Bind(Element around, ViewBinder binder)
    {
        around.IsShown = inverse;
        Frame.On(FrameStep.Interface, binder.Lifetime, () =>
        {
            if ((HudNews.IsNaming(button) != inverse) is var isSeen && isSeen != around.IsShown) around.IsShown = isSeen;
        });
    }
}

/// <summary>Makes the element around as high as the buttons of its list, up to a number of rows. Beyond that the list is scrolled, and shows its end first.</summary>
public sealed class MainMenuStretchingColumnBackground : ViewPart
{
    const float RowHeight = 125, SettlingSpeed = 500, RoomForNames = 320;

    /// <summary>Buttons aren't exactly as high as rows. Only of what is longer by more than this a button is hidden.</summary>
    const float Little = RowHeight / 2;

    /// <summary>Holds the list.</summary>
    public Element? target;

    /// <summary>Lies behind the buttons, as long as there are any.</summary>
    public Element? background;

    /// <summary>Shown while there is more than one sees, with a hint above and one below.</summary>
    public Element? scrollAvailable, topImage, bottomImage;

    public Bound<float> totalOffers = 3;

    /// <summary>How much higher the background is than the list.</summary>
    public float padding = 25;

    /// <summary>Whether the place that a subscription leaves free is used for one more row.</summary>
    public bool changePositionWithSubscription;

    protected override void Bind(Element around, ViewBinder binder)
    {
        var (start, seen) = (around.at, (-1f, 0f));
        App.Current.Container.TryGet<GamePropertiesModel>(out var properties);
        binder.Follow(around, totalOffers, value => totalOffers = totalOffers with { Value = value });
        Frame.On(FrameStep.Interface, binder.Lifetime, () =>
        {
            if (FindList(target) is not { children: [var content, ..] } list) return;
            var extraRows = changePositionWithSubscription && properties?.Get(AppGameProperties.HasSubscription) == true ? 1 : 0;
            var (length, most) = (content.Bounds.Height, (totalOffers.Value + extraRows) * RowHeight);
            list.mask = length > most; // what hops isn't cut
            list.beside = RoomForNames;
            Resize(around, Math.Min(length, most));
            if (around.at.Y != start.Y + extraRows * RowHeight)
            {
                around.at = start with { Y = start.Y + extraRows * RowHeight };
                around.ChangeLook();
            }

            if (background is not null)
            {
                background.IsShown = length > 0;
                Resize(background, Math.Min(length, most) + padding);
            }

            if ((length, most) != seen)
            {
                seen = (length, most);
                list.Scroller.SetRange(Math.Max(length - most, 0));
                list.Scroller.JumpTo(length > most ? length - most : 0);
                list.ChangeLook();
            }

            var (offset, end) = (list.Scroller.Offset, list.Scroller.Range);
            if (!list.Scroller.IsMoving && (offset > end - Little ? end : MathF.Round(offset / RowHeight) * RowHeight) is var row && row != offset)
            {
                list.Scroller.JumpTo(Maths.Step(offset, row, SettlingSpeed * Clock.UnscaledDeltaTime)); // no button is cut
                list.ChangeLook();
            }

            scrollAvailable?.IsShown = length > most + Little;
            topImage?.IsShown = list.Scroller.Offset > Little;
            bottomImage?.IsShown = list.Scroller.Offset < end - Little;
        });
    }

    static Scroll? FindList(Element? element)
    {
        if (element is null or Scroll) return element as Scroll;
        for (var i = 0; i < element.children.Count; i++)
            if (FindList(element.children[i]) is { } list)
                return list;
        return null;
    }

    static void Resize(Element element, float height)
    {
        var extent = new Extent(Math.Max(height, 0.1f)); // 0 would be by content
        if (element.height == extent) return;
        element.height = extent;
        element.ChangeLayout();
    }
}
