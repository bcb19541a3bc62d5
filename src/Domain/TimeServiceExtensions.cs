namespace Grellix.Domain;

/// <summary>Time that has passed by the wall clock. Players may set that back, and then nothing may stand still for a year.</summary>
public static class TimeServiceExtensions
{
    /// <summary>A correction of the clock up to this long is no reason to end a wait.</summary>
    const double SmallCorrection = 60;

    /// <summary>Never negative.</summary>
    public static double SecondsSince(this ITimeService time, GameTime start) => Math.Max(0, (time.Now - start).TotalSeconds);

    /// <summary>What is left of a wait that began then. Never negative.</summary>
    public static double SecondsLeft(this ITimeService time, GameTime start, double length) => Math.Max(0, Limit(length - (time.Now - start).TotalSeconds, length));

    /// <summary>What is left of a wait that ends then. Negative when it is over.</summary>
    public static double SecondsUntil(this ITimeService time, GameTime end, double length) => Limit((end - time.Now).TotalSeconds, length);

    /// <summary>What lasts, such as a feast, can't have begun in the future: the clock was put back. So it begins anew, now, where a wait would be over.</summary>
    public static void MendBegin(this ITimeService time, UdValue<GameTime> begin)
    {
        if (begin.Value > time.Now) begin.Value = time.Now;
    }

    /// <summary>Counts a use within a window that opens with its first use.</summary>
    public static void CountUse(this ITimeService time, UdValue<int> uses, UdValue<GameTime> windowStart, double windowLength)
    {
        if (time.SecondsLeft(windowStart.Value, windowLength) == 0) uses.Value = 0;
        if (uses.Value == 0) windowStart.Value = time.Now;
        uses.Value++;
    }

    /// <summary>A wait is never longer than its whole length. One that would be began in the future, so it is over.</summary>
    static double Limit(double left, double length) => left > length + SmallCorrection ? -1 : Math.Min(left, length);
}
