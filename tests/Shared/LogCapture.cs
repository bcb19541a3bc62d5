namespace Grellix.Tests;

/// <summary>What this thread tells the log as warning or error while a test listens.</summary>
public sealed class LogCapture : IDisposable
{
    readonly int thread = Environment.CurrentManagedThreadId;
    readonly List<LogEntry> entries = [];
    readonly IDisposable listening;

    public LogCapture() => listening = Log.Listen(entry =>
    {
        if (entry.Level > LogLevel.Information && Environment.CurrentManagedThreadId == thread) entries.Add(entry);
    });

    public IEnumerable<string> Messages => entries.Select(entry => entry.Message);

    public void Dispose() => listening.Dispose();
}
