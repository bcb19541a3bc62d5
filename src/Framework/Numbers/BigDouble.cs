/*
 * Calculates with amounts far beyond the range of double by keeping a mantissa and a decimal
 * exponent apart. Arithmetic works on the two separately and passes its raw result to Create,
 * which brings the mantissa back to about 1 to 10, turns tiny ones into Zero and refuses infinity
 * and NaN. Comparisons look at zero, then the exponents, then the mantissas, and rely on that
 * form. The constructor doesn't normalize, so calculated values should come through Create.
 */
using System.Globalization;

namespace Grellix.Framework;

/// <summary>An amount of any size: a mantissa and a power of ten.</summary>
/// <remarks>
/// Amounts that differ only in the seventh digit are equal, so an amount is no key for a hash table. A mantissa of 0 is
/// zero, whatever the exponent. No result is ever infinite or "not a number": such results are logged and become zero.
/// </remarks>
public readonly struct BigDouble(double numerator, long exponent) : IEquatable<BigDouble>, IComparable<BigDouble>, IExactlyComparable<BigDouble>
{
    /// <summary>Mantissas that differ by less are equal.</summary>
    public const double EPSILON = 1e-6f;

    /// <summary>Mantissas are binary fractions, so 138 − 106 comes to a little less than 32. Whoever rounds down shall still find 32.</summary>
    const double Exactness = 1e-9;

    /// <summary>An addend this many decades smaller doesn't reach the last digit.</summary>
    const int LostDecades = 18;

    /// <summary>
    /// The lowest exponent is only a convention: a default value has exponent 0 and is zero as
    /// well, so test with IsZero or ==, not by the exponent.
    /// </summary>
    public static readonly BigDouble Zero = new(0, long.MinValue);

    public static readonly CultureInfo Culture = CultureInfo.InvariantCulture;

    public readonly double numerator = numerator;
    public readonly long exponent = exponent;

    /// <summary>
    /// One entry for each distance below LostDecades, which is the bound of the index in the
    /// addition; change both together.
    /// </summary>
    static ReadOnlySpan<double> PowersDown =>
        [1, 1e-1, 1e-2, 1e-3, 1e-4, 1e-5, 1e-6, 1e-7, 1e-8, 1e-9, 1e-10, 1e-11, 1e-12, 1e-13, 1e-14, 1e-15, 1e-16, 1e-17];

    bool IsZero => numerator == 0;

    public static BigDouble Create(double numerator, long exponent)
    {
        var size = Math.Abs(numerator);
        if (size is >= 1 and < 10) return new BigDouble(numerator, exponent);
        // Judged by the mantissa alone, whatever the exponent. So 1.0000005e9 − 1e9 leaves
        // 0.0000005 and becomes Zero, in line with ==. A plain 0.0000005 turns into Zero too,
        // while 0.000002 becomes 2e-6.
        if (size <= EPSILON) return Zero;
        return double.IsFinite(numerator) ? Normalize(numerator, exponent) : Refuse(numerator);
    }

    static BigDouble Normalize(double numerator, long exponent)
    {
        // This loop has to come first, as it can overshoot: 0.99999999 becomes 9.9999999e-1, which
        // the next loop takes back to 0.99999999e0. That lies within EPSILON of 1 and has the same
        // exponent, so the two are equal.
        while (Math.Abs(numerator) < 1)
        {
            numerator *= 10;
            exponent = Shift(exponent, -1);
        }

        while (Math.Abs(numerator) > 10 - EPSILON)
        {
            numerator *= 0.1;
            exponent = Shift(exponent, 1);
        }

        return new BigDouble(numerator, exponent);
    }

    static BigDouble Refuse(double numerator)
    {
        Engine.Log.Error($"Trying to create BigDouble from {(double.IsNaN(numerator) ? "NaN" : "Infinity")}");
        return Zero;
    }

    /// <summary>Exponents stop at their limits; wrapped, the greatest amount would turn into the smallest.</summary>
    static long Shift(long exponent, long by)
    {
        var sum = unchecked(exponent + by);
        // The sum has overflowed if its sign differs from the signs of both operands.
        // long.MaxValue + 1 wraps to a negative number, so the result stays at long.MaxValue.
        return ((exponent ^ sum) & (by ^ sum)) >= 0 ? sum : by < 0 ? long.MinValue : long.MaxValue;
    }

    public static implicit operator BigDouble(long value) => Create(value, 0);

    public static implicit operator BigDouble(double value) => Create(value, 0);

    /// <summary>Infinite for what a double can't hold.</summary>
    public double ToDoubleUnsafe()
    {
        if (IsZero) return 0;
        var value = numerator * Math.Pow(10, exponent);
        var whole = Math.Round(value);
        // Takes a value next to a whole number as that number: 31.99999999999998 gives 32. The
        // tolerance grows with the value above 100,000, as the steps between doubles do. Rounding
        // to 0 is left out, or 1e-12 would vanish.
        return whole != 0 && Math.Abs(value - whole) < Exactness * Math.Max(1, Math.Abs(value) * 1e-5) ? whole : value;
    }

    /// <summary>Infinite for what a float can't hold.</summary>
    public float ToFloatUnsafe() => (float)ToDoubleUnsafe();

    public float ToFloatOrThrow()
    {
        var value = ToFloatUnsafe();
        return float.IsInfinity(value) ? throw new OverflowException("Failed to covert BigDouble to float") : value;
    }

    /// <summary>Stops at the limits of an integer.</summary>
    public int RoundToIntUnsafe() => (int)Math.Round((double)ToFloatUnsafe());

    public static BigDouble operator +(BigDouble left, BigDouble right)
    {
        // Zeros go first because their exponent means nothing: 0e100 + 5 would otherwise lose the
        // 5 as too small.
        if (right.IsZero) return left;
        if (left.IsZero) return right;
        if (left.exponent < right.exponent) (left, right) = (right, left);

        // The larger exponent is on the left now, so the unsigned difference is right even where a
        // signed one would overflow. 1e3 + 5 has distance 3 and gives 1 + 5 × 0.001 = 1.005e3.
        var distance = unchecked((ulong)(left.exponent - right.exponent));
        return distance >= LostDecades ? left : Create(left.numerator + right.numerator * PowersDown[(int)distance], left.exponent);
    }

    public static BigDouble operator -(BigDouble value) => Create(-value.numerator, value.exponent);

    public static BigDouble operator -(BigDouble left, BigDouble right) => left + -right;

    public static BigDouble operator *(BigDouble left, BigDouble right) =>
        Create(left.numerator * right.numerator, Shift(left.exponent, right.exponent));

    /// <summary>
    /// The lowest exponent can't be negated, as it would wrap to itself, so it is left out.
    /// Dividing by zero makes the mantissa infinite or NaN, which Create logs and turns into Zero.
    /// </summary>
    public static BigDouble operator /(BigDouble left, BigDouble right) =>
        Create(left.numerator / right.numerator, right.exponent == long.MinValue ? left.exponent : Shift(left.exponent, -right.exponent));

    /// <summary>
    /// Not transitive: mantissas 1, 1.0000007 and 1.0000014 are equal in neighbouring pairs, but
    /// the first and last aren't.
    /// </summary>
    public static bool operator ==(BigDouble left, BigDouble right) =>
        left.exponent == right.exponent ? Math.Abs(left.numerator - right.numerator) < EPSILON : left.IsZero && right.IsZero;

    public static bool operator !=(BigDouble left, BigDouble right) => !(left == right);

    public static bool operator >(BigDouble left, BigDouble right)
    {
        if (left.IsZero) return right.numerator < 0;
        if (right.IsZero) return left.numerator > 0;
        // With different exponents the sign decides: 2e3 is greater than 5e1, but −2e3 is less.
        // With the same exponent the limit matches that of ==, so an amount is never both equal
        // and greater.
        if (left.exponent > right.exponent) return left.numerator > 0;
        if (left.exponent < right.exponent) return right.numerator < 0;
        return left.numerator - right.numerator >= EPSILON;
    }

    public static bool operator <(BigDouble left, BigDouble right) => right > left;

    public static bool operator >=(BigDouble left, BigDouble right) => !(right > left);

    public static bool operator <=(BigDouble left, BigDouble right) => !(left > right);

    public static BigDouble Abs(BigDouble value) => value.numerator < 0 ? -value : value;

    public static BigDouble Max(BigDouble a, BigDouble b) => b > a ? b : a;

    public static BigDouble Min(BigDouble a, BigDouble b) => b < a ? b : a;

    /// <summary>
    /// The way through float also lifts what is equal to a whole number by EPSILON: 1234.99999
    /// becomes 1235 as a float and stays 1235.
    /// </summary>
    public static BigDouble Floor(BigDouble value) => value.IsWhole ? value : MathF.Floor(value.ToFloatUnsafe());

    public static BigDouble Ceiling(BigDouble value) => value.IsWhole ? value : MathF.Ceiling(value.ToFloatUnsafe());

    /// <summary>
    /// Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
    /// </summary>
    public static BigDouble Round(BigDouble value) => value.IsWhole ? value : Math.Round((double)value.ToFloatUnsafe());

    /// <summary>From 10,000 up the fraction doesn't matter any more.</summary>
    bool IsWhole => IsZero || exponent > 3;

    public static BigDouble Pow(BigDouble value, double power)
    {
        if (value.IsZero && power != 0) return power > 0 ? Zero : Refuse(double.PositiveInfinity);

        var decades = value.IsZero ? 0 : value.exponent * power;
        // The exponent must stay whole, so its fraction moves into the mantissa. For 4e3 to the
        // power 0.5, decades is 1.5: the mantissa is 2 × 10^0.5, about 6.32, the exponent 1, the
        // result about 63.2.
        var fraction = decades % 1;
        var numerator = Math.Pow(value.numerator, power) * Math.Pow(10, fraction);
        if (!double.IsInfinity(numerator) || double.IsInfinity(power)) return Create(numerator, (long)(decades - fraction));

        // The mantissa's power alone was too large for a double, so half the power is taken and
        // squared. For 5 to the power 1000 this happens twice, down to 250. An infinite power is
        // kept out above, since halving it would never end.
        var half = Pow(value, power * 0.5);
        return half * half;
    }

    /// <summary>
    /// Gives a plain double that doesn't pass through Create: zero yields negative infinity, a
    /// negative amount NaN.
    /// </summary>
    public static double Log10(BigDouble value) => Math.Log10(value.numerator) + value.exponent;

    public static double Log(BigDouble value, BigDouble newBase) => Log10(value) / Log10(newBase);

    public int CompareTo(BigDouble other) => this > other ? 1 : this == other ? 0 : -1;

    public bool Equals(BigDouble other) => this == other;

    public override bool Equals(object? obj) => obj is BigDouble other && this == other;

    /// <summary>
    /// Without tolerance: Zero and a default value are equal by ==, but not exactly.
    /// </summary>
    public bool IsExactly(BigDouble other) => numerator.Equals(other.numerator) && exponent == other.exponent;

    public override int GetHashCode() => IsZero ? 0 : numerator.GetHashCode() ^ (exponent.GetHashCode() << 2);

    public override string ToString()
    {
        if (IsZero) return "0";
        if (exponent is >= -29 and <= 29) return ToDoubleUnsafe().ToString("G15", Culture);
        // A negative exponent brings its own sign; only the plus has to be added.
        return string.Create(Culture, $"{numerator:G15}E{(exponent < 0 ? "" : "+")}{exponent}");
    }

    /// <summary>Reads what <see cref="ToString"/> writes. A comma is a decimal point: there are no group separators.</summary>
    public static BigDouble Parse(string input)
    {
        ArgumentNullException.ThrowIfNull(input);
        var text = input.Replace(',', '.').AsSpan();
        // Split at the E so that the exponent may exceed what a double holds: "1.5E+400" gives 1.5
        // and 400, where double.Parse on the whole would give infinity.
        var end = text.IndexOf('E');
        return end > 0
            ? Create(double.Parse(text[..end], NumberStyles.Any, Culture), long.Parse(text[(end + 1)..], NumberStyles.Any, Culture))
            : Create(double.Parse(text, NumberStyles.Any, Culture), 0);
    }
}

public static class BigDoubleLinqExtensions
{
    public static BigDouble Sum(this IEnumerable<BigDouble> source)
    {
        ArgumentNullException.ThrowIfNull(source);
        var sum = BigDouble.Zero;
        // The order can matter: ones added after 1e18 are each dropped as 18 decades smaller,
        // while a million of them added before it count as 1e6.
        foreach (var value in source) sum += value;
        return sum;
    }

    public static BigDouble Sum<T>(this IEnumerable<T> source, Func<T, BigDouble> selector)
    {
        ArgumentNullException.ThrowIfNull(source);
        ArgumentNullException.ThrowIfNull(selector);
        var sum = BigDouble.Zero;
        foreach (var item in source) sum += selector(item);
        return sum;
    }
}
