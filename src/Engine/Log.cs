/*
 * Hands log entries to listeners on the thread that writes. The array of listeners is never
 * changed in place: Listen and Dispose build a new one under the gate and swap it in, so Write can
 * go through it without a lock. The public writing methods all end in Write, which drops what is
 * below Level.
 */
using System.Runtime.CompilerServices;

namespace Grellix.Engine;

/// <summary>
/// From least to most severe; the order matters, as levels are compared by their numbers.
/// </summary>
public enum LogLevel
{
    Information,
    Warning,
    Error,
}

public readonly record struct LogEntry(LogLevel Level, string Message, Exception? Exception);

/// <summary>The program's log. Any thread may write; listeners are called on the writer's thread.</summary>
public static class Log
{
    /// <summary>
    /// Volatile, as Write reads it outside the gate and should see the newest array.
    /// </summary>
    static volatile Action<LogEntry>[] listeners = [];
    static readonly Lock gate = new();

    /// <summary>Entries below this level are dropped before their text is built.</summary>
    public static LogLevel Level { get; set; } = LogLevel.Information;

    public static bool IsInformationLogged => Level <= LogLevel.Information;

    public static IDisposable Listen(Action<LogEntry> listener)
    {
        // Without the gate, two threads could copy the same old array and one listener would be
        // lost.
        lock (gate) listeners = [.. listeners, listener];
        return new Listening(listener);
    }

    /// <summary>Writes all entries to the console, errors with their traces.</summary>
    public static IDisposable ToConsole() => Listen(static entry =>
        Console.Error.WriteLine(entry.Exception is { } exception ? $"{entry.Level}: {entry.Message}\n{exception}" : $"{entry.Level}: {entry.Message}"));

    public static void Information(string message) => Write(LogLevel.Information, message, null);

    /// <summary>
    /// The compiler chooses this overload for an interpolated string that isn't constant, and the
    /// one above for a plain string.
    /// </summary>
    public static void Information(ref InformationText text)
    {
        if (text.Enabled) Write(LogLevel.Information, text.ToString(), null);
    }

    public static void Warning(string message) => Write(LogLevel.Warning, message, null);

    public static void Error(string message) => Write(LogLevel.Error, message, null);

    public static void Exception(Exception exception, string? context = null) =>
        Write(LogLevel.Error, context is null ? exception.Message : $"{context}: {exception.Message}", exception);

    static void Write(LogLevel level, string message, Exception? exception)
    {
        if (level < Level) return;

        var entry = new LogEntry(level, message, exception);
        // The array is read once, so a listener removed meanwhile may still get this entry.
        foreach (var listener in listeners)
        {
            try
            {
                listener(entry);
            }
            catch (Exception failure)
            {
                // Straight to the console: through the log it would reach the failing listener
                // again, perhaps without end.
                Console.Error.WriteLine($"A log listener failed: {failure}");
            }
        }
    }

    sealed class Listening(Action<LogEntry> listener) : IDisposable
    {
        public void Dispose()
        {
            // Compared by reference, since == would also match another delegate with the same
            // target and method.
            lock (gate) listeners = [.. listeners.Where(other => !ReferenceEquals(other, listener))];
        }
    }

    /// <summary>Builds the text of an information line only when somebody will read it.</summary>
    [InterpolatedStringHandler]
    public ref struct InformationText
    {
        DefaultInterpolatedStringHandler text;

        public bool Enabled { get; }

        /// <summary>
        /// When enabled comes out false, the caller skips the appending calls, and the expressions
        /// in the braces are never evaluated. They must not do anything that the program relies on.
        /// </summary>
        public InformationText(int literalLength, int formattedCount, out bool enabled)
        {
            Enabled = enabled = IsInformationLogged;
            text = enabled ? new DefaultInterpolatedStringHandler(literalLength, formattedCount) : default;
        }

        public void AppendLiteral(string value) => text.AppendLiteral(value);

        public void AppendFormatted<T>(T value) => text.AppendFormatted(value);

        public void AppendFormatted<T>(T value, string? format) => text.AppendFormatted(value, format);

        /// <summary>
        /// Also gives back the handler's buffer, so the text can be had only once.
        /// </summary>
        public override string ToString() => text.ToStringAndClear();
    }
}
