/*
 * Remembers the running event, its currency amount and its pass, and walks the stages of the
 * event's segment only in a frame where one of the three has changed, issuing a separate command
 * for each free or paid reward that MustFix selects.
 */
namespace Grellix.Game;

/// <summary>Fixes what the reached stages of an event pay, as soon as one is reached or the pass comes.</summary>
public sealed class MultiprogressRewardPendingToClaimSystem(World world, TimedEventsModel events, TimedEventProgressionsModel tracks, MultiprogressEventProgressesModel progresses) : GameSystem
{
    (TimedEventModel? Event, BigDouble Amount, bool HasPass) known;

    /// <summary>
    /// No running event equals the default, so the first one met after waking has its stages
    /// checked.
    /// </summary>
    public override void Wake() => known = default;

    public override void Update(float dt)
    {
        if (events.ActiveMultiprogress is not { } timedEvent || !tracks.TryGet(timedEvent.Progression, out var track)) return;
        var now = (timedEvent, track.TargetCurrencyAmount, track.BoughtMultiprogressPass);
        if (now == known) return;
        known = now;
        foreach (var stage in progresses.GetProgressBySegment(timedEvent.MultiprogressSegment))
        {
            if (stage.MustFix(free: true)) world.Execute(new PendingToClaimMultiprogressEventRewardCommand(timedEvent.Key, stage.Key, true));
            if (stage.MustFix(free: false)) world.Execute(new PendingToClaimMultiprogressEventRewardCommand(timedEvent.Key, stage.Key, false));
        }
    }
}
