namespace Grellix.Domain.Tests;

public sealed class TablesTests
{
    [Fact]
    public void Every_record_type_of_the_configuration_is_sound()
    {
        DirtyDataTypeModel.Initialize();
        var columns = typeof(GameDef).Assembly.GetTypes().Concat(typeof(FeatureDef).Assembly.GetTypes())
            .Where(type => type.IsDefined(typeof(DDEObjectAttribute), false))
            .SelectMany(type => DirtyDataTypeModel.GetTypeDefinitionCached(type).Properties);
        Assert.All(columns, column => Assert.Equal(column.Type, column.Field.FieldType));
    }

    [Fact]
    public void A_table_is_read_from_all_its_files()
    {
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
        Assert.Equal(BigDouble.Parse("1.5E400"), def.Currencies.Get("Money").maxAmount);
        Assert.Equal("Main", def.Currencies.Get("Gems").location);
        Assert.True(def.Currencies.Get("Shells").isEvent);
        Assert.Equal((BigDouble)2.5, def.Units.Get("hopper").cost["Gems"]);
    }
}
