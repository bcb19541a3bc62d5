namespace Grellix.Game;

/// <summary>Says what the camera shows.</summary>
public sealed record CameraFocusWidget : Widget
{
    public Action? OnContinue { get; init; }

    public string ViewReference { get; init; } = UiConstants.Views.CameraFocusView;
}

public interface ICameraFocusState : IViewState
{
    /// <summary>The text of this name begins with "FOCUS_".</summary>
    string FocusKey { get; }

    /// <summary>What is shown can't be built yet.</summary>
    bool IsLocked { get; }

    /// <summary>The text that says what is needed first.</summary>
    string NeedKey { get; }

    void Continue();
}

public sealed class CameraFocusState : ViewState<CameraFocusWidget>, ICameraFocusState
{
    [Inject] readonly MessageModel message = null!;

    public override string View => Widget.ViewReference;

    public string FocusKey => message.MessageKey ?? "";

    public bool IsLocked => message.LockedConstruction is not null;

    public string NeedKey => message.LockedConstruction is { } building ? $"SIGN_OPENS_{building}" : "FOCUS_FIRST";

    public void Continue() => Widget.OnContinue?.Invoke();
}

public sealed class CameraFocusView : AutoView<ICameraFocusState>
{
    /// <summary>Then a key that steers ends it like a tap. One that is held from before doesn't.</summary>
    const double SecondsToRead = 0.5;

    double shownSince;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("focus_key", () => State.FocusKey, "level_up")];

    protected override AutoViewEventBinding[] Events => [this.Event("continue", () => State.Continue())];

    protected override void Awake() => shownSince = Clock.RealTime;

    protected override void Update()
    {
        if (HasState && Clock.RealTime - shownSince > SecondsToRead && SteeringKeys.IsAnyPressed) State.Continue();
    }
}

static class SteeringKeys
{
    static readonly KeyCode[] keys = [KeyCode.W, KeyCode.A, KeyCode.S, KeyCode.D, KeyCode.Up, KeyCode.Left, KeyCode.Down, KeyCode.Right];

    /// <summary>In this frame.</summary>
    public static bool IsAnyPressed => Array.Exists(keys, static key => Input.IsPressed(key));
}

/// <summary>Says which of several gates opens.</summary>
/// <param name="current">So many are open already.</param>
/// <param name="total">So many open together.</param>
public sealed record GateFocusWidget(int current, int total) : Widget
{
    public Action? OnContinue { get; init; }
}

public interface IGateFocusState : IViewState
{
    int Current { get; }

    int Total { get; }

    void Continue();
}

public sealed class GateFocusState : ViewState<GateFocusWidget>, IGateFocusState
{
    public override string View => UiConstants.Views.GateFocusView;

    public int Current => Widget.current;

    public int Total => Widget.total;

    public void Continue() => Widget.OnContinue?.Invoke();
}

public sealed class GateFocusView : AutoView<IGateFocusState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("current", () => State.Current),
        this.Variable("total", () => State.Total),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("continue", () => State.Continue())];
}
