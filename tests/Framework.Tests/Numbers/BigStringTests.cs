/*
 * Checks the two ways BigString turns a BigDouble into short text. The first theory pins the
 * rounding, the suffixes and the change to an exponent at 1E+93. The second takes a neighbouring
 * amount along, which can call for further digits.
 */
using System.Globalization;

namespace Grellix.Framework.Tests;

public class BigStringTests
{
    [Theory]
    [InlineData("0", "0")]
    [InlineData("1.5", "1.5")]
    [InlineData("12.345", "12.3")]
    [InlineData("123.456", "123")]
    [InlineData("0.0123", "0.01")]
    [InlineData("-0.001", "0")]
    [InlineData("1500", "1.50K")]
    [InlineData("-1500", "-1.50K")]
    [InlineData("9999", "10.00K")]
    [InlineData("12345", "12.3K")]
    [InlineData("999999", "1000K")]
    [InlineData("1.5E+6", "1.50M")]
    [InlineData("1E+12", "1.00T")]
    [InlineData("1E+15", "1.00aa")]
    [InlineData("5E+92", "500zz")]
    [InlineData("1E+93", "1.00e93")]
    [InlineData("2.5E+97", "25.0e96")]
    public void Amounts_are_shown_short_in_every_language(string amount, string shown)
    {
        // German writes a decimal comma, so a formatter that followed the current culture would
        // give 1,50K. The old culture is put back even if the assertion throws.
        var culture = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.GetCultureInfo("de-DE");
        try
        {
            Assert.Equal(shown, BigString.ToString(BigDouble.Parse(amount)));
        }
        finally
        {
            CultureInfo.CurrentCulture = culture;
        }
    }

    /// <summary>
    /// Beside 2.5E+5 the amount 1.234E+6 stays 1.23M, and beside 1.235E+6 it gets a third decimal.
    /// No digit can part equal amounts, so there the digits end at 1.2340M.
    /// </summary>
    [Theory]
    [InlineData("1.234E+6", "1.235E+6", "1.234M")]
    [InlineData("1.234E+6", "2.5E+5", "1.23M")]
    [InlineData("1.234E+6", "1.234E+6", "1.2340M")]
    [InlineData("9999.6", "1", "9.9996K")]
    [InlineData("9997", "9997", "9.997K")]
    [InlineData("1.25", "1.26", "1.25")]
    [InlineData("0", "5", "0")]
    [InlineData("1.5E+400", "1.6E+400", "15.000e399")]
    public void Neighbours_can_be_told_apart(string amount, string other, string shown) =>
        Assert.Equal(shown, BigString.ToStringWithContext(BigDouble.Parse(amount), BigDouble.Parse(other)));
}
