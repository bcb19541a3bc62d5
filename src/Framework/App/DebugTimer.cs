/*
 * Adds up the running stretches between pauses and logs the total in milliseconds on Dispose.
 */
using System.Diagnostics;

namespace Grellix.Framework;

/// <summary>Measures a named step and tells the log how long it took.</summary>
public struct DebugTimer : IDisposable
{
    readonly string category;
    string? name;
    /// <summary>
    /// Zero while paused: then only the time in before counts.
    /// </summary>
    long runningSince;
    TimeSpan before;

    DebugTimer(string category, string name)
    {
        this.category = category;
        this.name = name;
        runningSince = Stopwatch.GetTimestamp();
    }

    public static DebugTimer Create(string category, string name) => new(category, name);

    public readonly TimeSpan Elapsed => runningSince == 0 ? before : before + Stopwatch.GetElapsedTime(runningSince);

    /// <summary>
    /// Elapsed is read before either field changes, so the current stretch is still counted.
    /// </summary>
    public void Pause() => (before, runningSince) = (Elapsed, 0);

    public void Resume()
    {
        if (name is not null && runningSince == 0) runningSince = Stopwatch.GetTimestamp();
    }

    public void Dispose()
    {
        if (name is null) return;
        Log.Information($"[DT] {category}/{name} done in {(long)Elapsed.TotalMilliseconds} ms");
        // Clears the name, so another Dispose logs nothing and Resume can't restart it.
        this = default;
    }
}
