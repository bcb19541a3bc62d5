/*
 * Keeps the player's advertising totals up to date and sends analytics from them. Wake collects
 * the milestones that weren't sent yet; Update checks these, then counts new impressions, then
 * reports paid revenue. Totals and sent marks are changed by commands, while the system itself
 * holds only the list of waiting milestones.
 */
namespace Grellix.Domain;

/// <summary>Adds up what adverts earn, reports each one, and each milestone once in the player's life.</summary>
public sealed class AdAchievementSystem(
    World world, UdUserStatsRepo userStats, UdPlaytimeRepo playtime, IAnalytics analytics, AdAchievementsModel achievements, ITimeService time, GamePropertiesModel properties)
    : GameSystem
{
    readonly EventStream<AdImpressionEvent> impressions = world.Events<AdImpressionEvent>();
    readonly EventStream<RevenuePaidEvent> revenues = world.Events<RevenuePaidEvent>();
    /// <summary>
    /// Only milestones not yet sent, so that Update has nothing to check once all are done.
    /// </summary>
    readonly List<AdAchievementModel> waiting = [];
    LifetimeController following = new();

    /// <summary>What a thousand adverts earn.</summary>
    double Ecpm => userStats.ImpressionCount.Value is var count and > 0 ? userStats.Revenue.Value / count * 1000 : 0;

    /// <summary>
    /// Needs a new controller each time, because Dispose ends the old one.
    /// </summary>
    public override void Wake()
    {
        following = new LifetimeController();
        achievements.ProcessEach(following.Lifetime, Follow);
        analytics.Send(new EcpmProfileAnalyticsEvent(Ecpm));
    }

    public override void Update(float dt)
    {
        if (waiting.Count > 0) CheckMilestones();
        // All impressions are counted before any revenue is reported, so that Report reads totals
        // that include them. Milestones were checked above, so these adverts count for them from
        // the next update on.
        foreach (var impression in impressions) world.Execute(new AddImpressionDataCommand(impression));
        foreach (var revenue in revenues) Report(revenue);
    }

    public override void Dispose()
    {
        following.End();
        waiting.Clear();
    }

    void Follow(AdAchievementModel achievement)
    {
        if (!achievement.WasSent) waiting.Add(achievement);
    }

    void CheckMilestones()
    {
        for (var i = 0; i < waiting.Count; i++)
        {
            if (!IsReached(waiting[i].Def)) continue;
            var achievement = waiting[i];
            // The step back makes up for the removal: if the second of three goes at i = 1, the
            // third moves to 1 and is checked next.
            waiting.RemoveAt(i--);
            analytics.Send(EventOf(achievement.Def));
            world.Execute(new AdAchievementSendCommand(achievement.Key));
        }
    }

    /// <summary>
    /// All conditions must hold, and the defaults of a definition let each one pass. The earnings
    /// per thousand aren't asked for while no advert is counted. Once timeFromStart has passed, the
    /// milestone can't be reached any more and just stays in the list.
    /// </summary>
    bool IsReached(AdAchievementDef def) =>
        userStats.ImpressionCount.Value >= def.impressions
        && userStats.Revenue.Value >= def.revenue
        && (def.ecpm <= 0 || userStats.ImpressionCount.Value == 0 || Ecpm >= def.ecpm)
        && playtime.Minutes.Value >= def.playTime
        && (time.Now - userStats.FirstOpenTime.Value).TotalSeconds <= def.timeFromStart;

    /// <summary>
    /// An unknown type throws before the milestone is marked as sent.
    /// </summary>
    static AdAchievementAnalyticsEventBase EventOf(AdAchievementDef def) => def.achievementType switch
    {
        AdAchievementType.Revenue => new AdRevenueAchievedAnalyticsEvent(def.adjustEventCode, def.parameterValue),
        AdAchievementType.Ecpm => new AdEcpmAchievedAnalyticsEvent(def.adjustEventCode, def.parameterValue),
        AdAchievementType.Impressions => new AdImpressionsAchievedAnalyticsEvent(def.adjustEventCode, def.parameterValue),
        AdAchievementType.Playtime => new AdPlayTimeAchievedAnalyticsEvent(def.adjustEventCode, def.parameterValue),
        AdAchievementType.RevenueFirstDay => new AdRevenueFirstDayAchievedAnalyticsEvent(def.adjustEventCode, def.parameterValue),
        AdAchievementType.ImpressionsFirstDay => new AdImpressionsFirstDayAchievedAnalyticsEvent(def.adjustEventCode, def.parameterValue),
        AdAchievementType.PlaytimeFirstDay => new AdPlayTimeFirstDayAchievedAnalyticsEvent(def.adjustEventCode, def.parameterValue),
        _ => throw new ArgumentOutOfRangeException(nameof(def), def.achievementType, "AchievementType"),
    };

    void Report(RevenuePaidEvent paid)
    {
        analytics.Send(new AdRevenueAnalyticsEvent(
            paid.AdUnitIdentifier, paid.AdFormat, paid.NetworkName, paid.NetworkPlacement, paid.Placement, paid.CreativeIdentifier, paid.Revenue));

        // Read once, so that both events carry the same numbers. With 4 adverts and 0.04 dollars
        // before, one of 0.02 gives 5, 0.06 and 0.06 / 5 * 1000 = 12.
        var (count, total, ecpm) = (userStats.ImpressionCount.Value, userStats.Revenue.Value, Ecpm);
        var hasSubscription = properties.Get(AppGameProperties.HasSubscription);
        analytics.Send(new AdProfileEvent(count, ecpm, hasSubscription));
        analytics.Send(new LocalImpressionAnalyticsEvent(hasSubscription, paid.Revenue, count, total, ecpm, ecpm));
    }
}
