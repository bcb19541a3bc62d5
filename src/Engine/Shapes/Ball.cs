using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A ball, or with a scale anything that is round all over.</summary>
public sealed class Ball : Renderer
{
    /// <summary>As high as so much of its width.</summary>
    const float Flat = 0.3f;

    public float radius = 1;

    public override Bounds Bounds => new Bounds(new Vector3(-radius), new Vector3(radius)).Transformed(Transform.Matrix);

    protected internal override void Draw(DrawList list)
    {
        var matrix = Matrix4x4.CreateScale(radius) * Transform.Matrix;
        var (x, y, z) = (new Vector3(matrix.M11, matrix.M12, matrix.M13).Length(), new Vector3(matrix.M21, matrix.M22, matrix.M23).Length(), new Vector3(matrix.M31, matrix.M32, matrix.M33).Length());
        var pixels = list.Pixels(matrix.Translation, SizeOf(x, y, z));
        list.Add(y < Flat * MathF.Min(x, z) ? Meshes.Lens(pixels) : Meshes.Ball(pixels), matrix, color, SharedMaterial);
    }

    /// <summary>The radius of a ball that is seen as finely: what is long and thin needs fewer corners than its length says.</summary>
    static float SizeOf(float x, float y, float z)
    {
        var width = MathF.Max(x, z);
        var (longest, shortest) = (MathF.Max(width, y), MathF.Min(MathF.Min(x, z), y));
        return MathF.Min(width, MathF.Sqrt(longest * (x + y + z - longest - shortest)));
    }
}
