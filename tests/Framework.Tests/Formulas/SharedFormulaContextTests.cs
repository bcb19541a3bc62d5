/*
 * Checks how AppSharedFormulaContext finds the value behind a name in a formula, and that formulas
 * recompute once a missing name gets one. Both tests go through the context field, which is new
 * for each test case because xUnit builds a fresh instance of the class, so registrations don't
 * carry over.
 */
namespace Grellix.Framework.Tests;

public class SharedFormulaContextTests
{
    readonly AppSharedFormulaContext context = new();

    public static TheoryData<string, Action<AppSharedFormulaContext, UdRoot<UdGamePropertiesData>>> Suppliers => new()
    {
        { "variable", (context, _) => context.RegisterVariable("Units_Catched", () => 5) },
        { "resolver", (context, _) => context.RegisterVariable(name => name == "Units_Catched" ? () => 5 : null) },
        { "record", (_, saved) => Write(saved, 5) },
    };

    [Theory]
    [MemberData(nameof(Suppliers))]
    public void An_unknown_name_counts_as_nothing_until_somebody_supplies_it(string by, Action<AppSharedFormulaContext, UdRoot<UdGamePropertiesData>> supply)
    {
        using var log = new LogCapture();
        using var lifetime = new LifetimeController();
        var saved = UdRoot.Create(args => new UdGamePropertiesData(args));
        // This resolver reads the saved record and returns null while the key is absent. It is
        // what makes the "record" case work, where nothing more is registered and only the data
        // changes.
        context.RegisterVariable(name => saved.Value.Ints.ContainsKey(name) ? () => saved.Value.Ints[name].Value.Value : null);
        var condition = new FormulaPredicate("Units_Catched >= 5");
        var inner = new FormulaContext<BigDouble>(context);
        List<bool> seen = [];
        _ = new Reaction(lifetime.Lifetime, () => seen.Add(condition.Calc(inner)));
        Assert.False(condition.Calc(context));

        supply(context, saved);
        Reactive.RunReactions();

        // The reaction saw 0 >= 5 first and 5 >= 5 after the supply, through an inner context that
        // passes the name on to the shared one.
        Assert.Equal([false, true], seen);
        // The missing name was evaluated through both contexts, yet it may be logged only once.
        Assert.Equal("[FormulaPredicate] Variable 'Units_Catched' not exists", Assert.Single(log.Messages));
        Assert.NotEmpty(by);
    }

    [Fact]
    public void Variables_come_before_resolvers_and_the_first_resolver_wins()
    {
        using var lifetime = new LifetimeController();
        var level = new FormulaBigDouble("level");
        context.RegisterVariable(name => name == "level" ? () => 1 : null);
        context.RegisterVariable(_ => () => 2);
        var value = new Computed<BigDouble>(lifetime.Lifetime, () => level.Calc(context));
        Assert.Equal(1, value.Value);

        // The computed value already holds 1 from the first resolver. Registering a variable must
        // make it recompute, and the second registration of the same name must not replace the 3.
        context.RegisterVariable("level", () => 3);
        context.RegisterVariable("level", () => 4);

        Assert.Equal(3, value.Value);
    }

    static void Write(UdRoot<UdGamePropertiesData> saved, int value)
    {
        using (saved.BeginTransactionScope()) saved.Value.SetInt("Units_Catched", value);
    }
}
