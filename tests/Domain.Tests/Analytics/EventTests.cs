/*
 * Pins down the names and arguments under which analytics events leave the game. The table of
 * events is sent through SentEvents, which turns each into one line of text; a mail's nested state
 * is read from its arguments instead. Another test sends events through two adapters into a test
 * kit and compares the kit's reports in order. The last one checks the reason that is derived from
 * how a perk was paid.
 */
using Grellix.Framework.Tests;

namespace Grellix.Domain.Tests;

public class EventTests
{
    /// <summary>
    /// The rows hold the edge cases. A balance is the old amount plus the change, 250 - 100 = 150,
    /// and 1E400 is cut to the largest long. A null text is sent as empty, but a missing
    /// achievement step leaves its argument out while step 0 keeps it. Reward level 0 goes out as
    /// 1. Five stars send the number 60, three stars the player's message.
    /// </summary>
    public static TheoryData<IAnalyticsEvent, string> Events => new()
    {
        { new TransactionEvent("id", "shop", -100, "Gem", 250, (int)CurrencyCategory.Quest, "why", null), "item_transacion transaction_id=id shop_name=shop currency_delta=-100 currency_balance=150 currency_name=Gem reason=why reason_extra=" },
        { new TransactionEvent("id", null, 5, "Gem", BigDouble.Parse("1E400"), (int)CurrencyCategory.Primary, null, null), "currency_transaction transaction_id=id shop_name= currency_delta=5 currency_balance=9223372036854775807 currency_name=Gem reason= reason_extra=" },
        { new UpgradeAnalyticsEvent("speed", 3, 0.5, 1234.5, 1), "upgrade upgrade_name=speed upgrade_level=3 value=1234.50 old_value=.50 rv_available=1" },
        { new StartFirstPhaseReactorAnalyticsEvent("big", true), "StartFirstPhaseReactor big=True" },
        { new UserLiveOpsAnalyticsEvent(true, "5-", "", "", "", ""), "userLiveOps payer=true experience=5- current_event= sale_name= special= rv_binge=" },
        { new LevelUpAnalyticsEvent(7, 95), "NewLvl 7=95" },
        { new AchievementDoneAnalyticsEvent("eater"), "achievement_done achievement=eater" },
        { new AchievementDoneAnalyticsEvent("eater", 0), "achievement_done achievement=eater achievement_step=0" },
        { new BoosterAnalyticsEvent("booster_popup", -1, false), "booster_popup room=-1 rv_available=0" },
        { new RateMessageEvent(5, 60, "no"), "UserReviews 5 stars=60" },
        { new RateMessageEvent(3, 60, "Too few tentacles"), "UserReviews 3 stars=Too few tentacles" },
        { new MailOpenedAnalyticsEvent("prize", "guid", 0), "mail_opened mail_name=prize MailGuid=guid" },
        { new TimedEventReward("winter", "first", 0), "event_reward event_name=winter event_reward_key=first event_reward_level=1" },
        { new MailBoxAnalyticsEvent("prize", "guid", "viewed"), "MailBox key=prize" },
    };

    [Theory]
    [MemberData(nameof(Events))]
    public void Events_have_the_form_that_the_back_ends_know(IAnalyticsEvent evt, string expected)
    {
        var sent = new SentEvents();
        sent.Analytics.Send(evt);
        // The same event goes out twice, so building its arguments must not use it up or change
        // it.
        sent.Analytics.Send(evt);
        Assert.Equal([expected, expected], sent.All);
    }

    [Fact]
    public void A_mail_nests_its_state()
    {
        // The state lies two levels below the only argument: the mail's key holds one inner
        // argument, and that one holds "viewed". The text form in the table shows just the outer
        // level.
        var key = Assert.Single(new MailBoxAnalyticsEvent("prize", "guid", "viewed").Args);
        Assert.Equal("viewed", Assert.Single(Assert.Single(key.InnerArgs!).InnerArgs!).Value);
    }

    [Fact]
    public void The_kit_hears_some_events_under_other_names_and_one_never()
    {
        // Captures the log from the start, because the refusal of a reserved name is checked there
        // at the end.
        using var log = new LogCapture();
        var kit = new TestPylonKit();
        var pylon = new PylonAnalytics(kit);
        var events = new Analytics();
        events.Hold(); // no other test's frame sends them
        // Both adapters must be registered before the events are flushed. Their order shows in the
        // reports: for the first event the line of this adapter precedes the attribution line of
        // the next.
        events.RegisterAdapter(new FirebaseNativeAdAchievementsAnalyticsAdapter(pylon, new PylonGameProgression(kit, pylon)));
        events.RegisterAdapter(new AdjustAdAchievementsAnalyticsAdapter(kit, new AdjustAdAchievementsConfiguration("hidden", "paid")));

        events.Send(new AdRevenueAchievedAnalyticsEvent("code", "0.5"));
        // Without a code there is no attribution line, only ad_revenue_1_usd.
        events.Send(new AdRevenueAchievedAnalyticsEvent(null, "1"));
        // Reaches the kit only as attribution, under the configured "paid", with the value written
        // as 0.10.
        events.Send(new AdRevenueAnalyticsEvent("unit", "REWARDED", "net", "", "", "", 0.1));
        events.Send(new UnitFirstCaughtAnalyticsEvent("hopper"));
        // The kit hears this as missionStarted with missionID=4, not as the NewLvl seen in the
        // table.
        events.Send(new LevelUpAnalyticsEvent(4, 10));
        // Sending was held above, so nothing is in the reports before this call.
        events.Flush();

        Assert.Equal(
        [
            "ad_revenue_0.5_usd currency=USD value=0.5", "attribution:code value=0.5 currency=USD", "ad_revenue_1_usd currency=USD value=1",
            "attribution:paid value=0.10 currency=USD", "UnitFirstCaught unit=hopper", "missionStarted online=1 isTutorial=False missionID=4",
        ], kit.Reports);
        Assert.Contains("reserved event name", Assert.Single(log.Messages));
    }

    /// <summary>
    /// For "rv" a watched video wins over a replacement, a replacement gives gems, and neither
    /// gives reward. "crystal" means gems even without a replacement, and a null payment gives
    /// reward whatever the flags say.
    /// </summary>
    [Theory]
    [InlineData("free", false, false, "level_up_perk_free")]
    [InlineData("rv", true, true, "level_up_perk_RV")]
    [InlineData("rv", false, true, "level_up_perk_gems")]
    [InlineData("rv", false, false, "level_up_perk_reward")]
    [InlineData("crystal", false, false, "level_up_perk_gems")]
    [InlineData(null, true, true, "level_up_perk_reward")]
    public void A_perk_says_what_it_was_paid_with(string? payment, bool isWatched, bool isReplaced, string reason) =>
        Assert.Equal(reason, LevelUpAnalyticsEvent.GetSlotCurrencyRewardReason(payment, isWatched, isReplaced));
}
