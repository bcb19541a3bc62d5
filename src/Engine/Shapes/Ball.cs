using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A ball, or with a scale anything that is round all over.</summary>
public sealed class Ball : Renderer
{
    public float radius = 1;

    /// <summary>Objects below it. The balls in them grow out of this one, as if all were of one piece; they don't move against their object.</summary>
    public List<Transform> grows = [];

    (Transform At, Outgrowths Look)[] grown = [];
    bool isOutgrowth;

    public override Bounds Bounds => new Bounds(new Vector3(-radius), new Vector3(radius)).Transformed(Transform.Matrix);

    protected override void OnCreated() => grown = [.. grows.Where(static place => place.Object.GetBelow<Ball>() is not null).Select(Grow)];

    protected internal override void Draw(DrawList list)
    {
        if (isOutgrowth) return;
        var matrix = Matrix4x4.CreateScale(radius) * Transform.Matrix;
        var pixels = list.Pixels(matrix.Translation, 1);
        var mesh = Meshes.FacingBall(ref matrix, pixels, list.IsMerging ? null : list.WayToEye(matrix.Translation));
        list.Add(mesh, matrix, color, SharedMaterial);
        foreach (var (at, look) in grown)
            if (at.Object.IsActiveInScene) list.Add(look.Mesh(pixels * radius * Transform.Scale.X), at.Matrix, Color.White.WithAlpha(color.A), SharedMaterial);
    }

    (Transform At, Outgrowths Look) Grow(Transform place)
    {
        var parts = new List<Outgrowth>();
        var toBody = MatrixIn(place) * Matrix4x4.CreateScale(1 / radius);
        foreach (var child in place.Children)
        {
            if (!child.Object.Active || child.Object.Get<Ball>() is not { } part) continue;
            part.isOutgrowth = true;
            parts.Add(new Outgrowth(Matrix4x4.CreateScale(part.radius) * LocalMatrix(child) * toBody, part.color));
        }

        Matrix4x4.Invert(toBody, out var toPlace);
        return (place, Outgrowths.Of(color, parts, toPlace));
    }

    /// <summary>From the space of an object below it into its own.</summary>
    Matrix4x4 MatrixIn(Transform place) => place == Transform ? Matrix4x4.Identity : LocalMatrix(place) * MatrixIn(place.Parent!);

    static Matrix4x4 LocalMatrix(Transform one) =>
        Matrix4x4.CreateScale(one.LocalScale) * Matrix4x4.CreateFromQuaternion(one.LocalRotation) * Matrix4x4.CreateTranslation(one.LocalPosition);
}
