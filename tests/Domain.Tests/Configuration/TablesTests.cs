/*
 * Loads GameDef from texts held in memory and checks how files become tables and how emergency
 * fixes alter them. A FuncEnumerableCache supplies the paths and the text of each. Fixes are
 * handed to the shared EmergencyFixesConfigManager first and take effect when a GameDef is loaded
 * after that, so the order of the two calls matters.
 */
namespace Grellix.Domain.Tests;

public sealed class TablesTests
{
    [Fact]
    public void A_table_is_read_from_all_its_files()
    {
        // The name up to a $ decides the table: currencies$event adds its rows to currencies,
        // while currencies_old is another name and its row must not turn up. Both ways to write
        // rows, blocks after --- and a list in brackets, may be mixed within a table.
        var files = new Dictionary<string, string>
        {
            ["Configs/default/currencies"] = """
                ---
                key: "Money"
                category: "Primary"
                max_amount: "1,5E400"
                ---
                # Nobody loses these.
                key: "Gems"
                lose_on_death: false
                """,
            ["Configs/default/currencies$event"] = "[{ key: \"Shells\", is_event: true }]",
            ["Configs/default/currencies_old"] = "---\nkey: \"Old\"",
            ["Configs/default/units"] = """
                ---
                key: "hopper"
                cost: { Money: 1, Gems: 2.5 }
                """,
        };
        var def = GameDef.FromCache(new FuncEnumerableCache<string>(path => files[path], () => files.Keys));

        Assert.Equal(["Money", "Gems", "Shells"], def.Currencies.Items.Select(currency => currency.key));
        // A decimal comma is read like a point, and the amount lies far beyond the range of a
        // double.
        Assert.Equal(BigDouble.Parse("1.5E400"), def.Currencies.Get("Money").maxAmount);
        // Gems names no location, so the default of the column holds.
        Assert.Equal("Main", def.Currencies.Get("Gems").location);
        Assert.True(def.Currencies.Get("Shells").isEvent);
        Assert.Equal((BigDouble)2.5, def.Units.Get("hopper").cost["Gems"]);
    }

    // What the publisher sends, and what the next start makes of an amount of 5 and a location "Main".
    [Theory]
    [InlineData("""{ "currencies": { "Money": { "max_amount": "7" } } }""", "7 Main")]
    [InlineData("""{ "Configs/default/currencies$1": { "Money": { "max_amount": "7" } }, "currencies": { "Money": { "max_amount": "8", "location": "\"Caves\"" } } }""", "8 Caves")]
    [InlineData("""{ "currencies": { "Money": { "max_amount": "lots", "weight": "1", "location": null }, "Shells": { "max_amount": "7" } }, "shells": { "Money": { "key": "1" } }, "units": null }""", "5 Main")]
    [InlineData("""{ "currencies": { "Money": { "max_amount": "7" } } }""", "5 Main", "0.0.1")]
    [InlineData("""{ "currencies": { "Money": """, "5 Main")]
    [InlineData("null", "5 Main")]
    public void Emergency_fixes_change_single_columns_of_this_version(string fixes, string expected, string? version = null) => OwnThread.Run(() =>
    {
        using var log = new LogCapture();
        // With two $ signs single braces are plain JSON and only double ones are filled in. The
        // fixes go in unquoted, so the case that breaks off spoils the whole document, and the
        // load must then go on without fixes.
        EmergencyFixesConfigManager.Instance.SetEmergencyFixesConfigData(_ => $$"""{ "ProjectVersion": "{{version ?? Host.Version}}", "ConfigData": {{fixes}} }""");
        // Where two entries fix the same column the later one wins, 8 over 7. A value that doesn't
        // fit, such as "lots", leaves the 5 of the table.
        Assert.Equal(expected, LoadMoney());

        // The manager outlives this load, so the second reading shows that the earlier fixes don't
        // stick.
        EmergencyFixesConfigManager.Instance.SetEmergencyFixesConfigData(static _ => "");
        Assert.Equal("5 Main", LoadMoney());

        static string LoadMoney()
        {
            // Builds a new GameDef at each call, as a start of the game would; one kept from
            // before would not show the changed fixes.
            var money = GameDef.FromCache(new FuncEnumerableCache<string>(static _ => "---\nkey: \"Money\"\nmax_amount: 5", static () => ["Configs/default/currencies"])).Currencies.Get("Money");
            return $"{money.maxAmount} {money.location}";
        }
    });
}
