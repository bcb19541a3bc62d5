/*
 * Checks the formula language in its number types: FormulaBigDouble, FormulaInt, FormulaFloat and
 * the condition FormulaPredicate. Most tests build a formula from text and call Calc with a
 * FormulaContext, which supplies the variables by name; Variables makes the usual one. The tables
 * fix precedence, arithmetic and error messages, and the remaining tests cover length limits,
 * nested contexts, formula lists and formulas without text.
 */
namespace Grellix.Framework.Tests;

public class FormulaTests
{
    /// <summary>
    /// Powers group from the right (2 ^ 9 = 512) and bind tighter than a leading minus. "&lt;"
    /// binds tighter than "=", so "2 = 2 &lt; 3" compares 2 with 1 and gives 0. IF takes pairs of
    /// condition and value, then a final fallback. ROUND(2.5) contributes 2 to the sum 2 + 3 + 2 =
    /// 7. The name broken throws when read, so cases using it prove that the unneeded side is
    /// skipped.
    /// </summary>
    [Theory]
    [InlineData("1 + 2 * 3", 7)]
    [InlineData("(1 + 2) * 3", 9)]
    [InlineData("7 - 2 - 1", 4)]
    [InlineData("7-n", 5)]
    [InlineData("n-1", 1)]
    [InlineData("2 ^ 3 ^ 2", 512)]
    [InlineData("-2 ^ 2", -4)]
    [InlineData("2 ^ -1", 0.5)]
    [InlineData("3 * --n", 6)]
    [InlineData("-7 % 3", 2)]
    [InlineData("7 % 3", 1)]
    [InlineData("123456 % 7", 0)]
    [InlineData("10 * 1.15 ^ n", 13.225)]
    [InlineData(".5 + 1.5", 2)]
    [InlineData("5 * (n >= 3)", 0)]
    [InlineData("2 = 2 < 3", 0)]
    [InlineData("n = 2 AND 1 < 3", 1)]
    [InlineData("0 OR 0 OR 7", 1)]
    [InlineData("1 AND 0 OR 1", 1)]
    [InlineData("1 OR broken", 1)]
    [InlineData("0 AND broken", 0)]
    [InlineData("IF(n, 3, broken)", 3)]
    [InlineData("IF(0, 10, 1, 20, 30)", 20)]
    [InlineData("IF(0, 10, 0, 20, 30) + 1", 31)]
    [InlineData("1 + IF(1, 2, 3) * 2", 5)]
    [InlineData("n != 2", 0)]
    [InlineData("n <= 2 AND n >= 2 AND NOT(n > 2)", 1)]
    [InlineData("TRUE + FALSE", 1)]
    [InlineData("ORDERS + true", 11)]
    [InlineData("LOG(1000)", 3)]
    [InlineData("LOG(8, 2)", 3)]
    [InlineData("MAX(1, 5, 3) - MIN(4, n, 6)", 3)]
    [InlineData("FLOOR(2.7) + CEILING(2.2) + ROUND(2.5)", 7)]
    public void Texts_have_values(string text, double expected) =>
        Assert.Equal(expected, new FormulaBigDouble(text).Calc(Variables()).ToDoubleUnsafe(), 1e-5);

    /// <summary>
    /// Integers differ from the other types: division cuts toward zero, the remainder keeps the
    /// sign of the left side (-7 % 3 = -1, not 2), overflow wraps around and dividing by zero does
    /// not throw. Fractions are cut for each result, so LOG(9, 2), about 3.17, counts as 3.
    /// </summary>
    [Theory]
    [InlineData("-7 % 3", -1)]
    [InlineData("7 / 2", 3)]
    [InlineData("-7 / 2", -3)]
    [InlineData("5 / 0 + 5 % 0", 5)]
    [InlineData("(-2147483647 - 1) / -1", int.MinValue)]
    [InlineData("2147483647 + 1", int.MinValue)]
    [InlineData("2 ^ -1", 0)]
    [InlineData("LOG(1000) + LOG(9, 2)", 6)]
    public void Whole_numbers(string text, int expected) => Assert.Equal(expected, new FormulaInt(text).Calc(new FormulaContext<int>()));

    [Theory]
    [InlineData("0.1 + 0.2 = 0.3", 1)]
    [InlineData("-7 % 3", 2)]
    [InlineData("1.5 ^ 2", 2.25f)]
    public void Floats(string text, float expected) => Assert.Equal(expected, new FormulaFloat(text).Calc(new FormulaContext<float>()));

    /// <summary>
    /// Positions count from 1. Comparisons do not chain, so "n &lt; 2 &lt; 3" stops at the second
    /// "&lt;", character 7. Exponents and decimal commas are not part of a number.
    /// </summary>
    [Theory]
    [InlineData("", "Expected a value at character 1")]
    [InlineData("1 +", "Expected a value at character 4")]
    [InlineData("+1", "Expected a value")]
    [InlineData("1E5", "Expected an operator at character 2")]
    [InlineData("1,5", "Expected an operator or the end at character 2")]
    [InlineData("5.", "Expected a digit")]
    [InlineData("(1", "Expected ')'")]
    [InlineData("n < 2 < 3", "Expected an operator or the end at character 7")]
    [InlineData("n = 2 = 3", "Expected an operator or the end")]
    [InlineData("1 AND AND", "Expected a value")]
    [InlineData("IF(1, 2)", "Wrong parameters count")]
    [InlineData("IF(1, 2, 3, 4)", "Wrong parameters count")]
    [InlineData("FLOOR(1, 2)", "Wrong parameters count")]
    [InlineData("MIN()", "Wrong parameters count")]
    [InlineData("FOO(1)", "Unknown name 'FOO'")]
    [InlineData("1 + missing", "Unknown variable 'missing' at character 5 of '1 + missing'")]
    public void Errors_say_where_and_what(string text, string message)
    {
        // Building the formula from a wrong text does not throw; the error comes from Calc.
        var formula = new FormulaPredicate(text);

        // The second attempt makes sure that a failed formula fails in the same way again instead
        // of returning something left from the first.
        for (var attempt = 0; attempt < 2; attempt++)
            Assert.StartsWith(message, Assert.Throws<ExpressionException>(() => formula.Calc(Variables())).Message);
    }

    [Fact]
    public void No_text_overflows_the_stack()
    {
        // Each text drives a different kind of nesting or repetition: brackets, signs, powers,
        // function calls and a long sum.
        string[] tooLong =
        [
            new string('(', 100_000), new string('-', 100_000) + "1", string.Concat(Enumerable.Repeat("1^", 100_000)) + "1",
            string.Concat(Enumerable.Repeat("NOT(", 100_000)), string.Concat(Enumerable.Repeat("1+", 100_000)) + "1",
        ];

        // Reading Names is enough to have the text parsed, without any variables.
        Assert.All(tooLong, text => Assert.Throws<ExpressionException>(() => new FormulaBigDouble(text).Names));
        // The limit must leave room for long but reasonable formulas: 1000 additions still work.
        Assert.Equal(1001, new FormulaInt(string.Concat(Enumerable.Repeat("1+", 1000)) + "1").Calc(new FormulaContext<int>()));
    }

    [Fact]
    public void A_formula_follows_the_variables_of_each_context()
    {
        var level = new Atom<int>(4);
        var outer = new FormulaContext<BigDouble>();
        outer.RegisterVariable("level", () => level.Value);
        var inner = new FormulaContext<BigDouble>(outer);
        inner.RegisterVariable("level", () => 100);
        inner.RegisterVariable("level", () => 0); // the first registration stays
        inner.RegisterVariable("", () => 1);
        var condition = new FormulaPredicate("level >= 5");
        // Has to notice that the formula read level, so that raising the atom from 4 to 5 turns it
        // true.
        var seen = new Computed<bool>(Lifetime.Eternal, () => condition.Calc(outer));

        Assert.False(seen.Value);
        // The inner registration of 100 hides the outer level, which is still 4 here.
        Assert.True(condition.Calc(inner));
        level.Value = 5;
        Assert.True(seen.Value);
        Assert.Equal(["level"], condition.Names);
    }

    [Fact]
    public void The_last_formula_of_a_list_serves_all_further_indexes()
    {
        // In a list, n is the index asked for: index 1 gives 1 * 50 and index 5, past the end,
        // gives 5 * 50 from the last formula.
        var list = new FormulaBigDoubleList(["100", "n * 50"]);

        Assert.Equal([100, 50, 250], [list[0], list[1], list[5]]);
        Assert.Contains("index must be positive", Assert.Throws<ArgumentOutOfRangeException>(() => list[-1]).Message);
        Assert.Throws<InvalidOperationException>(() => new FormulaIntList()[0]);
        // Names other than n are refused when the list is built, not at the first calculation.
        Assert.Throws<ExpressionException>(() => new FormulaFloatList(["level"]));
    }

    [Fact]
    public void A_formula_without_text_has_no_value()
    {
        var formula = new FormulaBigDouble();

        Assert.False(formula.IsValid);
        Assert.Equal("Has no formula or formula invalid", Assert.Throws<InvalidOperationException>(() => formula.Calc(new())).Message);
    }

    /// <summary>
    /// The value of n is 2 throughout the tables. ORDERS begins with the letters of OR and must
    /// still be read as one name.
    /// </summary>
    static FormulaContext<BigDouble> Variables()
    {
        var context = new FormulaContext<BigDouble>();
        context.RegisterVariable("n", () => 2);
        context.RegisterVariable("ORDERS", () => 10);
        context.RegisterVariable("true", () => 1);
        context.RegisterVariable("broken", () => throw new InvalidOperationException("Not needed"));
        return context;
    }
}
