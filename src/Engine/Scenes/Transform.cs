using System.Numerics;

namespace Grellix.Engine;

/// <summary>Place, turn and scale of a scene object, and its place in the tree.</summary>
/// <remarks>
/// What follows from these is worked out when somebody asks. A stale transform has only stale ones below it, so a
/// move passes each of them once, however often it is repeated before the next question.
/// </remarks>
public sealed class Transform
{
    readonly List<Transform> children = [];
    Transform? parent;
    Vector3 localPosition;
    Quaternion localRotation = Quaternion.Identity;
    Vector3 localScale = Vector3.One;
    Matrix4x4 matrix;
    Quaternion rotation;
    bool isStale = true;
    int version;

    internal Transform(SceneObject owner) => Object = owner;

    public SceneObject Object { get; }

    /// <summary>Setting it keeps the place in the world.</summary>
    public Transform? Parent { get => parent; set => SetParent(value); }

    public TransformChildren Children => new(children);

    public Transform Root => parent?.Root ?? this;

    /// <summary>The place among its siblings, the first being 0.</summary>
    public int SiblingIndex
    {
        get => Siblings.IndexOf(this);
        set
        {
            var siblings = Siblings;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
        }
    }

    public Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            if (localPosition == value) return;
            localPosition = value;
            BecomeStale();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            if (localRotation == value) return;
            localRotation = value;
            BecomeStale();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (localScale == value) return;
            localScale = value;
            BecomeStale();
        }
    }

    public Vector3 Position
    {
        get => Matrix.Translation;
        set => LocalPosition = parent is null ? value : parent.ToLocal(value);
    }

    public Quaternion Rotation
    {
        get
        {
            Refresh();
            return rotation;
        }
        set => LocalRotation = parent is null ? value : Quaternion.Conjugate(parent.Rotation) * value;
    }

    /// <summary>The scale in the world, along the object's own axes. It can only be read: a turned parent may distort.</summary>
    public Vector3 Scale
    {
        get
        {
            if (parent is null) return localScale;
            var straight = Matrix * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(rotation));
            return new Vector3(straight.M11, straight.M22, straight.M33);
        }
    }

    /// <summary>Where the object looks. Setting it keeps the object upright; a vector without direction changes nothing.</summary>
    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set
        {
            if (value.LengthSquared() < 1e-10f) return;
            var yaw = MathF.Atan2(value.X, value.Z);
            var pitch = -MathF.Atan2(value.Y, MathF.Sqrt(value.X * value.X + value.Z * value.Z));
            Rotation = Quaternion.CreateFromYawPitchRoll(yaw, pitch, 0);
        }
    }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    /// <summary>From this object's space to the world.</summary>
    public Matrix4x4 Matrix
    {
        get
        {
            Refresh();
            return matrix;
        }
    }

    /// <summary>Rises whenever <see cref="Matrix"/> may have changed, by a parent's move too.</summary>
    public int Version
    {
        get
        {
            Refresh(); // so that the next move counts again
            return version;
        }
    }

    List<Transform> Siblings => parent?.children ?? Object.Scene.Roots;

    public void Place(Vector3 position, Quaternion rotation)
    {
        Position = position;
        Rotation = rotation;
    }

    /// <summary>Hangs the object below another one, as its last child, or below none.</summary>
    /// <param name="newParent">The new parent, or none for a root of the scene.</param>
    /// <param name="keepPlace">Stay where it is in the world. Otherwise the local values stay.</param>
    public void SetParent(Transform? newParent, bool keepPlace = true)
    {
        if (newParent == parent) return;
        if (newParent is not null && newParent.IsSameOrBelow(this)) throw new InvalidOperationException($"'{Object.Path}' can't hang below itself");
        if (newParent is { Object.IsAlive: false }) throw new InvalidOperationException($"'{newParent.Object.Path}' is destroyed and takes no children");

        var (oldPosition, oldRotation, oldScale) = keepPlace ? (Position, Rotation, Scale) : default;
        Siblings.Remove(this);
        var scene = newParent?.Object.Scene ?? Object.Scene;
        parent = newParent;
        Object.MoveTo(scene);
        Siblings.Add(this);
        if (keepPlace)
        {
            Place(oldPosition, oldRotation);
            var outer = parent?.Scale ?? Vector3.One;
            LocalScale = new Vector3(Over(oldScale.X, outer.X), Over(oldScale.Y, outer.Y), Over(oldScale.Z, outer.Z));
        }

        BecomeStale();
        Object.RefreshActive();

        static float Over(float value, float outer) => outer == 0 ? value : value / outer;
    }

    public void SetAsFirst() => SiblingIndex = 0;

    public void SetAsLast() => SiblingIndex = int.MaxValue;

    public bool IsBelow(Transform other) => parent is not null && parent.IsSameOrBelow(other);

    public Vector3 ToWorld(Vector3 point) => Vector3.Transform(point, Matrix);

    public Vector3 ToLocal(Vector3 point) =>
        Matrix4x4.Invert(Matrix, out var inverse) ? Vector3.Transform(point, inverse)
        : Vector3.Transform(point - matrix.Translation, Quaternion.Conjugate(rotation)); // scaled to nothing: as if it weren't

    public void ToWorld(ReadOnlySpan<Vector3> points, Span<Vector3> results)
    {
        var toWorld = Matrix;
        for (var i = 0; i < points.Length; i++) results[i] = Vector3.Transform(points[i], toWorld);
    }

    public void ToLocal(ReadOnlySpan<Vector3> points, Span<Vector3> results)
    {
        if (Matrix4x4.Invert(Matrix, out var inverse))
            for (var i = 0; i < points.Length; i++) results[i] = Vector3.Transform(points[i], inverse);
        else
            for (var i = 0; i < points.Length; i++) results[i] = ToLocal(points[i]);
    }

    /// <summary>Turns a direction into the world. Its length stays.</summary>
    public Vector3 DirectionToWorld(Vector3 direction) => Vector3.Transform(direction, Rotation);

    public Vector3 DirectionToLocal(Vector3 direction) => Vector3.Transform(direction, Quaternion.Conjugate(Rotation));

    /// <summary>For a new object: joins without a word to anybody.</summary>
    internal void Join(Transform? newParent)
    {
        parent = newParent;
        Siblings.Add(this);
    }

    /// <summary>For a root.</summary>
    internal void ChangeScene(Scene scene)
    {
        Siblings.Remove(this);
        Object.MoveTo(scene);
        Siblings.Add(this);
    }

    internal void Leave()
    {
        // Whole scenes go from the last object to the first.
        var siblings = Siblings;
        var place = siblings.LastIndexOf(this);
        if (place >= 0) siblings.RemoveAt(place);
    }

    internal bool IsSameOrBelow(Transform other)
    {
        for (var at = this; at is not null; at = at.parent)
            if (at == other) return true;
        return false;
    }

    void BecomeStale()
    {
        if (isStale) return;
        isStale = true;
        version++;
        foreach (var child in children) child.BecomeStale();
    }

    void Refresh()
    {
        if (!isStale) return;
        matrix = Matrix4x4.CreateScale(localScale) * Matrix4x4.CreateFromQuaternion(localRotation);
        matrix.Translation = localPosition;
        rotation = localRotation;
        if (parent is not null)
        {
            matrix *= parent.Matrix;
            rotation = parent.rotation * localRotation;
        }

        isStale = false;
    }
}

/// <summary>The children of a transform, in order. They may change while somebody walks over them.</summary>
public readonly struct TransformChildren
{
    readonly List<Transform> children;

    internal TransformChildren(List<Transform> children) => this.children = children;

    public int Count => children.Count;

    public Transform this[int index] => children[index];

    public Enumerator GetEnumerator() => new(children);

    public struct Enumerator
    {
        readonly List<Transform> children;
        int next;

        internal Enumerator(List<Transform> children) => this.children = children;

        public Transform Current { get; private set; } = null!;

        public bool MoveNext()
        {
            if (next >= children.Count) return false;
            Current = children[next++];
            return true;
        }
    }
}
