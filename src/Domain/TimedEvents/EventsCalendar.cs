namespace Grellix.Domain;

/// <summary>Says when events come again, if the remote configuration doesn't.</summary>
public sealed class EventsCalendar(Lifetime lifetime, LookupCollection<TimedEventDateDef> dates, ITimeService time)
{
    /// <summary>In whole minutes: what changes in each frame would be worked out in each frame, with all that is said of it.</summary>
    readonly Computed<GameTime> now = new(lifetime, () => time.Now.Add(-TimeSpan.FromTicks(time.Now.ToDateTime().Ticks % TimeSpan.TicksPerMinute)));

    /// <summary>
    /// The first date whose time isn't over and that lies at least half a period after the last begin, so nobody meets an event twice in a row.
    /// A last begin in the future doesn't count: the clock was put back.
    /// </summary>
    public GameTime? FindNextDate(TimedEventModel timedEvent) => FindNextDate(timedEvent, timedEvent.Data.LastStartedDate.Value, time.Now);

    /// <summary>
    /// Skies in the order in which they will come, each when the one before is over, and their begins. If several may begin, it is the one that was open longest ago.
    /// A rocket that flies farther meanwhile changes it.
    /// </summary>
    public IEnumerable<(TimedEventModel Sky, GameTime Begin)> ForeseeSkies(TimedEventsModel events)
    {
        var skies = events.ByRank.FindAll(static one => one.Type == TimedEventType.GalaxySkirmora && one.IsEnabled);
        var foreseen = new Dictionary<TimedEventModel, GameTime>();
        var end = skies.Find(static one => one.IsActive)?.FinishDate ?? now.Value;
        while (true)
        {
            var next = skies.Select(sky => (Sky: sky, Begin: FindBegin(sky))).Where(static one => one.Begin is not null).DefaultIfEmpty().MinBy(one => (one.Begin, one.Sky is null ? default : LastBegin(one.Sky)));
            if (next.Begin is not { } begin) yield break;
            yield return (next.Sky, begin);
            foreseen[next.Sky] = begin;
            end = begin.Add(next.Sky.Length);
        }

        GameTime LastBegin(TimedEventModel sky) => foreseen.TryGetValue(sky, out var begin) ? begin : sky.Data.LastStartedDate.Value;

        GameTime? FindBegin(TimedEventModel sky)
        {
            if (!sky.HasRun && !foreseen.ContainsKey(sky)) return end;
            var date = sky is { IsActive: false, StartsInFuture: true } && !foreseen.ContainsKey(sky) ? sky.StartDate
                : FindNextDate(sky, LastBegin(sky), end);
            return date < end ? end : date;
        }
    }

    GameTime? FindNextDate(TimedEventModel timedEvent, GameTime lastBegin, GameTime now)
    {
        if (!dates.TryGet(timedEvent.Key, out var row)) return null;
        var (period, earliest) = (TimeSpan.FromDays(row.everyDays), now.Add(-timedEvent.Length));
        if (lastBegin <= now && lastBegin.Add(period / 2) is var rested && rested > earliest) earliest = rested;
        return row.date.Add((Math.Floor((earliest - row.date) / period) + 1) * period);
    }
}
