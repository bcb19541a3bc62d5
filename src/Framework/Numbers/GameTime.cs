using System.Globalization;

namespace Grellix.Framework;

/// <summary>A moment on the wall clock. The default value means "never".</summary>
public readonly struct GameTime(DateTime time) : IEquatable<GameTime>, IComparable<GameTime>
{
    readonly DateTime time = time;

    public GameTime Date => new(time.Date);

    /// <summary>A time that doesn't say where it holds is universal time.</summary>
    public DateTime ToDateTime() => time.Kind == DateTimeKind.Unspecified ? DateTime.SpecifyKind(time, DateTimeKind.Utc) : time;

    public GameTime Add(TimeSpan span) => new(time.Add(span));

    /// <summary>Moves by whole milliseconds.</summary>
    public GameTime AddSeconds(float seconds) => Add(ToSpan(seconds));

    public GameTime RemoveSeconds(float seconds) => Add(-ToSpan(seconds));

    static TimeSpan ToSpan(float seconds) => TimeSpan.FromMilliseconds(Math.Round(seconds * 1000.0, MidpointRounding.AwayFromZero));

    public static TimeSpan operator -(GameTime a, GameTime b) => a.time - b.time;

    public static bool operator <(GameTime a, GameTime b) => a.time < b.time;

    public static bool operator >(GameTime a, GameTime b) => a.time > b.time;

    public static bool operator <=(GameTime a, GameTime b) => a.time <= b.time;

    public static bool operator >=(GameTime a, GameTime b) => a.time >= b.time;

    public static bool operator ==(GameTime a, GameTime b) => a.time == b.time;

    public static bool operator !=(GameTime a, GameTime b) => a.time != b.time;

    public bool Equals(GameTime other) => time == other.time;

    public override bool Equals(object? obj) => obj is GameTime other && Equals(other);

    public int CompareTo(GameTime other) => time.CompareTo(other.time);

    public override int GetHashCode() => time.GetHashCode();

    /// <summary>Saved games use this text as a key, so it is the same on every machine: "01/31/2024 12:30:05".</summary>
    public override string ToString() => time.ToString(CultureInfo.InvariantCulture);

    /// <summary>Reads a time as the configuration writes it: "2024-01-31 12:30".</summary>
    public static bool TryParse(string? text, out GameTime result)
    {
        var isTime = DateTime.TryParseExact(text, "yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture,
            DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var time);
        result = isTime ? new GameTime(time) : default;
        return isTime;
    }
}
