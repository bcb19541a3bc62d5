/*
 * Checks the services that run on the player's own computer: the analytics log, reminders, the
 * shop's prices, adverts, purchases and the kit that offers them. Smaller tests open PlayerData on
 * a temporary folder and build just the service they need, mostly on a thread of their own. The
 * others play whole sessions with WholeGame, where a later session shows what an earlier one has
 * left behind. Time passes only by hand: Clock.UtcNow moves the calendar, Frame.Turn the frames,
 * and ProgramPanels.AnswerInAdvance decides whether a panel is answered or stays open.
 */
namespace Grellix.Game.Tests;

public sealed class LocalServicesTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Every_report_is_a_line_and_the_log_keeps_within_its_size()
    {
        var path = Path.Combine(folder, "analytics.log");
        using (var log = new AnalyticsLog(path))
        {
            // Four threads with 250 reports each make 1000 lines. The line break in the message
            // must not split a report, nor may NaN, for which JSON has no number, lose one.
            var threads = Enumerable.Range(0, 4).Select(_ => new Thread(() =>
            {
                for (var i = 0; i < 250; i++) log.Add("crash", $"{i}\nin two lines", new Dictionary<string, object> { ["text"] = new string('x', 12_000), ["ratio"] = double.NaN });
            })).ToList();
            threads.ForEach(static thread => thread.Start());
            threads.ForEach(static thread => thread.Join());
        }

        // The texts alone are 12 million characters, more than the 10,485,760 bytes of 10 << 20,
        // so the log has to move on to a second file once; about 870 reports fill the old one.
        string[] files = [Path.Combine(folder, "analytics.old.log"), path];
        // Whoever closes the game waits two seconds at most; a busy machine may need longer.
        SpinWait.SpinUntil(() => files.All(File.Exists) && files.Sum(static file => File.ReadLines(file).Count()) == 1000, TimeSpan.FromSeconds(30));
        // The result of the wait is dropped, so after 30 seconds without all lines it is this
        // check that fails and names the count.
        Assert.Equal(1000, files.Sum(static file => File.ReadLines(file).Count()));
        Assert.InRange(new FileInfo(files[0]).Length, 10 << 20, 11 << 20);
    }

    [Fact]
    public void A_reminder_reaches_whoever_was_away_and_a_cancelled_one_nobody() => OwnThread.Run(() =>
    {
        PlayerData.Open(folder);
        using var playing = new LifetimeController();
        var manager = Begin(playing.Lifetime);
        // Id 1 comes twice, and its 8 minutes take the place of the 0.01. After 9 minutes away 1,
        // 2 and 6 are due, 3 and 5 still wait, and 4 has been cancelled.
        foreach (var (id, minutes) in ((int, double)[])[(1, 0.01), (2, 5), (3, 10), (4, 7), (5, 60), (6, 0.03), (1, 8)]) Schedule(manager, id, minutes);
        manager.CancelNotification(4);

        Leave(minutes: 9);
        Assert.Equal("1", manager.GetLastNotification()?.Data); // the same id replaces
        Frame.Turn(0.1);
        // Id 6 was due 1.8 seconds after he left; it no longer waits, yet it isn't shown either.
        Assert.Equal([1, 2], Told());
        Assert.Equal([3, 5], manager.PendingNotifications.Select(static one => one.Id!.Value).Order());
        Frame.Turn(20);

        // What comes due while he plays is no news later.
        Clock.UtcNow = Clock.UtcNow.AddMinutes(2);
        // The clock now stands at 11 minutes, so 3, due at 10, came while he played. Quit is
        // raised while the first manager's lifetime still runs.
        WindowEvents.Quit();
        playing.End();
        Clock.UtcNow = Clock.UtcNow.AddHours(2);
        // The test hands nothing from the first manager to the second, so reminder 5 must come
        // from what the first has left behind. It is the only one due during the two hours away.
        var next = Begin(Lifetime.Eternal);
        Assert.Equal([5], Told());
        Assert.Equal(("5", 0), (next.GetLastNotification()?.Data, next.PendingNotifications.Count));
    });

    [Fact]
    public void A_reminder_that_came_due_behind_a_minimised_window_is_told_when_it_is_back() => OwnThread.Run(() =>
    {
        PlayerData.Open(folder);
        var manager = Begin(Lifetime.Eternal);
        Schedule(manager, 1, 60);
        WindowEvents.SetPaused(true);
        // The reminder is due after one hour, in the middle of the two behind the minimised
        // window. The frames turned there must not use it up: it has to be on the screen after the
        // return.
        Clock.UtcNow = Clock.UtcNow.AddHours(2);
        manager.SchedulePendingNotifications(); // he can also close it
        Frame.Turn(20);
        WindowEvents.SetPaused(false);
        Frame.Turn(0.1);
        Assert.Equal([1], Told());
    });

    [Theory]
    [InlineData(true, "1")]
    [InlineData(false, null)]
    public void Only_who_wants_reminders_gets_them(bool isWanted, string? last) => OwnThread.Run(() =>
    {
        PlayerData.Open(folder);
        var manager = Begin(Lifetime.Eternal);
        // Set before the reminder is scheduled. It is due after 1 minute of 120, so only this
        // switch can keep it away.
        manager.NotificationsEnabled = isWanted;
        Schedule(manager, 1, 1);
        Leave(minutes: 120);
        Assert.Equal(last, manager.GetLastNotification()?.Data);
    });

    static GameNotificationsManager Begin(Lifetime lifetime) => new(lifetime, new LocalNotificationsPlatform([]));

    /// <summary>
    /// The delivery time is local time, though the tests move the UTC clock. Told finds a reminder
    /// by its title, and the last one is recognised by its data, so both carry the id.
    /// </summary>
    static void Schedule(GameNotificationsManager manager, int id, double minutes) => manager.ScheduleNotification(new GameNotification
    {
        Id = id,
        Title = $"Reminder {id}",
        Data = $"{id}",
        DeliveryTime = Clock.UtcNow.ToLocalTime().AddMinutes(minutes),
    });

    /// <summary>He uses another window for so long.</summary>
    static void Leave(double minutes)
    {
        // The order matters: the clock has to move between the two calls, so that what comes due
        // counts as due while he was away.
        WindowEvents.SetPaused(true);
        Clock.UtcNow = Clock.UtcNow.AddMinutes(minutes);
        WindowEvents.SetPaused(false);
    }

    /// <summary>
    /// Gives the ids in rising order, whatever the order of arrival, so expected lists must be
    /// sorted too. Ids above 6 would go unnoticed.
    /// </summary>
    static IEnumerable<int> Told() => Enumerable.Range(1, 6).Where(static id => ScreenLayers.Find($"Reminder {id}") is not null);

    [Fact]
    public void The_shop_names_its_prices() => OwnThread.Run(() =>
    {
        PlayerData.Open(folder);
        using var app = new TestApp<GameData>(static args => new GameData(args));
        var purchase = new PurchaseDef { key = "gems", type = ProductType.NonConsumable, priceUdsCents = 199, drops = [] };
        var item = new StoreItemDef { key = "gem_card", iapPurchaseKey = "gems" };
        // A price is found by the purchase's own key or by a store item that points to it:
        // gem_card leads to gems and so to 199. An unknown key and null both give a dash.
        var store = new LocalStore(new([purchase], static def => def.key), new([item], static def => def.key), app.Get<ITimeService>(), app.Data.Purchases);
        Assert.Equal(["199<sprite name=marble>", "199<sprite name=marble>", "–", "–"], new[] { "gems", "gem_card", "nothing", null }.Select(store.PriceText));
    });

    [Fact]
    public void An_advert_that_the_closed_window_ends_counts_for_nothing() => WholeGame.Play(
    [
        static _ =>
        {
            // Without an answer in advance the panel stays open. Ten frames of 0.1 seconds are one
            // second of its three, so the session ends in the middle of the advert.
            ProgramPanels.AnswerInAdvance = null;
            var isWatched = App.Current.FlowContext.InitiateFlow(new ShowRewardedAdFlow("chest"), default(bool));
            for (var i = 0; i < 10; i++) Frame.Turn(0.1);
            Assert.Equal((true, false), (ProgramPanels.Open is { Seconds: 3 }, isWatched.IsCompleted));
        },
        static game =>
        {
            var properties = game.Get<GamePropertiesModel>();
            // An advert cut off is neither watched, cancelled nor failed, and the pause it brought
            // must not reach into the next session.
            Assert.All([AdGameProperties.RewardedSucceed, AdGameProperties.RewardedCanceled, AdGameProperties.RewardedFailed], outcome => Assert.Equal(0, properties.Get(outcome)));
            Assert.Equal((0, false), (game.Data.UserStats.ImpressionCount.Value, TimeScale.IsPaused));
        },
    ]);

    [Fact]
    public void Who_closes_the_window_at_the_question_of_a_purchase_pays_nothing_and_is_reminded_all_the_same() => WholeGame.Play(
    [
        static _ =>
        {
            // Nobody answers the question, so the purchase is still open when the session ends.
            ProgramPanels.AnswerInAdvance = null;
            var purchase = App.Current.FlowContext.InitiateFlow(new PurchaseFlow(null, "offer_plaster_gems", "shop"));
            for (var i = 0; i < 10; i++) Frame.Turn(0.1);
            Assert.Equal((true, false), (ProgramPanels.Open is { IgnoresSecondPress: true }, purchase.IsCompleted));
        },
        static game =>
        {
            // Only receipts with a price count here; one for something free wouldn't break the
            // rule.
            Assert.DoesNotContain(game.Get<IStore>().Receipts, static receipt => receipt.PriceUsd > 0);
            Assert.True(game.Data.Drops.IsEmpty);
            // Read from the file itself, which shows that the reminder to return was written
            // although the session ended inside a purchase.
            Assert.Contains(new NotificationFile("notifications2.bin").Read(), static reminder => reminder.Data == "Return_1");
        },
    ], content: "");

    [Fact]
    public void A_purchase_is_kept_and_keeps_interstitials_away()
    {
        WholeGame.Play(
        [
            static game =>
            {
                // Panels that run for some seconds, the adverts, run out; those without a time,
                // such as the question of a purchase, get a yes.
                ProgramPanels.AnswerInAdvance = static panel => panel.Seconds > 0 ? PanelAnswer.TimeIsUp : PanelAnswer.Yes;
                Assert.Equal(AdResult.NotAvailable("NOT_ELIGIBLE"), ShowInterstitial(game)); // not in his first hours
                using (App.Current.UserDataService.Root.BeginTransactionScope()) game.Data.Playtime.Minutes.Value = 180;
                Assert.IsType<AdCompleted>(ShowInterstitial(game));
                Assert.Equal(AdResult.NotAvailable("NO_FILL"), ShowInterstitial(game)); // not again so soon
                // The purchase changes the reason for the refusal: just before it was NO_FILL, now
                // it is NOT_ELIGIBLE, and that has to hold in the next session too.
                App.Current.FlowContext.InitiateFlow(new PurchaseFlow(null, "shells", "shop")).TurnFrames();
                Assert.Equal(AdResult.NotAvailable("NOT_ELIGIBLE"), ShowInterstitial(game));
            },
            static game =>
            {
                ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.TimeIsUp;
                var receipt = game.Get<IStore>().Receipts.Single(static receipt => receipt.PriceUsd > 0);
                Assert.Equal((1, 1), (game.Data.Drops.Dict.Count, game.Data.Purchases.Lookup[receipt.Purchase].PurchasesCount.Value));
                Assert.Equal(AdResult.NotAvailable("NOT_ELIGIBLE"), ShowInterstitial(game));
                // The hold after a purchase doesn't last for ever: 61 minutes later an
                // interstitial is shown again.
                Clock.UtcNow = Clock.UtcNow.AddMinutes(61);
                Assert.IsType<AdCompleted>(ShowInterstitial(game));
            },
        ]);

        static AdResult ShowInterstitial(WholeGame game)
        {
            var showing = game.Get<IPylonMonetization>().ShowInterstitial("menu");
            // The frames have to be turned before the result is read, since nothing else moves the
            // game on meanwhile.
            showing.TurnFrames();
            return showing.Done().Result;
        }
    }

    [Theory]
    [InlineData("{}", false)]
    [InlineData("""{ "remote": { "InterstitialsEnabled": "*On" } }""", true)]
    public void Quiet_is_sold_only_where_adverts_interrupt(string services, bool isSold) => WholeGame.Play(
    [
        game =>
        {
            ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.TimeIsUp;
            // Both rows get the same 180 minutes, enough for interstitials in the test above, so
            // only the contents of services.json can make the difference.
            using (App.Current.UserDataService.Root.BeginTransactionScope()) game.Data.Playtime.Minutes.Value = 180;
            game.Get<IAdvertising>().ShowInterstitial("menu").TurnFrames();
            Assert.Equal(isSold, game.Get<StoreItemsModel>().Get("quiet").IsAvailable);
        },
    ], prepare: folder => File.WriteAllText(Path.Combine(folder, "services.json"), services), content: "");

    [Fact]
    public void Damaged_files_are_named_and_the_game_begins()
    {
        string[] files = ["services.json", "receipts.json", "reminders.bin", "notifications2.bin"];
        WholeGame.Play([game =>
        {
            Assert.Null(game.Failure);
            // Single throws for a warning that names none of the files or two of them, and the
            // sorted lists match only if each of the four is named exactly once.
            Assert.Equal(files.Order(), game.Warnings.Select(message => files.Single(message.Contains)).Order());
            // Rewarded adverts are there even though services.json can't be read.
            Assert.True(game.Get<IAdvertising>().IsRewardedAvailable);
        }], prepare: folder =>
        {
            foreach (var file in files) File.WriteAllText(Path.Combine(folder, file), "{ \u0001");
        });
    }

    [Fact]
    public void The_kit_on_this_computer_keeps_nobody_waiting() => OwnThread.Run(() =>
    {
        PlayerData.Open(folder);
        File.WriteAllText(PlayerData.PathOf("services.json"), """{ "ads": false, "kit": { "PU_segmentation": "HPU" } }""");
        using var app = new TestApp<GameData>(static args => new GameData(args));
        app.Provide<ISoundTrackService>(new TestMusic());
        using var log = new AnalyticsLog(PlayerData.PathOf("analytics.log"));
        // The services are read from the file written above: adverts begin switched off, and the
        // segment is given.
        var kit = new LocalPylonKit(LocalServices.Read(), log);
        var install = ScriptableModuleInstaller.Install([new Surroundings(app), new PylonModule(kit)], GamePlatform.ANDROID_PROD, static _ => { }, app.App.Container);

        // TurnFrames gives the number of frames that the installation took, and more than ten
        // would be waiting.
        Assert.InRange(install.TurnFrames(), 1, 10);
        Assert.Equal(RemoteSegmentationManager.SegmentationType.HPU, RemoteSegmentationManager.Instance.CurrentUserSegmentation);
        var monetization = app.Get<IPylonMonetization>();
        // No frame is turned between call and result, so without adverts the refusal has to come
        // at once.
        Assert.Equal((false, AdResult.NotAvailable("NO_FILL")), (monetization.IsRewardedAdReady(), monetization.ShowRewarded("").Done().Result));

        var ready = new List<bool>();
        monetization.ReadyEvent += ready.Add;
        // Switching adverts on has to raise ReadyEvent once, with true; the list is checked at the
        // end.
        kit.HasAds = true;
        var shown = monetization.ShowRewarded("");
        // 29 frames of 0.1 seconds are 2.9 of the advert's 3, so the game is still paused. The
        // three frames allowed next must bring the end, the revenue and running time.
        for (var i = 0; i < 29; i++) Frame.Turn(0.1);
        Assert.Equal((true, false), (TimeScale.IsPaused, shown.IsCompleted));
        shown.TurnFrames(3, 0.1);
        Assert.Equal((false, 0.1), (TimeScale.IsPaused, shown.Done().Revenue));
        Assert.Equal([true], ready);
    });

    /// <summary>
    /// Offers the installer the lifetime and the player's statistics, the two types that the kit's
    /// module is to get from outside.
    /// </summary>
    sealed class Surroundings(TestApp<GameData> app) : ScriptableModule
    {
        public override void Setup(ModuleSetup module) => module.ProvidesDynamic(static type => type == typeof(Lifetime) || type == typeof(UdUserStatsRepo));

        public override Task Install(Resolver resolver)
        {
            app.Get<UdUserStatsRepo>();
            return Task.CompletedTask;
        }
    }
}
