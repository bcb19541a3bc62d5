using System.Numerics;

namespace Grellix.Engine;

/// <summary>Gives an object a body on the ground, with the object's layer and tag. Only its turn about the vertical axis counts.</summary>
public abstract class Collider : Script
{
    /// <summary>From the object's own height upwards.</summary>
    public float height = 10;

    /// <summary>Reports who is inside, but stops no ray.</summary>
    public bool trigger;

    Physics? physics;
    string? layerName;
    int layer, version = -1;
    Body body;

    /// <summary>Where it stands in the list of all.</summary>
    internal int Place;

    /// <summary>As its object was when it was switched on.</summary>
    internal bool IsStill { get; private set; }

    /// <summary>New each time it is switched on, so that nothing is taken for its former self.</summary>
    internal int Number { get; private set; }

    internal int Layer
    {
        get
        {
            if (!ReferenceEquals(layerName, Object.Layer)) layer = Layers.NumberOf(layerName = Object.Layer);
            return layer;
        }
    }

    /// <summary>Where it is now.</summary>
    internal ref readonly Body Body
    {
        get
        {
            if (IsStill && version >= 0) return ref body;
            var now = Transform.Version;
            if (now != version)
            {
                version = now;
                body = MakeBody();
            }

            return ref body;
        }
    }

    private protected abstract Body MakeBody();

    private protected Body MakeBody(Vector2 from, Vector2 to, float halfDepth, float radius)
    {
        var (start, end) = (Transform.ToWorld(new Vector3(from.X, 0, from.Y)), Transform.ToWorld(new Vector3(to.X, 0, to.Y)));
        var along = new Vector2(end.X - start.X, end.Z - start.Z);
        var length = along.Length();
        var axis = length > 1e-5f ? along / length : Vector2.UnitX;
        var scale = Transform.Scale;
        var bottom = Transform.Position.Y;
        return new Body(new Vector2(start.X, start.Z) + along / 2, axis, new Vector2(length / 2, halfDepth * Math.Abs(scale.Z)),
            radius * Math.Max(Math.Abs(scale.X), Math.Abs(scale.Z)), bottom, bottom + height * Math.Abs(scale.Y));
    }

    protected override void OnEnabled()
    {
        version = -1; // its fields and its place may have changed
        IsStill = Object.IsStill;
        physics = World.Default.Physics;
        Number = physics.Add(this);
    }

    protected override void OnDisabled() => physics!.Remove(this);

    protected override void OnRestored() => version = -1;
}

public sealed class CircleCollider : Collider
{
    public float radius = 1;

    private protected override Body MakeBody() => MakeBody(default, default, 0, radius);
}

public sealed class BoxCollider : Collider
{
    /// <summary>Along the object's x axis.</summary>
    public float width = 1;

    /// <summary>Along the object's z axis.</summary>
    public float depth = 1;

    private protected override Body MakeBody() => MakeBody(new Vector2(-width / 2, 0), new Vector2(width / 2, 0), depth / 2, 0);
}

/// <summary>A wall without thickness between two points on the ground.</summary>
public sealed class SegmentCollider : Collider
{
    public Vector2 from = new(-1, 0), to = new(1, 0);

    private protected override Body MakeBody() => MakeBody(from, to, 0, 0);
}

/// <summary>A script beside a collider that hears of its contacts. Of two solid ones nobody hears.</summary>
public interface IContactListener
{
    void Entered(Collider other);

    /// <summary>It went away, or was switched off.</summary>
    void Left(Collider other)
    {
    }
}

/// <summary>A turned box on the ground, made wider by a radius. Without size it is a circle, without depth a segment.</summary>
readonly record struct Body(Vector2 Centre, Vector2 Axis, Vector2 Half, float Radius, float Bottom, float Top)
{
    public readonly float Reach = Half.Length() + Radius;

    bool IsRound => Half == default;

    public bool Touches(in Body other)
    {
        if (Bottom > other.Top || other.Bottom > Top) return false;
        var apart = other.Centre - Centre;
        var reach = Reach + other.Reach;
        if (apart.LengthSquared() > reach * reach) return false;
        if (other.IsRound) return Distance(other.Centre) <= other.Radius + Radius;
        if (IsRound) return other.Distance(Centre) <= Radius + other.Radius;
        return !IsApart(Axis, apart, other) && !IsApart(Across(Axis), apart, other) && !IsApart(other.Axis, apart, other) && !IsApart(Across(other.Axis), apart, other);
    }

    public bool Touches(Vector3 centre, float radius)
    {
        var aside = Math.Max(0, Distance(new Vector2(centre.X, centre.Z)) - Radius);
        var above = Math.Max(0, Math.Max(Bottom - centre.Y, centre.Y - Top));
        return aside * aside + above * above <= radius * radius;
    }

    /// <summary>Where a ray from outside meets it, in lengths of the direction.</summary>
    public bool Meets(Vector3 from, Vector3 direction, out float at)
    {
        at = 0;
        var start = new Vector2(from.X, from.Z) - Centre;
        var way = new Vector2(direction.X, direction.Z);
        var aside = start.X * way.Y - start.Y * way.X;
        if (aside * aside > Reach * Reach * way.LengthSquared() + 1e-6f) return false; // it passes far off

        var (enter, leave) = (float.NegativeInfinity, float.PositiveInfinity);
        if (!Slab(from.Y - (Bottom + Top) / 2, direction.Y, (Top - Bottom) / 2, ref enter, ref leave)) return false;

        if (IsRound)
        {
            var (a, b, c) = (way.LengthSquared(), Vector2.Dot(start, way), start.LengthSquared() - Radius * Radius);
            if (a < 1e-12f)
            {
                if (c > 0) return false;
            }
            else
            {
                var root = b * b - a * c;
                if (root < 0) return false;
                root = MathF.Sqrt(root);
                enter = Math.Max(enter, (-b - root) / a);
                leave = Math.Min(leave, (-b + root) / a);
            }
        }
        else if (!Slab(Vector2.Dot(start, Axis), Vector2.Dot(way, Axis), Half.X, ref enter, ref leave)
                 || !Slab(Vector2.Dot(start, Across(Axis)), Vector2.Dot(way, Across(Axis)), Half.Y, ref enter, ref leave)) return false;

        at = enter;
        return enter >= 0 && enter <= leave;
    }

    float Distance(Vector2 point)
    {
        var apart = point - Centre;
        var aside = new Vector2(Math.Abs(Vector2.Dot(apart, Axis)), Math.Abs(Vector2.Dot(apart, Across(Axis)))) - Half;
        return Vector2.Max(aside, default).Length();
    }

    bool IsApart(Vector2 axis, Vector2 apart, in Body other) =>
        Math.Abs(Vector2.Dot(apart, axis)) > Width(axis) + other.Width(axis);

    float Width(Vector2 axis) => Half.X * Math.Abs(Vector2.Dot(axis, Axis)) + Half.Y * Math.Abs(Vector2.Dot(axis, Across(Axis)));

    static Vector2 Across(Vector2 axis) => new(-axis.Y, axis.X);

    static bool Slab(float start, float way, float half, ref float enter, ref float leave)
    {
        if (Math.Abs(way) < 1e-9f) return Math.Abs(start) <= half;
        var (one, other) = ((-half - start) / way, (half - start) / way);
        enter = Math.Max(enter, Math.Min(one, other));
        leave = Math.Min(leave, Math.Max(one, other));
        return enter <= leave;
    }
}
