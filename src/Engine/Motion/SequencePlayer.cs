namespace Grellix.Engine;

/// <summary>A long clip that is played by hand, as a scene of a film.</summary>
public sealed class SequencePlayer : Script
{
    public List<Key> keys = [];

    /// <summary>Without it the last key ends the sequence.</summary>
    public float seconds;

    public Curve curve = Curves.Smooth;

    public bool playOnStart;

    /// <summary>Goes on while the game is paused.</summary>
    public bool unscaled;

    ClipTracks? tracks;
    float called = -1;

    /// <summary>It came to its end, or somebody stopped it.</summary>
    public event Action? Stopped;

    /// <summary>Hears the keys with "notify".</summary>
    public event Action<string>? Notified;

    public float Length => Tracks.Seconds;

    /// <summary>Where it is. What it shows follows when it plays on, or with <see cref="Evaluate"/>.</summary>
    public float Time { get; set; }

    public bool IsPlaying { get; private set; }

    ClipTracks Tracks => tracks ??= new ClipTracks(keys, seconds, curve);

    public void Play()
    {
        if (Time >= Length) Time = 0;
        called = Time > 0 ? Time : -1;
        IsPlaying = true;
    }

    public void Stop()
    {
        if (!IsPlaying) return;
        IsPlaying = false;
        Stopped?.Invoke();
    }

    /// <summary>Shows the moment at <see cref="Time"/>.</summary>
    public void Evaluate()
    {
        foreach (var track in Tracks.Tracks) track.Apply(Time);
    }

    /// <summary>Animates another object in place of one that the keys name. What it is like now counts as its template.</summary>
    public void Bind(SceneObject one, SceneObject standIn)
    {
        foreach (var key in keys)
            key.values = [.. key.values.Select(value => Target(value) is { } target ? value.For(target) : value)];
        tracks = null;

        object? Target(AttributeValue value) =>
            value.Target == one ? standIn
            : value.Target is Script script && script.Object == one ? standIn.Scripts.FirstOrDefault(other => other.GetType() == script.GetType())
            : null;
    }

    protected override void OnEnabled() => Frame.On(FrameStep.Motion, EnabledLifetime, Move);

    protected override void OnStarted()
    {
        if (playOnStart) Play();
    }

    protected override void OnDisabled() => Stop();

    void Move()
    {
        if (!IsPlaying) return;
        Time = Math.Min(Time + (unscaled ? Clock.UnscaledDeltaTime : Clock.DeltaTime), Length);
        Evaluate();
        var after = called;
        called = Time;
        Tracks.Call(after, Time, Notified);
        if (Time >= Length) Stop();
    }
}
