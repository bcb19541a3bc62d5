/*
 * Supplies the arithmetic, comparisons and truth values with which Expression computes in one
 * number type. The members are static, so generic code chooses the arithmetic through its type
 * parameter and needs no instance. Truth is itself a number: False is 0, True is 1, and IsTrue
 * accepts anything but zero. The two types differ in remainders and in how they treat fractions.
 */
using System.Globalization;

namespace Grellix.Framework;

public readonly struct ExpressionParserBigDouble : IExpressionParser<BigDouble>
{
    static readonly BigDouble one = 1;

    public static BigDouble False => BigDouble.Zero;
    public static BigDouble True => one;
    public static BigDouble Parse(string text) => BigDouble.Parse(text);
    public static BigDouble Negate(BigDouble value) => -value;
    public static BigDouble Add(BigDouble a, BigDouble b) => a + b;
    public static BigDouble Sub(BigDouble a, BigDouble b) => a - b;
    public static BigDouble Mul(BigDouble a, BigDouble b) => a * b;
    public static BigDouble Div(BigDouble a, BigDouble b) => a / b;
    /// <summary>
    /// Rounds the quotient down, so the result takes the divisor's sign: -7 mod 3 is -7 - 3 * -3 =
    /// 2, where the int version gives -1.
    /// </summary>
    public static BigDouble Mod(BigDouble a, BigDouble b) => a - b * BigDouble.Floor(a / b);
    /// <summary>
    /// The exponent passes through double, so only the base has the full range of BigDouble.
    /// </summary>
    public static BigDouble Pow(BigDouble a, BigDouble b) => BigDouble.Pow(a, b.ToDoubleUnsafe());
    public static bool Equal(BigDouble a, BigDouble b) => a == b;
    public static bool LessThan(BigDouble a, BigDouble b) => a < b;
    public static bool LessThanOrEqual(BigDouble a, BigDouble b) => a <= b;
    public static bool IsTrue(BigDouble value) => value != BigDouble.Zero;
    public static BigDouble Round(BigDouble value) => BigDouble.Round(value);
    public static BigDouble Floor(BigDouble value) => BigDouble.Floor(value);
    public static BigDouble Ceiling(BigDouble value) => BigDouble.Ceiling(value);
    public static BigDouble Log10(BigDouble value) => BigDouble.Log10(value);
    public static BigDouble Log(BigDouble value, BigDouble newBase) => BigDouble.Log(value, newBase);
}

/// <summary>Whole numbers wrap when they grow too large. Nothing comes of a division by zero.</summary>
public readonly struct ExpressionParserInt : IExpressionParser<int>
{
    public static int False => 0;
    public static int True => 1;
    /// <summary>
    /// The invariant culture makes a text mean the same on every device. Thousands separators are
    /// accepted, but "1.5" throws.
    /// </summary>
    public static int Parse(string text) => int.Parse(text, NumberStyles.Any, CultureInfo.InvariantCulture);
    /// <summary>
    /// The smallest int has no positive counterpart and stays as it is.
    /// </summary>
    public static int Negate(int value) => unchecked(-value);
    public static int Add(int a, int b) => unchecked(a + b);
    public static int Sub(int a, int b) => unchecked(a - b);
    public static int Mul(int a, int b) => unchecked(a * b);

    // The processor itself fails at the smallest number divided by -1.
    public static int Div(int a, int b) => b switch { 0 => 0, -1 => unchecked(-a), _ => a / b };
    /// <summary>
    /// By zero, the dividend comes back unchanged. The case -1 is answered directly because the
    /// smallest int % -1 throws.
    /// </summary>
    public static int Mod(int a, int b) => b switch { 0 => a, -1 => 0, _ => a % b };
    /// <summary>
    /// Computed in double and cut toward zero: 2 to the power of -1 is 0.5 and becomes 0.
    /// </summary>
    public static int Pow(int a, int b) => (int)Math.Pow(a, b);
    public static bool Equal(int a, int b) => a == b;
    public static bool LessThan(int a, int b) => a < b;
    public static bool LessThanOrEqual(int a, int b) => a <= b;
    public static bool IsTrue(int value) => value != 0;
    public static int Round(int value) => value;
    public static int Floor(int value) => value;
    public static int Ceiling(int value) => value;
    /// <summary>
    /// Drops the fraction: 999 gives 2.
    /// </summary>
    public static int Log10(int value) => (int)Math.Log10(value);
    public static int Log(int value, int newBase) => (int)(Math.Log(value) / Math.Log(newBase));
}
