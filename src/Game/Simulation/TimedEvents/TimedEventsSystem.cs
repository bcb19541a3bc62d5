/*
 * Walks the ranked events in turns, a few in each frame, and sends each down one of two paths. An
 * active one goes to LookAfter, which ends it or calls for its popup; one that can be started goes
 * through MayBeginBesideOthers, which compares it with the active events. Beginning and ending go
 * out as commands, while the popup flags are set directly on the model. Wake must run first, as it
 * counts the contextual events that can hold back the others.
 */
namespace Grellix.Game;

/// <summary>Begins and ends the events.</summary>
/// <remarks>At most one with stages and one with planets run. A contextual one waits until no feast runs, and beside it only skies begin.</remarks>
public sealed class TimedEventsSystem(World world, TimedEventsModel events, MultiprogressEventProgressesModel progresses, GameData gameData, Features features, ITimeService time) : GameSystem
{
    /// <summary>Looked after in each frame.</summary>
    const int timedEventsPerFrame = 10;

    int currentTimedEventIndex, today, contextualEvents;

    public override void Wake()
    {
        (currentTimedEventIndex, today) = (0, -1);
        contextualEvents = events.Values.Count(static one => one is { IsContextualEvent: true, IsEnabled: true });
    }

    public override void Update(float dt)
    {
        if (time.TotalDays(time.Now) is var day && day != today)
        {
            today = day;
            world.Execute(new TimedEventsFetchRemoteStatsDatesCommand());
        }

        var ranked = events.ByRank;
        // The smaller count keeps a short list from being handled twice in one frame. Of 25 events
        // the first frame takes 0 to 9, the second 10 to 19, the third 20 to 24 and then 0 to 4.
        for (var i = Math.Min(timedEventsPerFrame, ranked.Count); i > 0; i--)
        {
            if (currentTimedEventIndex >= ranked.Count) currentTimedEventIndex = 0;
            Handle(ranked[currentTimedEventIndex++]);
        }
    }

    /// <summary>Ends a run. The calendar then knows when the next one begins.</summary>
    public void Finish(TimedEventModel timedEvent)
    {
        world.Execute(new FinishEventCommand(timedEvent.Key));
        world.Execute(new TimedEventsFetchRemoteStatsDatesCommand());
    }

    void Handle(TimedEventModel timedEvent)
    {
        if (timedEvent.IsActive) LookAfter(timedEvent);
        else if (timedEvent.CanBeStarted && MayBeginBesideOthers(timedEvent)) world.Execute(new StartEventCommand(timedEvent.Key));
    }

    /// <summary>Of several skies the one begins that was open longest ago, whichever was looked after last.</summary>
    bool MayBeginBesideOthers(TimedEventModel timedEvent)
    {
        var isSky = timedEvent.Type == TimedEventType.GalaxySkirmora;
        foreach (var other in events.Values)
        {
            if (!other.IsActive) continue;
            if (other.Type == timedEvent.Type && timedEvent.Type != TimedEventType.Normal) return false;
            // Skies pass this line. For the rest, a running contextual event blocks whatever wants
            // to begin, and a contextual candidate is blocked by whatever runs except a sky.
            if (!isSky && (other.IsContextualEvent || timedEvent.IsContextualEvent && other.Type != TimedEventType.GalaxySkirmora)) return false;
        }

        if (isSky && events.NextSky != timedEvent) return false;
        // With 3 enabled contextual events counted at Wake and 2 completed, ordinary events still
        // wait; from 3 on, or with the toggle off, this line lets them through.
        if (!isSky && !timedEvent.IsContextualEvent && gameData.ContextualEventsCompletedCount.Value < contextualEvents && features.IsEnabled(FeatureToggles.ContextualEventChain)) return false;
        return timedEvent.Type != TimedEventType.Multiprogress || timedEvent.OpenSegment is not null;
    }

    void LookAfter(TimedEventModel timedEvent)
    {
        if (!timedEvent.HasFixedDate && timedEvent.StartsInFuture) world.Execute(new MendEventBeginCommand(timedEvent.Key));
        switch (timedEvent.Type)
        {
            case TimedEventType.Normal when timedEvent.Expired:
                Finish(timedEvent);
                break;
            case TimedEventType.GalaxySkirmora when timedEvent.Expired && !gameData.IsPlayingGalaxySkirmora:
                Finish(timedEvent);
                CallUp(timedEvent);
                break;
            // It ends when he completes it on its page.
            case TimedEventType.Multiprogress when timedEvent.Expired && !timedEvent.PopupTriggeredAtEnd:
                // An expired event with stages isn't finished here, so the flag keeps later frames
                // from calling for the popup again.
                timedEvent.PopupTriggeredAtEnd = true;
                CallUp(timedEvent);
                break;
            case TimedEventType.Multiprogress when !timedEvent.PopupTriggeredOnce && progresses.IsComplete(timedEvent):
                CallUp(timedEvent);
                break;
        }
    }

    void CallUp(TimedEventModel timedEvent)
    {
        (timedEvent.ShouldPopUp, timedEvent.PopupTriggeredOnce) = (true, true);
        world.RequestAppUpdateFlow();
    }
}
