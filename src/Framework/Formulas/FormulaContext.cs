/*
 * Compiles a formula when it is first requested and returns the same function from then on.
 * Entries are never removed, so formulas stay in memory as long as their context.
 */
namespace Grellix.Framework;

/// <summary>Variables for formulas. Each formula is compiled once here.</summary>
public class FormulaContext<TValue>(FormulaContext<TValue>? parent = null, Func<string, Func<TValue>?>? unregisteredVariableResolver = null)
    : ExpressionContext<TValue>(parent, unregisteredVariableResolver) where TValue : unmanaged
{
    readonly Dictionary<Formula<TValue>, Func<TValue>> compiledExpressions = [];

    public Func<TValue> GetCompiled(Formula<TValue> formula)
    {
        ArgumentNullException.ThrowIfNull(formula);
        if (compiledExpressions.TryGetValue(formula, out var compiled)) return compiled;
        compiled = formula.Compile(this);
        // Reached only if compiling succeeded; a faulty formula throws again at each request.
        compiledExpressions[formula] = compiled;
        return compiled;
    }
}
