/*
 * Computes one value for each index from a list of formula texts and remembers it. The constructor
 * evaluates the listed indexes at once, so a faulty text fails there; higher indexes are worked
 * out when first read. The compiled functions get the index through the shared field currentN,
 * which must be set before one is called.
 */
namespace Grellix.Framework;

/// <summary>One formula for each index, counted from 0; the last one serves all that follow. They know only the index, as "n".</summary>
public abstract class FormulaBaseList<TValue, TParser> where TValue : unmanaged where TParser : struct, IExpressionParser<TValue>
{
    readonly Dictionary<int, TValue> values = [];
    /// <summary>
    /// Keyed by text, so equal texts, and the last one with its many indexes, are compiled once.
    /// </summary>
    readonly Dictionary<string, Func<TValue>> compiledExpressions = [];
    readonly FormulaContext<TValue> context = new();
    TValue currentN;

    protected FormulaBaseList(IReadOnlyList<string> expressions)
    {
        Expressions = expressions;
        context.RegisterVariable("n", () => currentN);
        // Comes after "n" is registered, because the formulas need it. It also calls Cast before
        // the derived constructor has finished.
        EvaluateAndCacheAll();
    }

    public IReadOnlyList<string> Expressions { get; }

    public bool IsValid => Expressions.Count > 0;

    public TValue this[int index]
    {
        get
        {
            if (index < 0) throw new ArgumentOutOfRangeException(nameof(index), "index must be positive");
            return EvaluateAndCache(index);
        }
    }

    public void EvaluateAndCacheAll()
    {
        for (var i = 0; i < Expressions.Count; i++) EvaluateAndCache(i);
    }

    public TValue EvaluateAndCache(int index)
    {
        // A remembered value is final, which works because the formulas depend on nothing but the
        // index.
        if (values.TryGetValue(index, out var value)) return value;
        if (!IsValid) throw new InvalidOperationException("Has no formula or formula invalid");

        currentN = Cast(index);
        // With three texts, index 7 uses the last one, at min(7, 2) = 2, while "n" is still 7.
        var text = Expressions[Math.Min(index, Expressions.Count - 1)];
        if (!compiledExpressions.TryGetValue(text, out var compiled))
            compiledExpressions[text] = compiled = Expression<TValue, TParser>.Parse(text).Compile(context);
        return values[index] = compiled();
    }

    /// <summary>
    /// Runs during base construction, so an override must not rely on state that its own
    /// constructor body sets.
    /// </summary>
    protected abstract TValue Cast(int value);
}

public sealed class FormulaBigDoubleList(IReadOnlyList<string> expressions) : FormulaBaseList<BigDouble, ExpressionParserBigDouble>(expressions)
{
    /// <summary>
    /// An empty list can be created, but reading any index from it throws.
    /// </summary>
    public FormulaBigDoubleList() : this([])
    {
    }

    protected override BigDouble Cast(int value) => value;
}

public sealed class FormulaIntList(IReadOnlyList<string> expressions) : FormulaBaseList<int, ExpressionParserInt>(expressions)
{
    public FormulaIntList() : this([])
    {
    }

    protected override int Cast(int value) => value;
}

public sealed class FormulaFloatList(IReadOnlyList<string> expressions) : FormulaBaseList<float, ExpressionParserFloat>(expressions)
{
    public FormulaFloatList() : this([])
    {
    }

    /// <summary>
    /// A float holds whole numbers exactly up to 16,777,216; larger indexes may be rounded.
    /// </summary>
    protected override float Cast(int value) => value;
}
