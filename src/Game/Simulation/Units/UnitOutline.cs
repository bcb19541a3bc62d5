using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>How much room a unit takes in the picture.</summary>
static class UnitOutline
{
    /// <summary>The game's camera looks down so steeply.</summary>
    const float Pitch = MathF.PI / 3;

    const int Steps = 48;

    /// <summary>Of a disc as large as all that one sees of it from the front: wings and shells count as what they are, thin legs and feelers hardly.</summary>
    public static float RadiusOf(SceneObject unit)
    {
        var rotation = unit.Transform.Rotation;
        unit.Transform.Rotation = Quaternion.Identity; // boxes along the axes are then as small as they can be
        var ovals = new List<(Vector2 Middle, Vector3 Spread)>();
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var part in unit.GetAllBelow<Renderer>())
        {
            if (part is not (Ball or Lathe or Tube or Box) || part.Bounds is not { IsEmpty: false } box) continue;
            var matrix = part is Ball ball ? Matrix4x4.CreateScale(ball.radius) * part.Transform.Matrix : Matrix4x4.CreateScale(box.Size / 2) * Matrix4x4.CreateTranslation(box.Center);
            var (middle, x, y, z) = (Seen(matrix.Translation), Seen(new(matrix.M11, matrix.M12, matrix.M13)), Seen(new(matrix.M21, matrix.M22, matrix.M23)), Seen(new(matrix.M31, matrix.M32, matrix.M33)));
            var spread = new Vector3(x.X * x.X + y.X * y.X + z.X * z.X, x.Y * x.Y + y.Y * y.Y + z.Y * z.Y, x.X * x.Y + y.X * y.Y + z.X * z.Y);
            var half = new Vector2(MathF.Sqrt(spread.X), MathF.Sqrt(spread.Y));
            (low, high) = (Vector2.Min(low, middle - half), Vector2.Max(high, middle + half));
            ovals.Add((middle, spread));
        }

        unit.Transform.Rotation = rotation;
        if (ovals.Count == 0) return 0;
        var (cell, covered) = ((high - low) / Steps, 0);
        for (var i = 0; i < Steps * Steps; i++)
        {
            var point = low + cell * new Vector2(i % Steps + 0.5f, i / Steps + 0.5f);
            if (ovals.Exists(oval => Covers(oval.Spread, point - oval.Middle))) covered++;
        }

        return MathF.Sqrt(covered * cell.X * cell.Y / MathF.PI);
    }

    static Vector2 Seen(Vector3 way) => new(way.X, way.Y * MathF.Cos(Pitch) - way.Z * MathF.Sin(Pitch));

    /// <param name="spread">Of an oval: its half width and height, squared, and how far it leans.</param>
    /// <param name="way">From its middle.</param>
    static bool Covers(Vector3 spread, Vector2 way) =>
        spread.Y * way.X * way.X - 2 * spread.Z * way.X * way.Y + spread.X * way.Y * way.Y <= spread.X * spread.Y - spread.Z * spread.Z;
}
