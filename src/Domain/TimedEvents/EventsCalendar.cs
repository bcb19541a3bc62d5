namespace Grellix.Domain;

/// <summary>Says when events come again, if the remote configuration doesn't.</summary>
public sealed class EventsCalendar(LookupCollection<TimedEventDateDef> dates, ITimeService time)
{
    /// <summary>
    /// The first date whose time isn't over and that lies at least half a period after the last begin, so nobody meets an event twice in a row.
    /// A last begin in the future doesn't count: the clock was put back.
    /// </summary>
    public GameTime? FindNextDate(TimedEventModel timedEvent)
    {
        if (!dates.TryGet(timedEvent.Key, out var row)) return null;
        var (period, lastBegin) = (TimeSpan.FromDays(row.everyDays), timedEvent.Data.LastStartedDate.Value);
        var earliest = time.Now.Add(-timedEvent.Length);
        if (!time.InFuture(lastBegin) && lastBegin.Add(period / 2) is var rested && rested > earliest) earliest = rested;
        return row.date.Add((Math.Floor((earliest - row.date) / period) + 1) * period);
    }
}
