/*
 * Holds a formula as text and turns it into a function when a context needs it. Calc asks the
 * context, which calls back into Compile the first time and reuses the function afterwards, so a
 * faulty text shows up at the first Calc and not at construction. FormulaBase serves the number
 * types, each with its own parser; FormulaPredicate stands beside it and reduces the result to
 * true or false.
 */
namespace Grellix.Framework;

/// <summary>A text of the configuration that is worked out live. Contexts know it by identity.</summary>
public abstract class Formula<TValue> where TValue : unmanaged
{
    /// <summary>The variables that the text uses. Fails when the text isn't correct.</summary>
    public abstract IEnumerable<string> Names { get; }

    /// <summary>
    /// Meant to be called through FormulaContext.GetCompiled; a direct call parses the text again.
    /// </summary>
    public abstract Func<TValue> Compile(FormulaContext<TValue> context);
}

public abstract class FormulaBase<TValue, TParser>(string? expression) : Formula<TValue>
    where TValue : unmanaged where TParser : struct, IExpressionParser<TValue>
{
    public string? Expression { get; } = expression;

    /// <summary>
    /// Checks only that there is a text. One with broken syntax still counts as valid and fails in
    /// Parse.
    /// </summary>
    public bool IsValid => !string.IsNullOrEmpty(Expression);

    public override IEnumerable<string> Names => Parse().Names;

    public TValue Calc(FormulaContext<TValue> ctx)
    {
        ArgumentNullException.ThrowIfNull(ctx);
        // The function is cached but its result isn't: it runs at each call.
        return ctx.GetCompiled(this)();
    }

    public override Func<TValue> Compile(FormulaContext<TValue> context) => Parse().Compile(context);

    /// <summary>
    /// A null or empty text is rejected here, before the parser sees it.
    /// </summary>
    Expression<TValue, TParser> Parse() =>
        Expression<TValue, TParser>.Parse(IsValid ? Expression! : throw new InvalidOperationException("Has no formula or formula invalid"));

    public override string ToString() => Expression ?? "";
}

public sealed class FormulaBigDouble(string? expression = null) : FormulaBase<BigDouble, ExpressionParserBigDouble>(expression)
{
    /// <summary>
    /// Sharing one instance lets a context compile it just once, since the cache goes by object and
    /// not by text.
    /// </summary>
    public static readonly FormulaBigDouble Zero = new("0");
}

public sealed class FormulaInt(string? expression = null) : FormulaBase<int, ExpressionParserInt>(expression)
{
    public static readonly FormulaInt Zero = new("0");
}

public sealed class FormulaFloat(string? expression = null) : FormulaBase<float, ExpressionParserFloat>(expression)
{
    public static readonly FormulaFloat Zero = new("0");
}

/// <summary>A condition: true unless its value is zero.</summary>
public sealed class FormulaPredicate(string? expression = null) : Formula<BigDouble>
{
    public string? Expression { get; } = expression;

    public override IEnumerable<string> Names => Parse().Names;

    public bool Calc(FormulaContext<BigDouble> context)
    {
        ArgumentNullException.ThrowIfNull(context);
        // Negative numbers and fractions count as true: 0.5 holds, 0 doesn't.
        return context.GetCompiled(this)() != BigDouble.Zero;
    }

    public override Func<BigDouble> Compile(FormulaContext<BigDouble> context) => Parse().Compile(context);

    /// <summary>
    /// A null text isn't rejected here as in FormulaBase; the parser decides what becomes of it.
    /// </summary>
    Expression<BigDouble, ExpressionParserBigDouble> Parse() => Expression<BigDouble, ExpressionParserBigDouble>.Parse(Expression ?? "");

    public override string ToString() => Expression ?? "";
}
