/*
 * Checks the module that connects the game to the Pylon kit, with TestPylonKit standing in for the
 * kit and recording what reaches it in Reports. Most tests run Install, which puts the module into
 * the test app's container, and turn frames until the start is done; the others build the
 * analytics classes directly. Preferences and RemoteSegmentationManager.Instance outlive a single
 * test, so the tests that depend on them set them first.
 */
namespace Grellix.Framework.Tests;

public sealed class PylonModuleTests : IDisposable
{
    readonly TestApp<PlayerStats> app = new(static args => new PlayerStats(args));
    readonly TestPylonKit kit = new();

    public void Dispose() => app.Dispose();

    // What the kit leaves out, and how many seconds the start takes.
    [Theory]
    [InlineData("", 0)]
    [InlineData("values", 10)]
    [InlineData("attribution", 5)]
    [InlineData("consent", 5)]
    [InlineData("values attribution consent", 20)]
    public void A_silent_kit_delays_the_start_by_its_time_outs(string missing, int seconds)
    {
        using var log = new LogCapture();
        // "NA" is an id that counts as no answer, so the start waits 5 seconds for a better one
        // and then goes on with "NA".
        if (missing.Contains("attribution")) kit.AttributionId = "NA";
        kit.Values["PU_segmentation"] = "HPU";
        RemoteSegmentationManager.Instance.SetUserSegmentation("");

        // The kit answers from inside its own start, so whatever isn't missing costs no waiting
        // time.
        kit.Started = () =>
        {
            if (!missing.Contains("values")) kit.CompleteFetch(true);
            if (!missing.Contains("consent")) kit.GiveConsent();
        };
        // TurnFrames returns the number of frames, and ten of them make a second. With all three
        // answers missing the waits add up, 10 + 5 + 5 = 20 seconds, so 200 to 209 frames are
        // accepted; the spare nine cover frames spent on the steps themselves.
        Assert.InRange(Install().TurnFrames(seconds: 0.1), seconds * 10, seconds * 10 + 9);
        // When values were missing, the time-out was the first answer, so this late success must
        // not turn HasRemoteConfig on. In each case the second completion is only logged.
        kit.CompleteFetch(true); // the first answer counts

        var isKnown = !missing.Contains("values");
        Assert.Equal(isKnown, RemoteSegmentationManager.Instance.HasRemoteConfig);
        Assert.Equal(missing.Contains("attribution") ? "NA" : "attribution", app.Get<IPylonAdjust>().GetAdid());
        Assert.Contains(log.Messages, static message => message.Contains("Already completed"));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 0)]
    public void The_first_start_begins_the_first_mission(int sessions, int reports)
    {
        // The session count must be written before the install, because the start decides by it: 0
        // reports a mission, 1 does not.
        app.Write(data => data.Stats.SessionsCount.Value = sessions);
        Install().TurnFrames(seconds: 1);
        Assert.Equal(reports, kit.Reports.Count(static report => report.StartsWith("missionStarted")));
    }

    [Fact]
    public void Errors_are_reported_from_any_thread()
    {
        Install().TurnFrames(seconds: 1);
        // The warning begins with the same words as the errors, so a total of exactly 4 * 250 =
        // 1000 also shows that warnings aren't reported as crashes.
        Log.Warning("A kit test warns");
        var threads = Enumerable.Range(0, 4).Select(static _ => new Thread(static () =>
        {
            for (var i = 0; i < 250; i++) Log.Error("A kit test fails");
        })).ToList();
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());

        lock (kit.Reports) Assert.Equal(1000, kit.Reports.Count(static report => report.StartsWith("crash A kit test")));
    }

    [Fact]
    public void Reports_of_the_kit_keep_their_rules()
    {
        using var log = new LogCapture();
        // Purchase totals are kept in Preferences between runs. Without the reset, the purchase
        // below would not be reported as new, with count 1 and revenue 2.
        Preferences.Set("pylonStoredPurchases", 0f);
        Preferences.Set("pylonInAppPurchases", 0);
        kit.Values["Speed"] = "3";
        kit.IsPremium = true;
        var analytics = new PylonAnalytics(kit) { OverridingValues = { ["Speed"] = "4" } };

        // An overriding value wins over the kit's "3", and a name that neither side knows gives an
        // empty text instead of null.
        Assert.Equal(("4", ""), (analytics.GetStringValue("Speed"), analytics.GetStringValue("Other")));
        // This event name is reserved: it leaves a log message and no entry in Reports.
        analytics.LogEvent("ad_impression", new Dictionary<string, object>());
        // The level has to be set before the other calls, as the events after it carry
        // userLevel=7.
        new PylonGameProgression(kit, analytics).SetLevel(7);
        analytics.ReportShopEntered(new ShopAnalyticsData("button", "Gems", "1"));
        // The currency is recognised despite the leading space and the lower case, so the price
        // counts as 2 dollars.
        analytics.ReportIAP(new IAPAnalyticsData { ProductId = "gems", LocalizedPriceISO = " usd", LocalizedPriceValue = 2 });
        // Closing the shop forgets its name: the purchase before it has sourceButtonToShop=Gems,
        // the one after it an empty source.
        analytics.HandleShopClosed();
        // No price is set, so it is 0. The transaction is still reported, but revenue and totals
        // are not, and the log gets the message that ends in "positive".
        analytics.ReportIAP(new IAPAnalyticsData { ProductId = "free" });

        Assert.Equal(
        [
            "levelUp levelUpName=NA skinName=NA userLevel=7",
            "shopEntered shopSource=button shopId=1 shopName=Gems userLevel=7",
            "purchaseReported usdAmount=2 userLevel=7",
            "revenue dollars=2 new=True",
            "properties pylonInAppNoAds=false",
            "properties pylonInAppPurchases=1",
            "properties pylonInAppRevenue=2",
            "iapTransaction transactionId= shopId= shopName= buttonName= gameLocation= sourceButtonToShop=Gems productName= product_id=gems eventValueUSD=0 userLevel=7",
            "iapTransaction transactionId= shopId= shopName= buttonName= gameLocation= sourceButtonToShop= productName= product_id=free eventValueUSD=0 userLevel=7",
        ], kit.Reports);
        Assert.Equal(["reserved", "positive"], log.Messages.Select(static message => message.Contains("reserved") ? "reserved" : message.Split(' ')[^1]));
    }

    [Fact]
    public void Progress_has_another_name_in_each_service()
    {
        var progress = new LevelProgressionEvent { Name = "level_5", Adapters = { ["Firebase"] = "reached_5", ["Adjust"] = "abc123", ["Other"] = "five" } };
        List<string> sent = [];
        foreach (var service in (string[])["Firebase", "Adjust", "Missing"])
        {
            var adapter = new PylonLevelProgressionAdapter(service, service, name => sent.Add($"{service} {name}"));
            adapter.Send(new BakedAnalyticsEvent(progress.Name, progress.Args, progress));
            // An event that isn't a level progression is dropped by the adapter, and so is a
            // progression without a name for the service, as for "Missing". That leaves two sent
            // names out of six calls.
            adapter.Send(new BakedAnalyticsEvent("other", progress.Args, new AnalyticsUntypedEvent("other", progress.Args)));
        }

        Assert.Equal(["Firebase reached_5", "Adjust abc123"], sent);
    }

    Task Install() => ScriptableModuleInstaller.Install([new Surroundings(app), new PylonModule(kit)], GamePlatform.ANDROID_PROD, static _ => { }, app.App.Container);

    sealed class PlayerStats : UdObject
    {
        public readonly UdUserStatsRepo Stats;

        public PlayerStats(UdArgs args) : base(args) => Stats = new UdUserStatsRepo(Child("stats"));
    }

    sealed class Surroundings(TestApp<PlayerStats> app) : ScriptableModule
    {
        /// <summary>
        /// Declares this module as the provider of both types, though Install registers neither and
        /// only asks the app for the repo.
        /// </summary>
        public override void Setup(ModuleSetup module) => module.ProvidesDynamic(static type => type == typeof(Lifetime) || type == typeof(UdUserStatsRepo));

        public override Task Install(Resolver resolver)
        {
            app.Get<UdUserStatsRepo>();
            return Task.CompletedTask;
        }
    }
}
