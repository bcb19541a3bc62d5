/*
 * Checks how modifiers registered on a BoostCollection combine into one value per BoostOutputType,
 * and how a TaggedBoostCollection on top of it narrows that value to one BoostTag. The constructor
 * builds both under a single lifetime that Dispose ends, and xUnit makes a new instance for each
 * case, so no modifier leaks between tests. Definition turns short texts such as "mul 2" into
 * definitions, which the tests register before reading values, presence or details. The random
 * test also keeps its own list of live modifiers and compares both collections with a plain
 * recalculation after each step.
 */
namespace Grellix.Framework.Tests;

public class BoostTests : IDisposable
{
    static readonly BoostTag winter = new("winter"), cave = new("cave");

    readonly LifetimeController lifetime = new();
    readonly BoostCollection<BoostOutputType> boosts;
    readonly TaggedBoostCollection<BoostOutputType> tagged;

    public BoostTests()
    {
        boosts = new(lifetime.Lifetime, key => key);
        tagged = new(lifetime.Lifetime, boosts, info => info.Tag as List<BoostTag>, info => info.category != "freeze");
    }

    public void Dispose() => lifetime.End();

    /// <summary>
    /// For Value the sum of additions is multiplied by the rest: 10 * 2 * 1.5 * 1.1 = 33, and "mul
    /// 2" alone stays 0 because there is nothing to multiply. The add_percent entries are summed
    /// first (1 + 0.1 + 0.2 = 1.3), while percent entries multiply each other (1.1 * 1.2 = 1.32).
    /// Percent starts from 1 and takes it off at the end: 1.2 * 1.1 - 1 = 0.32.
    /// </summary>
    [Theory]
    [InlineData(BoostOutputType.Value, "", 0)]
    [InlineData(BoostOutputType.Value, "mul 2", 0)]
    [InlineData(BoostOutputType.Value, "add 10, mul 2", 20)]
    [InlineData(BoostOutputType.Value, "add 10, mul 2, add_percent 50, percent 10", 33)]
    [InlineData(BoostOutputType.Value, "add 1, add_percent 10, add_percent 20", 1.3)]
    [InlineData(BoostOutputType.Value, "add 1, percent 10, percent 20", 1.32)]
    [InlineData(BoostOutputType.Percent, "", 0)]
    [InlineData(BoostOutputType.Percent, "add 0.2, add_percent 10", 0.32)]
    public void Modifiers_combine(BoostOutputType output, string modifiers, double expected)
    {
        // An empty text must give no entries at all, because Definition needs a space to cut at.
        foreach (var modifier in modifiers.Split(", ", StringSplitOptions.RemoveEmptyEntries))
            boosts.RegisterBoost(lifetime.Lifetime, output, Definition(modifier), new FormulaContext<BigDouble>(), default);

        Assert.Equal(expected, boosts.GetValue(output).ToDoubleUnsafe(), 1e-6);
    }

    [Fact]
    public void Values_are_always_those_of_a_plain_recalculation()
    {
        // The fixed seed repeats the same sequence of steps on each run, so a failure can be
        // reproduced.
        var random = new Random(7);
        var level = new Atom<int>(1);
        var context = new FormulaContext<BigDouble>();
        context.RegisterVariable("level", () => level.Value);
        List<(LifetimeController Lifetime, BoostOutputType Key, string Kind, int Factor, Atom<bool>? Flag, BoostInfo Info)> plain = [];

        for (var step = 0; step < 10_000; step++)
        {
            // The upper bound is exclusive. Once more than 12 modifiers are live the draw starts
            // at 2, which rules out registration, so the list never exceeds 13. Cases 2 and 3 do
            // nothing while it is empty.
            switch (random.Next(plain.Count > 12 ? 2 : 0, 5))
            {
                case 0 or 1:
                    // Half of the modifiers have no flag, the others start switched on or off at
                    // random. A quarter are "freeze", which the tagged collection must leave out
                    // while the plain one still counts them.
                    var made = (new LifetimeController(), (BoostOutputType)random.Next(2), new[] { "add", "mul", "percent", "add_percent" }[random.Next(4)],
                        random.Next(1, 4), random.Next(2) == 0 ? new Atom<bool>(random.Next(2) == 0) : null,
                        new BoostInfo(random.Next(4) == 0 ? "freeze" : "upgrade", null, null) { Tag = new List<BoostTag>?[] { null, [winter], [cave, winter] }[random.Next(3)] });
                    plain.Add(made);
                    // The formula reads level through the context, so a later change of level must
                    // reach the boost without a new registration. Item6 is the info and Item5 the
                    // flag, in the order the call wants them.
                    boosts.RegisterBoost(made.Item1.Lifetime, made.Item2, Definition($"{made.Item3} level * {made.Item4}"), context, made.Item6, made.Item5);
                    break;
                case 2 when plain.Count > 0:
                    var at = random.Next(plain.Count);
                    // Ending the lifetime is the only removal the collections see; the plain list
                    // has to drop its own entry to stay in step.
                    plain[at].Lifetime.End();
                    plain.RemoveAt(at);
                    break;
                case 3 when plain.Count > 0:
                    if (plain[random.Next(plain.Count)].Flag is { } flag) flag.Value = !flag.Value;
                    break;
                case 4:
                    level.Value = random.Next(1, 5);
                    break;
            }

            foreach (var key in Enum.GetValues<BoostOutputType>())
            {
                // Both collections are read after each step, so a value kept from an earlier step
                // and not refreshed would show at once.
                AssertSame(Recalculate(key, _ => true), boosts.GetValue(key));
                // A modifier without a tag list counts for both tags, [winter] for winter alone.
                foreach (var tag in new[] { winter, cave })
                    AssertSame(Recalculate(key, info => info.category != "freeze" && (info.Tag is not List<BoostTag> tags || tags.Contains(tag))), tagged.Get(key, tag));
            }
        }

        // With level 4 and factor 3 the value is 12: "add" adds 12, "mul" multiplies by 12,
        // "add_percent" adds 0.12 to its sum and "percent" multiplies by 1.12.
        double Recalculate(BoostOutputType key, Func<BoostInfo, bool> filter)
        {
            double add = 0, mul = 1, addPercent = 1, percent = 1;
            foreach (var modifier in plain)
            {
                // A missing flag does not match the pattern, so such a modifier is always on.
                if (modifier.Key != key || modifier.Flag is { Value: false } || !filter(modifier.Info)) continue;
                var value = level.Value * modifier.Factor;
                if (modifier.Kind == "add") add += value;
                if (modifier.Kind == "mul") mul *= value;
                if (modifier.Kind == "add_percent") addPercent += value * 0.01;
                if (modifier.Kind == "percent") percent *= 1 + value * 0.01;
            }

            return key == BoostOutputType.Value ? add * mul * addPercent * percent : (1 + add) * mul * addPercent * percent - 1;
        }

        // The tolerance grows with the expected value, since several "mul" factors can make it
        // large; up to 1 it stays at 1e-5.
        static void AssertSame(double expected, BigDouble actual) =>
            Assert.True(Math.Abs(expected - actual.ToDoubleUnsafe()) <= 1e-5 * Math.Max(1, Math.Abs(expected)), $"{actual} should be {expected}");
    }

    [Fact]
    public void A_modifier_counts_until_its_lifetime_ends()
    {
        using var skin = new LifetimeController();
        using var ended = new LifetimeController();
        ended.End();
        var isWorn = new Atom<bool>(true);
        var key = BoostOutputType.Value;

        // Neither registration leaves a modifier behind: the first adds zero, the second belongs
        // to a lifetime that is already over.
        boosts.RegisterAdditiveValue(lifetime.Lifetime, key, BigDouble.Zero, default);
        boosts.RegisterAdditiveValue(ended.Lifetime, key, 5, default);
        Assert.False(boosts.HasAnyBoost(key));

        boosts.RegisterBoost(skin.Lifetime, key, Definition("add 7"), new FormulaContext<BigDouble>(), default, isWorn);
        Assert.Equal(7, boosts.GetValue(key));
        isWorn.Value = false;
        // Switching a modifier off takes away its effect but not its presence; only the end of its
        // lifetime does that.
        Assert.Equal((BigDouble.Zero, true), (boosts.GetValue(key), boosts.HasAnyBoost(key)));

        skin.End();
        Assert.False(boosts.HasAnyBoost(key));
    }

    [Fact]
    public void The_breakdown_lists_what_each_modifier_changes()
    {
        var key = BoostOutputType.Value;
        // The text doubles as the category, so the details can be matched to their modifiers. "add
        // 0" and "mul 1" change nothing and are listed only on request.
        foreach (var modifier in new[] { "add 0", "mul 2", "mul 1", "add_percent 25" })
            boosts.RegisterBoost(lifetime.Lifetime, key, Definition(modifier), new FormulaContext<BigDouble>(), new BoostInfo(modifier, null, null));
        // Stays out of the details even when neutral modifiers are shown, which is why 4 items are
        // expected later and not 5.
        boosts.RegisterBoost(lifetime.Lifetime, key, Definition("mul 3"), new FormulaContext<BigDouble>(), new BoostInfo("switched off", null, null), new Atom<bool>(false));

        Assert.Equal([("mul 2", 2), ("add_percent 25", 0.25f)], Items());
        // This hook is static and outlives the test, so the finally block must clear it even when
        // the assertion fails.
        BoostValue.ShowNothingBoostsInDetails = () => true;
        try
        {
            Assert.Equal(4, Items().Count());
        }
        finally
        {
            BoostValue.ShowNothingBoostsInDetails = null;
        }

        IEnumerable<(string?, float)> Items() => boosts.CreateDetails(key).Enumerate().Select(item => (item.info.category, item.value.ToFloatUnsafe()));
    }

    [Fact]
    public void A_modifier_without_variables_is_reported()
    {
        using var log = new LogCapture();

        boosts.RegisterBoost(lifetime.Lifetime, BoostOutputType.Value, Definition("add 1"), null, default);
        boosts.RegisterBoost(lifetime.Lifetime, BoostOutputType.Value, null, null, default);

        // Only the definition without a context is logged; the null definition passes silently.
        Assert.Equal("Context is null for Value", Assert.Single(log.Messages));
        Assert.Throws<InvalidOperationException>(() => boosts.RegisterBoost(lifetime.Lifetime, BoostOutputType.Value, BoostType.Invalid, () => 1, default));
    }

    /// <summary>
    /// Cuts at the first space only, so "add level * 3" gives the kind "add" and the formula "level
    /// * 3". A kind other than the three named ones ends up as additivePercent.
    /// </summary>
    static BigDoubleBoostDef Definition(string modifier)
    {
        var formula = new FormulaBigDouble(modifier[(modifier.IndexOf(' ') + 1)..]);
        return modifier[..modifier.IndexOf(' ')] switch
        {
            "add" => new() { additive = formula },
            "mul" => new() { multiplicative = formula },
            "percent" => new() { multiplicativePercent = formula },
            _ => new() { additivePercent = formula },
        };
    }
}
