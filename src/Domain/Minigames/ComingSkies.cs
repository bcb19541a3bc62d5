namespace Grellix.Domain;

/// <summary>Which skies come after the one that is open, that one, too, and in how many seconds.</summary>
public sealed class ComingSkies(Lifetime lifetime, Func<TimedEventModel?> open, TimedEventsModel events, EventsCalendar calendar)
{
    /// <summary>By then each has come again.</summary>
    const int Foreseen = 12;

    readonly Computed<List<(TimedEventModel Sky, GameTime Begin)>> coming = new(lifetime, () => [.. calendar.ForeseeSkies(events).Take(Foreseen).DistinctBy(static one => one.Sky)]);

    /// <summary>Nothing beyond the last.</summary>
    public (string Key, int Seconds) this[int index] => open() is { } now && index < coming.Value.Count && coming.Value[index] is var (sky, begin)
        ? (sky.Key, Math.Max(now.SecondsBeforeEnd, 0) + (int)(begin - now.FinishDate).TotalSeconds) : ("", 0);
}
