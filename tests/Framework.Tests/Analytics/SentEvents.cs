/*
 * Records the events of its own Analytics as text, for tests that compare what was sent.
 */
namespace Grellix.Framework.Tests;

/// <summary>All events that reach a back end, as "name key=value key=value".</summary>
sealed class SentEvents : IAnalyticsAdapter
{
    readonly List<string> events = [];

    /// <summary>
    /// Property initializers run before this body, so Analytics exists already.
    /// </summary>
    public SentEvents() => Analytics.RegisterAdapter(this);

    public Analytics Analytics { get; } = new();

    public IReadOnlyList<string> All
    {
        get
        {
            // Delivers what is waiting first; the returned list is live and grows with later
            // events.
            Analytics.Flush();
            return events;
        }
    }

    string IAnalyticsAdapter.Name => "Test";

    void IAnalyticsAdapter.Send(BakedAnalyticsEvent evt) => events.Add($"{evt.Name} {string.Join(' ', evt.Args.Select(arg => $"{arg.Key}={arg.Value}"))}");

    void IAnalyticsAdapter.Flush()
    {
    }
}
