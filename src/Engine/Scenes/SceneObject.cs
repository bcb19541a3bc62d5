namespace Grellix.Engine;

/// <summary>Something that stands in a place: a name, a transform and the scripts that give it shape and life.</summary>
public sealed class SceneObject
{
    readonly List<Script> scripts = [];
    LifetimeController? lifetime;
    bool active = true;
    bool isAsleep, isStill;

    /// <param name="name">Its name.</param>
    /// <param name="parent">What it hangs below. Without one it is a root of the current scene.</param>
    public SceneObject(string name = "", Transform? parent = null)
    {
        if (parent is { Object.IsAlive: false }) throw new InvalidOperationException($"'{parent.Object.Path}' is destroyed and takes no children");

        Name = name;
        Transform = new Transform(this);
        Scene = parent?.Object.Scene ?? Scenes.Current;
        Transform.Join(parent);
        IsActiveInScene = parent?.Object.IsActiveInScene ?? true;
    }

    /// <summary>One that nobody sees until <see cref="Wake"/>, so that it can be put together first.</summary>
    internal SceneObject(Transform? parent, Scene scene)
    {
        Name = "";
        Transform = new Transform(this);
        Scene = scene;
        isAsleep = true;
        Transform.Join(parent);
    }

    public string Name { get; set; }

    public string Tag { get; set; } = "";

    public string Layer { get; set; } = "Default";

    public Transform Transform { get; }

    public Scene Scene { get; private set; }

    /// <summary>The names from the root down to this object.</summary>
    public string Path => Transform.Parent is { } parent ? $"{parent.Object.Path}/{Name}" : Name;

    /// <summary>Its own switch. It is effectively active only if all above it are, too.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (active == value) return;
            active = value;
            RefreshActive();
        }
    }

    public bool IsActiveInScene { get; private set; }

    public bool IsAlive { get; private set; } = true;

    /// <summary>Never moves, and nothing below it, so their shapes may be merged with others.</summary>
    public bool IsStill { get => isStill || Transform.Parent is { Object.IsStill: true }; set => isStill = value; }

    /// <summary>What it was made from, if anything.</summary>
    public Template? Template => Instance?.Template;

    /// <summary>On the root of what was made from a template.</summary>
    internal Instantiation? Instance { get; set; }

    /// <summary>What this object was made as a part of.</summary>
    internal Instantiation? Whole { get; set; }

    /// <summary>Stays when another scene is loaded. The object then stands at the root.</summary>
    public void SurviveScenes()
    {
        Transform.SetParent(null);
        Transform.ChangeScene(Scenes.All[0]);
    }

    /// <summary>Ends when the object is destroyed.</summary>
    public Lifetime Lifetime
    {
        get
        {
            if (lifetime is not null) return lifetime.Lifetime;
            lifetime = new LifetimeController();
            if (!IsAlive) lifetime.End();
            return lifetime.Lifetime;
        }
    }

    public IReadOnlyList<Script> Scripts => scripts;

    /// <summary>Adds a script, which is created and enabled before this returns.</summary>
    /// <param name="setUp">Fills its fields before that.</param>
    public T Add<T>(Action<T>? setUp = null) where T : Script, new()
    {
        var script = new T();
        setUp?.Invoke(script);
        Add(script);
        return script;
    }

    public void Add(Script script)
    {
        if (!IsAlive) throw new InvalidOperationException($"'{Path}' is destroyed and takes no scripts");
        if (script.Object is not null) throw new InvalidOperationException($"{script.GetType().Name} already belongs to '{script.Object.Path}'");
        script.Object = this;
        scripts.Add(script);
        script.CreateAndRefresh();
    }

    /// <summary>The first script of this type on the object itself, or none.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var script in scripts)
            if (script is T found) return found;
        return null;
    }

    /// <summary>The nearest script of this type, on the object itself or above.</summary>
    public T? GetAbove<T>() where T : class
    {
        for (var at = Transform; at is not null; at = at.Parent)
            if (at.Object.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>The first script of this type, on the object itself or below.</summary>
    public T? GetBelow<T>(bool inactive = false) where T : class
    {
        if (!inactive && !IsActiveInScene) return null;
        if (Get<T>() is { } own) return own;
        foreach (var child in Transform.Children)
            if (child.Object.GetBelow<T>(inactive) is { } found) return found;
        return null;
    }

    /// <summary>All scripts of this type, on the object itself and below.</summary>
    public List<T> GetAllBelow<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        GetAllBelow(found, inactive);
        return found;
    }

    public void GetAllBelow<T>(List<T> found, bool inactive = false) where T : class
    {
        if (!inactive && !IsActiveInScene) return;
        foreach (var script in scripts)
            if (script is T fitting) found.Add(fitting);
        foreach (var child in Transform.Children) child.Object.GetAllBelow(found, inactive);
    }

    /// <summary>The first object below this one with this name, or at this path of names ("Body/Eye").</summary>
    public SceneObject? Find(string path, bool inactive = false) => Find(Transform.Children, path, inactive);

    public SceneObject? FindTagged(string tag, bool inactive = false) => FindTagged(Transform.Children, tag, inactive);

    /// <summary>Destroys the object and all below it, now or after some seconds of scaled time.</summary>
    public void Destroy(float afterSeconds = 0)
    {
        if (!IsAlive) return;
        if (afterSeconds > 0)
        {
            SceneLoop.Current.DestroyLater(this, afterSeconds);
            return;
        }

        using var gathered = Gathering.Of(this);
        foreach (var one in gathered.Objects) one.IsAlive = false;
        for (var i = gathered.Scripts.Count - 1; i >= 0; i--) gathered.Scripts[i].TurnOff();
        for (var i = gathered.Scripts.Count - 1; i >= 0; i--) gathered.Scripts[i].End();
        for (var i = gathered.Objects.Count - 1; i >= 0; i--)
        {
            gathered.Objects[i].IsActiveInScene = false;
            gathered.Objects[i].lifetime?.End();
        }

        Transform.Leave();
    }

    /// <summary>Puts an instance back to the state of its template, with all below it.</summary>
    /// <remarks>The object's own name, place and switch stay as they are: they belong to whoever took it.</remarks>
    public void Restore()
    {
        if (Instance is null) throw new InvalidOperationException($"'{Path}' was made from no template");
        Instance.Restore();
    }

    public override string ToString() => Path;

    /// <summary>Adds a script to an instance that stays when the instance is restored.</summary>
    internal void AddLasting(Script script)
    {
        script.Whole = Instance;
        Add(script);
    }

    /// <summary>For an object asleep: the script is created when it wakes.</summary>
    internal void Attach(Script script, Instantiation? whole)
    {
        script.Object = this;
        script.Whole = whole;
        scripts.Add(script);
    }

    internal void Forget(Script script) => scripts.Remove(script);

    internal void MoveTo(Scene scene)
    {
        if (Scene == scene) return;
        Scene = scene;
        foreach (var child in Transform.Children) child.Object.MoveTo(scene);
    }

    /// <summary>Shows objects that were put together asleep: all their scripts are created first, then enabled.</summary>
    internal static void Wake(params ReadOnlySpan<SceneObject> roots)
    {
        using var gathered = Gathering.Of(roots);
        foreach (var one in gathered.Objects) one.isAsleep = false;
        foreach (var one in gathered.Objects) one.IsActiveInScene = one.ShouldBeActive;
        foreach (var script in gathered.Scripts) script.Create();
        foreach (var script in gathered.Scripts) script.Refresh();
    }

    /// <summary>Follows a change of the own switch, or of the parent.</summary>
    internal void RefreshActive()
    {
        if (IsActiveInScene == ShouldBeActive || !IsAlive) return;

        using var gathered = Gathering.Of(this);
        foreach (var one in gathered.Objects) one.IsActiveInScene = one.ShouldBeActive;
        if (IsActiveInScene)
        {
            foreach (var script in gathered.Scripts) script.Create();
            foreach (var script in gathered.Scripts) script.Refresh();
        }
        else
        {
            for (var i = gathered.Scripts.Count - 1; i >= 0; i--) gathered.Scripts[i].Refresh();
        }
    }

    bool ShouldBeActive => active && !isAsleep && (Transform.Parent?.Object.IsActiveInScene ?? true);

    internal static SceneObject? Find(TransformChildren among, string path, bool inactive)
    {
        foreach (var child in among)
        {
            var one = child.Object;
            if (!inactive && !one.IsActiveInScene) continue;
            if (one.Name == path) return one;
            if (path.Length > one.Name.Length && path[one.Name.Length] == '/' && path.StartsWith(one.Name, StringComparison.Ordinal)
                && FindExactly(child.Children, path[(one.Name.Length + 1)..], inactive) is { } atPath) return atPath;
            if (Find(child.Children, path, inactive) is { } below) return below;
        }

        return null;
    }

    internal static SceneObject? FindTagged(TransformChildren among, string tag, bool inactive)
    {
        foreach (var child in among)
        {
            if (!inactive && !child.Object.IsActiveInScene) continue;
            if (child.Object.Tag == tag) return child.Object;
            if (FindTagged(child.Children, tag, inactive) is { } found) return found;
        }

        return null;
    }

    static SceneObject? FindExactly(TransformChildren among, string path, bool inactive)
    {
        foreach (var child in among)
        {
            var one = child.Object;
            if (!inactive && !one.IsActiveInScene) continue;
            if (one.Name == path) return one;
            if (path.Length > one.Name.Length && path[one.Name.Length] == '/' && path.StartsWith(one.Name, StringComparison.Ordinal)
                && FindExactly(child.Children, path[(one.Name.Length + 1)..], inactive) is { } found) return found;
        }

        return null;
    }

    /// <summary>An object with all below it, parents first, as it was at the beginning: scripts may change the tree while they are called.</summary>
    sealed class Gathering : IDisposable
    {
        [ThreadStatic] static Stack<Gathering>? unused;

        public readonly List<SceneObject> Objects = [];
        public readonly List<Script> Scripts = [];

        public static Gathering Of(params ReadOnlySpan<SceneObject> roots)
        {
            unused ??= new();
            var gathering = unused.Count > 0 ? unused.Pop() : new Gathering();
            foreach (var root in roots) gathering.Add(root);
            return gathering;
        }

        public void Dispose()
        {
            Objects.Clear();
            Scripts.Clear();
            unused!.Push(this);
        }

        void Add(SceneObject one)
        {
            Objects.Add(one);
            Scripts.AddRange(one.scripts);
            foreach (var child in one.Transform.Children) Add(child.Object);
        }
    }
}
