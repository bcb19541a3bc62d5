using System.Numerics;
using System.Reflection;
using System.Text;

namespace Grellix.Bench;

static class HeroesBench
{
    static int formulas;

    public static void Run()
    {
        var (few, many) = (Start(zones: 100), Start(zones: 1000));

        var statistics = ReadersOf(few.Get<HeroesModel>().AllValues).Concat(ReadersOf(few.Get<UnitsModel>().AllValues)).Concat(ReadersOf(few.Get<UnitZonesModel>().AllValues)).ToArray();
        void Read()
        {
            foreach (var read in statistics) read();
        }

        Read();
        if (formulas < 300) throw new InvalidOperationException("Not everything was asked");
        formulas = 0;
        Measure.AtMost(0, Measure.Bytes(Read, runs: 10), $"bytes to read all {statistics.Length} statistics of 10 heroes, 300 units and 100 zones again");
        Measure.AtMost(0, formulas, "formulas worked out for it");

        var saves = many.Saved.TransactionVersion;
        Catch(many);
        Measure.AtMost(1, many.Saved.TransactionVersion - saves, "transactions for a batch of 20 catches");
        Measure.Show(1.5, Measure.Ratio(() => Catch(many), () => Catch(few), runs: 50), "times as long for it among 1,000 zones as among 100");

        var fog = few.Get<FogAreasModel>();
        var area = fog.Get("mist");
        Measure.AtMost(0, Measure.Bytes(() => fog.IsCatchingLockedAtPosition(new Vector3(13, 0, 7))), "bytes to ask for fog");
        Measure.AtMost(99, Enumerable.Range(0, 2500).Select(area.GetCellUnlockCost).Distinct().Count(), "times that the prices of 2,500 cells in 99 rings were worked out");

        var location = few.Get<LocationsModel>().Main;
        _ = location.GetNewLevelForOldLevel(30);
        formulas = 0;
        Measure.AtMost(0, Measure.Bytes(() => location.GetNewLevelForOldLevel(30)), "bytes to convert the same level again");
        Measure.AtMost(0, formulas, "formulas worked out for it");
        few.Dispose();
        many.Dispose();
    }

    static void Catch(TestApp<GameData> game)
    {
        List<string> zones = [.. Enumerable.Range(0, 20).Select(i => $"Zone{i}")];
        game.Execute(new CatchMultipleUnitsByHeroCommand("player", zones, [.. new Vector3[20]], [.. new Dictionary<string, BigDouble>?[20]]));
    }

    /// <summary>Something that reads it for each property of each model.</summary>
    static IEnumerable<Action> ReadersOf<TModel>(IReadOnlyList<TModel> models) =>
        from model in models
        from property in typeof(TModel).GetProperties()
        select (Action)typeof(HeroesBench).GetMethod(nameof(ReaderOf), BindingFlags.NonPublic | BindingFlags.Static)!
            .MakeGenericMethod(property.PropertyType).Invoke(null, [property.GetMethod, model])!;

    static Action ReaderOf<TValue>(MethodInfo getter, object model)
    {
        var get = getter.CreateDelegate<Func<TValue>>(model);
        return () => get();
    }

    static TestApp<GameData> Start(int zones)
    {
        var units = Rows(300, i => $$"""{ key: "Unit{{i}}", health: 5, exp: 1, size: 1, normal_speed: 3, cost: { Money: 2 }, cost_dynamic: { Money: "1 + 0 * formula_reads" } }""");
        var places = Rows(zones, i => $$"""{ key: "Zone{{i}}", unit_key: "Unit{{i % 300}}", unit_count: 1000000, spawn_radius: 1, spawn_time: 10, max_patrol_area: 1, condition_expression: "1 + formula_reads" }""");
        var tables = new Dictionary<string, string>
        {
            ["Configs/default/locations"] = """
                [{ key: "Main", home_construction: "upgrades", max_level: 100, level_exp: ["10 + n + 0 * formula_reads"], new_max_level: 200, new_level_exp: ["5 + n"] }]
                """,
            ["Configs/default/features"] = """[{ key: "NewLevelProgression", default: { formula: "1" } }, { key: "LevelUpPhase2" }, { key: "UnitZoneSkipGemsPerMinute" }]""",
            ["Configs/default/currencies"] = """[{ key: "Money" }]""",
            ["Configs/default/heroes"] = """[{ key: "grellix", hero_type: "Player", cargo_capacity: 10, health: 5, rods_count: 2 }, { key: "bot" }]""",
            ["Configs/default/fog_areas"] = """
                [{ key: "mist", cell_size: 1, cell_count_x: 50, cell_count_z: 50, unlock_price: { Money: "n" }, cost_map_origin_cell_idx: [0] }]
                """,
            ["Configs/default/units"] = units,
            ["Configs/default/unit_zones"] = places,
        };

        var game = new TestApp<GameData>(static args => new GameData(args));
        game.Provide(GameDef.FromCache(new FuncEnumerableCache<string>(path => tables[path], () => tables.Keys)));
        game.Get<AppSharedFormulaContext>().RegisterVariable("formula_reads", () => ++formulas);
        game.MakeModels();
        StartCommands.Run(game.App.FlowContext, game.Data);
        for (var i = 1; i < 10; i++) game.Execute(new CreateConfiguredBotCommand($"bot{i}", "bot"));
        return game;
    }

    static string Rows(int count, Func<int, string> row) => new StringBuilder("[").AppendJoin(", ", Enumerable.Range(0, count).Select(row)).Append(']').ToString();
}
