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
}

public sealed class ConstructionWorldWidgetContainerState : ViewState<ConstructionWorldWidgetContainer>, IConstructionWorldViewContainerState
{
    readonly Computed<ConstructionModel?> model;
    readonly ChildHolder content;

    public ConstructionWorldWidgetContainerState(ConstructionsModel constructions)
    {
        model = new Computed<ConstructionModel?>(Lifetime, () => constructions.TryGet(Widget.Data.ConstructionKey, out var found) ? found : null);
        content = Child(BuildContent);
    }

    public override string View => UiConstants.Views.World.ConstructionWorldViewContainer;

    public ConstructionModel? Model => model.Value;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => Widget.Data.Scale;

    public WidgetState Content => content.State;

    public float OffsetY => (Model?.Def.worldUiOffsetY ?? 0) * Scale;

    Widget BuildContent() => Model switch
    {
        null => new EmptyWidget(),
        { AdditionalWorldUIKeys.Count: 0 } => BuildWorldContent(Model.WorldUIKey),
        _ => new ColumnWidget { Children = [BuildWorldContent(Model.WorldUIKey), .. Model.AdditionalWorldUIKeys.Select(BuildWorldContent)] },
    };

    Widget BuildWorldContent(string? key) => key switch
    {
        WorldUIKeys.BASE => Later("BaseWorldWidget"),
        WorldUIKeys.MINE => Later("MineWorldWidget"),
        WorldUIKeys.MARKET => Later("MarketWorldWidget"),
        WorldUIKeys.REACTOR => Later("MarketWorldWidget"),
        WorldUIKeys.MARKET_UNLOCK => Later("MarketWorldContainerWidget"),
        WorldUIKeys.MEDAL_SHOP => Later("MedalShopWorldWidget"),
        WorldUIKeys.CAMPFIRE => new CampfireWorldWidget(Widget.Data),
        WorldUIKeys.AMPLIFIER => new AmplifierWorldWidget(Widget.Data),
        WorldUIKeys.WINTER_BASE => new WinterBaseWorldWidget(Widget.Data),
        WorldUIKeys.EXCHANGER => Later("ExchangerWorldWidget"),
        WorldUIKeys.CHAIN_EXCHANGER => Later("ChainExchangerWorldWidget"),
        WorldUIKeys.EVENT => Later("TimedEventWorldWidget"),
        WorldUIKeys.MINIGAME => Later("MinigameWorldWidget"),
        WorldUIKeys.MINIGAME_DEBUG => Later("MinigameDebugWorldWidget"),
        WorldUIKeys.LOCKED_CONSTRUCTION => Later("LockedConstructionWorldWidget"),
        WorldUIKeys.PORTAL => Later("PortalWorldWidget"),
        WorldUIKeys.QUESTER => Later("QuesterWorldWidget"),
        WorldUIKeys.QUEST_ROCKET => Later("QuesterProgressWorldWidget"), // of the quest "Quest_Rocket_Main"
        WorldUIKeys.QUEST_REACTOR => Later("QuesterProgressWorldWidget"), // of the quest "Quest_Winter_Main"
        WorldUIKeys.TELEPORT => Later("TeleportWorldWidget"),
        WorldUIKeys.TELEPORT_ICE => Later("TeleportToIceWorldWidget"),
        WorldUIKeys.TELEPORT_UTILITY => Later("TeleportToUtilityRoomWorldWidget"),
        WorldUIKeys.TELEPORT_LAB => Later("TeleportToLabWorldWidget"),
        WorldUIKeys.UNIT_FARM => Later("UnitFarmWorldWidget"),
        _ => new EmptyWidget(),
    };

    /// <summary>A sign that isn't made yet.</summary>
    EmptyWidget Later(string className)
    {
        Log.Error($"'{Widget.Data.ConstructionKey}' has no sign: there is no {className} yet");
        return new EmptyWidget();
    }
}

public sealed class ConstructionWorldViewContainer : OverWorldView<IConstructionWorldViewContainerState>
{
    public ViewPanel content = new();

    protected override bool IsInert => false;

    protected override Vector3 Target => State.WorldPos + new Vector3(0, State.OffsetY, 0);

    protected override void Render()
    {
        base.Render();
        content.Render(State.Content);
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
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("construction_key", () => State.ConstructionKey, "black_market"),
        this.Variable("has_notifier", () => State.HasNotifier),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("open_clicked", () => State.Open())];
}
