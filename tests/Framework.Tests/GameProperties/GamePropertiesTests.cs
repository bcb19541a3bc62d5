/*
 * Checks typed game properties from end to end: defaults, commands that write them, formulas that
 * read them by name, and mirrored properties that are refreshed when a command runs. Each test
 * works on its own TestApp, whose model is fetched once in the constructor.
 */
namespace Grellix.Framework.Tests;

public sealed class GamePropertiesTests : IDisposable
{
    static readonly IntGamePropertyName area = new("Area", 9);

    readonly TestApp<PurseData> app = new(static args => new PurseData(args));
    readonly GamePropertiesModel properties;

    public GamePropertiesTests() => properties = app.Get<GamePropertiesModel>();

    public void Dispose() => app.Dispose();

    [Fact]
    public void Unwritten_properties_have_their_default_but_count_from_zero()
    {
        Assert.Equal((true, false, 9), (properties.Get(SettingsGameProperties.Vibration), properties.Get(SettingsGameProperties.BatterySave), properties.Get(area)));

        // The default of 9 is only what a reader gets. The increment starts from 0, so the result
        // is 1 and not 10.
        app.Execute(new IncrementGamePropertyIntCommand(area, 1));
        Assert.Equal(1, properties.Get(area));
    }

    [Fact]
    public void A_condition_turns_true_with_the_first_write()
    {
        // The product acts as "and": with Area at 4 it is 1 * 0 until Open is written, then 1 * 1.
        var condition = new FormulaPredicate("(Area > 3) * Open");
        var isOpen = new Computed<bool>(app.Lifetime, () => condition.Calc(app.Get<AppSharedFormulaContext>()));
        Assert.False(isOpen.Value);

        app.Execute(new SetIntGamePropertyCommand(area, 4));
        Assert.False(isOpen.Value);
        app.Execute(new SetBoolGamePropertyCommand("Open", true));
        Assert.True(isOpen.Value);
    }

    [Fact]
    public void Mirrored_values_are_saved_with_the_next_command_as_long_as_somebody_vouches_for_them()
    {
        using var view = new LifetimeController();
        properties.RegisterAutoSyncedProperty(view.Lifetime, "Coins", () => app.Data.Coins.Value);
        // Rich reads another mirrored property, so it has to be worked out from the synced Coins:
        // 7 > 5.
        properties.RegisterAutoSyncedProperty(app.Lifetime, "Rich", () => properties.Get((IntGamePropertyName)"Coins") > 5);
        app.Write(data => data.Coins.Value = 7);
        Assert.False(properties.IsSynced);

        // The command writes 1, but the sync that comes with it puts the mirrored 7 back.
        app.Execute(new SetIntGamePropertyCommand("Coins", 1));
        Assert.Equal((7, true), (properties.Get((IntGamePropertyName)"Coins"), properties.Get((BoolGamePropertyName)"Rich")));

        // Ending this lifetime drops only the Coins mirror. The next written 1 therefore stays,
        // while Rich, tied to the app's lifetime, is still refreshed and turns false.
        view.End();
        app.Execute(new SetIntGamePropertyCommand("Coins", 1));
        Assert.Equal((1, false), (properties.Get((IntGamePropertyName)"Coins"), properties.Get((BoolGamePropertyName)"Rich")));
    }

    [Fact]
    public void Properties_that_chase_each_other_are_refused()
    {
        IntGamePropertyName cat = "Cat", mouse = "Mouse";
        // Each value is the other plus one, so no pass can leave both unchanged. The sync has to
        // give up with an exception instead of looping forever.
        properties.RegisterAutoSyncedProperty(app.Lifetime, cat, () => properties.Get(mouse) + 1);
        properties.RegisterAutoSyncedProperty(app.Lifetime, mouse, () => properties.Get(cat) + 1);

        var error = Assert.Throws<InvalidOperationException>(() => app.Execute(new SyncGamePropertiesCommand()));
        Assert.Equal("Failed to sync GameProperties", error.Message);
    }
}
