/*
 * Checks that arithmetic with BigDouble, values worked out from others and formulas allocate
 * nothing, and how much slower a compiled formula is than C#. The text in Run and the method
 * Written are the same calculation, so a change to one needs the same change in the other.
 * CountingParser then counts how often the numbers of a text are read when it is parsed again and
 * again.
 */
namespace Grellix.Bench;

static class FormulasBench
{
    public static void Run()
    {
        BigDouble a = 1.5, b = 12345;
        BigDouble result = default;
        Measure.AtMost(0, Measure.Bytes(() => result = a * b + b / a - a), "bytes for arithmetic with amounts");

        var amount = new Atom<BigDouble>(a);
        var doubled = new Computed<BigDouble>(Lifetime.Eternal, () => amount.Value * 2);
        Measure.AtMost(0, Measure.Bytes(() =>
        {
            // Each run changes the amount and then reads what depends on it, so that working it
            // out anew is measured, too.
            amount.Value += 0.001;
            result = doubled.Value;
        }), "bytes when an amount changes that others are worked out from");

        var level = 7;
        var context = new FormulaContext<BigDouble>();
        context.RegisterVariable("level", () => level);
        // For level 7 this is 39.3; 14 / 5 gives 2.8 and 7 / 2 gives 3.5, since all is worked out
        // in BigDouble.
        const string text = "10 + level * 3 - 4 + level * 2 / 5 + (level - 1) * 7 - 8 * level + 9 - level / 2 + 3 * (level + 6) - level * 4 + level";
        var formula = new FormulaBigDouble(text);
        var compiled = context.GetCompiled(formula);
        Measure.AtMost(0, Measure.Bytes(() => result = formula.Calc(context)), "bytes to evaluate a formula");
        Measure.Show(3, Measure.Ratio(() => result = compiled(), () => result = Written(level)), "times as long with 20 operations as the same in C#");
        // Compared exactly, without a tolerance, so Written has to keep the order of the
        // operations as well.
        if (result != compiled()) throw new InvalidOperationException("The formula isn't the calculation");

        var reads = 0;
        // The counter is static and keeps its value between runs, so it starts from 0 here.
        CountingParser.Reads = 0;
        // Each round has a new context but the same text. The limit of 2 reads only holds if what
        // was read in the first round serves the other 999.
        for (var i = 0; i < 1000; i++) reads += Expression<int, CountingParser>.Parse("1 + 2").Compile(new ExpressionContext<int>())();
        Measure.AtMost(2, CountingParser.Reads, "numbers read from one text with 2 numbers in 1,000 scopes");
    }

    /// <summary>
    /// Ready as BigDouble, so that the time of Written has no conversions from int in it.
    /// </summary>
    static readonly BigDouble one = 1, two = 2, three = 3, four = 4, five = 5, six = 6, seven = 7, eight = 8, nine = 9, ten = 10;

    static BigDouble Written(BigDouble level) =>
        ten + level * three - four + level * two / five + (level - one) * seven - eight * level + nine - level / two + three * (level + six) - level * four + level;

    /// <summary>
    /// Parsing "1 + 2" needs just Parse and Add. The other operations throw, so a text that uses
    /// more of them needs them written first.
    /// </summary>
    readonly struct CountingParser : IExpressionParser<int>
    {
        public static int Reads;

        public static int Parse(string text)
        {
            Reads++;
            return int.Parse(text);
        }

        public static int Add(int a, int b) => a + b;
        public static int False => 0;
        public static int True => 1;
        public static int Negate(int value) => throw new NotSupportedException();
        public static int Sub(int a, int b) => throw new NotSupportedException();
        public static int Mul(int a, int b) => throw new NotSupportedException();
        public static int Div(int a, int b) => throw new NotSupportedException();
        public static int Mod(int a, int b) => throw new NotSupportedException();
        public static int Pow(int a, int b) => throw new NotSupportedException();
        public static bool Equal(int a, int b) => throw new NotSupportedException();
        public static bool LessThan(int a, int b) => throw new NotSupportedException();
        public static bool LessThanOrEqual(int a, int b) => throw new NotSupportedException();
        public static bool IsTrue(int value) => throw new NotSupportedException();
        public static int Round(int value) => throw new NotSupportedException();
        public static int Floor(int value) => throw new NotSupportedException();
        public static int Ceiling(int value) => throw new NotSupportedException();
        public static int Log10(int value) => throw new NotSupportedException();
        public static int Log(int value, int newBase) => throw new NotSupportedException();
    }
}
