/*
 * Supplies two displays over constructions that have no level or price to show: one for a locked
 * place, one for the portal. Each widget carries the construction's dynamic data, its state
 * derives the bound values from that and from a model, and the view adds no bindings of its own.
 */
namespace Grellix.Game;

/// <summary>Says that there will be something here later.</summary>
public sealed record LockedConstructionWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

/// <summary>Says whether the portal is open.</summary>
public sealed record PortalWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface ILockedConstructionWorldState : IViewState
{
    string ConstructionKey { get; }
}

public sealed class LockedConstructionWorldState(ConstructionsModel constructions) : ViewState<LockedConstructionWorldWidget>, ILockedConstructionWorldState
{
    /// <summary>
    /// A construction's own template replaces the shared view. An unknown key, or a null or empty
    /// template, falls back to the shared one, so this doesn't fail for either.
    /// </summary>
    public override string View =>
        constructions.TryGet(ConstructionKey, out var construction) && construction.WorldUiTemplate is { Length: > 0 } own ? own : UiConstants.Views.World.LockedConstructionWorldView;

    public string ConstructionKey => Widget.Data.ConstructionKey;
}

public sealed class LockedConstructionWorldView : AutoView<ILockedConstructionWorldState>;

public interface IPortalWorldState : IViewState
{
    bool WasActivated { get; }

    bool ShowUI { get; }

    string ConstructionKey { get; }
}

public sealed class PortalWorldState(ReactorsModel reactors) : ViewState<PortalWorldWidget>, IPortalWorldState
{
    public override string View => UiConstants.Views.World.PortalWorldView;

    /// <summary>
    /// Read from the reactor whose construction key is "Reactor", not from the widget's own key.
    /// Without such a reactor it is false.
    /// </summary>
    public bool WasActivated => reactors.AllValues.Find(static reactor => reactor.ConstructionKey == "Reactor") is { WasActivated: true };

    public bool ShowUI => false;

    public string ConstructionKey => Widget.Data.ConstructionKey;
}

public sealed class PortalWorldView : AutoView<IPortalWorldState>;
