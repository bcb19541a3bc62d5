using System.Numerics;

namespace Grellix.Engine;

/// <summary>One ring of a tube.</summary>
public readonly record struct TubeRing(Vector3 Center, float Radius, uint Color);

/// <summary>Builds meshes out of a few numbers. Equal ones are built once, so that all their copies are drawn together.</summary>
public static class Meshes
{
    [ThreadStatic] static Dictionary<object, WeakReference<Mesh>>? built;
    [ThreadStatic] static Mesh[]? balls, lenses, faces;

    // Rings and sides of the ball that is up to so many pixels large: nowhere is it more than two pixels too flat. A lens has few triangles, so its edge can be rounder.
    static readonly (float Radius, int Rings, int Sides, int Edge)[] ballLevels =
    [
        (3, 2, 4, 6), (5, 2, 6, 8), (8.5f, 3, 6, 11), (13, 3, 7, 12), (22, 4, 8, 13), (35, 5, 10, 15), (44, 6, 12, 16), (62, 7, 13, 20),
        (90, 8, 15, 24), (130, 10, 16, 28), (200, 15, 24, 32), (float.PositiveInfinity, 22, 36, 36),
    ];

    // The same for balls that turn their pole to the camera: their outline is the last ring, and nothing is behind it.
    static readonly (int Rings, int Sides)[] faceLevels = [(1, 6), (1, 8), (2, 8), (2, 10), (2, 14), (3, 18), (3, 22), (4, 26), (4, 32), (5, 36), (6, 44), (8, 56)];

    /// <summary>From the usual camera's place a thing in the middle of the picture is seen along this way.</summary>
    static readonly Vector3 toCamera = new(0, 0.8f, -0.6f);

    /// <summary>As high as so much of its width.</summary>
    const float Flat = 0.3f;

    internal static int BallLevels => ballLevels.Length;

    /// <summary>A ball of radius 1, as fine as its size on the screen needs.</summary>
    /// <param name="matrix">Its place. A ball that is pressed flat has few triangles: nobody sees that it runs straight from its edge to its middle.</param>
    /// <param name="pixels">So many are as long as 1 there.</param>
    internal static Mesh Ball(in Matrix4x4 matrix, float pixels)
    {
        balls ??= [.. ballLevels.Select(static level => Ball(level.Rings, level.Sides))];
        lenses ??= [.. ballLevels.Select(static level => Ball(2, level.Edge))];
        var (x, y, z) = Lengths(matrix);
        return (IsLens(x, y, z) ? lenses : balls)[BallLevel(SizeOf(x, y, z) * pixels)];
    }

    /// <summary>The same, seen from one side: it has corners only there, so it is twice as round.</summary>
    /// <param name="matrix">Its place. It is turned as the mesh needs it.</param>
    /// <param name="pixels">So many are as long as 1 there.</param>
    /// <param name="toEye">The way from it to who sees it. From the usual camera, if it never moves.</param>
    internal static Mesh FacingBall(ref Matrix4x4 matrix, float pixels, Vector3? toEye = null)
    {
        var (x, y, z) = Lengths(matrix);
        if (IsLens(x, y, z) || !Matrix4x4.Invert(matrix, out var inverse)) return Ball(matrix, pixels);

        faces ??= [.. faceLevels.Select(static level => Face(level.Rings, level.Sides))];
        var pole = Vector3.Normalize(Vector3.TransformNormal(toEye ?? toCamera, inverse));
        var side = Vector3.Normalize(Vector3.Cross(pole, MathF.Abs(pole.X) < 0.9f ? Vector3.UnitX : Vector3.UnitZ));
        var last = Vector3.Cross(side, pole);
        matrix = new Matrix4x4(side.X, side.Y, side.Z, 0, pole.X, pole.Y, pole.Z, 0, last.X, last.Y, last.Z, 0, 0, 0, 0, 1) * matrix;
        return faces[BallLevel(SizeOf(x, y, z) * pixels)];
    }

    static (float X, float Y, float Z) Lengths(in Matrix4x4 matrix) =>
        (new Vector3(matrix.M11, matrix.M12, matrix.M13).Length(), new Vector3(matrix.M21, matrix.M22, matrix.M23).Length(), new Vector3(matrix.M31, matrix.M32, matrix.M33).Length());

    static bool IsLens(float x, float y, float z) => y < Flat * MathF.Min(x, z);

    /// <summary>How finely a ball of this radius is drawn.</summary>
    internal static int BallLevel(float pixels)
    {
        var index = 0;
        while (pixels > ballLevels[index].Radius) index++;
        return index;
    }

    /// <summary>The smallest radius, more or less, of what is drawn so finely.</summary>
    internal static float PixelsOfLevel(int level) => MathF.Min(ballLevels[level].Radius, 400) * 0.62f;

    /// <summary>The radius of a ball that is seen as finely: what is long and thin needs fewer corners than its length says.</summary>
    static float SizeOf(float x, float y, float z)
    {
        var width = MathF.Max(x, z);
        var (longest, shortest) = (MathF.Max(width, y), MathF.Min(MathF.Min(x, z), y));
        return MathF.Min(width, MathF.Sqrt(longest * (x + y + z - longest - shortest)));
    }

    static Mesh Ball(int rings, int sides)
    {
        var profile = new Vector2[rings + 1];
        for (var i = 0; i <= rings; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / rings);
            profile[i] = new Vector2(i == 0 || i == rings ? 0 : sin, -cos);
        }

        var mesh = new Mesh();
        Turn(mesh, profile, profile, sides);
        mesh.Changed();
        return mesh;
    }

    /// <summary>A ball of radius 1 as one sees it from above. Only its outline has all corners, the rings within have half as many.</summary>
    static Mesh Face(int rings, int sides)
    {
        const float End = 100 * MathF.PI / 180; // a little more than one half: things at the edge of the picture are seen from another side
        var mesh = new Mesh();
        mesh.Add(Vector3.UnitY, Vector3.UnitY);
        for (var ring = 1; ring <= rings; ring++)
        {
            var (width, height) = MathF.SinCos(ring * End / rings);
            var count = ring == rings ? sides : sides / 2;
            for (var s = 0; s < count; s++)
            {
                var (sin, cos) = MathF.SinCos(s * MathF.Tau / count);
                var point = new Vector3(width * cos, height, width * sin);
                mesh.Add(point, point);
            }
        }

        var (inner, half) = (1, sides / 2);
        var first = rings == 1 ? sides : half;
        for (var s = 0; s < first; s++) mesh.AddTriangle(inner + s, 0, inner + (s + 1) % first);
        for (var ring = 1; ring < rings; ring++, inner += half)
        {
            var (outer, isOutline) = (inner + half, ring == rings - 1);
            for (var s = 0; s < half; s++)
            {
                var (a, b) = (inner + s, inner + (s + 1) % half);
                var (c, d) = isOutline ? (outer + 2 * s, outer + (2 * s + 2) % sides) : (outer + s, outer + (s + 1) % half);
                var middle = isOutline ? c + 1 : d;
                mesh.AddTriangle(c, a, middle);
                mesh.AddTriangle(middle, a, b);
                if (isOutline) mesh.AddTriangle(middle, b, d);
            }
        }

        mesh.Changed();
        return mesh;
    }

    /// <summary>A box around the origin with rounded edges.</summary>
    public static Mesh Box(Vector3 size, float round) => Built((size, round), static key =>
    {
        var half = key.size / 2;
        var edge = Math.Clamp(key.round, 0, MathF.Min(half.X, MathF.Min(half.Y, half.Z)));
        var inner = half - new Vector3(edge);
        var mesh = new Mesh();
        if (edge is > 0 and < 0.4f)
        {
            AddBevelled(mesh, inner, edge);
            return mesh;
        }

        for (var face = 0; face < 6; face++)
        {
            // A face looks along one axis; its rows run along the second and its columns along the third.
            var (ahead, row, column) = (face / 2, (face / 2 + 1) % 3, (face / 2 + 2) % 3);
            float sign = face % 2 == 0 ? 1 : -1;
            ReadOnlySpan<float> rows = edge > 0 ? [-half[row], -inner[row], inner[row], half[row]] : [-half[row], half[row]];
            ReadOnlySpan<float> columns = edge > 0 ? [-half[column], -inner[column], inner[column], half[column]] : [-half[column], half[column]];
            var first = mesh.VertexCount;
            foreach (var y in rows)
                foreach (var x in columns)
                {
                    var point = new Vector3 { [ahead] = half[ahead] * sign, [row] = y * sign, [column] = x };
                    var core = Vector3.Clamp(point, -inner, inner);
                    var normal = edge > 0 ? Vector3.Normalize(point - core) : new Vector3 { [ahead] = sign };
                    mesh.Add(core + normal * edge, normal);
                }

            var count = columns.Length;
            for (var y = 0; y < count - 1; y++)
                for (var x = 0; x < count - 1; x++)
                {
                    var corner = first + y * count + x;
                    mesh.AddTriangle(corner, corner + count, corner + count + 1);
                    mesh.AddTriangle(corner, corner + count + 1, corner + 1);
                }
        }

        return mesh;
    });

    /// <summary>A box whose edges are one band each: its normals make it round enough where it is thin.</summary>
    static void AddBevelled(Mesh mesh, Vector3 inner, float edge)
    {
        // Corner by corner, with one point for each of the three faces that meet there.
        for (var corner = 0; corner < 8; corner++)
        {
            var side = new Vector3((corner & 1) * 2 - 1, (corner & 2) - 1, (corner & 4) / 2 - 1);
            for (var axis = 0; axis < 3; axis++)
            {
                var normal = new Vector3 { [axis] = side[axis] };
                mesh.Add(side * inner + normal * edge, normal);
            }
        }

        for (var axis = 0; axis < 3; axis++)
        {
            var (row, column) = ((axis + 1) % 3, (axis + 2) % 3);
            for (var sides = 0; sides < 4; sides++)
            {
                // Along the axis runs an edge: between the two faces beside it.
                var start = ((sides & 1) << row) | ((sides >> 1) << column);
                AddQuad(start * 3 + row, (start | 1 << axis) * 3 + row, (start | 1 << axis) * 3 + column, start * 3 + column);
            }

            for (var end = 0; end < 2; end++)
            {
                var start = end << axis;
                AddQuad(start * 3 + axis, (start | 1 << row) * 3 + axis, (start | 1 << row | 1 << column) * 3 + axis, (start | 1 << column) * 3 + axis);
            }
        }

        for (var corner = 0; corner < 8; corner++) AddOutward(corner * 3, corner * 3 + 1, corner * 3 + 2);

        void AddQuad(int a, int b, int c, int d)
        {
            AddOutward(a, b, c);
            AddOutward(a, c, d);
        }

        void AddOutward(int a, int b, int c)
        {
            var (at, normal) = (mesh.Vertices[a].Position, mesh.Vertices[a].Normal + mesh.Vertices[b].Normal + mesh.Vertices[c].Normal);
            var isOutward = Vector3.Dot(Vector3.Cross(mesh.Vertices[b].Position - at, mesh.Vertices[c].Position - at), normal) > 0;
            mesh.AddTriangle(a, isOutward ? b : c, isOutward ? c : b);
        }
    }

    /// <summary>Turns a profile about the y axis: x is the distance from it, y the height, from bottom to top. A repeated point is a sharp edge.</summary>
    public static Mesh Lathe(IReadOnlyList<Vector2> points, bool smooth, int sides) => Built((string.Join(' ', points), smooth, sides), _ =>
    {
        var mesh = new Mesh();
        var start = 0;
        for (var i = 1; i <= points.Count; i++)
        {
            if (i < points.Count && points[i] != points[i - 1]) continue;
            var part = points.Skip(start).Take(i - start).ToArray();
            start = i;
            if (part.Length < 2) continue;

            var profile = smooth ? SmoothWay.Through(part, 2) : part;
            var normals = new Vector2[profile.Length];
            for (var n = 0; n < profile.Length; n++)
            {
                var way = profile[Math.Min(n + 1, profile.Length - 1)] - profile[Math.Max(n - 1, 0)];
                normals[n] = way.LengthSquared() > 0 ? Vector2.Normalize(new Vector2(way.Y, -way.X)) : Vector2.UnitY;
                if (profile[n].X <= 0 && smooth) normals[n] = new Vector2(0, MathF.Sign(normals[n].Y));
            }

            var bends = smooth ? SmoothWay.FindBends(profile, 0.04f) : [.. Enumerable.Range(0, profile.Length)];
            Turn(mesh, [.. bends.Select(n => profile[n])], [.. bends.Select(n => normals[n])], sides);
        }

        return mesh;
    });

    /// <summary>Adds a tube through the rings. It ends in a round tip, or in a point if it is thin there.</summary>
    public static void AddTube(Mesh mesh, ReadOnlySpan<TubeRing> rings, int sides)
    {
        if (rings.Length < 2) return;

        var isPointed = rings[^1].Radius < rings[0].Radius * 0.25f;
        var up = Vector3.UnitY;
        var first = mesh.VertexCount;
        for (var i = 0; i < rings.Length; i++)
        {
            ref readonly var ring = ref rings[i];
            var before = rings[Math.Max(i - 1, 0)];
            var after = rings[Math.Min(i + 1, rings.Length - 1)];
            var way = after.Center - before.Center;
            var length = way.Length();
            way = length > 1e-5f ? way / length : Vector3.UnitZ;

            // Each ring turns as little as possible against the one before it, so the tube doesn't twist.
            var side = Vector3.Cross(up, way);
            if (side.LengthSquared() < 1e-6f) side = Vector3.Cross(MathF.Abs(way.X) < 0.9f ? Vector3.UnitX : Vector3.UnitZ, way);
            side = Vector3.Normalize(side);
            up = Vector3.Cross(way, side);

            var slope = length > 1e-5f ? (before.Radius - after.Radius) / length : 0;
            for (var s = 0; s < sides; s++)
            {
                var (sin, cos) = MathF.SinCos(s * MathF.Tau / sides);
                var outward = side * cos - up * sin;
                mesh.Add(ring.Center + outward * ring.Radius, Vector3.Normalize(outward + way * slope), ring.Color);
            }

            if (i < rings.Length - 1) continue;
            for (var s = 0; s < sides && !isPointed; s++)
            {
                var outward = (mesh.Vertices[first + i * sides + s].Position - ring.Center) * 0.7f;
                mesh.Add(ring.Center + outward + way * ring.Radius * 0.7f, Vector3.Normalize(outward + way * ring.Radius * 0.7f), ring.Color);
            }

            mesh.Add(ring.Center + way * ring.Radius, way, ring.Color);
        }

        Rings(mesh, first, isPointed ? rings.Length : rings.Length + 1, sides);
        var tip = mesh.VertexCount - 1;
        for (var s = 0; s < sides; s++) mesh.AddTriangle(tip - sides + s, tip, tip - sides + (s + 1) % sides);
    }

    static void Turn(Mesh mesh, ReadOnlySpan<Vector2> profile, ReadOnlySpan<Vector2> normals, int sides)
    {
        var first = mesh.VertexCount;
        for (var i = 0; i < profile.Length; i++)
            for (var s = 0; s < sides; s++)
            {
                var (sin, cos) = MathF.SinCos(s * MathF.Tau / sides);
                var (point, normal) = (profile[i], normals[i]);
                mesh.Add(new Vector3(point.X * cos, point.Y, point.X * sin), new Vector3(normal.X * cos, normal.Y, normal.X * sin));
            }

        Rings(mesh, first, profile.Length, sides);
    }

    /// <summary>Joins rings of corners. Where one has shrunk to a point, half of the triangles are left out.</summary>
    static void Rings(Mesh mesh, int first, int count, int sides)
    {
        for (var i = 0; i < count - 1; i++)
            for (var s = 0; s < sides; s++)
            {
                var (a, b) = (first + i * sides + s, first + i * sides + (s + 1) % sides);
                var (c, d) = (b + sides, a + sides);
                if (mesh.Vertices[a].Position != mesh.Vertices[b].Position) mesh.AddTriangle(a, d, b);
                if (mesh.Vertices[c].Position != mesh.Vertices[d].Position) mesh.AddTriangle(b, d, c);
            }
    }

    /// <summary>The mesh of this key, which has all that its form and its colours depend on.</summary>
    internal static Mesh Built<TKey>(TKey key, Func<TKey, Mesh> build) where TKey : notnull
    {
        built ??= [];
        if (built.TryGetValue(key, out var known) && known.TryGetTarget(out var mesh)) return mesh;
        mesh = build(key);
        mesh.Changed();
        built[key] = new WeakReference<Mesh>(mesh);
        return mesh;
    }
}
