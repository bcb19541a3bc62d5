using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The frame of most menus: a title, a close control and the menu's own content.</summary>
public sealed record PopupWidget(string PopupKey) : Widget
{
    /// <summary>Of contents that take all the room there is.</summary>
    public const float DEFAULT_HEIGHT = 930;

    public Widget? Content { get; set; }

    public Action? OnClose { get; set; }

    public bool ShowClose { get; set; } = true;

    public string ViewReference { get; set; } = UiConstants.Views.Popup;

    internal static float HeightOf(WidgetSize content) => float.IsInfinity(content.Greatest.Y) ? DEFAULT_HEIGHT : content.Greatest.Y;
}

public interface IPopupState : IViewState
{
    string PopupKey { get; }

    WidgetState Content { get; }

    float ContentHeight { get; }

    bool ShowClose { get; }

    void OnClose();
}

public sealed class PopupState : ViewState<PopupWidget>, IPopupState
{
    readonly ChildHolder contentState;

    public PopupState() => contentState = Child(() => Widget.Content);

    public override string View => Widget.ViewReference;

    public string PopupKey => Widget.PopupKey;

    public WidgetState Content => contentState.State;

    public float ContentHeight => PopupWidget.HeightOf(Content.Size);

    public bool ShowClose => Widget.ShowClose;

    public void OnClose()
    {
        Later("OnPopupClosedTriggerCommand"); // with the popup's key, before its own action
        Widget.OnClose?.Invoke();
    }

    // The back key does what the close control does. Where that does nothing, it still closes the page.
    protected override void InitState()
    {
        if (Widget.OnClose is not null) Context.Route?.OnBack(Lifetime, OnClose);
    }
}

public sealed class PopupView : AutoView<IPopupState>
{
    public ViewPanel contentPanel = new();
    public Element? contentRoot;

    PopupContentRoom room;

    protected override AutoViewEventBinding[] Events => [this.Event("close_clocked", () => State.OnClose())];

    protected override void Awake()
    {
        base.Awake();
        room = new PopupContentRoom(contentRoot);
    }

    protected override void Render()
    {
        base.Render();
        room.Fit(State.Content, State.ContentHeight);
    }
}

/// <summary>The part of a frame that grows with its content.</summary>
readonly struct PopupContentRoom(Element? contentRoot)
{
    readonly float initialHeight = contentRoot?.height?.Units ?? 0;

    /// <summary>What has a height of its own is measured by the layout, with all its texts. Only a stretched content needs to be told.</summary>
    public void Fit(WidgetState content, float height)
    {
        if (contentRoot is null) return;
        contentRoot.height = float.IsInfinity(content.Size.Greatest.Y) || initialHeight > 0 ? new Extent(initialHeight + height) : null;
        contentRoot.ChangeLayout();
    }
}

/// <summary>The same frame with a control for more information.</summary>
public sealed record SpecialPopupWidget(string PopupKey) : Widget
{
    public const float DEFAULT_HEIGHT = PopupWidget.DEFAULT_HEIGHT;

    public Widget? Content { get; set; }

    public Action? OnClose { get; set; }

    public Action? OnInfoClick { get; set; }

    public string ViewReference { get; set; } = UiConstants.Views.SpecialPopup;
}

public interface ISpecialPopupState : IViewState
{
    string PopupKey { get; }

    WidgetState Content { get; }

    float ContentHeight { get; }

    void OnClose();

    void OnInfoClick();
}

public sealed class SpecialPopupState : ViewState<SpecialPopupWidget>, ISpecialPopupState
{
    readonly ChildHolder contentState;

    public SpecialPopupState() => contentState = Child(() => Widget.Content);

    public override string View => Widget.ViewReference;

    public string PopupKey => Widget.PopupKey;

    public WidgetState Content => contentState.State;

    public float ContentHeight => PopupWidget.HeightOf(Content.Size);

    public void OnClose() => Widget.OnClose?.Invoke();

    public void OnInfoClick() => Widget.OnInfoClick?.Invoke();

    protected override void InitState()
    {
        if (Widget.OnClose is not null) Context.Route?.OnBack(Lifetime, OnClose);
    }
}

public sealed class SpecialPopupView : AutoView<ISpecialPopupState>
{
    public ViewPanel contentPanel = new();
    public Element? contentRoot;

    PopupContentRoom room;

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("close_clocked", () => State.OnClose()),
        this.Event("open_info_popup", () => State.OnInfoClick()),
    ];

    protected override void Awake()
    {
        base.Awake();
        room = new PopupContentRoom(contentRoot);
    }

    protected override void Render()
    {
        base.Render();
        room.Fit(State.Content, State.ContentHeight);
    }
}
