/*
 * Puts the signs of one construction into a container that stands over it in the world. The state
 * finds the model by key, and BuildContent turns the model's UI keys into one widget or a column
 * of them. The view places the container above the construction and, if its element has a card,
 * folds it by IsSmall. That flag, unfolding and dismissal all go through
 * ConstructionUiDynamicDataSystem, so the state holds nothing of its own about folding.
 */
using System.Numerics;
using static Grellix.Domain.CoreConstants;

namespace Grellix.Game;

/// <summary>A widget over a construction, while the player is near.</summary>
public abstract record ConstructionWorldWidget(ConstructionUiDynamicData Data) : Widget;

/// <summary>Holds all that stands over one construction.</summary>
public sealed record ConstructionWorldWidgetContainer(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IConstructionWorldViewContainerState : IOverWorldState
{
    WidgetState Content { get; }

    /// <summary>How far above the thing it stands.</summary>
    float OffsetY { get; }

    /// <summary>He only hunts beside it.</summary>
    bool IsSmall => false;

    /// <summary>
    /// Does nothing by default, as IsSmall is false by default: a state without folding need not
    /// implement either.
    /// </summary>
    void Unfold()
    {
    }
}

public sealed class ConstructionWorldWidgetContainerState : ViewState<ConstructionWorldWidgetContainer>, IConstructionWorldViewContainerState
{
    readonly Computed<ConstructionModel?> model;
    readonly ChildHolder content;

    [Inject] readonly TeleportsModel teleports = null!;
    [Inject] readonly World world = null!;

    public ConstructionWorldWidgetContainerState(ConstructionsModel constructions)
    {
        // An unknown key gives null instead of failing; the content is then empty and the offset
        // 0.
        model = new Computed<ConstructionModel?>(Lifetime, () => constructions.TryGet(Widget.Data.ConstructionKey, out var found) ? found : null);
        content = Child(BuildContent);
    }

    public override string View => UiConstants.Views.World.ConstructionWorldViewContainer;

    public ConstructionModel? Model => model.Value;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => Widget.Data.Scale;

    public WidgetState Content => content.State;

    /// <summary>
    /// The offset grows with the scale: 2 at a scale of 1.5 gives 3.
    /// </summary>
    public float OffsetY => (Model?.Def.worldUiOffsetY ?? 0) * Scale;

    public bool IsSmall => world.System<ConstructionUiDynamicDataSystem>().IsSmall;

    public void Unfold() => world.System<ConstructionUiDynamicDataSystem>().Unfold();

    /// <summary>
    /// Going back dismisses the sign. Without a route there is nothing to listen to, and this is
    /// skipped.
    /// </summary>
    protected override void InitState() => Context.Route?.OnBack(Lifetime, () => world.System<ConstructionUiDynamicDataSystem>().Dismiss());

    /// <summary>
    /// Without additional keys the widget stands alone, with no column around it. With two of them
    /// the column has three children, the one for WorldUIKey on top.
    /// </summary>
    Widget BuildContent() => Model switch
    {
        null => new EmptyWidget(),
        { AdditionalWorldUIKeys.Count: 0, WorldUIKey: var key } => BuildWorldContent(key),
        { } building => new ColumnWidget { Children = [.. building.AdditionalWorldUIKeys.Prepend(building.WorldUIKey).Select(BuildWorldContent)] },
    };

    /// <summary>
    /// A null or unknown key ends in an empty widget. Of the two PORTAL arms the one with the
    /// condition must come first: it takes a portal with an open teleport at this construction, and
    /// the other takes the rest.
    /// </summary>
    Widget BuildWorldContent(string? key) => key switch
    {
        WorldUIKeys.BASE => new BaseWorldWidget(Widget.Data),
        WorldUIKeys.MINE => new MineWorldWidget(Widget.Data),
        WorldUIKeys.MARKET => new MarketWorldWidget(Widget.Data),
        WorldUIKeys.REACTOR => new MarketWorldWidget(Widget.Data),
        WorldUIKeys.MARKET_UNLOCK => new MarketWorldContainerWidget(Widget.Data),
        WorldUIKeys.MEDAL_SHOP => new MarketWorldContainerWidget(Widget.Data),
        WorldUIKeys.CAMPFIRE => new CampfireWorldWidget(Widget.Data),
        WorldUIKeys.AMPLIFIER => new AmplifierWorldWidget(Widget.Data),
        WorldUIKeys.WINTER_BASE => new WinterBaseWorldWidget(Widget.Data),
        WorldUIKeys.EXCHANGER => new ExchangerWorldWidget(Widget.Data),
        WorldUIKeys.CHAIN_EXCHANGER => new ChainExchangerWorldWidget(Widget.Data),
        WorldUIKeys.EVENT => new TimedEventWorldWidget(Widget.Data),
        WorldUIKeys.MINIGAME => new MinigameWorldWidget(Widget.Data),
        WorldUIKeys.MINIGAME_DEBUG => new MinigameDebugWorldWidget(Widget.Data),
        WorldUIKeys.LOCKED_CONSTRUCTION => new LockedConstructionWorldWidget(Widget.Data),
        WorldUIKeys.PORTAL when teleports.Values.Exists(teleport => teleport.Construction == Widget.Data.ConstructionKey && teleport.IsOpen) => new TeleportWorldWidget(Widget.Data),
        WorldUIKeys.PORTAL => new PortalWorldWidget(Widget.Data),
        WorldUIKeys.QUESTER => new QuesterWorldWidget(Widget.Data),
        WorldUIKeys.QUEST_ROCKET => new QuesterProgressWorldWidget("Quest_Rocket_Main", Widget.Data),
        WorldUIKeys.QUEST_REACTOR => new QuesterProgressWorldWidget("Quest_Winter_Main", Widget.Data),
        WorldUIKeys.TELEPORT => new TeleportWorldWidget(Widget.Data),
        WorldUIKeys.TELEPORT_ICE => new TeleportToIceWorldWidget(Widget.Data),
        WorldUIKeys.TELEPORT_UTILITY => new TeleportToUtilityRoomWorldWidget(Widget.Data),
        WorldUIKeys.TELEPORT_LAB => new TeleportToLabWorldWidget(Widget.Data),
        WorldUIKeys.UNIT_FARM => new UnitFarmWorldWidget(Widget.Data),
        _ => new EmptyWidget(),
    };
}

public sealed class ConstructionWorldViewContainer : OverWorldView<IConstructionWorldViewContainerState>
{
    public ViewPanel content = new();
    /// <summary>
    /// Null if the element has no such card, or if what bears that name is of another type; the
    /// calls on it are then skipped.
    /// </summary>
    FoldingCard? card;

    protected override bool IsInert => false;

    protected override SignRank Rank => SignRank.Building;

    protected override Vector3 Target => State.WorldPos + new Vector3(0, State.OffsetY, 0);

    /// <summary>
    /// Open gets the present IsSmall so that the card starts in the right form; Update then folds
    /// it from there, frame by frame.
    /// </summary>
    protected override void Activate()
    {
        base.Activate();
        card = Element.Find("Building card") as FoldingCard;
        card?.OnTap = () => State.Unfold();
        card?.Open(State.IsSmall);
    }

    protected override void Update()
    {
        base.Update();
        // All below reads State or acts for it, so it must not run without one.
        if (!HasState) return;
        Showing.HandTapTo(Element);
        card?.Fold(State.IsSmall, Clock.DeltaTime);
        Element.Opacity = Showing.IsFilm ? 0 : 1; // it speaks to who stands beside it, not of what is shown
    }
}

/// <summary>The sign of a construction that opens a screen.</summary>
public interface IConstructionWorldState : IViewState
{
    string ConstructionKey { get; }

    bool HasNotifier { get; }

    void Open();
}

public sealed class ConstructionWorldView : AutoView<IConstructionWorldState>
{
    /// <summary>
    /// State is read when the event comes, not when it is bound, so the tap goes to the state the
    /// view has at that time.
    /// </summary>
    protected override AutoViewEventBinding[] Events => [this.Event("open_clicked", () => State.Open())];
}
