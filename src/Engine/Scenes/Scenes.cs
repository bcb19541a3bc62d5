namespace Grellix.Engine;

/// <summary>One open place: the objects at its roots, with all below them.</summary>
public sealed class Scene
{
    readonly LifetimeController lifetime = new();

    internal Scene(string address) => Address = address;

    public string Address { get; }

    public bool IsOpen => !Lifetime.IsEnded;

    /// <summary>Ends when the scene is left, before the first of its objects goes.</summary>
    public Lifetime Lifetime => lifetime.Lifetime;

    public TransformChildren Children => new(Roots);

    internal List<Transform> Roots { get; } = [];

    public override string ToString() => Address;

    internal void End() => lifetime.End();

    internal void Leave()
    {
        End();
        while (Roots.Count > 0) Roots[^1].Object.Destroy();
    }
}

/// <summary>The places that are open, and all objects in them.</summary>
public static class Scenes
{
    /// <summary>Where new objects without a parent stand: the scene that was opened last.</summary>
    public static Scene Current => SceneLoop.Current.Scenes[^1];

    /// <summary>All that are open. The first is always there and holds the objects that survive.</summary>
    public static IReadOnlyList<Scene> All => SceneLoop.Current.Scenes;

    /// <summary>Leaves all scenes and opens the one at an address ("scenes/Main").</summary>
    public static Task<Scene> Load(string address) => Open(address, isAlone: true);

    /// <summary>Opens a scene beside the others.</summary>
    public static Task<Scene> Add(string address) => Open(address, isAlone: false);

    /// <summary>Leaves a scene. Its objects are destroyed.</summary>
    public static void Leave(Scene scene) => SceneLoop.Current.Leave(scene);

    /// <summary>Leaves everything, survivors included. For the end of the program and of tests.</summary>
    public static void LeaveAll() => SceneLoop.Current.LeaveAll(survivorsToo: true);

    /// <summary>Tells all scripts that the program is paused, or goes on.</summary>
    public static void Pause(bool paused)
    {
        foreach (var script in GetAll<Script>(inactive: true)) script.Pause(paused);
    }

    /// <summary>Tells all scripts that the program ends.</summary>
    public static void Quit()
    {
        foreach (var script in GetAll<Script>(inactive: true)) script.Quit();
    }

    /// <summary>The first object with this name, or at this path of names, in all scenes.</summary>
    public static SceneObject? Find(string path, bool inactive = false)
    {
        foreach (var scene in All)
            if (SceneObject.Find(scene.Children, path, inactive) is { } found) return found;
        return null;
    }

    public static SceneObject? FindTagged(string tag, bool inactive = false)
    {
        foreach (var scene in All)
            if (SceneObject.FindTagged(scene.Children, tag, inactive) is { } found) return found;
        return null;
    }

    /// <summary>The first script of this type in all scenes, or none.</summary>
    public static T? Get<T>(bool inactive = false) where T : class
    {
        foreach (var scene in All)
            foreach (var root in scene.Children)
                if (root.Object.GetBelow<T>(inactive) is { } found) return found;
        return null;
    }

    public static List<T> GetAll<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var scene in All)
            foreach (var root in scene.Children)
                root.Object.GetAllBelow(found, inactive);
        return found;
    }

    static Task<Scene> Open(string address, bool isAlone)
    {
        try
        {
            var file = Assets.Load<SceneFile>(address);
            return Task.FromResult(SceneLoop.Current.Open(file, isAlone));
        }
        catch (Exception exception)
        {
            return Task.FromException<Scene>(exception);
        }
    }
}

/// <summary>The file of a scene. A field of this type takes the address.</summary>
public sealed class SceneFile
{
    Blueprint? blueprint;

    internal SceneFile(string address) => Address = address;

    public string Address { get; }

    internal Blueprint Blueprint => blueprint ??= Blueprint.Read(AssetKind.Scenes, Address);
}

sealed class SceneFileReader() : AssetReader<SceneFile>(AssetKind.Scenes)
{
    public override SceneFile Read(string address, string path) => new(address);
}
