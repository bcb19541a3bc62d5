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
        Frame.On(FrameStep.Scripts, Lifetime.Eternal, DoFrame);
        Frame.On(FrameStep.Reactions, Lifetime.Eternal, StartWaiting); // what was made since then is seen in this frame, too
    }

    public static SceneLoop Current => current ??= new SceneLoop();

    /// <summary>The survivors' scene first, the current one last.</summary>
    public List<Scene> Scenes { get; } = [new Scene(""), new Scene("")];

    public Scene Open(SceneFile file, bool isAlone)
    {
        var blueprint = file.Blueprint; // a file that can't be read leaves everything as it is
        if (isAlone) LeaveAll(survivorsToo: false);
        var scene = new Scene(file.Address);
        Scenes.Add(scene);
        Instantiation.Make(blueprint, scene);
        return scene;
    }

    public void Leave(Scene scene)
    {
        if (scene == Scenes[0]) throw new InvalidOperationException("The scene of the survivors is always open");
        scene.Leave();
        Scenes.Remove(scene);
        if (Scenes.Count == 1) Scenes.Add(new Scene(""));
    }

    public void LeaveAll(bool survivorsToo)
    {
        // What lives in one scene may have made objects in another, and still needs them to end.
        for (var i = Scenes.Count - 1; i > 0; i--) Scenes[i].End();

        // Objects that are made meanwhile stand in the last one, so they go, too.
        while (Scenes.Count > 1)
        {
            Scenes[^1].Leave();
            Scenes.RemoveAt(Scenes.Count - 1);
        }

        if (!survivorsToo) return;
        Scenes[0].Leave();
        Scenes.Clear();
        Scenes.AddRange([new Scene(""), new Scene("")]);
    }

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
            if (one.IsAlive && time > Clock.Time) continue;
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
