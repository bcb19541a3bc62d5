using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>Formulas of the game's own language in templates. They know the numbers and flags of their view.</summary>
sealed class GameViewFormulas : ViewFormulas
{
    public override ViewVariable Compile(string formula, IReadOnlyList<ViewVariable> variables)
    {
        try
        {
            return new FormulaValue(formula, new FormulaBigDouble(formula).Compile(ViewFormulaContext.Of(variables, AmountOf)));
        }
        catch (ExpressionException exception)
        {
            throw new FormatException(exception.Message, exception);
        }
    }

    public override IEnumerable<string> NamesIn(string formula)
    {
        try
        {
            return [.. new FormulaBigDouble(formula).Names];
        }
        catch (ExpressionException exception)
        {
            throw new FormatException(exception.Message, exception);
        }
    }

    internal static BigDouble AmountOf(ViewVariable variable) => variable is ViewVariable<BigDouble> amount ? amount.Value : variable.Number;

    /// <summary>Worked out whenever it is read, so that nothing has to be released.</summary>
    sealed class FormulaValue(string formula, Func<BigDouble> value) : ViewVariable(formula)
    {
        static readonly ViewVariableBigDouble writer = new("");

        public override bool IsTrue => value() != BigDouble.Zero;

        public override float Number => value().ToFloatUnsafe();

        public override void Write(TextBuilder text) => writer.Write(text, value());
    }
}

static class ViewFormulaContext
{
    /// <summary>The variables of a view for formulas. Texts have no value there.</summary>
    public static FormulaContext<T> Of<T>(IReadOnlyList<ViewVariable> variables, Func<ViewVariable, T> valueOf) where T : unmanaged
    {
        var context = new FormulaContext<T>();
        foreach (var variable in variables)
            if (variable.IsNumber)
                context.RegisterVariable(variable.Name, () => valueOf(variable));
        return context;
    }
}
