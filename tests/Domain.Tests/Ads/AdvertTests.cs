/*
 * Runs rewarded and interstitial ads against a test kit whose queue of adverts decides what can be
 * shown. The constructor wires analytics, music and a list of impressions into a new app; each
 * test then provides or builds the advertising service itself, after it has set up what the
 * service depends on. Results are read from three sides: what the caller gets, what was sent or
 * counted, and which impressions arrived through World.Default. Clock, TimeScale and the
 * interstitial threshold are static, so tests set them on purpose or put them back.
 */
using Grellix.Framework.Tests;

namespace Grellix.Domain.Tests;

public sealed class AdvertTests : IDisposable
{
    /// <summary>
    /// The network name "net" comes back as AdNetwork when an interstitial was shown, which is how
    /// that test tells success from refusal.
    /// </summary>
    static readonly AdRevenue revenue = new(0.1, "net", "unit");

    /// <summary>
    /// xUnit makes a new instance for each case, so the app, the kit's queue and the lists start
    /// afresh.
    /// </summary>
    readonly TestApp<GameData> app = new(static args => new GameData(args));
    readonly SentEvents events = new();
    readonly TestPylonKit kit = new();
    readonly List<AdImpressionEvent> impressions = [];
    readonly TestMusic music = new();

    public AdvertTests()
    {
        app.Provide<IAnalytics>(events.Analytics);
        app.Provide<ISoundTrackService>(music);
        // World.Default is shared, so the subscription is tied to this app's lifetime. AddRange
        // copies the events out of the batch, so the list doesn't depend on the batch later.
        World.Default.Events<AdImpressionEvent>().Subscribe(app.Lifetime, batch => impressions.AddRange(batch));
    }

    public void Dispose() => app.Dispose();

    /// <summary>
    /// "missing" leaves the kit's queue empty and "broken" throws; both count as failed. A skipped
    /// ad still makes an impression, because it was on the screen. "switched off" gives the reward
    /// with no ad, so the counter rises, but no event and no impression follow.
    /// </summary>
    [Theory]
    [InlineData("watched", true, "ad_rewarded_succeed", "rewarded_start rewarded_end rewarded_complete", 1)]
    [InlineData("skipped", false, "ad_rewarded_canceled", "rewarded_start rewarded_end rewarded_skip", 1)]
    [InlineData("missing", false, "ad_rewarded_failed", "rewarded_start rewarded_end rewarded_fail", 0)]
    [InlineData("broken", false, "ad_rewarded_failed", "rewarded_start rewarded_end rewarded_fail", 0)]
    [InlineData("switched off", true, "ad_rewarded_succeed", "", 0)]
    public void Each_outcome_is_counted_and_reported(string outcome, bool isRewarded, string counter, string sent, int shown)
    {
        using var log = new LogCapture();
        if (outcome is "watched" or "skipped") kit.Adverts.Enqueue(new ShownAd(outcome == "watched", revenue));
        if (outcome == "broken") app.Provide<IAdvertising>(new BrokenAdvertising());
        else app.Provide<IAdvertising>(MakeAdvertising());
        if (outcome == "switched off") app.Execute(new SetBoolGamePropertyCommand(AdGameProperties.NoRewarded, true));

        var flow = app.App.FlowContext.InitiateFlow(new ShowRewardedAdFlow("chest"), default(bool));
        flow.TurnFrames();
        // One more frame, so that events published while the flow ran can reach their subscribers
        // before the lists are read.
        Frame.Turn(0.1);

        Assert.Equal(isRewarded, flow.Done());
        // Only the first word of each event, its name, is compared, together with the order.
        Assert.Equal(sent, string.Join(' ', events.All.Select(static one => one.Split(' ')[0])));
        Assert.Equal(1, app.Get<GamePropertiesModel>().Get((IntGamePropertyName)counter));
        Assert.Equal(shown, impressions.Count);
        // The music stops and returns once around an ad that was really shown; a failed or
        // switched off one must not touch it.
        Assert.Equal(shown == 1 ? ["off", "on"] : [], music.Changes);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void Who_offers_something_for_a_video_hears_whether_it_was_watched(bool isWatched, bool wasPaused)
    {
        kit.Adverts.Enqueue(new ShownAd(isWatched, revenue));
        app.Provide<IAdvertising>(MakeAdvertising());
        if (wasPaused) app.Execute(new PauseCommand());
        (bool IsWatched, float Speed, bool MayStartFlows)? heard = null;

        // The callback records the speed and the right to start flows at the moment it is called.
        // A player who had paused before must still find speed 0 there, and one who hadn't must
        // find 1.
        var flow = app.App.FlowContext.InitiateFlow(new ShowRewardedAdWithCallbackFlow(
            new RvAnalyticData("chest", "currency", "Money", false), result => heard = (result, TimeScale.Value, app.App.IsFlowExecutionAllowed())));
        flow.TurnFrames();
        // TimeScale is static, so the pause is lifted before the check, which could end the test.
        // The values in "heard" were taken earlier and don't change.
        app.Execute(new ResumeCommand());
        Assert.Equal((isWatched, wasPaused ? 0 : 1, true), heard);
    }

    [Theory]
    [InlineData(false, -1, "DISABLED", 0)]
    [InlineData(true, -1, "net", 1)]
    [InlineData(true, 29, "NOT_ELIGIBLE", 0)]
    [InlineData(true, 31, "net", 1)]
    public void Interstitials_are_switched_off_or_stay_away_from_those_who_have_paid(bool isEnabled, int minutesSincePurchase, string outcome, int shown)
    {
        // The cooldown of 30 is in minutes: 29 after a purchase is refused, 31 is not. Provide
        // these before MakeAdvertising, which takes Features from the app.
        app.Provide(new LookupCollection<FeatureDef>(
        [
            Feature("InterstitialsEnabled", isEnabled ? "1" : "0", ""), Feature("IapInterstitialCooldown", "1", "30"),
        ], static def => def.key));
        // An ad is waiting in each case, so a refusal can't come from an empty kit.
        kit.Adverts.Enqueue(new ShownAd(false, revenue));
        var advertising = MakeAdvertising();
        app.Provide<IAdvertising>(advertising);
        var model = app.Get<InterstitialAdModel>();
        AdResult? heard = null;
        advertising.OnInterstitialResult += result => heard = result;
        // The threshold is static and is asked by the monetization that MakeAdvertising builds.
        // With -1 it counts as reached, which leaves the decision to the feature and the purchase.
        InterstitialCooldownState.MarkNextInterstitialThreshold(-1);
        if (minutesSincePurchase > 0)
        {
            app.Get<PurchaseHandler>().HandleSuccessfulPurchase();
            Clock.UtcNow = Clock.UtcNow.AddMinutes(minutesSincePurchase);
        }

        var result = advertising.ShowInterstitial("menu").Done();
        Frame.Turn(0.1);

        Assert.Same(result, heard);
        // A result of a third type would fail the cast and so the test.
        Assert.Equal(outcome, result is AdCompleted completed ? completed.AdNetwork : ((AdNotAvailable)result).Message);
        Assert.Equal((shown, shown == 1), (impressions.Count, model.InterstitialShown));
    }

    [Fact]
    public void Readiness_follows_the_kit_and_the_developers_switch()
    {
        var advertising = MakeAdvertising();
        Frame.Turn(0.1);
        var seen = new List<bool>();
        // The first false in the expected list is the value at the time of subscribing; after that
        // only changes are added.
        Reaction.On(app.Lifetime, () => advertising.IsRewardedAvailable, seen.Add);

        kit.Adverts.Enqueue(new ShownAd(true, null));
        kit.ChangeReadiness(true, "default");
        Frame.Turn(0.1);
        kit.Adverts.Clear(); // the kit says nothing, but it is asked again
        // These 12 frames make 1.2 seconds, within which the service must ask the kit again by
        // itself.
        for (var i = 0; i < 12; i++) Frame.Turn(0.1);
        app.Execute(new SetBoolGamePropertyCommand(MaxSdkGameProperties.RewardedAlwaysAvailable, true));

        Assert.Equal([false, true, false, true], seen);
        Assert.True(advertising.IsRewardedAdReady("anywhere"));
    }

    /// <summary>
    /// A lone "|" holds no units and gives null; the loop then runs zero times, so the null is
    /// never used. In "one| |two" the blank entry takes a turn too. A unit that came twice would
    /// leave the set smaller than the count.
    /// </summary>
    [Theory]
    [InlineData("|", 0)]
    [InlineData("one", 1)]
    [InlineData("one| |two", 3)]
    public void Units_take_turns(string text, int count)
    {
        var units = MaxSdkRotatedAdUnitOverride.Read(text);
        var seen = new HashSet<string>();
        for (var i = 0; i < count; i++, units!.OnAdClosed()) seen.Add(units!.AdUnit);
        Assert.Equal((count, count > 0), (seen.Count, units is not null));
    }

    /// <summary>
    /// Builds the real service over the test kit, with World.Default as the place for its events,
    /// where the constructor listens for impressions.
    /// </summary>
    AdvertisingApplovinMaxSdk MakeAdvertising()
    {
        var monetization = new PylonMonetization(kit, InterstitialCooldownState.HasReachedInterstitialThreshold);
        monetization.Initialize();
        return new AdvertisingApplovinMaxSdk(
            app.Lifetime, app.Get<Features>(), app.Get<GamePropertiesModel>(), new MaxSdkAdConfiguration("", "rewarded", ""), World.Default, monetization);
    }

    /// <summary>
    /// Without platforms or variants only the default value can apply.
    /// </summary>
    static FeatureDef Feature(string key, string formula, string text) =>
        new() { key = key, defaults = new FeatureValueDef { formula = new FormulaBigDouble(formula), text = text }, platforms = [], variants = [] };

    /// <summary>
    /// Says that a rewarded ad is available, so the flow goes on to ask for it, then throws from
    /// the call itself instead of returning a failed task.
    /// </summary>
    sealed class BrokenAdvertising : IAdvertising
    {
        public bool IsInterstitialAvailable => false;

        public bool IsRewardedAvailable => true;

        public List<string> AdditionalRewardedToCache { get; } = [];

        public Action<AdResult>? OnInterstitialResult { get; set; }

        public Task<AdResult> ShowRewarded(string location) => throw new IOException("No picture");

        public Task<AdResult> ShowInterstitial(string location) => throw new IOException("No picture");

        public bool IsRewardedAdReady(string location) => true;

        public void CacheAdditionalRewarded(string adUnitId)
        {
        }

        public void CacheRewarded()
        {
        }

        public void CacheInterstitial()
        {
        }
    }
}
