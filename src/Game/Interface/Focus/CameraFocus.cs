namespace Grellix.Game;

/// <summary>Says what the camera shows.</summary>
public sealed record CameraFocusWidget : Widget
{
    public Action? OnContinue { get; init; }

    public string ViewReference { get; init; } = UiConstants.Views.CameraFocusView;

    public bool EndsByItself { get; init; }
}

public interface ICameraFocusState : IViewState
{
    /// <summary>The text of this name begins with "FOCUS_".</summary>
    string FocusKey { get; }

    /// <summary>What is named in it.</summary>
    string About { get; }

    /// <summary>What that is good for. Empty: it is plain.</summary>
    string Reason { get; }

    /// <summary>The picture of the animal that is meant, for it may stand among others.</summary>
    string Prey { get; }

    /// <summary>What is shown can't be built yet.</summary>
    bool IsLocked { get; }

    bool EndsByItself { get; }

    /// <summary>The text that says what is needed first.</summary>
    string NeedKey { get; }

    void Continue();
}

public sealed class CameraFocusState : ViewState<CameraFocusWidget>, ICameraFocusState
{
    [Inject] readonly MessageModel message = null!;

    public override string View => Widget.ViewReference;

    public string FocusKey => message.MessageKey ?? "";

    public string About => message.About.Length > 0 ? LocalizationService.Localize(message.About, message.About) : "";

    public string Reason => message.Reason;

    public bool EndsByItself => Widget.EndsByItself;

    public string Prey => FocusKey == UiConstants.FocusMessages.QuestPrey ? message.About : "";

    public bool IsLocked => message.LockedConstruction is not null;

    public string NeedKey => message.LockedConstruction is { } building ? $"SIGN_OPENS_{building}" : "FOCUS_FIRST";

    public void Continue() => Widget.OnContinue?.Invoke();
}

public sealed class CameraFocusView : AutoView<ICameraFocusState>
{
    const double SecondsToLook = 5;

    readonly FocusEnd end = new();
    readonly double shownSince = Clock.UnscaledTime;

    protected override AutoViewEventBinding[] Events => [this.Event("continue", () => State.Continue())];

    protected override void Update()
    {
        if (HasState && (end.IsReached || State.EndsByItself && Clock.UnscaledTime > shownSince + SecondsToLook)) State.Continue();
    }
}

/// <summary>Who begins to steer ends what is said like one who taps, once he has had time to read. What he held before doesn't count. Who has tapped for something else gets that at once.</summary>
sealed class FocusEnd
{
    const double SecondsToRead = 0.5;

    readonly double shownSince = Clock.RealTime;
    long? earlierTaps;
    bool isPressed;

    /// <summary>Asked in every frame.</summary>
    public bool IsReached
    {
        get
        {
            earlierTaps ??= App.Current.Taps;
            if (Showing.IsLeft || App.Current.IsTapWaiting && App.Current.Taps != earlierTaps) return true;
            isPressed |= Steering.Begins;
            return Clock.RealTime - shownSince > SecondsToRead && isPressed && (Steering.IsKeyHeld || Steering.IsDragged);
        }
    }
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

    /// <summary>Why it opens, so that nobody takes it for the reward that he has just had.</summary>
    string Reason { get; }

    void Continue();
}

public sealed class GateFocusState : ViewState<GateFocusWidget>, IGateFocusState
{
    [Inject] readonly MessageModel message = null!;

    public override string View => UiConstants.Views.GateFocusView;

    public int Current => Widget.current;

    public int Total => Widget.total;

    public string Reason => message.Reason;

    public void Continue() => Widget.OnContinue?.Invoke();
}

public sealed class GateFocusView : AutoView<IGateFocusState>
{
    readonly FocusEnd end = new();

    protected override AutoViewEventBinding[] Events => [this.Event("continue", () => State.Continue())];

    protected override void Update()
    {
        if (HasState && end.IsReached) State.Continue();
    }
}
