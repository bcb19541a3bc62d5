using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>Darkens or tints what lies behind a page.</summary>
public sealed record OverlayWidget(IAnimation OpacityController, string View) : Widget
{
    public Widget? Child { get; set; }

    /// <summary>The world isn't drawn while the overlay covers it wholly.</summary>
    public bool DisableCamera { get; set; }
}

public interface IOverlayState : IViewState
{
    WidgetState Child { get; }

    IAnimation Opacity { get; }

    void TapBeside();
}

public sealed class OverlayState : ViewState<OverlayWidget>, IOverlayState
{
    readonly ChildHolder childState;

    public OverlayState() => childState = Child(() => Widget.Child);

    public override string View => Widget.View;

    public override WidgetSize Size => WidgetSize.Stretched;

    public IAnimation Opacity => Widget.OpacityController;

    WidgetState IOverlayState.Child => childState.State;

    public void TapBeside() => Context.Route?.TapBeside();

    public void DisableCamera(bool disable)
    {
        if (disable) MainCameraControl.AddDisabler(this);
        else MainCameraControl.RemoveDisabler(this);
    }

    protected override void InitState() =>
        Reaction.On(Lifetime, () => Widget.DisableCamera && Widget.OpacityController.IsCompleted, DisableCamera);

    protected override void Dispose() => DisableCamera(false);
}

/// <summary>Fades an element of its template in.</summary>
public sealed class OverlayView : AutoView<IOverlayState>
{
    public Element? bg;
    public ViewPanel child = new();

    /// <summary>Of the canvas, about a finger's breadth: whoever just misses a button at the edge wants the page to stay.</summary>
    const float Margin = 60;

    float initialOpacity;

    protected override AutoViewEventBinding[] Events => [this.Event("beside", TapBeside)];

    protected override void Awake()
    {
        base.Awake();
        initialOpacity = bg?.Opacity ?? 1;
    }

    protected override void Render()
    {
        base.Render();
        if (bg is not null) bg.Opacity = initialOpacity * State.Opacity.Value;
    }

    void TapBeside()
    {
        foreach (var pointer in Engine.Input.Pointers)
            if (pointer.Phase == PointerPhase.Released && child.Slot?.IsSolidNear(pointer.Position, Margin) == true) return;
        State.TapBeside();
    }
}

/// <summary>Fades a whole group of elements in.</summary>
public sealed class OverlayRenderView : AutoView<IOverlayState>
{
    public Element? bg;
    public Element? bgAlpha;
    public ViewPanel child = new();

    float initialAlpha;

    protected override void Awake()
    {
        base.Awake();
        initialAlpha = bgAlpha?.Opacity ?? 1;
    }

    protected override void Render()
    {
        base.Render();
        if (bgAlpha is not null) bgAlpha.Opacity = initialAlpha * State.Opacity.Value;
    }
}

/// <summary>Closes a curtain over the world and the pages below, then opens it on what another camera shows.</summary>
public sealed class CurtainOverlayView : AutoView<IOverlayState>
{
    public Element? curtain;
    public ViewPanel child = new();

    protected override void Render()
    {
        base.Render();
        curtain?.Opacity = State.Opacity.IsCompleted ? 0 : State.Opacity.Value;
    }
}

/// <summary>Has the world's camera draw nothing while anybody asks for it.</summary>
public static class MainCameraControl
{
    [ThreadStatic] static Camera? camera;
    [ThreadStatic] static List<string>? layers;
    [ThreadStatic] static Color? background;

    [field: ThreadStatic]
    public static List<object> Disablers => field ??= [];

    /// <summary>Once, when the application starts.</summary>
    public static void Init()
    {
        if (Disablers.Count == 0) return;
        Log.Error("MainCameraControl.Disables is not empty");
        Disablers.Clear();
    }

    public static void AddDisabler(object disabler)
    {
        if (Disablers.Contains(disabler)) return;
        if (Disablers.Count == 0 && (camera = Camera.Main) is { } main)
        {
            (layers, background) = (main.layers, main.background);
            (main.layers, main.background) = (["(none)"], Color.Black);
        }

        Disablers.Add(disabler);
    }

    public static void RemoveDisabler(object disabler)
    {
        if (!Disablers.Remove(disabler) || Disablers.Count > 0) return;
        if (camera is { IsAlive: true } saved) (saved.layers, saved.background) = (layers!, background);
        camera = null;
    }
}
