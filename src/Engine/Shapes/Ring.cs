using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A round band on the ground. It may be a part of the whole round only, as the hand of a clock has passed it.</summary>
public sealed class Ring : FlatShape
{
    public float radius = 1;
    public float width = 0.2f;

    /// <summary>From 0 to 1, from the far side clockwise.</summary>
    public float fill = 1;

    public override Bounds Bounds => Around(radius + width, radius + width);

    protected internal override void Draw(DrawList list)
    {
        if (fill <= 0) return;

        var isWhole = fill >= 1;
        var steps = Math.Max(2, (int)MathF.Ceiling(CornersOf(radius * Transform.Scale.X) * Math.Min(fill, 1)));
        Span<Vector2> inside = stackalloc Vector2[isWhole ? steps : steps + 1];
        Span<Vector2> outside = stackalloc Vector2[inside.Length];
        var least = MathF.Min(radius - width / 2, soft);
        for (var i = 0; i < inside.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(Math.Min(fill, 1) * MathF.Tau * i / steps);
            outside[i] = ToShore(new Vector2(sin, cos) * (radius + width / 2), i, inside.Length);
            inside[i] = new Vector2(sin, cos) * MathF.Max(outside[i].Length() - width, least);
        }

        Fill(list.Ground, inside, outside, isWhole);
    }
}
