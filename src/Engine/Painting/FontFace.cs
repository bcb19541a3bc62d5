using System.Runtime.InteropServices;
using HarfBuzzSharp;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>One font file with what shaping needs of it.</summary>
sealed class FontFace
{
    static readonly Feature[] features = [new(new Tag('k', 'e', 'r', 'n')), new(new Tag('l', 'i', 'g', 'a'))];

    readonly HarfBuzzSharp.Buffer buffer = new();
    readonly Font shaper;
    readonly float unit;

    /// <param name="typeface">The font.</param>
    /// <param name="embolden">For the rounded faces: their bold is slender for a game.</param>
    public FontFace(SKTypeface typeface, bool embolden = false)
    {
        Typeface = typeface;
        Font = new SKFont(typeface) { Subpixel = true, LinearMetrics = true, Hinting = SKFontHinting.None, Edging = SKFontEdging.Antialias, Embolden = embolden };

        // Table by table: fonts with all of Chinese are large, and few of their tables are ever asked for.
        var face = new Face((_, tag) => ReadTable(typeface, tag)) { UnitsPerEm = typeface.UnitsPerEm };
        shaper = new Font(face);
        shaper.SetScale(typeface.UnitsPerEm, typeface.UnitsPerEm);
        shaper.SetFunctionsOpenType();
        unit = 1f / typeface.UnitsPerEm;
    }

    public SKTypeface Typeface { get; }

    /// <summary>Its size is set by whoever builds glyph runs with it.</summary>
    public SKFont Font { get; }

    public bool Has(int codepoint) => Font.ContainsGlyph(codepoint);

    /// <summary>Adds the glyphs of a piece of text that this face has; their advances are parts of the font size.</summary>
    public void Shape(ReadOnlySpan<char> text, int start, int length, byte face, List<TextGlyph> glyphs)
    {
        buffer.ClearContents();
        buffer.AddUtf16(text, start, length);
        buffer.GuessSegmentProperties();
        buffer.Direction = Direction.LeftToRight;
        shaper.Shape(buffer, features);

        var infos = buffer.GetGlyphInfoSpan();
        var positions = buffer.GetGlyphPositionSpan();
        for (var i = 0; i < infos.Length; i++)
        {
            glyphs.Add(new TextGlyph
            {
                Id = (ushort)infos[i].Codepoint,
                Face = face,
                Character = (int)infos[i].Cluster,
                Advance = positions[i].XAdvance * unit,
                Offset = new SKPoint(positions[i].XOffset * unit, -positions[i].YOffset * unit),
            });
        }
    }

    static Blob ReadTable(SKTypeface typeface, Tag tag)
    {
        if (!typeface.TryGetTableData(tag, out var data) || data.Length == 0) return Blob.Empty;
        var memory = Marshal.AllocHGlobal(data.Length);
        Marshal.Copy(data, 0, memory, data.Length);
        return new Blob(memory, data.Length, MemoryMode.ReadOnly, () => Marshal.FreeHGlobal(memory));
    }
}

/// <summary>One glyph of a shaped text.</summary>
struct TextGlyph
{
    /// <summary>The face of a picture that stands in the line; its <see cref="Id"/> counts the pictures.</summary>
    public const byte Picture = byte.MaxValue;

    public ushort Id;
    public byte Face;

    /// <summary>Which character of the text it shows.</summary>
    public int Character;
    public float Advance;
    public SKPoint Offset;
}
