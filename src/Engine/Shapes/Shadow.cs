using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>The soft round shadow that a thing throws on the ground below it.</summary>
public sealed class Shadow : FlatShape
{
    public float radius = 1;

    /// <summary>1 is as dark as shadows of this world are.</summary>
    public float strength = 1;

    public override Bounds Bounds => Around(radius, radius);

    protected internal override void Draw(DrawList list)
    {
        var values = RenderWorld.Current.Values;
        var shade = color * values.GetColor("_ShadowColor");
        shade = shade.WithAlpha(shade.A * strength);
        var offset = values.GetVector("_Shadow");
        var matrix = Transform.Matrix;

        // On the ground, however high the thing jumps, and weaker then.
        var height = MathF.Max(matrix.M42, 0);
        var reach = radius * new Vector3(matrix.M11, matrix.M12, matrix.M13).Length() * (1 + height * 0.02f);
        shade = shade.WithAlpha(shade.A / (1 + height * 0.12f));
        var center = new Vector3(matrix.M41, 0.02f, matrix.M43) + new Vector3(offset.X, offset.Y, offset.Z) * reach;

        var mesh = list.Ground;
        var first = mesh.VertexCount;
        for (var corner = 0; corner < 4; corner++)
        {
            var at = new Vector2(corner is 1 or 2 ? 1 : -1, corner > 1 ? 1 : -1);
            mesh.Add(center + new Vector3(at.X, 0, at.Y) * reach, Vector3.UnitY, shade.Packed, at);
        }

        mesh.AddTriangle(first, first + 3, first + 2);
        mesh.AddTriangle(first, first + 2, first + 1);
    }
}
