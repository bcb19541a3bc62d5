/*
 * Keeps colours as four floats, which arithmetic may carry beyond 0 to 1; they are clamped on the
 * way to bytes, in Byte. Packed and Unpack hold red in the lowest byte, while TryParse works on
 * bits with red in the highest, as the text has it. A trip through either form rounds to steps of
 * 1/255.
 */
using System.Globalization;
using System.Numerics;

namespace Grellix.Engine;

/// <summary>A colour, 0 to 1 each. Sums and blends may leave that range, what is drawn doesn't.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    /// <summary>
    /// White underneath, so a blend from here to White changes nothing but alpha.
    /// </summary>
    public static readonly Color Clear = new(1, 1, 1, 0);

    /// <summary>As the graphics card reads it: red in the lowest byte.</summary>
    public uint Packed => Byte(R) | Byte(G) << 8 | Byte(B) << 16 | Byte(A) << 24;

    public static Color operator +(Color a, Color b) => new(a.R + b.R, a.G + b.G, a.B + b.B, a.A + b.A);

    public static Color operator -(Color a, Color b) => new(a.R - b.R, a.G - b.G, a.B - b.B, a.A - b.A);

    public static Color operator *(Color a, float factor) => new(a.R * factor, a.G * factor, a.B * factor, a.A * factor);

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static implicit operator Vector4(Color color) => new(color.R, color.G, color.B, color.A);

    public static implicit operator Color(Vector4 value) => new(value.X, value.Y, value.Z, value.W);

    public static Color Lerp(Color a, Color b, float share) => a + (b - a) * Math.Clamp(share, 0, 1);

    public static Color Unpack(uint packed) =>
        new((packed & 0xff) / 255f, (packed >> 8 & 0xff) / 255f, (packed >> 16 & 0xff) / 255f, (packed >> 24) / 255f);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>Reads "#rrggbb" or "#rrggbbaa".</summary>
    public static bool TryParse(string text, out Color color)
    {
        // What the caller gets whenever the text is refused.
        color = White;
        if (text.Length is not (7 or 9) || text[0] != '#') return false;
        if (!uint.TryParse(text.AsSpan(1), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var bits)) return false;

        // Six digits leave no alpha, so a full one is put below: "#ff8000" becomes 0xff8000ff.
        if (text.Length == 7) bits = bits << 8 | 0xff;
        color = new Color((bits >> 24) / 255f, (bits >> 16 & 0xff) / 255f, (bits >> 8 & 0xff) / 255f, (bits & 0xff) / 255f);
        return true;
    }

    public override string ToString()
    {
        var text = $"#{Byte(R):x2}{Byte(G):x2}{Byte(B):x2}";
        // An alpha just under 1, such as 0.999, is still written, as "ff".
        return A >= 1 ? text : $"{text}{Byte(A):x2}";
    }

    /// <summary>
    /// The cast cuts off decimals, so adding a half rounds: 0.5 gives 128.
    /// </summary>
    static uint Byte(float value) => (uint)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
}
