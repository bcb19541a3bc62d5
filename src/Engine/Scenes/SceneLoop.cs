namespace Grellix.Engine;

/// <summary>All scenes of a thread, and what their scripts do in each frame.</summary>
sealed class SceneLoop
{
    [ThreadStatic] static SceneLoop? current;

    // Gaps are where scripts were switched off since the last frame.
    readonly List<Script?> running = [];
    readonly List<Script> toStart = [];
    readonly List<(SceneObject Object, double Time)> toDestroy = [];
    bool hasGaps;

    SceneLoop()
    {
        CurrentScene = new Scene("");
        All = [Surviving, CurrentScene];
        Frame.On(FrameStep.Scripts, Lifetime.Eternal, DoFrame);
        Frame.On(FrameStep.Reactions, Lifetime.Eternal, StartWaiting); // what was made since then is seen in this frame, too
    }

    public static SceneLoop Current => current ??= new SceneLoop();

    public Scene Surviving { get; } = new("");

    public Scene CurrentScene { get; set; }

    public List<Scene> All { get; }

    public IReadOnlyList<Scene> Loaded => All;

    public void Add(Script script)
    {
        if (!script.IsStarted) toStart.Add(script);
        if (!ScriptKind.HasFrame(script.GetType())) return;
        script.RunningPlace = running.Count;
        running.Add(script);
    }

    public void Remove(Script script)
    {
        if (script.RunningPlace < 0) return;
        running[script.RunningPlace] = null;
        script.RunningPlace = -1;
        hasGaps = true;
    }

    public void DestroyLater(SceneObject one, float seconds) => toDestroy.Add((one, Clock.Time + seconds));

    void DoFrame()
    {
        for (var i = toDestroy.Count - 1; i >= 0; i--)
        {
            var (one, time) = toDestroy[i];
            if (time > Clock.Time) continue;
            toDestroy.RemoveAt(i);
            one.Destroy();
        }

        StartWaiting();
        if (hasGaps) CloseGaps();
        var count = running.Count;
        for (var i = 0; i < count; i++) running[i]?.DoFrame();
    }

    void CloseGaps()
    {
        hasGaps = false;
        running.RemoveAll(static script => script is null);
        for (var i = 0; i < running.Count; i++) running[i]!.RunningPlace = i;
    }

    void StartWaiting()
    {
        for (var i = 0; i < toStart.Count; i++) toStart[i].Start();
        toStart.Clear();
    }
}
