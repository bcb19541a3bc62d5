using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>Lies on the ground. Its edge fades over <see cref="soft"/> units.</summary>
public abstract class FlatShape : Renderer
{
    public float soft = 0.2f;

    /// <summary>It is the light of a lamp: <see cref="Dusk"/> takes nothing of it.</summary>
    public bool light;

    /// <summary>It is seen through all that stands there, but for the player's creature. Only for shapes that aren't still.</summary>
    public bool above;

    /// <summary>It ends at the water, or where a planet ends. Its middle is on land. Only for circles that aren't still.</summary>
    public bool onLand;

    /// <summary>So far beyond the open ground begins the water.</summary>
    protected const float Shore = 4;

    /// <summary>Half of the last step to the shore, half of the rest, and so on: so exact is its edge there.</summary>
    const int StepsToShore = 7;

    /// <summary>Of a circle that ends at the shore, however small it still is: with others while it grows, its edge would tremble.</summary>
    const int CornersOnLand = 96;

    /// <summary>How far each corner's way is on land, in the world, as far as anybody has asked. It holds as long as the shape lies there.</summary>
    (float Land, bool Ends)[] shores = [];
    (Vector3 Place, Quaternion Rotation) lastPlace;

    protected internal override DrawPass Pass => DrawPass.Ground;

    /// <summary>So many corners make a circle look round from the usual camera.</summary>
    /// <param name="radius">In the world.</param>
    protected int CornersOf(float radius) => onLand ? CornersOnLand : Math.Clamp((int)(12 * MathF.Sqrt(radius)), 16, 96);

    /// <summary>The way from the middle to a corner, as far as it is on land.</summary>
    protected Vector2 ToShore(Vector2 point, int corner, int corners)
    {
        var ground = World.Default.Ground;
        if (!onLand || !ground.IsThere) return point;
        if (shores.Length != corners) shores = new (float, bool)[corners];
        if (lastPlace != (Transform.Position, Transform.Rotation))
        {
            lastPlace = (Transform.Position, Transform.Rotation);
            Array.Clear(shores);
        }

        var way = Vector3.TransformNormal(new Vector3(point.X, 0, point.Y), Transform.Matrix);
        var length = way.Length();
        if (length == 0) return point;
        way /= length;
        ref var shore = ref shores[corner];
        while (!shore.Ends && shore.Land < length)
        {
            var step = MathF.Min(Shore, length - shore.Land);
            if (IsLand(shore.Land + step))
            {
                shore.Land += step;
                continue;
            }

            shore.Ends = true;
            for (var i = 0; i < StepsToShore; i++)
                if (IsLand(shore.Land + (step /= 2))) shore.Land += step;
        }

        return point * MathF.Min(shore.Land / length, 1);

        bool IsLand(float distance)
        {
            var place = lastPlace.Place + way * distance;
            return ground.IsOnRoundLand(place, Shore) || ground.Nearest(place, Shore, out _) || ground.IsInland(place); // trees and houses stand on land, too
        }
    }

    /// <summary>Fills an outline that can be seen whole from its middle.</summary>
    /// <param name="mesh">Takes the triangles.</param>
    /// <param name="outline">Its points, one after the other.</param>
    /// <param name="wash">How far its edge runs out and back, again and again.</param>
    protected void Fill(Mesh mesh, ReadOnlySpan<Vector2> outline, float wash = 0)
    {
        var matrix = Transform.Matrix;
        var middle = Vector2.Zero;
        foreach (var point in outline) middle += point / outline.Length;

        var first = Add(mesh, matrix, middle, 0);
        var isConvex = true;
        for (var i = 0; i < outline.Length; i++)
        {
            var point = outline[i];
            isConvex &= Turn(outline, i) * Turn(outline, 0) > 0;
            var way = outline[(i + 1) % outline.Length] - outline[(i + outline.Length - 1) % outline.Length];
            var outward = Vector2.Normalize(new Vector2(way.Y, -way.X));
            if (Vector2.Dot(outward, point - middle) < 0) outward = -outward;
            Add(mesh, matrix, point - outward * soft / 2, 0);
            var edge = Add(mesh, matrix, point + outward * soft / 2, 1);
            if (wash > 0) mesh.UsedVertices[edge].Normal += Vector3.TransformNormal(new Vector3(outward.X, 0, outward.Y) * wash, matrix); // the ground needs no other one
        }

        for (var i = 0; i < outline.Length; i++)
        {
            var (a, b) = (first + 1 + 2 * i, first + 1 + 2 * ((i + 1) % outline.Length));
            if (!isConvex) mesh.AddTriangle(first, a, b);
            mesh.AddTriangle(a, a + 1, b + 1);
            mesh.AddTriangle(a, b + 1, b);
        }

        // Cuts off every second corner, again and again. Without a graphics card long thin triangles cost most.
        for (var step = 1; isConvex && 2 * step < outline.Length; step *= 2)
            for (var i = 0; i + step < outline.Length; i += 2 * step)
                mesh.AddTriangle(first + 1 + 2 * i, first + 1 + 2 * (i + step), first + 1 + 2 * (i + 2 * step < outline.Length ? i + 2 * step : 0));
    }

    /// <summary>More than 0 on one side, less on the other.</summary>
    static float Turn(ReadOnlySpan<Vector2> outline, int corner)
    {
        var point = outline[corner];
        var (before, after) = (point - outline[(corner + outline.Length - 1) % outline.Length], outline[(corner + 1) % outline.Length] - point);
        return before.X * after.Y - before.Y * after.X;
    }

    /// <summary>Fills the land between a row of points on the left and one on the right.</summary>
    protected void Fill(Mesh mesh, ReadOnlySpan<Vector2> left, ReadOnlySpan<Vector2> right, bool closed)
    {
        var matrix = Transform.Matrix;
        var first = mesh.VertexCount;
        for (var i = 0; i < left.Length; i++)
        {
            var across = Vector2.Normalize(right[i] - left[i]) * soft / 2;
            Add(mesh, matrix, left[i] - across, 1);
            Add(mesh, matrix, left[i] + across, 0);
            Add(mesh, matrix, right[i] - across, 0);
            Add(mesh, matrix, right[i] + across, 1);
        }

        AddStrips(mesh, first, left.Length, closed);
    }

    /// <summary>Joins rows of four corners: faded, full, full, faded.</summary>
    protected static void AddStrips(Mesh mesh, int first, int rows, bool closed)
    {
        for (var i = 0; i < (closed ? rows : rows - 1); i++)
            for (var strip = 0; strip < 3; strip++)
            {
                var (a, b) = (first + 4 * i + strip, first + 4 * ((i + 1) % rows) + strip);
                mesh.AddTriangle(a, b, b + 1);
                mesh.AddTriangle(a, b + 1, a + 1);
            }
    }

    /// <param name="mesh">Takes the corner.</param>
    /// <param name="matrix">From the shape to the world.</param>
    /// <param name="point">Its x and z.</param>
    /// <param name="faded">From 0 to 1.</param>
    protected int Add(Mesh mesh, in Matrix4x4 matrix, Vector2 point, float faded) =>
        mesh.Add(Vector3.Transform(new Vector3(point.X, 0, point.Y), matrix), light ? default : Vector3.UnitY, color.Packed, new Vector2(faded, 0));

    protected Bounds Around(float x, float z) => new Bounds(new Vector3(-x, 0, -z), new Vector3(x, 0, z)).Transformed(Transform.Matrix);
}
