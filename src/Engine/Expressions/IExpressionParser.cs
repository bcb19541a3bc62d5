/*
 * Lets one reader and evaluator serve different number types: Expression calls these static
 * members through its type parameter, without an instance. Truth values are ordinary numbers here,
 * so a comparison can be used in a sum. ExpressionParserFloat supplies them for float.
 */
namespace Grellix.Engine;

/// <summary>What an expression's operators and functions do with one type of number.</summary>
public interface IExpressionParser<T>
{
    static abstract T False { get; }
    static abstract T True { get; }
    /// <summary>
    /// Gets digits with at most one point, never a sign. A FormatException or OverflowException is
    /// turned into an ExpressionException with the position; others pass through.
    /// </summary>
    static abstract T Parse(string text);
    static abstract T Negate(T value);
    static abstract T Add(T a, T b);
    static abstract T Sub(T a, T b);
    static abstract T Mul(T a, T b);
    static abstract T Div(T a, T b);
    static abstract T Mod(T a, T b);
    static abstract T Pow(T a, T b);
    static abstract bool Equal(T a, T b);
    static abstract bool LessThan(T a, T b);
    static abstract bool LessThanOrEqual(T a, T b);
    static abstract bool IsTrue(T value);
    static abstract T Round(T value);
    static abstract T Floor(T value);
    static abstract T Ceiling(T value);
    static abstract T Log10(T value);
    static abstract T Log(T value, T newBase);
}

public readonly struct ExpressionParserFloat : IExpressionParser<float>
{
    public static float False => 0;
    public static float True => 1;
    public static float Parse(string text) => float.Parse(text, System.Globalization.CultureInfo.InvariantCulture);
    public static float Negate(float value) => -value;
    public static float Add(float a, float b) => a + b;
    public static float Sub(float a, float b) => a - b;
    public static float Mul(float a, float b) => a * b;
    public static float Div(float a, float b) => a / b;
    /// <summary>
    /// The result takes the sign of b, unlike C#'s %: -1 mod 3 is -1 - 3 * -1 = 2.
    /// </summary>
    public static float Mod(float a, float b) => a - b * MathF.Floor(a / b);
    public static float Pow(float a, float b) => MathF.Pow(a, b);
    /// <summary>
    /// The tolerance is relative: at 1000 it is about 0.001. The first test is needed for equal
    /// infinities, whose difference is NaN. The last term takes over where the relative one shrinks
    /// to nothing.
    /// </summary>
    public static bool Equal(float a, float b) => a == b || MathF.Abs(a - b) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);
    public static bool LessThan(float a, float b) => a < b;
    public static bool LessThanOrEqual(float a, float b) => a <= b;
    public static bool IsTrue(float value) => value != 0;
    /// <summary>
    /// Halves go to the even neighbour: 2.5 gives 2, 3.5 gives 4.
    /// </summary>
    public static float Round(float value) => MathF.Round(value);
    public static float Floor(float value) => MathF.Floor(value);
    public static float Ceiling(float value) => MathF.Ceiling(value);
    public static float Log10(float value) => MathF.Log10(value);
    public static float Log(float value, float newBase) => MathF.Log(value, newBase);
}
