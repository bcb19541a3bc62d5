/*
 * Names the colours of the interface and makes them from packed numbers; Shaded blends a colour
 * towards black or white while its alpha stays, and ToSkia hands it to the painting library.
 */
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>The colours of the interface, for what is painted without content files.</summary>
public static class InterfaceColors
{
    public static readonly Color Panel = Of(0x2b3467);
    public static readonly Color Ink = Of(0x1d2440);
    public static readonly Color Shadow = Of(0x101633, 0.4f);
    public static readonly Color Sign = Of(0xfff7e6);
    public static readonly Color SignEdge = Of(0xe2cfa4);
    public static readonly Color Coin = Of(0xffd166);
    public static readonly Color Gem = Of(0x7df9ff);
    public static readonly Color Alert = Of(0xff6b6b);
    public static readonly Color Progress = Of(0x74e291);
    public static readonly Color Violet = Of(0x7d5fff);
    public static readonly Color Orange = Of(0xff7b54);
    public static readonly Color Teal = Of(0x3ec1d3);
    public static readonly Color Gray = Of(0x8a8fa8);

    /// <summary>
    /// Red sits in the highest of three bytes: 0xff7b54 gives 255, 123 and 84, so about 1, 0.48 and
    /// 0.33. Red isn't masked, so a number above 0xffffff would push it past 1.
    /// </summary>
    static Color Of(uint rgb, float alpha = 1) => new((rgb >> 16) / 255f, (rgb >> 8 & 0xff) / 255f, (rgb & 0xff) / 255f, alpha);

    /// <summary>Towards black (below 0) or white (above 0), by a part of the way.</summary>
    public static Color Shaded(this Color color, float by) =>
        Color.Lerp(color, (by < 0 ? Color.Black : Color.White).WithAlpha(color.A), Math.Abs(by));

    internal static SKColorF ToSkia(this Color color) => new(color.R, color.G, color.B, color.A);
}
