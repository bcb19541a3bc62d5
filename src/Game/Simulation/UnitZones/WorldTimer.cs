using System.Numerics;
using Grellix.Engine.Shapes;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>A countdown that stands in the world. It pops up, and shrinks away when it is hidden.</summary>
public sealed class WorldTimer : Script
{
    const float PopSeconds = 0.5f;

    public Label? timeText;
    public Ring? progressBar;
    public SceneObject? root;

    readonly TextBuilder text = new();
    ITimeService? time;
    GameTime startTime, expireTime;
    LifetimeController? playing;
    int shownSeconds;

    /// <summary>One that stands there until it is hidden.</summary>
    /// <inheritdoc cref="Play"/>
    public static WorldTimer Show(TemplateCache templates, Vector3 place, GameTime target, ITimeService time, UnitZoneModel? zone = null)
    {
        var timer = SceneObjectPool.Instantiate(templates.Get("Misc/WorldTimer"), place, Quaternion.Identity).Get<WorldTimer>() ?? throw new InvalidOperationException("'Misc/WorldTimer' has no WorldTimer");
        timer.Play(target, time, zone);
        return timer;
    }

    /// <summary>Starts anew, whatever it showed before.</summary>
    /// <param name="target">When it is over.</param>
    /// <param name="time">The clock that it follows.</param>
    /// <param name="zone">It is only seen while this zone can hold units.</param>
    public void Play(GameTime target, ITimeService time, UnitZoneModel? zone = null)
    {
        Stop();
        this.time = time;
        (startTime, expireTime, shownSeconds) = (time.Now, target, -1);
        Transform.LocalScale = default;
        Transform.ScaleTo(1, PopSeconds).With(Curves.OutBack);

        playing = Lifetime.CreateNested();
        if (zone is not null && root is not null) Reaction.On(playing.Lifetime, () => zone.MaxUnitCount > 0, holdsUnits => root.Active = holdsUnits);
        if (root is not null && World.Default.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build().TryFirst(out var player))
            root.Transform.LocalScale = new Vector3(player.Get<HeroComponent>().scale);
        Tick();
    }

    public void Hide()
    {
        if (!IsAlive) return;
        Stop();
        Transform.ScaleTo(0, PopSeconds).OnCompleted(() => SceneObjectPool.Destroy(Object));
    }

    protected override void OnFrame()
    {
        if (playing is not null) Tick();
    }

    protected override void OnDisabled() => Stop();

    void Stop()
    {
        playing?.End();
        playing = null;
        Tween.StopAll(Transform);
    }

    void Tick()
    {
        var left = Math.Max(0, (expireTime - time!.Now).TotalSeconds);
        var whole = (expireTime - startTime).TotalSeconds;
        if (progressBar is not null) progressBar.fill = whole > 0 ? 1 - (float)(left / whole) : 1;

        var seconds = (int)Math.Ceiling(left);
        if (timeText is null || seconds == shownSeconds) return;
        shownSeconds = seconds;
        text.Clear();
        TimeFormat.Write(text, seconds);
        timeText.text = text.ToString();
    }
}
