/*
 * Lays a header and a content into two panels of one view. ScreenState holds a child for each, and
 * both the view's close event and the back key end in the widget's OnClose.
 */
namespace Grellix.Game;

/// <summary>A full screen with a header.</summary>
public sealed record ScreenWidget : Widget
{
    public const float TOP_PADDING = 100;

    public Widget? Header { get; set; }

    public Widget? Content { get; set; }

    public Action? OnClose { get; set; }
}

public interface IScreenState : IViewState
{
    WidgetState Content { get; }

    WidgetState Header { get; }

    void OnClose();
}

public sealed class ScreenState : ViewState<ScreenWidget>, IScreenState
{
    readonly ChildHolder headerState, contentState;

    /// <summary>
    /// The lambdas put off reading Widget until a holder calls them, so the constructor itself
    /// doesn't touch it.
    /// </summary>
    public ScreenState() => (headerState, contentState) = (Child(() => Widget.Header), Child(() => Widget.Content));

    public override string View => UiConstants.Views.ScreenView;

    public WidgetState Content => contentState.State;

    public WidgetState Header => headerState.State;

    public void OnClose() => Widget.OnClose?.Invoke();

    protected override void InitState()
    {
        // Without an OnClose no handler is registered, and the back key is left to the route. The
        // check runs once, here.
        if (Widget.OnClose is not null) Context.Route?.OnBack(Lifetime, OnClose);
    }
}

public sealed class ScreenView : AutoView<IScreenState>
{
    public ViewPanel contentPanel = new();
    public ViewPanel headerPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("close_clocked", () => State.OnClose())];
}
