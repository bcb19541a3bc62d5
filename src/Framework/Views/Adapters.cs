/*
 * Computes view values from other variables: by formula, as a ratio, as a plain float or as a
 * comparison of amounts. Find resolves the variables through the binder and keeps them; Adapt or
 * IsTrue then reads their current values, so Find has to come first. The ratio and the comparison
 * work on BigDouble, since a float ends near 3.4e38.
 */
using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>A formula over the numbers and flags of the view.</summary>
public sealed class BigDoubleFormulaAdapter : ViewAdapter<BigDouble>
{
    public string expression = "";

    /// <summary>
    /// Made at the first Adapt and kept, so a later change of expression has no effect.
    /// </summary>
    FormulaBigDouble? formula;
    FormulaContext<BigDouble>? context;

    protected override ViewVariable<BigDouble> MakeVariable(string name) => new ViewVariableBigDouble(name);

    protected override void Find(ViewBinder binder) => context = ViewFormulaContext.Of(binder.Variables, GameViewFormulas.AmountOf);

    protected override BigDouble Adapt() => (formula ??= new FormulaBigDouble(expression)).Calc(context!);
}

public sealed class FloatFormulaAdapter : ViewAdapter<float>
{
    public string expression = "";

    FormulaFloat? formula;
    FormulaContext<float>? context;

    protected override ViewVariable<float> MakeVariable(string name) => new ViewVariableFloat(name);

    /// <summary>
    /// Amounts go through ToFloatOrThrow, other variables give their Number; the formula itself is
    /// calculated in floats.
    /// </summary>
    protected override void Find(ViewBinder binder) =>
        context = ViewFormulaContext.Of(binder.Variables, static variable => variable is ViewVariable<BigDouble> amount ? amount.Value.ToFloatOrThrow() : variable.Number);

    protected override float Adapt() => (formula ??= new FormulaFloat(expression)).Calc(context!);
}

/// <summary>How much of one amount another one is.</summary>
public sealed class BigDoubleRatioAdapter : ViewAdapter<float>
{
    public ViewExpression? numerator;
    public ViewExpression? denominator;

    ViewVariable? upper, lower;

    protected override ViewVariable<float> MakeVariable(string name) => new ViewVariableFloat(name);

    protected override void Find(ViewBinder binder) =>
        (upper, lower) = (numerator is null ? null : binder.Bind(this, numerator), denominator is null ? null : binder.Bind(this, denominator));

    protected override float Adapt()
    {
        if (upper is null || lower is null) return 0;
        var (n, d) = (GameViewFormulas.AmountOf(upper), GameViewFormulas.AmountOf(lower));
        // Zero, negative and tiny denominators give 0 without an error: 5 / 0 and 5 / -2 both end
        // here.
        if (d.ToFloatUnsafe() < 1e-4f) return 0;
        // Divided before the conversion, so 1e50 / 4e50 still gives 0.25. The result isn't
        // clamped: 6 / 4 gives 1.5.
        var ratio = (n / d).ToFloatUnsafe();
        if (float.IsFinite(ratio)) return ratio;
        Log.Error($"[BigDoubleRatioAdapter] Failed to divide '{n}' / '{d}'");
        return 0;
    }
}

public sealed class BigDoubleToFloatAdapter : FloatAdapter
{
    protected override float Adapt() => Source?.Number ?? 0;
}

/// <summary>Compares amounts, also those that are too large for a float.</summary>
public sealed class MultiConditionAdapter_BigDouble : MultiConditionAdapter.Condition
{
    /// <summary>An amount, or another value in braces.</summary>
    public string left = "";
    public Comparer comparer;

    ViewVariable? other;
    BigDouble constant;

    public override bool IsTrue()
    {
        // Without a value to compare, the condition is false for every comparer, NotEqual too.
        if (Right is null) return false;
        // Right stands before the operator and left after it: with left "10" and Greater, a Right
        // of 12 gives true.
        var (value, with) = (GameViewFormulas.AmountOf(Right), other is null ? constant : GameViewFormulas.AmountOf(other));
        return comparer switch
        {
            Comparer.Equal => value == with,
            Comparer.NotEqual => value != with,
            Comparer.GreaterOrEqual => value >= with,
            Comparer.LessOrEqual => value <= with,
            Comparer.Greater => value > with,
            _ => value < with,
        };
    }

    protected override void Find(ViewBinder binder)
    {
        base.Find(binder);
        // "{gold}" is bound as a variable and read anew at each check; "250" is parsed here once,
        // and an empty text means zero.
        if (left is ['{', .. var name, '}']) other = binder.Bind(this, new ViewExpression(name));
        else constant = left.Length > 0 ? BigDouble.Parse(left) : BigDouble.Zero;
    }
}
