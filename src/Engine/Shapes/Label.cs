using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Shapes;

/// <summary>A text that stands upright in the world, in one line.</summary>
public sealed class Label : Renderer
{
    /// <summary>Pixels on the sheet for each unit of height.</summary>
    const float Sharpness = 56;
    const float Edge = 6;

    static readonly TextLook look = new() { Size = Sharpness * 0.75f };

    public string text = "";

    /// <summary>The height of a line.</summary>
    public float size = 1;

    /// <summary>Shows "40M." as "40 m": with a capital it is read as millions, with a full stop as minutes.</summary>
    public bool isLength;

    SheetPiece piece;
    string painted = "";

    public override Bounds Bounds
    {
        get
        {
            var half = new Vector3(size * MathF.Max(text.Length, 1) * 0.4f, size / 2, 0);
            return new Bounds(-half, half).Transformed(Transform.Matrix);
        }
    }

    protected internal override DrawPass Pass => DrawPass.Overlay;

    protected internal override void Draw(DrawList list)
    {
        if (text.Length == 0) return;
        if (piece.Generation != WorldPictures.Generation || painted != text)
        {
            painted = text;
            using var block = Write(Shown);
            var room = new Vector2(MathF.Min(block.Measure().X + Edge * 2, WorldPictures.Size - 2), Sharpness * 1.3f);
            piece = WorldPictures.Piece((nameof(Label), text: Shown, room), room, static (canvas, key) =>
            {
                using var block = Write(key.text);
                new Painter(canvas).Text(block, SKRect.Create(key.room.X, key.room.Y));
            });
        }

        piece.AddTo(list.Overlay, Transform.Matrix, piece.Pixels / Sharpness * size, color);
    }

    string Shown => isLength ? text.Replace("M.", " m", StringComparison.Ordinal) : text;

    static TextBlock Write(string text)
    {
        var block = new TextBlock(look);
        block.Set(text);
        return block;
    }
}
