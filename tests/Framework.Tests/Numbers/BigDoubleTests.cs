/*
 * Checks BigDouble, a number held as a numerator and a power of ten, so that it can grow far
 * beyond a double. The tests cover how values are normalized, arithmetic, comparison, conversion
 * to other number types and parsing. Several results are compared with ==, which forgives small
 * differences, so tests that need exact values look at the fields or convert to double.
 */
namespace Grellix.Framework.Tests;

public class BigDoubleTests
{
    static readonly BigDouble far = new(-5, 10);

    /// <summary>
    /// Create shifts the numerator and corrects the exponent: 123 becomes about 1.23 with exponent
    /// 2. Numerators as small as 5e-7 become zero, which has the exponent long.MinValue, while 1e-6
    /// is kept. Just below a power of ten the numerator may end slightly under 1, as 99.999995
    /// does, and at long.MaxValue the exponent stays where it is.
    /// </summary>
    [Theory]
    [InlineData(0, 5, 0, long.MinValue)]
    [InlineData(5e-7, 0, 0, long.MinValue)]
    [InlineData(-1e-6, 3, -1, -3)]
    [InlineData(1e-5, 0, 1, -5)]
    [InlineData(123, 0, 1.2300000000000002, 2)]
    [InlineData(-0.05, 0, -5, -2)]
    [InlineData(9.9999995, 0, 9.9999995, 0)]
    [InlineData(99.999995, 0, 0.9999999500000002, 2)]
    [InlineData(50, long.MaxValue, 5, long.MaxValue)]
    public void Numbers_are_brought_to_one_digit_before_the_point(double numerator, long exponent, double expected, long expectedExponent)
    {
        var value = BigDouble.Create(numerator, exponent);

        Assert.Equal((expected, expectedExponent), (value.numerator, value.exponent));
    }

    /// <summary>
    /// The rows mark the limits of the arithmetic. 1 is lost next to 1e20, ties round to the even
    /// number (2.5 to 2, 3.5 to 4), Floor cuts 1234.56 but leaves 15000.5 alone, 0 ^ 0 is 1, and a
    /// power past the largest exponent stays at it.
    /// </summary>
    public static TheoryData<string, BigDouble, string> Results => new()
    {
        { "1e20 + 1", (BigDouble)1e20 + 1, "1E+20" },
        { "1 + 1e17", (BigDouble)1 + 1e17, "1.00000000000000E+17" },
        { "5000 + 5000", (BigDouble)5000 + 5000, "10000" },
        { "2000 - 2000", (BigDouble)2000 - 2000, "0" },
        { "default + 3", default(BigDouble) + 3, "3" },
        { "floor 1234.56", BigDouble.Floor(1234.56), "1234" },
        { "floor 15000.5", BigDouble.Floor(15000.5), "15000.5" },
        { "ceiling 1.1", BigDouble.Ceiling(1.1), "2" },
        { "round 2.5", BigDouble.Round(2.5), "2" },
        { "round 3.5", BigDouble.Round(3.5), "4" },
        { "2 ^ 10", BigDouble.Pow(2, 10), "1024" },
        { "2000 ^ 1.5", BigDouble.Pow(2000, 1.5), "89442.7190999916" },
        { "0.002 ^ 1.5", BigDouble.Pow(0.002, 1.5), "8.94427190999916E-05" },
        { "0 ^ 0", BigDouble.Pow(0, 0), "1" },
        { "0 ^ 2", BigDouble.Pow(0, 2), "0" },
        { "(10 ^ max) ^ 2", BigDouble.Pow(new BigDouble(1, long.MaxValue), 2), $"1E+{long.MaxValue}" },
        { "sum", new BigDouble[] { 1, 2, 3e30 }.Sum(), "3E+30" },
        { "sum of none", Array.Empty<int>().Sum(value => (BigDouble)value), "0" },
    };

    /// <summary>
    /// The expected text is parsed and compared with ==, so the last digits may differ. The first
    /// column only names the row when it fails.
    /// </summary>
    [Theory]
    [MemberData(nameof(Results))]
    public void Arithmetic(string calculation, BigDouble result, string expected) =>
        Assert.True(BigDouble.Parse(expected) == result, $"{calculation} = {result}");

    [Fact]
    public void Whole_amounts_stay_whole()
    {
        // Compared as exact doubles, because the tolerance of == would hide a small remainder left
        // by scaling to a numerator and back.
        for (var owned = 0; owned <= 1200; owned++)
            for (var price = 0; price <= owned; price += 7)
                Assert.Equal(owned - price, ((BigDouble)owned - price).ToDoubleUnsafe());
        Assert.Equal(1_000_000, ((BigDouble)123_456_789 - 122_456_789).ToDoubleUnsafe());
        Assert.Equal(0.25, ((BigDouble)0.25).ToDoubleUnsafe());
    }

    [Fact]
    public void A_power_beyond_a_double_is_the_square_of_its_half()
    {
        // 400 * log10(9) is about 381.697, so the result is 10 ^ 0.697, or 4.98, with exponent
        // 381. A double ends near 1.8e308 and could not hold it on the way.
        var value = BigDouble.Pow(9, 400);

        Assert.Equal(381, value.exponent);
        Assert.Equal(4.98, value.numerator, 0.01);
    }

    [Fact]
    public void No_amount_is_infinite_or_undefined()
    {
        using var log = new LogCapture();

        BigDouble[] results = [double.PositiveInfinity, double.NaN, (BigDouble)5 / 0, BigDouble.Zero / 0, BigDouble.Pow(0, -1), BigDouble.Pow(-2, 0.5)];

        Assert.All(results, result => Assert.Equal("0", result.ToString()));
        // Each of the six undefined results becomes 0 and leaves one message, so none of them
        // passes unnoticed.
        Assert.Equal(results.Length, log.Messages.Count());
        Assert.Contains("Trying to create BigDouble from Infinity", log.Messages);
    }

    [Fact]
    public void Comparisons_forgive_the_seventh_digit_and_know_one_zero()
    {
        // The numerators differ by 4e-7, which == forgives and IsExactly does not.
        Assert.True(new BigDouble(1.0000001, 5) == new BigDouble(1.0000005, 5));
        Assert.False(new BigDouble(1.0000001, 5).IsExactly(new BigDouble(1.0000005, 5)));
        // Both stand for 100000, but == doesn't normalize its operands. Values built with the
        // constructor need a numerator that already has one digit before the point.
        Assert.False(new BigDouble(1, 5) == new BigDouble(10, 4));
        // A default value has exponent 0, while Create gives zero the exponent long.MinValue. Both
        // must be equal and share a hash code, or a dictionary would hold two zeros.
        Assert.True(default == BigDouble.Zero && default(BigDouble).GetHashCode() == BigDouble.Zero.GetHashCode());

        // The list is in rising order, so comparing two indexes gives the expected answer for
        // their values. It mixes signs and exponents because a larger exponent means a smaller
        // number when the sign is negative, as with -5e10 and -3.
        BigDouble[] ascending = [far, -3, -0.5, BigDouble.Zero, 0.002, 3, 30, 1e40];
        for (var i = 0; i < ascending.Length; i++)
            for (var j = 0; j < ascending.Length; j++)
            {
                var (a, b) = (ascending[i], ascending[j]);
                Assert.Equal((i < j, i <= j, i > j, i >= j, i == j), (a < b, a <= b, a > b, a >= b, a == b));
                Assert.Equal(i.CompareTo(j), a.CompareTo(b));
                Assert.Equal(ascending[Math.Max(i, j)], BigDouble.Max(a, b));
            }

        // The exponent 0 of a default value is above the -3 of 0.002, so comparing exponents alone
        // would put zero on the wrong side.
        Assert.True(default(BigDouble) < 0.002 && default(BigDouble) > -0.002);
    }

    [Fact]
    public void Other_numbers_stop_at_their_limits()
    {
        var huge = new BigDouble(1, 40);

        // 1e40 is past the largest float, about 3.4e38, so the unsafe conversion gives infinity.
        // The conversion to int stops at its own limits instead, and OrThrow refuses.
        Assert.Equal(float.PositiveInfinity, huge.ToFloatUnsafe());
        Assert.Equal(int.MaxValue, huge.RoundToIntUnsafe());
        Assert.Equal(int.MinValue, (-huge).RoundToIntUnsafe());
        Assert.Equal(2, new BigDouble(2.5, 0).RoundToIntUnsafe());
        Assert.Equal("Failed to covert BigDouble to float", Assert.Throws<OverflowException>(() => huge.ToFloatOrThrow()).Message);
    }

    /// <summary>
    /// A comma is read as the decimal point and never as a thousands separator, so "1,000" is 1.
    /// Spaces around the number are ignored.
    /// </summary>
    [Theory]
    [InlineData("0", "0")]
    [InlineData("1234.5", "1234.5")]
    [InlineData("1.5E+20", "1.5E+20")]
    [InlineData("1.5E+30", "1.5E+30")]
    [InlineData("2.5E-30", "2.5E-30")]
    [InlineData("2,5", "2.5")]
    [InlineData("1,000", "1")]
    [InlineData("1e5", "100000")]
    [InlineData(" -7 ", "-7")]
    public void Texts(string text, string expected) => Assert.Equal(expected, BigDouble.Parse(text).ToString());

    /// <summary>
    /// An exponent without digits before it is refused like empty text, not read as 0 or 1.
    /// </summary>
    [Theory]
    [InlineData("E5")]
    [InlineData("")]
    [InlineData("many")]
    public void Texts_that_are_no_numbers(string text) => Assert.Throws<FormatException>(() => BigDouble.Parse(text));
}
