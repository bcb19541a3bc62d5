using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>Many small marks on a piece of ground: tufts of grass, petals, pebbles. They cost a few triangles each.</summary>
public sealed class Sprinkle : FlatShape
{
    /// <summary>Of the land on which they lie, from side to side and from front to back.</summary>
    public Vector2 size = new(10, 10);

    public int count = 10;

    /// <summary>Of one mark.</summary>
    public float radius = 0.5f;

    /// <summary>Each mark is a tuft of so many blades. 0: it is round.</summary>
    public int blades;

    /// <summary>Another number gives other places. Marks of the same number and count lie over each other.</summary>
    public int seed;

    /// <summary>How far the tips of blades move in the wind, for their size.</summary>
    const float Bend = 1.1f;

    public override Bounds Bounds => Around(size.X / 2 + radius, size.Y / 2 + radius);

    protected internal override void Draw(DrawList list)
    {
        var (mesh, matrix) = (list.Ground, Transform.Matrix);
        for (var i = 0; i < count; i++)
        {
            // A spiral fills the land evenly; a little chance hides it.
            var (sin, cos) = MathF.SinCos(i * 2.4f + seed + Chance(i));
            var middle = new Vector2(cos, sin) * size / 2 * MathF.Sqrt((i + 0.2f + 0.8f * Chance(i + 0.5f)) / count);
            var reach = radius * (0.75f + 0.5f * Chance(i + 0.25f));
            if (blades > 0) AddTuft(mesh, matrix, middle, reach);
            else AddRound(mesh, matrix, middle, reach);
        }
    }

    void AddTuft(Mesh mesh, in Matrix4x4 matrix, Vector2 middle, float reach)
    {
        for (var blade = 0; blade < blades; blade++)
        {
            var (sin, cos) = MathF.SinCos((blade - (blades - 1) / 2f) * 0.62f);
            var foot = middle + new Vector2(sin * reach * 0.3f, 0);
            var half = new Vector2(cos, -sin) * reach * 0.17f;
            var first = Add(mesh, matrix, foot - half, 0);
            var tip = Add(mesh, matrix, foot + new Vector2(sin, cos) * reach * (2 - MathF.Abs(sin)), 0);
            if (!light) mesh.UsedVertices[tip].Normal.X = reach * Bend; // as waves wash
            Add(mesh, matrix, foot + half, 0);
            mesh.AddTriangle(first, first + 1, first + 2);
        }
    }

    /// <summary>One square, which the shader makes round.</summary>
    void AddRound(Mesh mesh, in Matrix4x4 matrix, Vector2 middle, float reach)
    {
        var first = mesh.VertexCount;
        for (var corner = 0; corner < 4; corner++)
        {
            var at = new Vector2(corner is 1 or 2 ? 1 : -1, corner > 1 ? 1 : -1);
            Add(mesh, matrix, middle + at * reach * 1.1f, 0);
            ref var vertex = ref mesh.UsedVertices[^1];
            vertex.Picture = at;
            vertex.Normal *= MathF.Max(5 * reach, 2);
        }

        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first, first + 2, first + 3);
    }

    /// <summary>From 0 to 1, the same in each run.</summary>
    float Chance(float number)
    {
        var far = MathF.Sin(number * 12.9898f + seed * 78.233f) * 43758.547f;
        return far - MathF.Floor(far);
    }
}
