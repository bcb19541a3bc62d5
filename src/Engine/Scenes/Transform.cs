using System.Numerics;

namespace Grellix.Engine;

/// <summary>Place, turn and scale of a scene object, and its place in the tree.</summary>
public sealed class Transform
{
    public SceneObject Object => throw new NotImplementedException();

    public Transform? Parent { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public Vector3 LocalPosition { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public Quaternion LocalRotation { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public Vector3 LocalScale { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public Vector3 Position { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public Quaternion Rotation { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public Vector3 Forward { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    /// <summary>From this object's space to the world.</summary>
    public Matrix4x4 Matrix => throw new NotImplementedException();

    /// <summary>Rises whenever <see cref="Matrix"/> may have changed, by a parent's move too.</summary>
    public int Version => throw new NotImplementedException();
}
