using System.Numerics;

namespace Grellix.Engine;

/// <summary>An object with all below it, as a content file describes it. Its address is the file's.</summary>
public sealed class Template
{
    public string Address => throw new NotImplementedException();

    /// <summary>The template at an address. It is read when it is first needed.</summary>
    public static Template At(string address) => throw new NotImplementedException();

    /// <summary>Makes an object that stands as the template says.</summary>
    public SceneObject Instantiate(Transform? parent = null) => throw new NotImplementedException();

    /// <summary>Makes an object at this place in the world.</summary>
    public SceneObject Instantiate(Vector3 position, Quaternion rotation, Transform? parent = null) => throw new NotImplementedException();
}
