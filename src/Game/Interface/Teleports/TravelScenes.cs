/*
 * Plays the scene of a journey, a video or the popup of a first passage, over the whole screen.
 * Each widget names its template, and both states share TravelSceneState, which keeps whether the
 * scene has started and finished. TravelSceneView drives it: it calls Play when activated, then
 * Finish and Close when its time is up, and Close calls the OnClose of the widget.
 */
namespace Grellix.Game;

/// <summary>Plays a scene over the whole screen and closes itself.</summary>
public sealed record VideoPlayerWidget(string VideoPlayerTemplate) : Widget
{
    public Action? OnClose { get; set; }
}

/// <summary>The same for the first journey through a teleport.</summary>
public sealed record TeleportPopupWidget(string TeleportPopupUI) : Widget
{
    public Action? OnClose { get; set; }
}

public interface ITravelSceneState : IViewState
{
    bool IsStarted { get; }

    bool IsFinished { get; }

    /// <summary>What the traveller wears.</summary>
    string SkinKey { get; }

    /// <summary>Where a rocket flies, or comes from.</summary>
    string PlanetKey { get; }

    void Play();

    /// <summary>Counts only once it has been started.</summary>
    void Finish();

    void ErrorReceived(string message);

    void Close();
}

public abstract class TravelSceneState<TWidget> : ViewState<TWidget>, ITravelSceneState where TWidget : Widget
{
    /// <summary>
    /// Both go from false to true only; a new scene needs a new state.
    /// </summary>
    readonly Atom<bool> isStarted = new(false), isFinished = new(false);

    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly HeroSkinsModel skins = null!;
    [Inject] readonly MinigamesModel minigames = null!;

    public bool IsStarted => isStarted.Value;

    public bool IsFinished => isFinished.Value;

    /// <summary>
    /// Without a hero, or with an empty skin, the default skin is shown.
    /// </summary>
    public string SkinKey => heroes.LocationPlayerOrNone?.ActiveBodySkin is { Length: > 0 } worn ? worn : skins.DefaultPlayerBodySkinKey;

    public string PlanetKey => minigames.CurrentModel?.Key ?? "";

    protected abstract Action? OnClose { get; }

    public void Play() => isStarted.Value = true;

    public void Finish()
    {
        if (IsStarted) isFinished.Value = true;
    }

    /// <summary>
    /// A broken scene must not hold up the journey, so it is closed at once. If it had not started,
    /// Finish does nothing, but Close still follows.
    /// </summary>
    public void ErrorReceived(string message)
    {
        Log.Error(message);
        if (!IsFinished) Finish();
        Close();
    }

    public void Close() => OnClose?.Invoke();
}

public sealed class VideoPlayerState : TravelSceneState<VideoPlayerWidget>
{
    public override string View => Widget.VideoPlayerTemplate;

    protected override Action? OnClose => Widget.OnClose;
}

public sealed class TeleportPopupState : TravelSceneState<TeleportPopupWidget>
{
    public override string View => Widget.TeleportPopupUI;

    protected override Action? OnClose => Widget.OnClose;
}

/// <summary>What its template shows is over after some seconds.</summary>
public sealed class TravelSceneView : AutoView<ITravelSceneState>
{
    public float seconds = 3;

    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];

    protected override void Activate()
    {
        base.Activate();
        State.Play();
        // The number moves nothing: the tween is only a timer. Unscaled lets it run on when game
        // time is slowed or stopped, and Of ties it to this view so that it can be stopped.
        Tween.Number(0, 1, seconds, static _ => { }).Unscaled().Of(this).OnCompleted(() =>
        {
            State.Finish();
            State.Close();
        });
    }

    protected override void Deactivate()
    {
        // If the scene is closed early, the timer must not call Finish and Close afterwards.
        Tween.StopAll(this);
        base.Deactivate();
    }
}
