namespace Grellix.Domain;

/// <summary>Reports all that comes and goes and is there now.</summary>
public sealed class LiveOpsAnalytics(IAnalytics analytics, GameData gameData, TimedEventsModel events)
{
    public void SendUserLiveOps()
    {
        Later("ContextualOffersModel"); // experience, sale and offers
        Later("RVBingesModel"); // the running one
        analytics.Send(new UserLiveOpsAnalyticsEvent(
            gameData.Purchases.Lookup.Count > 0, "", string.Join(", ", events.Values.Where(static one => one.IsActive).Select(static one => one.Key)), "", "", ""));
    }
}
