/*
 * Takes a snapshot of the running offers, sales, timed events and ad binges and sends it as one
 * event.
 */
namespace Grellix.Domain;

/// <summary>Reports all that comes and goes and is there now.</summary>
public sealed class LiveOpsAnalytics(IAnalytics analytics, GameData gameData, TimedEventsModel events, LookupCollection<ContextualOfferDef> offers)
{
    public void SendUserLiveOps()
    {
        var active = offers.Items.FindAll(offer => gameData.ContextualOffers.Lookup.TryGetValue(offer.key, out var saved) && saved.IsActive.Value);
        // Sales are excluded here and looked up separately among all active offers. Level ranges
        // and keys both come from this list, so they stand in the same order.
        var dated = active.FindAll(static offer => offer is { triggerPoint: TriggerCategory.DateTime, type: not ContextualOfferType.Sale });
        analytics.Send(new UserLiveOpsAnalyticsEvent(
            gameData.Purchases.Lookup.Count > 0,
            string.Join(", ", dated.Select(static offer => $"{offer.minLevel}-{offer.maxLevel}")),
            string.Join(", ", events.Values.Where(static one => one.IsActive).Select(static one => one.Key)),
            active.Find(static offer => offer.type == ContextualOfferType.Sale)?.key ?? "",
            string.Join(", ", dated.Select(static offer => offer.key)),
            gameData.RVBinges.Lookup.FirstOrDefault(static binge => binge.IsActive.Value)?.MyKey ?? ""));
    }
}
