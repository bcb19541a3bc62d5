namespace Grellix.Engine;

/// <summary>One loaded place: the objects at its roots, with all below them.</summary>
public sealed class Scene
{
    readonly LifetimeController lifetime = new();

    internal Scene(string address) => Address = address;

    public string Address { get; }

    public bool IsLoaded => !Lifetime.IsEnded;

    /// <summary>Ends when the scene is left, before the first of its objects goes.</summary>
    public Lifetime Lifetime => lifetime.Lifetime;

    public TransformChildren Children => new(Roots);

    internal List<Transform> Roots { get; } = [];

    internal void Unload()
    {
        lifetime.End();
        while (Roots.Count > 0) Roots[^1].Object.Destroy();
    }
}

/// <summary>The places that are open, and all objects in them.</summary>
public static class Scenes
{
    /// <summary>Where new objects without a parent stand.</summary>
    public static Scene Current => SceneLoop.Current.CurrentScene;

    public static IReadOnlyList<Scene> Loaded => SceneLoop.Current.Loaded;

    /// <summary>The first object with this name, or at this path of names, in all scenes.</summary>
    public static SceneObject? Find(string path, bool inactive = false)
    {
        foreach (var scene in SceneLoop.Current.All)
            if (SceneObject.Find(scene.Children, path, inactive) is { } found) return found;
        return null;
    }

    public static SceneObject? FindTagged(string tag, bool inactive = false)
    {
        foreach (var scene in SceneLoop.Current.All)
            foreach (var root in scene.Children)
            {
                if (!inactive && !root.Object.IsActiveInScene) continue;
                if (root.Object.Tag == tag) return root.Object;
                if (root.Object.FindTagged(tag, inactive) is { } found) return found;
            }

        return null;
    }

    /// <summary>The first script of this type in all scenes, or none.</summary>
    public static T? Get<T>(bool inactive = false) where T : class
    {
        foreach (var scene in SceneLoop.Current.All)
            foreach (var root in scene.Children)
                if (root.Object.GetBelow<T>(inactive) is { } found) return found;
        return null;
    }

    public static List<T> GetAll<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        foreach (var scene in SceneLoop.Current.All)
            foreach (var root in scene.Children)
                root.Object.GetAllBelow(found, inactive);
        return found;
    }
}
