using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A picture that stands upright in the world. It faces its object's back, where the camera is.</summary>
public sealed class Picture : Renderer
{
    /// <summary>Its name, without folder.</summary>
    public string picture = "";
    public Vector2 size = Vector2.One;

    /// <summary>How much of it is shown, clockwise from the top: 0 to 1.</summary>
    public float fill = 1;

    SheetPiece piece;
    string painted = "";

    public override Bounds Bounds => new Bounds(new Vector3(-size / 2, 0), new Vector3(size / 2, 0)).Transformed(Transform.Matrix);

    protected internal override DrawPass Pass => DrawPass.Overlay;

    protected internal override void Draw(DrawList list)
    {
        if (picture.Length == 0 || fill <= 0) return;
        if (piece.Generation != WorldPictures.Generation || painted != picture) (painted, piece) = (picture, WorldPictures.Of(picture));

        var matrix = Transform.Matrix;
        var mesh = list.Overlay;
        if (fill >= 1) piece.AddTo(mesh, matrix, size, color);
        else AddPart(mesh, matrix);
    }

    /// <summary>A fan about the middle, from the top to where the hand of a clock would stand.</summary>
    void AddPart(Mesh mesh, in Matrix4x4 matrix)
    {
        var middle = Corner(mesh, matrix, Vector2.Zero);
        var before = Corner(mesh, matrix, new Vector2(0, 0.5f));
        for (var eighth = 1; eighth <= 8; eighth++)
        {
            var angle = MathF.Min(eighth / 8f, fill) * MathF.Tau;
            var (sin, cos) = MathF.SinCos(angle);
            var next = Corner(mesh, matrix, new Vector2(sin, cos) / (2 * MathF.Max(MathF.Abs(sin), MathF.Abs(cos))));
            mesh.AddTriangle(middle, before, next);
            before = next;
            if (eighth / 8f >= fill) return;
        }
    }

    int Corner(Mesh mesh, in Matrix4x4 matrix, Vector2 at) =>
        mesh.Add(Vector3.Transform(new Vector3(at * size, 0), matrix), Vector3.UnitY, color.Packed, piece.At(at.X + 0.5f, 0.5f - at.Y));
}
