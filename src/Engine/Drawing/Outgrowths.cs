using System.Numerics;

namespace Grellix.Engine;

/// <summary>A ball that grows out of another one: its place if that had the radius 1, and its colour.</summary>
readonly record struct Outgrowth(Matrix4x4 Matrix, Color Color);

/// <summary>
/// Balls that look as if they were of one piece with the ball out of which they grow: where they leave it, or each other, they are a little
/// wider, and have its light and, if theirs is like it, its colour. All this is in their corners, so it costs no more than single balls do.
/// </summary>
sealed class Outgrowths
{
    /// <summary>So far from what it grows out of a part has wholly its own light.</summary>
    const float Joint = 0.26f;

    /// <summary>So far from it, or at a third of its height, a part has wholly its own colour.</summary>
    const float Blush = 0.1f;

    [ThreadStatic] static Dictionary<string, Outgrowths>? known;

    readonly Color body;
    readonly Outgrowth[] parts;
    readonly Matrix4x4 toMesh, normalsToMesh;
    readonly Mesh?[] meshes = new Mesh?[Meshes.BallLevels];

    Outgrowths(Color body, Outgrowth[] parts, in Matrix4x4 toMesh)
    {
        (this.body, this.parts, this.toMesh) = (body, parts, toMesh);
        Matrix4x4.Invert(toMesh, out var back);
        normalsToMesh = Matrix4x4.Transpose(back);
    }

    /// <param name="body">The colour of the ball out of which they grow.</param>
    /// <param name="parts">All that belong to one mesh.</param>
    /// <param name="toMesh">From the space of the ball, if it had the radius 1, into that of the mesh.</param>
    public static Outgrowths Of(Color body, IEnumerable<Outgrowth> parts, in Matrix4x4 toMesh)
    {
        Outgrowth[] largestFirst = [.. parts.OrderByDescending(static part => part.Matrix.GetDeterminant())];
        var key = $"{body} {toMesh} {string.Join(' ', largestFirst)}";
        known ??= [];
        if (!known.TryGetValue(key, out var outgrowths)) known[key] = outgrowths = new Outgrowths(body, largestFirst, toMesh);
        return outgrowths;
    }

    /// <param name="pixels">The radius of the ball out of which they grow.</param>
    public Mesh Mesh(float pixels)
    {
        var level = Meshes.BallLevel(pixels);
        return meshes[level] ??= Build(Meshes.PixelsOfLevel(level));
    }

    Mesh Build(float pixels)
    {
        var mesh = new Mesh();
        var all = parts.Select(static part => (Matrix4x4.Invert(part.Matrix, out var inverse) ? inverse : default, part.Color)).Prepend((Matrix4x4.Identity, body)).ToArray();
        for (var i = 0; i < parts.Length; i++) Add(mesh, parts[i], all.AsSpan(0, i + 1), all.AsSpan(i + 2), Meshes.Ball(parts[i].Matrix, pixels));
        mesh.Changed();
        return mesh;
    }

    /// <param name="hosts">It grows out of these.</param>
    /// <param name="guests">These grow out of it.</param>
    void Add(Mesh mesh, in Outgrowth part, ReadOnlySpan<(Matrix4x4 Inverse, Color Color)> hosts, ReadOnlySpan<(Matrix4x4 Inverse, Color Color)> guests, Mesh ball)
    {
        Matrix4x4.Invert(part.Matrix, out var inverse);
        var normals = Matrix4x4.Transpose(inverse);
        var corners = new (Vector3 At, Vector3 Normal, float Height, Vector3 HostNormal, Color HostColor)[ball.VertexCount];
        for (var i = 0; i < corners.Length; i++)
        {
            var at = Vector3.Transform(ball.Vertices[i].Position, part.Matrix);
            var (height, normal, color) = Nearest(at, hosts);
            corners[i] = (at, Vector3.Normalize(Vector3.TransformNormal(ball.Vertices[i].Normal, normals)), height, normal, color);
        }

        var highest = corners.Max(static corner => corner.Height);
        if (highest <= 0) return;

        var blush = MathF.Min(Blush, highest / 3);
        var first = mesh.VertexCount;
        foreach (var (at, normal, height, hostNormal, hostColor) in corners)
        {
            var own = Smooth(height / Joint);
            var outward = normal - hostNormal * Vector3.Dot(normal, hostNormal);
            mesh.Add(Vector3.Transform(at + outward * ((1 - own) * 0.25f * MathF.Min(Joint, highest)), toMesh),
                Vector3.Normalize(Vector3.TransformNormal(Vector3.Lerp(hostNormal, normal, own), normalsToMesh)),
                Color.Lerp(part.Color, hostColor, Likeness(part.Color, hostColor) * Smooth(1 - height / blush)).Packed);
        }

        // What is inside of others is left out.
        var isSeen = new bool[corners.Length];
        for (var i = 0; i < corners.Length; i++) isSeen[i] = MathF.Min(corners[i].Height, Nearest(corners[i].At, guests).Height) > -0.02f;
        for (var i = 0; i < ball.IndexCount; i += 3)
        {
            var (a, b, c) = (ball.Indices[i], ball.Indices[i + 1], ball.Indices[i + 2]);
            if (isSeen[a] || isSeen[b] || isSeen[c]) mesh.AddTriangle(first + a, first + b, first + c);
        }
    }

    /// <summary>How high a point is above the nearest of the parts, and how that one looks below it.</summary>
    static (float Height, Vector3 Normal, Color Color) Nearest(Vector3 point, ReadOnlySpan<(Matrix4x4 Inverse, Color Color)> parts)
    {
        var nearest = (Height: float.MaxValue, Normal: Vector3.UnitY, Color: Color.White);
        foreach (var (inverse, color) in parts)
        {
            var local = Vector3.Transform(point, inverse);
            var length = MathF.Max(local.Length(), 1e-3f);
            var slope = Vector3.TransformNormal(local / length, Matrix4x4.Transpose(inverse));
            var height = (length - 1) / slope.Length();
            if (height < nearest.Height) nearest = (height, Vector3.Normalize(slope), color);
        }

        return nearest;
    }

    /// <summary>Nothing blushes in a colour that is quite another one: what is painted on has a clear edge.</summary>
    static float Likeness(Color a, Color b) => Smooth((0.6f - Vector4.Distance(a, b)) * 3);

    static float Smooth(float share)
    {
        share = Math.Clamp(share, 0, 1);
        return share * share * (3 - 2 * share);
    }
}
