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

/// <summary>What a frame needs to know of its menu.</summary>
public interface IPopupFrameState : IViewState
{
    string PopupKey { get; }

    WidgetState Content { get; }

    float ContentHeight { get; }

    void OnClose();
}

public interface IPopupState : IPopupFrameState
{
    bool ShowClose { get; }

    /// <summary>He presses a key to walk. Nothing else lies over the menu.</summary>
    void SetOut();
}

public sealed class PopupState : ViewState<PopupWidget>, IPopupState
{
    readonly ChildHolder contentState;

    [Inject] readonly World world = null!;

    public PopupState() => contentState = Child(() => Widget.Content);

    public override string View => Widget.ViewReference;

    public string PopupKey => Widget.PopupKey;

    public WidgetState Content => contentState.State;

    public float ContentHeight => PopupWidget.HeightOf(Content.Size);

    public bool ShowClose => Widget.ShowClose;

    public void OnClose()
    {
        world.Execute(new OnPopupClosedTriggerCommand(PopupKey));
        Widget.OnClose?.Invoke();
    }

    public void SetOut()
    {
        if (ShowClose && Widget.OnClose is not null && !Context.IsCovered()) OnClose();
    }

    // The back key does what the close control does. Where that does nothing, it still closes the page.
    protected override void InitState()
    {
        if (Widget.OnClose is not null) Context.Route?.OnBack(Lifetime, OnClose);
    }
}

/// <summary>A frame that grows with its content.</summary>
public abstract class PopupFrameView<TState> : AutoView<TState> where TState : class, IPopupFrameState
{
    public ViewPanel contentPanel = new();
    public Element? contentRoot;

    float initialHeight;

    protected override AutoViewEventBinding[] Events => [this.Event("close_clocked", () => State.OnClose())];

    protected override void Awake()
    {
        base.Awake();
        initialHeight = contentRoot?.height?.Units ?? 0;
    }

    protected override void Render()
    {
        base.Render();
        if (contentRoot is null) return;

        // Without a height of its own it is as high as what it holds, with all its texts.
        contentRoot.height = initialHeight > 0 ? new Extent(initialHeight + State.ContentHeight) : null;
        contentRoot.ChangeLayout();
    }
}

/// <summary>Whoever wants to walk on by keys needn't look for the close control.</summary>
public sealed class PopupView : PopupFrameView<IPopupState>
{
    /// <summary>A key that is pressed sooner was meant for the place.</summary>
    const double SecondsToSee = 1;

    double openedAt;

    protected override void Activate()
    {
        base.Activate();
        openedAt = Clock.UnscaledTime;
    }

    protected override void Update()
    {
        if (HasState && Steering.IsKeyPressed && Clock.UnscaledTime > openedAt + SecondsToSee) State.SetOut();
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

public interface ISpecialPopupState : IPopupFrameState
{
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

public sealed class SpecialPopupView : PopupFrameView<ISpecialPopupState>
{
    protected override AutoViewEventBinding[] Events => [.. base.Events, this.Event("open_info_popup", () => State.OnInfoClick())];
}
