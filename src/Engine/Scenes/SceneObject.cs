namespace Grellix.Engine;

/// <summary>Something that stands in a place: a name, a transform and the scripts that give it shape and life.</summary>
public sealed class SceneObject
{
    public SceneObject(string name = "", Transform? parent = null) => throw new NotImplementedException();

    public string Name { get; set; } = "";

    public string Tag { get; set; } = "";

    public string Layer { get; set; } = "Default";

    public Transform Transform => throw new NotImplementedException();

    /// <summary>Its own switch. It is effectively active only if all above it are, too.</summary>
    public bool Active { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public bool IsActiveInScene => throw new NotImplementedException();

    public bool IsAlive => throw new NotImplementedException();

    /// <summary>Never moves, so its shapes may be merged with others.</summary>
    public bool IsStill { get; set; }

    public T Add<T>() where T : Script, new() => throw new NotImplementedException();

    /// <summary>The first script of this type on the object itself, or none.</summary>
    public T? Get<T>() where T : class => throw new NotImplementedException();

    public void Destroy(float afterSeconds = 0) => throw new NotImplementedException();
}
