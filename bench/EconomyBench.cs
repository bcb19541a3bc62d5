/*
 * Checks that prices, purchases and mines cost little in a game with many upgrades. Start builds
 * such a game from tables in memory, with a price formula that counts its evaluations in prices
 * and a clock that counts its reads. Run asks 300 upgrades whether they can be bought, compares
 * buying among 30 and 3,000, and then lets frames pass without and with readers of a mine. Both
 * counters must be set back after the preparation and before the measured part.
 */
using System.Text;

namespace Grellix.Bench;

static class EconomyBench
{
    static int prices;

    public static void Run()
    {
        using (var game = Start(upgrades: 300))
        {
            var (upgrades, money, available) = (game.Get<UpgradesModel>().AllValues, game.Get<CurrenciesModel>().Get("Money"), 0);
            // Changes the money first, so that each answer may have to be found anew although no
            // price has changed.
            void Read()
            {
                money.MineNotCollected += 1;
                foreach (var upgrade in upgrades)
                    if (upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available)
                        available++;
            }

            Read();
            // Makes sure that the first reading worked out at least 300 prices and found the
            // upgrades available; otherwise the zeros measured next would say nothing.
            if (prices < 300 || available < 300) throw new InvalidOperationException("Not everything was asked");
            prices = 0;
            Measure.AtMost(0, Measure.Bytes(Read), "bytes to ask 300 upgrades whether they can be bought, when only the balance has changed");
            Measure.AtMost(0, prices, "price formulas worked out for it");

            var mines = game.Get<MinesModel>();
            // One modifier for each upgrade and mine is allowed, 600 in all; those of category
            // INITIAL are left out.
            Measure.AtMost(300 * 2, mines.Values.Sum(mine => Enum.GetValues<MineParameter>().Sum(parameter => mine.Boosts.Get(parameter).List.Count(data => data.Info.category != "INITIAL"))),
                "modifiers of 2 mines, boosted by one filled column of 300 upgrades");
        }

        var (few, many) = (Start(upgrades: 30), Start(upgrades: 3000));
        Measure.Show(2, Measure.Ratio(() => Buy(many), () => Buy(few), runs: 200), "times as long to buy a level among 3,000 upgrades as among 30");

        var mine = few.Get<MinesModel>().Get("Mine0");
        var clock = few.Get<CountingTime>();
        var transactions = few.Saved.TransactionVersion;
        clock.Reads = 0;
        for (var i = 0; i < 1000; i++) Frame.Turn(0.01f);
        Measure.AtMost(0, clock.Reads, "looks at the clock by mines in 1,000 frames, when nobody reads them");
        for (var i = 0; i < 1000; i++)
        {
            Frame.Turn(0.01f);
            for (var reader = 0; reader < 5; reader++) _ = (mine.CurrentProductionAmount, mine.Progress, mine.IsFull, mine.CanCollect);
        }

        // Five readers take four values each, 20 a frame, and must share one look at the clock.
        Measure.AtMost(1000, clock.Reads, "when five read one of them in each frame");
        Measure.AtMost(0, few.Saved.TransactionVersion - transactions, "writes meanwhile");
        few.Dispose();
        many.Dispose();
    }

    static void Buy(TestApp<GameData> game) => game.Execute(new UpgradeCommand("Upgrade7", "", false));

    /// <summary>A game with so many upgrades that strengthen two mines.</summary>
    static TestApp<GameData> Start(int upgrades)
    {
        var rows = new StringBuilder();
        // The price is 1 at each level, since the rest is multiplied by 0, but naming price_reads
        // makes each evaluation raise the counter. Ten upgrades share a sub_category: 0 to 9 have
        // "0", 290 to 299 have "29".
        for (var i = 0; i < upgrades; i++)
            rows.Append($$"""
                ---
                key: "Upgrade{{i}}"
                sub_category: "{{i / 10}}"
                price: { Money: "1 + 0 * n * price_reads" }
                mine: { capacity: { add: "n" } }

                """);
        var tables = new Dictionary<string, string>
        {
            ["Configs/default/upgrades"] = rows.ToString(),
            ["Configs/default/currencies"] = "[{ key: \"Money\" }]",
            ["Configs/default/locations"] = "[{ key: \"Main\", max_level: 1, level_exp: [\"1\"] }]",
            ["Configs/default/mines"] = "[{ key: \"Mine0\", capacity: 100, rate: 1 }, { key: \"Mine1\", capacity: 100, rate: 1 }]",
        };

        var game = new TestApp<GameData>(static args => new GameData(args));
        // Definitions, clock, analytics and the formula variable are all in place before
        // MakeModels, so that the models are made with them.
        game.Provide(GameDef.FromCache(new FuncEnumerableCache<string>(path => tables[path], () => tables.Keys)));
        game.Provide<ITimeService>(game.Get<CountingTime>());
        game.Provide<IAnalytics>(new SilentAnalytics());
        game.Get<AppSharedFormulaContext>().RegisterVariable("price_reads", () => ++prices);
        game.MakeModels();
        StartCommands.Run(game.App.FlowContext, game.Data);
        game.Write(data => data.Currencies.Get("Money").Amount.Value = new BigDouble(1, 30));
        return game;
    }

    /// <summary>
    /// Counts what passes through Now, which InPast and InFuture use as well. Tomorrow, Yesterday
    /// and TotalDays go straight to the inner clock and raise nothing.
    /// </summary>
    sealed class CountingTime(TimeService time) : ITimeService
    {
        public int Reads;

        public GameTime Now
        {
            get
            {
                Reads++;
                return time.Now;
            }
        }

        public GameTime Tomorrow => time.Tomorrow;
        public GameTime Yesterday => time.Yesterday;
        public TimeSpan CheatOffset => time.CheatOffset;
        public bool InPast(GameTime moment) => moment < Now;
        public bool InFuture(GameTime moment) => moment > Now;
        public int TotalDays(GameTime moment) => time.TotalDays(moment);
    }

    sealed class SilentAnalytics : IAnalytics
    {
        public void Send(IAnalyticsEvent evt)
        {
        }

        public void Send(string name, params AnalyticsArg[] args)
        {
        }

        public void Flush()
        {
        }
    }
}
