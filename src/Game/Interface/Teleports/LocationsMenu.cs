namespace Grellix.Game;

/// <summary>All places but the one where the player is.</summary>
public sealed record LocationsMenuWidget : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class LocationsMenuState(LocationsModel locations) : BuildState<LocationsMenuWidget>
{
    protected override Widget Build(BuildContext place) => new PopupWidget("POPUP_LOCATIONS")
    {
        OnClose = Widget.OnClose,
        Content = QuestTiles.List([.. OthersOf(locations).Select(static location => new LocationItemWidget(location.Key) { Key = location.Key })]),
    };

    /// <summary>Planets are reached by another way.</summary>
    public static List<LocationModel> OthersOf(LocationsModel locations) => [.. locations.AllValues.Where(location => location != locations.Current && location.Key != CoreConstants.Locations.MINIGAME)];
}

/// <summary>A place to go to.</summary>
public sealed record LocationItemWidget(string LocationKey) : Widget;

public interface ILocationItemState : IViewState
{
    string LocationKey { get; }

    /// <summary>Each place has a creature of its own, which keeps what it carries.</summary>
    bool LeavesLoad { get; }

    void Teleport();
}

public sealed class LocationItemWidgetState(World world, HeroesModel heroes) : ViewState<LocationItemWidget>, ILocationItemState
{
    public override string View => UiConstants.Views.Locations.LocationItem;

    public string LocationKey => Widget.LocationKey;

    public bool LeavesLoad => heroes.LocationPlayer.CurrentCargo > BigDouble.Zero;

    public void Teleport() => world.Execute(new RequestLocationChangeCommand(LocationKey));
}

public sealed class LocationItemView : AutoView<ILocationItemState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("teleport", () => State.Teleport())];
}
