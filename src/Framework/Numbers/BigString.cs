namespace Grellix.Framework;

/// <summary>Amounts as the player reads them: "1.50K", "12.3M", "123aa".</summary>
public static class BigString
{
    const int MIN_PRECISION = 2;
    const int MAX_PRECISION = 4;

    /// <summary>One for each power of a thousand.</summary>
    internal static readonly string[] Names = ["", "K", "M", "B", "T", .. Enumerable.Range('a', 26).Select(letter => new string((char)letter, 2))];

    static readonly int MaxExponent = 3 * Names.Length;
    static readonly int[] MultiplierExponents = [1, 10, 100];
    static readonly string[] Formats = ["F0", "F1", "F2", "F3", "F4"];

    public static string ToString(BigDouble d)
    {
        if (d == BigDouble.Zero) return "0";
        return d.exponent < 3 ? Small(d, (int)Math.Min(MIN_PRECISION, MIN_PRECISION - d.exponent)) : Large(d, MIN_PRECISION);
    }

    /// <summary>Takes more decimals the nearer the other value is, so that a "now" and a "next" don't look alike.</summary>
    public static string ToStringWithContext(BigDouble val, BigDouble otherVal)
    {
        if (val == BigDouble.Zero) return "0";

        var size = Math.Abs(val.numerator);
        var precision = size switch
        {
            > 9.9995 => 4,
            > 9.995 => 3,
            _ when val.exponent != otherVal.exponent => MIN_PRECISION,
            _ => (int)Math.Clamp(Math.Max(0, val.exponent) - ExponentOfDifference(val, otherVal), MIN_PRECISION, MAX_PRECISION),
        };
        return val.exponent < 3 ? Small(val, (int)Math.Min(precision, precision - val.exponent)) : Large(val, precision);
    }

    /// <summary>The suffix of amounts beyond all names.</summary>
    public static string GenerateCurrency(long exp) => $"e{exp}";

    static long ExponentOfDifference(BigDouble one, BigDouble other)
    {
        var difference = Math.Abs(one.ToDoubleUnsafe() - other.ToDoubleUnsafe());
        return double.IsFinite(difference) && difference > BigDouble.EPSILON ? BigDouble.Create(difference, 0).exponent : 0;
    }

    // Adding zero takes the sign off a value that was rounded to nothing.
    static string Small(BigDouble value, int decimals) =>
        (Math.Round(value.ToDoubleUnsafe(), decimals) + 0.0).ToString(BigDouble.Culture);

    static string Large(BigDouble value, int precision)
    {
        var offset = (int)(value.exponent % 3);
        var decimals = precision - offset;
        var digits = Math.Round(value.numerator * MultiplierExponents[offset], decimals).ToString(Formats[decimals], BigDouble.Culture);
        var thousands = value.exponent - offset;
        return digits + (thousands < MaxExponent ? Names[thousands / 3] : GenerateCurrency(thousands));
    }
}
