using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Engine;

/// <summary>
/// What hides the face or most of the body of the player's creature from the camera: a tree with its trunk, a house with its roof. One sees through all of it alike.
/// Trees do so for whom it hunts, too. Houses don't: one wants to see them.
/// </summary>
sealed class HidingThings
{
    /// <summary>Until one sees through a thing, and until it is back.</summary>
    const float Seconds = 0.1f, SecondsBack = 0.2f;

    /// <summary>So far ahead it looks for whoever runs.</summary>
    const float SecondsAhead = 0.2f;

    /// <summary>What stands together and isn't wider is one thing.</summary>
    const float Widest = 34;

    /// <summary>What stands so close to the back of a house fades with it: it would look like its inside.</summary>
    const float AtItsBack = 2;

    /// <summary>Such a share of the body is most of it. What is seen through stays so until far less is hidden, or it would flicker.</summary>
    const float Most = 0.5f, MostOfSeenThrough = 0.3f;

    /// <summary>Points of the body, in its radii, to the right and up in the picture.</summary>
    static readonly Vector2[] body = [Vector2.Zero, .. Ring(Inner - 1, 0.55f), .. Ring(8, 0.9f), new(-0.4f, 1.25f), new(0.4f, 1.25f), new(0, 1.35f)];

    /// <summary>The first points of the body, that are asked for where he will be, too. So is the last one.</summary>
    const int Inner = 7;

    /// <summary>There they reach nearly to his edge: what hides only that is seen too late otherwise.</summary>
    const float WiderAhead = 1.6f;

    /// <summary>Of an eye.</summary>
    const float EyeRadius = 0.3f;

    const int MostEyes = 2, PointsOfEye = 5, MostAhead = 2 * (Inner + 1 + MostEyes * PointsOfEye);

    /// <summary>Who is faster was put elsewhere.</summary>
    const float Fastest = 80;

    readonly List<Renderer> solids;
    readonly MergedScenery still;
    readonly List<Thing> things = [];
    readonly Stack<Thing> free = [];
    readonly List<Renderer> below = [];
    readonly List<(Renderer Renderer, Bounds Bounds)> near = [];
    readonly List<(Renderer Renderer, ulong Points)> covers = [];
    readonly Vector3[] points = new Vector3[body.Length + MostEyes * PointsOfEye + MostAhead]; // at most 64: each has its bit
    readonly MeshStream shape = new();
    readonly DrawList shaping;
    Vector3 eye, middle, ahead;
    Matrix4x4 sidesOfSight; // tells how far a place lies beyond each of the four, seen from the eye
    float reach;
    int pointCount;

    public HidingThings(List<Renderer> solids, MergedScenery still)
    {
        (this.solids, this.still) = (solids, still);
        shaping = new DrawList(shape);
    }

    /// <summary>How far one sees through them, from 0 to 1.</summary>
    public float Clearness { get; private set; }

    /// <summary>Nothing is seen through it and all below it, whatever it hides.</summary>
    public SceneObject? Whole { get; set; }

    /// <summary>Middle and radius of what it is about.</summary>
    public Vector4 Body => new(middle, reach);

    public bool IsFaded(SceneObject whole)
    {
        foreach (var thing in things)
            foreach (var part in thing.Parts)
                if (part.Transform.IsSameOrBelow(whole.Transform)) return true;
        return false;
    }

    public void Update(KeptInSight? kept, float passed)
    {
        foreach (var thing in things) thing.Hides = false;
        if (kept is not null && Camera.Main is { } camera && kept.SeenFrom(camera.Transform.Position) is { W: > 0 } seen)
        {
            Look(camera, kept.eyes, seen, passed);
            if (kept.Prey.Count > 0) Look(camera, kept.Prey);
        }

        Clearness = 0;
        for (var i = things.Count - 1; i >= 0; i--)
        {
            var thing = things[i];
            thing.Opacity = thing.Hides ? MathF.Max(thing.Opacity - passed / Seconds, 0) : MathF.Min(thing.Opacity + passed / SecondsBack, 1);
            foreach (var part in thing.Parts) part.Opacity = thing.Opacity;
            Clearness = MathF.Max(Clearness, 1 - thing.Opacity);
            if (thing.Opacity < 1) continue;
            things.RemoveAt(i);
            thing.Parts.Clear();
            free.Push(thing);
        }
    }

    void Look(Camera camera, List<Transform> eyes, Vector4 seen, float passed)
    {
        eye = camera.Transform.Position;
        var (right, up, before) = (camera.Transform.Right * seen.W, camera.Transform.Up * seen.W, middle);
        (middle, reach) = (new Vector3(seen.X, seen.Y, seen.Z) + up * 0.4f, seen.W);
        if (passed > 0) ahead = (middle - before) * (SecondsAhead / passed);
        if (ahead.Length() > Fastest * SecondsAhead) ahead = default;
        for (var i = 0; i < body.Length; i++) points[i] = middle + right * body[i].X + up * body[i].Y;
        pointCount = body.Length;
        foreach (var one in eyes)
        {
            if (!one.Object.IsAlive || pointCount + PointsOfEye > points.Length - MostAhead) continue;
            var (side, high) = (right * (EyeRadius * MathF.Sign(Vector3.Dot(one.Position - middle, right))), up * EyeRadius);
            points[pointCount++] = one.Position;
            points[pointCount++] = one.Position + side;
            points[pointCount++] = one.Position + high;
            points[pointCount++] = one.Position - high; // a lamp before him reaches no higher
            points[pointCount++] = one.Position + (side - high) * 0.7f;
        }

        var endOfEyes = pointCount;
        if (ahead != default) // a thing needs its time until one sees through it, and who runs is behind it by then
        {
            foreach (var way in (ReadOnlySpan<Vector3>)[ahead / 2, ahead])
            {
                for (var i = 0; i < Inner; i++) points[pointCount++] = middle + (points[i] - middle) * WiderAhead + way;
                points[pointCount++] = points[body.Length - 1] + way; // his crown
                for (var i = body.Length; i < endOfEyes; i++) points[pointCount++] = points[i] + way;
            }
        }

        FindSides(right, up);
        FindNear();
        covers.Clear();
        var hidden = 0ul;
        foreach (var (renderer, _) in near)
        {
            if (IsWhole(renderer) || FindHidden(renderer) is not (> 0 and var some)) continue;
            covers.Add((renderer, some));
            hidden |= some;
        }

        var missed = FindMissed(hidden, endOfEyes - body.Length);
        foreach (var (renderer, some) in covers)
            if ((some & missed) != 0) Fade(renderer);
    }

    /// <summary>Of the hidden points those that must be seen: all of his eyes, and all of his body if most of it is hidden. So it is for now and for each place ahead.</summary>
    ulong FindMissed(ulong hidden, int eyePoints)
    {
        var (missed, most) = (0ul, Clearness > 0 ? MostOfSeenThrough : Most);
        for (var (first, count) = (0, body.Length); first < pointCount; (first, count) = (first + count + eyePoints, Inner + 1))
        {
            var ofBody = hidden & Bits(first, count);
            if (BitOperations.PopCount(ofBody) > count * most) missed |= ofBody;
            missed |= hidden & Bits(first + count, eyePoints);
        }

        return missed;

        static ulong Bits(int first, int count) => ((1ul << count) - 1) << first;
    }

    void Look(Camera camera, List<Vector4> prey)
    {
        var own = (middle, reach, ahead);
        ahead = default;
        foreach (var one in prey) reach = MathF.Max(reach, Vector3.Distance(middle, one.AsVector3()) + one.W);
        FindNear();
        foreach (var one in prey)
        {
            (middle, reach, pointCount) = (one.AsVector3(), one.W, Inner);
            var (right, up) = (camera.Transform.Right * reach, camera.Transform.Up * reach);
            for (var i = 0; i < Inner; i++) points[i] = middle + right * body[i].X + up * body[i].Y;
            FindSides(right, up);
            foreach (var (renderer, bounds) in near)
                if (!renderer.IsScenery && MathF.Max(bounds.Size.X, bounds.Size.Z) < Widest && IsNear(bounds) && !IsWhole(renderer) && FindHidden(renderer) != 0) Fade(renderer);
        }

        (middle, reach, ahead) = own;
    }

    void FindNear()
    {
        near.Clear();
        foreach (var cell in still.Cells)
            if (IsNear(cell.Bounds)) AddNear(cell.Members);
        AddNear(still.Loose);
        foreach (var renderer in solids)
            if (renderer.IsScenery && renderer.Bounds is var bounds && IsNear(bounds)) near.Add((renderer, bounds));
    }

    /// <summary>Most triangles lie aside of all points, which is found out far sooner than whether they hide one.</summary>
    void FindSides(Vector3 right, Vector3 up)
    {
        var sight = middle - eye;
        var (least, most) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
        foreach (var point in points.AsSpan(0, pointCount))
        {
            var way = point - eye;
            var at = new Vector2(Vector3.Dot(way, right), Vector3.Dot(way, up)) / Vector3.Dot(way, sight);
            (least, most) = (Vector2.Min(least, at), Vector2.Max(most, at));
        }

        var (toRight, toLeft, above, below) = (right - most.X * sight, least.X * sight - right, up - most.Y * sight, least.Y * sight - up);
        sidesOfSight = new Matrix4x4(
            toRight.X, toLeft.X, above.X, below.X,
            toRight.Y, toLeft.Y, above.Y, below.Y,
            toRight.Z, toLeft.Z, above.Z, below.Z,
            -Vector3.Dot(toRight, eye), -Vector3.Dot(toLeft, eye), -Vector3.Dot(above, eye), -Vector3.Dot(below, eye));
    }

    void AddNear(List<MergedScenery.Member> members)
    {
        foreach (var member in members)
            if (IsNear(member.Bounds)) near.Add((member.Renderer, member.Bounds));
    }

    bool IsWhole(Renderer renderer) => Whole is { IsAlive: true } whole && renderer.Transform.IsSameOrBelow(whole.Transform);

    void Fade(Renderer renderer) => (ThingWith(renderer) ?? Begin(renderer)).Hides = true;

    Thing? ThingWith(Renderer renderer)
    {
        foreach (var thing in things)
            if (thing.Parts.Contains(renderer)) return thing;
        return null;
    }

    /// <summary>Whether its ball touches the line of sight, which is as wide as the body.</summary>
    bool IsNear(Bounds bounds) => !bounds.IsEmpty && IsNear(bounds.Center, bounds.Radius + reach * 1.2f + ahead.Length());

    bool IsNear(Vector3 center, float room)
    {
        var sight = eye - middle;
        var from = center - middle;
        var way = Math.Clamp(Vector3.Dot(from, sight) / sight.LengthSquared(), 0, 1);
        return (from - sight * way).LengthSquared() < room * room;
    }

    /// <returns>A bit for each point.</returns>
    ulong FindHidden(Renderer renderer)
    {
        var hidden = 0ul;
        shape.Clear();
        renderer.Draw(shaping);
        foreach (var mesh in shape.Used)
        {
            var vertices = mesh.Vertices;
            var indices = mesh.UsedIndices;
            for (var i = 0; i < indices.Length; i += 3)
            {
                var (corner, second, third) = (vertices[indices[i]].Position, vertices[indices[i + 1]].Position, vertices[indices[i + 2]].Position);
                var beyond = Vector4.Min(Vector4.Transform(corner, sidesOfSight), Vector4.Min(Vector4.Transform(second, sidesOfSight), Vector4.Transform(third, sidesOfSight)));
                if (Vector4.GreaterThanAny(beyond, Vector4.Zero)) continue;
                var (a, b) = (second - corner, third - corner);
                for (var point = 0; point < pointCount; point++)
                    if ((hidden >> point & 1) == 0 && Crosses(points[point] - corner, eye - points[point], a, b)) hidden |= 1ul << point;
            }
        }

        return hidden;
    }

    /// <summary>Whether a way goes through the triangle of the two sides.</summary>
    static bool Crosses(Vector3 start, Vector3 way, Vector3 a, Vector3 b)
    {
        var across = Vector3.Cross(way, b);
        var size = Vector3.Dot(a, across);
        if (MathF.Abs(size) < 1e-6f) return false;
        var u = Vector3.Dot(start, across) / size;
        if (u is < 0 or > 1) return false;
        var turned = Vector3.Cross(start, a);
        var v = Vector3.Dot(way, turned) / size;
        return v >= 0 && u + v <= 1 && Vector3.Dot(b, turned) / size is > 0 and < 1;
    }

    Thing Begin(Renderer renderer)
    {
        if (!free.TryPop(out var thing)) thing = new Thing();
        thing.Opacity = 1;
        things.Add(thing);
        var house = AddWhole(thing, renderer);
        if (!renderer.IsScenery) return thing;
        foreach (var (other, bounds) in near)
            if (!other.IsScenery && other.Opacity == 1 && IsAtBack(bounds, house) && !thing.Parts.Contains(other)) AddWhole(thing, other);
        return thing;
    }

    static bool IsAtBack(Bounds one, Bounds house) =>
        MathF.Max(one.Size.X, one.Size.Z) < Widest && one.Center.Z > house.Center.Z && one.Min.Z < house.Max.Z + AtItsBack && one.Min.X < house.Max.X && one.Max.X > house.Min.X;

    /// <returns>How large it is.</returns>
    Bounds AddWhole(Thing thing, Renderer renderer)
    {
        var (whole, size) = (renderer.Transform, renderer.Bounds);
        while (whole.Parent is { } parent && BoundsOf(parent.Object) is var wider && MathF.Max(wider.Size.X, wider.Size.Z) < Widest) (whole, size) = (parent, wider);
        FindParts(whole.Object, withPictures: true);
        foreach (var part in below)
            if (part.Opacity == 1) thing.Parts.Add(part);
        return size;
    }

    Bounds BoundsOf(SceneObject whole)
    {
        FindParts(whole);
        var bounds = Bounds.None;
        foreach (var part in below) bounds = bounds.With(part.Bounds);
        return bounds;
    }

    void FindParts(SceneObject whole, bool withPictures = false)
    {
        below.Clear();
        whole.GetAllBelow(below);
        below.RemoveAll(part => !(part.Pass == DrawPass.Solid || (withPictures && part.Pass == DrawPass.Overlay && part is not Particles)) || !(part.IsScenery || part.Object.IsStill));
    }

    static IEnumerable<Vector2> Ring(int count, float radius) =>
        Enumerable.Range(0, count).Select(i => new Vector2(MathF.Sin(i * MathF.Tau / count), MathF.Cos(i * MathF.Tau / count)) * radius);

    sealed class Thing
    {
        public readonly HashSet<Renderer> Parts = [];
        public float Opacity;
        public bool Hides;
    }
}
