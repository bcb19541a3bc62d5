/*
 * Lays out a circle's corners in each draw, shortens them to the shore and fills them.
 */
using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A round piece of ground.</summary>
public sealed class Disc : FlatShape
{
    public float radius = 1;

    public override Bounds Bounds => Around(radius + soft, radius + soft);

    protected internal override void Draw(DrawList list)
    {
        // Scale makes this the world radius: 4 gives 12 * 2 = 24 corners, or 96 with onLand.
        Span<Vector2> outline = stackalloc Vector2[CornersOf(radius * Transform.Scale.X)];
        for (var i = 0; i < outline.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / outline.Length);
            outline[i] = ToShore(new Vector2(cos, sin) * radius, i, outline.Length);
        }

        Fill(list.Ground, outline);
    }
}
