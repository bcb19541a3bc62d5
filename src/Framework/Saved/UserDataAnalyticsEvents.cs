/*
 * Turns a saved game that can't be read or written into an analytics event with named text
 * arguments.
 */
namespace Grellix.Framework;

/// <summary>A saved game was damaged. Back ends take short texts only, so the error comes in pieces.</summary>
public sealed class FailedToLoadUserDataAnalyticsEvent(string source, Exception exception) : IAnalyticsEvent
{
    public string Source { get; } = source;

    public Exception Exception { get; } = exception;

    public string Name => "user_data_load_failed";

    public AnalyticsArgCollection Args
    {
        get
        {
            // At most 10 pieces of 100 characters are sent and the rest is cut: 250 characters
            // give exception0 and exception1 in full and the last 50 in exception2.
            var pieces = Exception.ToString().Chunk(100).Take(10).Select((piece, i) => new AnalyticsArg($"exception{i}", new string(piece)));
            return new AnalyticsArgCollection([.. pieces, new AnalyticsArg("source", Source), new AnalyticsArg("error", Exception.Message)]);
        }
    }
}

public sealed class FailedToSaveUserDataAnalyticsEvent(string error) : IAnalyticsEvent
{
    public string Error { get; } = error;

    public string Name => "user_data_save_failed";

    public AnalyticsArgCollection Args => new([new AnalyticsArg("error", Error)]);
}
