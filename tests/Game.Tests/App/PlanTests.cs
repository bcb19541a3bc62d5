/*
 * Checks that a subscription of seven days gives one present a day, also when the clock jumps, by
 * playing a run of starts against a real LocalStore in a temporary folder. Play builds the app,
 * the definitions and the store, then runs the test on its own thread. A test moves Clock, calls
 * Start to reopen the store and sync, and reads the result through Plan. Buy leaves the purchase
 * entry by which the first test knows that the plan is no longer new.
 */
namespace Grellix.Game.Tests;

/// <summary>A plan of a week, with one visit a day unless the days say otherwise.</summary>
public sealed class PlanTests : IDisposable
{
    const string Week = "Week_Subscription";

    static readonly DateTime firstDay = new(2024, 1, 31, 0, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// xUnit makes a new instance for each case, so no two cases share a save, and Dispose removes
    /// the folder after the case.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>
    /// The numbers are days counted from firstDay, with one start of the game for each. The hours
    /// 0.01 and 23.98 lie 36 seconds after and 72 seconds before midnight. With 0 2 4 6 8 10 the
    /// starts on days 0, 2, 4 and 6 give four presents, and days 8 and 10 come after the end.
    /// </summary>
    [Theory]
    [InlineData("0 1 2 3 4 5 6 7 8", 0.01, 7)]
    [InlineData("0 1 2 3 4 5 6 7 8", 23.98, 7)]
    [InlineData("0 0 0 1 1", 12, 2)]
    [InlineData("0 2 4 6 8 10", 12, 4)]
    [InlineData("0 1 366 2 3 4 5 6 7 8", 12, 7)] // a year ahead for one start, then home
    [InlineData("30 0 1 2 3 4 5 6 7 8", 12, 7)] // bought a month ahead, then corrected
    [InlineData("0 1 2 1 2 3 4 5 6 7 8", 12, 8)] // two days back on the fourth day
    [InlineData("0 1 2 -27 -26 -25 -24 -23 -22 -21 -20 -19", 12, 9)] // a month back
    public void Brings_a_present_each_day_whatever_the_clock_does(string days, double hour, int presents) => Play(app =>
    {
        var given = 0;
        foreach (var day in days.Split(' ').Select(int.Parse))
        {
            Clock.UtcNow = firstDay.AddDays(day).AddHours(hour);
            Start(app);
            // This must be read before Buy, which adds the entry.
            var isNew = app.Data.Purchases.Lookup.Count == 0;
            if (isNew) Buy(app);
            // The day of purchase is rewarded without asking NeedToReward. Later starts depend on
            // it, so a second start on the same day adds nothing.
            if (Plan(app) is not { HasSubscription: true } plan || !isNew && !plan.NeedToReward) continue;
            app.Execute(new UpdateSubscriptionRewardCommand(Week));
            given++;
        }

        // Length is that of the text, not the number of starts. Only 0 0 0 1 1, with nine
        // characters, is excused from having run out, because its plan is still in its first days.
        Assert.Equal((presents, false), (given, Plan(app).HasSubscription && days.Length > 10));
    });

    [Fact]
    public void Runs_by_the_receipts_also_for_an_older_save() => Play(app =>
    {
        Clock.UtcNow = firstDay.AddHours(20);
        Start(app);
        Buy(app);
        Assert.Equal(7, app.Get<IStore>().DaysLeft(Week));
        // Bought at 20:00, the plan loses a day at midnight, four hours later: days go by the
        // calendar, not by 24 hours.
        Clock.UtcNow = firstDay.AddDays(1);
        Assert.Equal(6, app.Get<IStore>().DaysLeft(Week));

        app.Write(static data => data.Purchases.Lookup.Remove(Week)); // a save from before the purchase
        Start(app);
        Assert.Equal((0, false), (app.Get<IStore>().DaysLeft(Week), Plan(app).HasSubscription));
    });

    static SubscriptionModel Plan(TestApp<GameData> app) => app.Get<SubscriptionsModel>().Get(Week);

    /// <summary>The store opens anew, and is asked.</summary>
    static void Start(TestApp<GameData> app)
    {
        ((Shop)app.Get<IStore>()).OpenAnew();
        app.Execute(new SyncSubscriptionsCommand());
    }

    static void Buy(TestApp<GameData> app)
    {
        var buying = app.Get<IStore>().Buy(Week);
        buying.TurnFrames();
        Assert.NotNull(buying.Done());
        app.Write(static data => data.Purchases.Lookup.GetOrCreate(Week, out _).PurchasesCount.Value++);
        app.Execute(new ActivateSubscriptionCommand(Week));
    }

    void Play(Action<TestApp<GameData>> test) => OwnThread.Run(() =>
    {
        PlayerData.Open(folder);
        using var app = new TestApp<GameData>(static args => new GameData(args));
        var plan = new SubscriptionDef { key = Week, drops = [], instantDrop = new CurrencyDropDef { type = "currency", currency = "HardCurrency", amount = 5 }, maxDays = 7 };
        app.Provide(new LookupCollection<SubscriptionDef>([plan], static def => def.key));
        Clock.UtcNow = firstDay;
        ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.Yes;
        List<PurchaseDef> purchases = [new() { key = Week, type = ProductType.Subscription, priceUdsCents = 1, drops = [] }];
        // The lambda reads app.Data.Purchases at each opening, so a later store starts from the
        // entries as they then are.
        app.Provide<IStore>(new Shop(() => new LocalStore(new(purchases, static def => def.key), new([], static def => def.key), app.Get<ITimeService>(), app.Data.Purchases)));
        app.Execute(new InitialSubscriptionsCommand());
        test(app);
    });

    /// <summary>Who was given the store keeps it, so this one opens the real one anew.</summary>
    sealed class Shop(Func<LocalStore> open) : IStore
    {
        /// <summary>
        /// The first store opens as soon as the Shop is made. The members below go through this
        /// field, so whoever holds the Shop meets the new store right after OpenAnew.
        /// </summary>
        LocalStore store = open();

        public IReadOnlyList<Receipt> Receipts => store.Receipts;

        public void OpenAnew() => store = open();

        public string PriceText(string? key) => store.PriceText(key);

        public Task<Receipt?> Buy(string purchaseKey) => store.Buy(purchaseKey);

        public int DaysLeft(string purchaseKey) => store.DaysLeft(purchaseKey);

        public void TakeBack(Receipt receipt) => store.TakeBack(receipt);
    }
}
