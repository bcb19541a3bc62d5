namespace Grellix.Domain;

/// <summary>Turns the time since the last spawn into new units.</summary>
static class SpawnTimer
{
    /// <summary>At most as many units as there are free places. What had passed of the next interval is kept, to the second.</summary>
    public static int Elapse(string place, UdValue<GameTime> lastSpawnTime, GameTime now, float interval, int freePlaces)
    {
        var elapsed = (now - lastSpawnTime.Value).TotalSeconds;
        var count = Limit((int)(elapsed / interval), freePlaces);
        if (count == 0 && elapsed >= 0) Log.Error($"No units to respawn: {place}"); // otherwise the clock was put back
        var rest = Math.Clamp(elapsed - interval * count, 0, interval);
        lastSpawnTime.Value = now.RemoveSeconds((int)rest);
        return count;
    }

    /// <summary>Between nothing and the most there can be. That may be less than nothing.</summary>
    public static int Limit(int count, int most) => Math.Max(0, Math.Min(count, most));
}
