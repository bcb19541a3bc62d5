using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A ball, or with a scale anything that is round all over.</summary>
public sealed class Ball : Renderer
{
    public float radius = 1;

    public override Bounds Bounds => new Bounds(new Vector3(-radius), new Vector3(radius)).Transformed(Transform.Matrix);

    protected internal override void Draw(DrawList list)
    {
        var matrix = Matrix4x4.CreateScale(radius) * Transform.Matrix;
        var width = MathF.Max(new Vector3(matrix.M11, matrix.M12, matrix.M13).Length(), new Vector3(matrix.M31, matrix.M32, matrix.M33).Length());
        list.Add(Meshes.Ball(list.Pixels(matrix.Translation, width)), matrix, color, SharedMaterial);
    }
}
