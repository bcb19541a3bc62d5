/*
 * Checks in which frame each kind of wait ends, and how waits behave when cancelled, shared,
 * failing or nested. A test starts an async method, moves time by hand with Frame.Turn and then
 * looks at what the method left in captured variables. Time passes by the length given to each
 * turn, so results are frame counts and not measured durations. LoggedErrors gathers the errors
 * that the cancellation test expects not to find.
 */
namespace Grellix.Engine.Tests;

public class WaitTests
{
    // Frames of 0.1 s. At half speed 0.3 scaled seconds take 6 of them, at a standstill they never end.
    public static readonly TheoryData<string, float, int> Waits = new()
    {
        { "next frame", 1, 1 },
        { "next frame", 0, 1 },
        { "3 frames", 0, 3 },
        { "no frames", 1, 0 },
        { "0.3 scaled", 1, 3 },
        { "0.3 scaled", 0.5f, 6 },
        { "0.3 scaled", 0, -1 },
        { "0 scaled", 1, 1 },
        { "0.3 unscaled", 0, 3 },
        { "0.3 real", 0, 3 },
        { "until frame 4", 0, 4 },
        { "until it holds already", 0, 0 },
        { "all", 1, 3 },
        { "first", 1, 2 },
    };

    [Theory]
    [MemberData(nameof(Waits))]
    public void A_wait_ends_in_its_frame(string kind, float speed, int frames) => OwnThread.Run(() =>
    {
        TimeScale.DeveloperFactor = speed;
        var start = Clock.FrameNumber;
        // Stays -1 when the wait is not over after the ten frames, as the row for 0.3 scaled
        // seconds at a standstill expects. An assertion that fails inside Play leaves it at -1
        // too, so the check below catches that for the other rows.
        var endedAfter = -1L;
        // Play runs at once up to its first unfinished await. A wait that is over when it is
        // called therefore notes 0 before any frame turns.
        Play().Forget();
        for (var i = 0; i < 10; i++) Frame.Turn(0.1);
        Assert.Equal(frames, endedAfter);

        async Task Play()
        {
            await Start();
            endedAfter = Clock.FrameNumber - start;
        }

        async ValueTask Start()
        {
            switch (kind)
            {
                case "next frame": await Wait.NextFrame(); break;
                case "3 frames": await Wait.Frames(3); break;
                case "no frames": await Wait.Frames(0); break;
                case "0.3 scaled": await Wait.Seconds(0.3f); break;
                case "0 scaled": await Wait.Seconds(0); break;
                case "0.3 unscaled": await Wait.UnscaledSeconds(0.3f); break;
                case "0.3 real": await Wait.RealSeconds(0.3f); break;
                case "until frame 4": await Wait.Until(() => Clock.FrameNumber >= start + 4); break;
                case "until it holds already": await Wait.Until(() => true); break;
                case "all": await Wait.All(Wait.Seconds(0.3f), Wait.Frames(2)); break;
                // Two frames are over before 0.3 s, which take three, so First gives 1, the index
                // of the second wait. All, with the same two waits, ends with the slower one.
                case "first": Assert.Equal(1, await Wait.First(Wait.Seconds(0.3f), Wait.Frames(2))); break;
                default: throw new ArgumentException(kind);
            }
        }
    });

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_cancelled_wait_ends_quietly(bool isCancelledBefore) => OwnThread.Run(() =>
    {
        using var errors = new LoggedErrors();
        using var source = new CancellationTokenSource();
        // Scaled time stands still, so the wait of one second can't run out and only the token can
        // end it.
        TimeScale.Pause("test");
        if (isCancelledBefore) source.Cancel();
        var wentOn = false;
        var task = Play();
        task.Forget();
        Frame.Turn(0.1);
        source.Cancel();
        Frame.Turn(0.1);

        Assert.True(task.IsCanceled);
        Assert.False(wentOn);
        Assert.Empty(errors.All);

        async Task Play()
        {
            await Wait.Seconds(1, source.Token);
            wentOn = true;
        }
    });

    [Fact]
    public void Who_waits_for_the_same_thing_gets_it_in_turn() => OwnThread.Run(() =>
    {
        var isFree = false;
        var taken = new List<int>();
        // Nothing is free yet, so each Take stops at its condition, and they queue up as 0, 1, 2.
        for (var i = 0; i < 3; i++) Take(i).Forget();
        isFree = true;
        Frame.Turn(0.1);
        Assert.Equal([0], taken);
        isFree = true;
        Frame.Turn(0.1);
        Assert.Equal([0, 1], taken);

        async Task Take(int number)
        {
            await Wait.Until(() => isFree);
            // This has to happen before the next waiter's condition is asked. If the conditions
            // were asked together first, one free turn would let several in.
            isFree = false;
            taken.Add(number);
        }
    });

    [Fact]
    public void A_failing_condition_fails_the_one_who_waits() => OwnThread.Run(() =>
    {
        // The first ask, made by the call itself, gives false and leaves the wait pending. The
        // second, in the turned frame, throws.
        var asked = 0;
        var task = Play();
        Frame.Turn(0.1);
        Assert.Equal("no", Assert.Throws<InvalidOperationException>(() => task.GetAwaiter().GetResult()).Message);

        async Task Play() => await Wait.Until(() => asked++ > 0 ? throw new InvalidOperationException("no") : false);
    });

    /// <summary>Most tests never take their thread. Nested tasks must go on there all the same, and in the same frame.</summary>
    [Fact]
    public void Nested_tasks_stay_on_a_thread_that_only_turns_frames()
    {
        var (thread, ended) = (Environment.CurrentManagedThreadId, 0);
        Outer().Forget();
        // When the first Inner ends, Middle must start the second one within the same turn. If it
        // went on a frame later, two frames would not be enough and ended would still be 0.
        Frame.Turn(0.1);
        Frame.Turn(0.1);
        Assert.Equal(thread, ended);

        async Task Outer()
        {
            await Middle();
            ended = Environment.CurrentManagedThreadId;
        }

        async Task Middle()
        {
            await Inner();
            await Inner();
        }

        async Task Inner() => await Wait.NextFrame();
    }
}

/// <summary>Errors logged on this thread.</summary>
sealed class LoggedErrors : IDisposable
{
    /// <summary>
    /// Taken while the object is made, so it has to be made on the thread whose errors are to be
    /// counted.
    /// </summary>
    readonly int thread = Environment.CurrentManagedThreadId;
    readonly IDisposable listening;

    public LoggedErrors() => listening = Log.Listen(entry =>
    {
        if (entry.Level == LogLevel.Error && Environment.CurrentManagedThreadId == thread) All.Add(entry.Message);
    });

    public List<string> All { get; } = [];

    public void Dispose() => listening.Dispose();
}
