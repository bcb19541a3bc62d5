/*
 * Checks the play money with which LocalStore lets a player buy: 100 to begin with, 100 more at
 * each midnight, at most 2000, and receipts that must agree with what the game has granted. Play
 * prepares a folder, the clock, the texts and a panel that answers yes. Open stands for a start of
 * the game, Buy pays and, if wanted, grants, and Question reads the balance out of the panel's
 * text while declining. One test uses the same ground for the daily limit of ten rewarded scenes.
 */
namespace Grellix.Game.Tests;

public sealed class PocketMoneyTests : IDisposable
{
    static readonly DateTime firstDay = new(2024, 1, 31, 22, 0, 0, DateTimeKind.Utc);

    readonly string folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>
    /// An entry is a day counted from firstDay, with a colon before the name of what is bought
    /// then. 0 2:199 3 gives 100, then 300 less 199 is 101, then 201. 0 25 would give 2600 but
    /// stops at 2000. 0 365:1999 0 1 leaves 1 of 2000, keeps it when the clock goes back, and has
    /// 101 a day later.
    /// </summary>
    [Theory]
    [InlineData("0", "100")]
    [InlineData("0 3", "400")]
    [InlineData("0 25", "2000")]
    [InlineData("0 2:199 3", "201")]
    [InlineData("0 -30", "100")]
    [InlineData("0 -30 -28", "300")] // it goes on from the new day
    [InlineData("0 365 0", "100")]
    [InlineData("0 365:1999 0 1", "101")]
    public void It_grows_each_midnight_and_a_clock_put_back_adds_and_takes_nothing(string days, string money) => Play(app =>
    {
        foreach (var day in days.Split(' ').Select(static day => day.Split(':')))
        {
            Clock.UtcNow = firstDay.AddDays(int.Parse(day[0]));
            var store = Open(app);
            if (day.Length > 1) Assert.NotNull(Buy(app, store, day[1]));
        }

        // The store is opened once more on the last day, which must add nothing.
        Assert.Contains($"You have {money}.", Question(Open(app), "1"));
    });

    [Fact]
    public void Who_cannot_pay_is_not_asked_but_told_how_long_it_takes() => Play(app =>
    {
        // With 100 in hand, 299 lacks 199 and so needs two midnights, while 200 needs one.
        Assert.Contains("2 more days", Question(Open(app), "299"));
        Assert.Contains("one more day", Question(Open(app), "200"));
        ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.Yes;
        Assert.Null(Buy(app, Open(app), "299"));
        Assert.Equal((true, false), (Open(app).IsWithinReach("200"), Open(app).IsWithinReach("299"))); // no offer opens by itself whose price is far away
        // Two midnights later there are 300, one more than the price.
        Clock.UtcNow = Clock.UtcNow.AddDays(2);
        Assert.NotNull(Buy(app, Open(app), "299"));
    });

    [Fact]
    public void An_open_shop_shows_new_money_at_midnight() => Play(app =>
    {
        var store = Open(app);
        var seen = new List<bool>();
        // The reaction reports the present value at once and then the change, hence true before
        // false: 100 is less than 199, and 200 is not.
        Reaction.On(app.Lifetime, () => store.IsTooDear("199"), seen.Add);
        Clock.UtcNow = firstDay.AddDays(1);
        // The change is looked for after a frame, not at the moment the clock is set.
        Frame.Turn(0.1);
        Assert.Equal([true, false], seen);
    });

    /// <summary>
    /// Ten midnights after the first opening there are 1100. Three purchases of 100, 100 and 199
    /// leave 701. The last two are never counted in the game's data, so the next opening drops
    /// their receipts and gives back 299, which makes 1000.
    /// </summary>
    [Fact]
    public void Only_what_the_game_has_granted_is_paid_for() => Play(app =>
    {
        Clock.UtcNow = firstDay.AddDays(-1);
        var store = Open(app);
        Clock.UtcNow = firstDay.AddDays(9);
        var kept = Buy(app, store, "100")!;
        Buy(app, store, "100", isGranted: false);
        Buy(app, store, "199", isGranted: false);
        Assert.Contains("You have 701.", Question(store, "1"));

        store = Open(app);
        Assert.Equal([kept], store.Receipts.Where(static receipt => receipt.PriceUsd > 0));
        Assert.Contains("You have 1000.", Question(store, "1"));
        // Opening yet again must not give the same money back twice.
        Assert.Contains("You have 1000.", Question(Open(app), "1"));
    });

    [Fact]
    public void Receipts_from_before_the_gift_count_nothing_and_a_damaged_file_begins_anew() => Play(app =>
    {
        // In play money its price would be 999, yet the balance stays at 100.
        File.WriteAllText(PlayerData.PathOf("receipts.json"), """[{ "Purchase": "100", "Type": "Consumable", "PriceUsd": 9.99, "Time": "2020-01-01T00:00:00Z", "Id": "old" }]""");
        // Without this count the old receipt would be one that the game has not granted, and
        // opening the store would drop it.
        Grant(app, "100");
        Assert.Contains("You have 100.", Question(Open(app), "1"));
        Assert.Equal("old", Open(app).Receipts[0].Id);

        using var log = new LogCapture();
        File.WriteAllText(PlayerData.PathOf("receipts.json"), "[ {");
        Assert.Contains("You have 100.", Question(Open(app), "1"));
        Assert.Single(log.Messages);
    });

    [Fact]
    public void Without_a_receipt_nothing_is_bought() => Play(app =>
    {
        // Opened before the folder is put in the way, so that it is the purchase that meets it.
        var store = Open(app);
        using var log = new LogCapture();
        Directory.CreateDirectory(PlayerData.PathOf("receipts.json.next")); // so the file can't be written
        Assert.Null(Buy(app, store, "1"));
        Assert.Contains("You have 100.", Question(store, "1"));
        Assert.NotEmpty(log.Messages);
    });

    /// <summary>
    /// Watch makes a new kit each time, so the count has to come from what is kept outside the kit.
    /// Nine scenes watched, one declined and one more watched make ten.
    /// </summary>
    [Fact]
    public void Ten_scenes_a_day_count_across_restarts_and_come_back_at_midnight() => Play(app =>
    {
        var answer = PanelAnswer.TimeIsUp;
        ProgramPanels.AnswerInAdvance = _ => answer;
        for (var i = 0; i < 9; i++) Assert.True(Watch());
        answer = PanelAnswer.No;
        Assert.False(Watch()); // doesn't count
        answer = PanelAnswer.TimeIsUp;
        Assert.True(Watch());
        var kit = Kit();
        Assert.False(kit.IsRewardedReady(""));
        Assert.Null(kit.ShowRewarded("").Done());
        Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize("NO_MORE_SCENES")));

        // From 22:00 on 31 January the clock goes back to 26 January, which frees no scene. The
        // next midnight, 27 January, does, though it is still earlier than the day of the ten
        // scenes.
        Clock.UtcNow = Clock.UtcNow.AddDays(-5);
        Assert.False(kit.IsRewardedReady(""));
        Clock.UtcNow = Clock.UtcNow.Date.AddDays(1);
        Assert.True(kit.IsRewardedReady(""));

        bool Watch()
        {
            var shown = Kit().ShowRewarded("");
            shown.TurnFrames();
            return shown.Done()!.IsEarned;
        }

        LocalPylonKit Kit() => new(new LocalServices("{}"), new AnalyticsLog(PlayerData.PathOf("analytics.log")));
    });

    void Play(Action<TestApp<GameData>> test) => OwnThread.Run(() =>
    {
        PlayerData.Open(folder);
        using var app = new TestApp<GameData>(static args => new GameData(args));
        Clock.UtcNow = firstDay;
        // The tests compare texts that the player reads, so the localization must be loaded before
        // they run.
        Assets.Open(Assets.HomeFolder);
        LocalizationService.Configure(Assets.Find<LocalizationPage>("Localizations").Select(Assets.Load<LocalizationPage>));
        ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.Yes;
        test(app);
    });

    /// <summary>As at a start of the game. Each purchase has its price in cents for a name.</summary>
    static LocalStore Open(TestApp<GameData> app)
    {
        List<PurchaseDef> purchases = [.. new[] { 1, 100, 199, 200, 299, 1999 }.Select(static cents => new PurchaseDef { key = $"{cents}", priceUdsCents = cents, drops = [] })];
        // The new store takes nothing over from an earlier one in memory: it has the files, the
        // clock and app.Data.Purchases to go by.
        return new LocalStore(new(purchases, static def => def.key), new([], static def => def.key), app.Get<ITimeService>(), app.Data.Purchases);
    }

    static Receipt? Buy(TestApp<GameData> app, LocalStore store, string purchase, bool isGranted = true)
    {
        var buying = store.Buy(purchase);
        buying.TurnFrames();
        // With isGranted false a paid receipt stays without its count, as if the game had stopped
        // before giving the goods.
        if (isGranted && buying.Done() is not null) Grant(app, purchase);
        return buying.Done();
    }

    static void Grant(TestApp<GameData> app, string purchase) => app.Write(data => data.Purchases.Lookup.GetOrCreate(purchase, out _).PurchasesCount.Value++);

    /// <summary>What the player reads, before he declines.</summary>
    static string Question(LocalStore store, string purchase)
    {
        var text = "";
        var before = ProgramPanels.AnswerInAdvance;
        ProgramPanels.AnswerInAdvance = panel =>
        {
            text = panel.Text;
            return PanelAnswer.No;
        };
        store.Buy(purchase).TurnFrames();
        // The former answer is put back only after the frames have turned, because the panel may
        // be asked in any of them. The text stays empty if none is asked.
        ProgramPanels.AnswerInAdvance = before;
        return text;
    }
}
