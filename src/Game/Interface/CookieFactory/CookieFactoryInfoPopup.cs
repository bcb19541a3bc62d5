/*
 * Opens an information popup from a flow and passes its close event on. The runner pushes it on
 * the root navigator, and the view's event reaches the widget's callback through the state.
 */
namespace Grellix.Game;

/// <summary>Explains what becomes of a building's goods when they are turned into lasting ones.</summary>
public readonly record struct OpenCookieFactoryInfoPopupFlow : IFlow;

public sealed class OpenCookieFactoryInfoPopupFlowRunner : IFlowRunner<OpenCookieFactoryInfoPopupFlow>
{
    public Task Execute(FlowContext context, OpenCookieFactoryInfoPopupFlow flow) => NavigatorRoutes.PushCookieFactoryInfoPopup(context.RootNavigator);
}

public sealed record CookieFactoryInfoPopupWidget : Widget
{
    /// <summary>
    /// Has to be set from outside: while it is null, the close event does nothing.
    /// </summary>
    public Action? OnClose { get; set; }
}

public interface ICookieFactoryInfoPopupState : IViewState
{
    void Close();
}

public sealed class CookieFactoryInfoPopupState : ViewState<CookieFactoryInfoPopupWidget>, ICookieFactoryInfoPopupState
{
    public override string View => UiConstants.Views.CookieFactory.InfoPopup;

    /// <summary>
    /// Doesn't touch the navigator itself, so removing the popup is up to the callback.
    /// </summary>
    public void Close() => Widget.OnClose?.Invoke();
}

public sealed class CookieFactoryInfoPopupView : AutoView<ICookieFactoryInfoPopupState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];
}
