/*
 * Checks what Analytics does between Send and the back ends: order and thread of delivery, global
 * arguments, incomplete events and nested arguments. BackEnd stands at the receiving end and
 * collects what arrives. Delivery happens on Frame.Turn or Flush, so the tests call one of them
 * before they look at the events. LogCapture holds the messages of problems that are logged
 * instead of thrown.
 */
namespace Grellix.Framework.Tests;

public class AnalyticsTests
{
    [Fact]
    public void Events_of_all_threads_arrive_in_their_order_though_a_back_end_fails() => OwnThread.Run(() =>
    {
        var main = Environment.CurrentManagedThreadId;
        var analytics = new Analytics();
        var received = new BackEnd(_ => Assert.Equal(main, Environment.CurrentManagedThreadId));
        // Registered before the collecting one, so its exception would cost the second back end
        // its events if it weren't contained.
        analytics.RegisterAdapter(new BackEnd(_ => throw new ArithmeticException()));
        analytics.RegisterAdapter(received);

        var threads = Enumerable.Range(0, 4).Select(thread => new Thread(() =>
        {
            for (var i = 0; i < 10_000; i++) analytics.Send("tick", new AnalyticsArg("thread", thread), new AnalyticsArg("number", i));
        })).ToArray();
        foreach (var thread in threads) thread.Start();
        // Frames turn while the threads are still sending, so delivery and sending overlap. The
        // turn after the joins brings whatever was left.
        for (var i = 0; i < 100; i++) Frame.Turn(0.01);
        foreach (var thread in threads) thread.Join();
        Frame.Turn(0.01);

        Assert.Equal(40_000, received.Events.Count);
        // GroupBy keeps the order of arrival, so each group shows one thread's numbers. The order
        // between threads is left open.
        foreach (var thread in received.Events.GroupBy(evt => evt.Args.First().IntValue))
            Assert.Equal(Enumerable.Range(0, 10_000), thread.Select(evt => evt.Args.Last().IntValue));
    });

    [Fact]
    public void Global_arguments_join_each_event_once_and_give_way_to_its_own()
    {
        using var errors = new LogCapture();
        var analytics = new Analytics();
        var received = new BackEnd();
        analytics.RegisterAdapter(received);
        analytics.RegisterGlobalArgument(() => throw new ArithmeticException());
        analytics.RegisterGlobalArgument(() => new AnalyticsArg("level", 3));
        analytics.RegisterGlobalArgument(() => new AnalyticsArg("place", "cave"));
        var evt = new AnalyticsUntypedEvent("sold", new AnalyticsArgCollection().Add("place", "port"));

        // The same event object is sent twice, to show that the global arguments of the first
        // sending don't pile up on the second.
        analytics.Send(evt);
        analytics.Send(evt);
        analytics.Flush();

        Assert.Equal(2, received.Events.Count);
        Assert.All(received.Events, sent =>
        {
            Assert.Equal(new Dictionary<string, string> { ["place"] = "port", ["level"] = "3" }, sent.Args.GetConverted());
            // GlobalArgs lists "place" too, although the event's own "port" wins over "cave" in
            // Args.
            Assert.Equal(["level", "place"], sent.GlobalArgs.Select(arg => arg.Key));
        });
        // Two events were sent, but the failing argument is logged once, and it doesn't keep the
        // other global arguments away.
        Assert.Single(errors.Messages);
    }

    [Fact]
    public void Incomplete_events_are_dropped_and_named()
    {
        using var errors = new LogCapture();
        var analytics = new Analytics();
        var received = new BackEnd();
        analytics.RegisterAdapter(received);

        analytics.Send("");
        analytics.Send("sold", default(AnalyticsArg));
        // Missing arguments throw at the caller, while an empty name or a missing key is only
        // logged and the event dropped.
        Assert.Equal("BakedAnalyticsEvent.Args is null", Assert.Throws<ArgumentException>(() => analytics.Send(new AnalyticsUntypedEvent("sold", null!))).Message);
        analytics.Flush();

        Assert.Empty(received.Events);
        Assert.Equal(["BakedAnalyticsEvent.Name is null or empty", "BakedAnalyticsEvent.Args[N].key is null"], errors.Messages);
    }

    [Fact]
    public void Nested_arguments_are_walked_in_depth_and_turned_into_dictionaries()
    {
        using var errors = new LogCapture();
        var inner = new AnalyticsArg("G", "beta") { new("S", "gamma") };
        var arg = new AnalyticsArg("K", "alpha") { inner };
        var twice = new AnalyticsArg("T", true) { new("X", 1), new("X", 2L), new("Y", false) };
        var evt = new BakedAnalyticsEvent("e", new AnalyticsArgCollection([arg, twice]), null!);

        Assert.Equal(["K", "G", "S", "T", "X", "X", "Y"], evt.EnumerateArgs().Select(each => each.Key));
        // An argument with children uses its value as the key. The lone leaf S gives just its
        // value, so K and G with their children become alpha: beta: gamma.
        Assert.Equivalent(new Dictionary<string, object> { ["alpha"] = new Dictionary<string, object> { ["beta"] = "gamma" } }, AnalyticsExtensions.BuildArg("e", arg));
        // With several children their keys are kept. The second X replaces the first and is
        // logged, and false becomes "no" as a value while true becomes "true" as a key.
        Assert.Equivalent(new Dictionary<string, object> { ["true"] = new Dictionary<string, object> { ["X"] = 2L, ["Y"] = "no" } }, AnalyticsExtensions.BuildArg("e", twice));
        Assert.Equal(["Analytics: Duplicate arg X for e"], errors.Messages);
    }

    sealed class BackEnd(Action<BakedAnalyticsEvent>? onSend = null) : IAnalyticsAdapter
    {
        public List<BakedAnalyticsEvent> Events { get; } = [];

        public string Name => "Test";

        public void Send(BakedAnalyticsEvent evt)
        {
            // Runs before the event is stored, so a check that fails on the wrong thread also
            // leaves the event out of the final count.
            onSend?.Invoke(evt);
            Events.Add(evt);
        }

        public void Flush()
        {
        }
    }
}
