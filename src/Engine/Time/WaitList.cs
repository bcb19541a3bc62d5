/*
 * Holds the waits begun through Wait and ends the due ones whenever Resume is called. Add takes an
 * unused Waiting or makes one, and hands it out as a ValueTask bound to its current Version.
 * Resume calls End on it, which runs the stored continuation; GetResult then clears the object,
 * raises Version and gives it back. Nothing here locks, so all calls belong on one thread.
 */
using System.Runtime.ExceptionServices;
using System.Threading.Tasks.Sources;

namespace Grellix.Engine;

enum WaitClock
{
    Frames,
    Scaled,
    Unscaled,
    Real,
}

/// <summary>All waits of one thread, in the order in which they began. Their objects are used again, so a steady wait allocates nothing.</summary>
sealed class WaitList
{
    // Sums of frame times miss their goal by a hair: sixty sixtieths must make a second.
    const double Hair = 1e-6;

    readonly List<Waiting?> all = [];
    readonly Stack<Waiting> unused = new();

    public ValueTask Add(CancellationToken cancellation, double seconds = 0, WaitClock clock = WaitClock.Frames, int frames = 1, Func<bool>? condition = null)
    {
        if (cancellation.IsCancellationRequested) return ValueTask.FromCanceled(cancellation);

        var clocks = FrameLoop.Current.Clock;
        var waiting = unused.Count > 0 ? unused.Pop() : new Waiting(this);
        waiting.Cancellation = cancellation;
        waiting.Condition = condition;
        waiting.Clock = clock;
        // Waits by frames or by condition leave the seconds at 0 and the clock at Frames, for
        // which Now gives 0: Due is then -0.000001, so time never holds them up.
        waiting.Due = Now(clocks, clock) + seconds - Hair;
        waiting.DueFrame = clocks.FrameNumber + frames;
        all.Add(waiting);
        return new ValueTask(waiting, waiting.Version);
    }

    /// <summary>Each goes on as soon as it is found due: what one does, the condition of the next already sees.</summary>
    public void Resume()
    {
        var clocks = FrameLoop.Current.Clock;
        // Waits that begin while others go on lie behind this count and are first asked in the
        // next call, so a loop that waits again can't keep Resume running.
        var count = all.Count;
        var hasGaps = false;
        for (var i = 0; i < count; i++)
        {
            var waiting = all[i]!;
            if (!IsOver(waiting, clocks)) continue;
            // Must come before End: within it the object may be given back and taken by a new Add.
            // A null instead of a removal keeps the indexes right.
            all[i] = null;
            hasGaps = true;
            waiting.End();
        }

        if (hasGaps) all.RemoveAll(static waiting => waiting is null);
    }

    public void TakeBack(Waiting waiting) => unused.Push(waiting);

    static bool IsOver(Waiting waiting, Clocks clocks)
    {
        // A cancelled token is noticed only here: the wait ends at the next Resume, however far
        // off its frame or time is.
        if (waiting.Cancellation.IsCancellationRequested) return waiting.IsCancelled = true;
        if (clocks.FrameNumber < waiting.DueFrame) return false;
        if (waiting.Condition is null) return Now(clocks, waiting.Clock) >= waiting.Due;
        try
        {
            return waiting.Condition();
        }
        catch (Exception exception)
        {
            waiting.Failure = exception;
            return true;
        }
    }

    static double Now(Clocks clocks, WaitClock clock) => clock switch
    {
        WaitClock.Scaled => clocks.Time,
        WaitClock.Unscaled => clocks.UnscaledTime,
        WaitClock.Real => clocks.RealTime,
        _ => 0,
    };
}

/// <summary>One wait, as a task that can be awaited once.</summary>
sealed class Waiting(WaitList list) : IValueTaskSource
{
    public CancellationToken Cancellation;
    public Func<bool>? Condition;
    public Exception? Failure;
    public WaitClock Clock;
    public double Due;
    public long DueFrame;
    public bool IsCancelled;

    Action<object?>? continuation;
    object? state;
    SynchronizationContext? context;
    bool isOver;

    public short Version { get; private set; }

    public void End()
    {
        isOver = true;
        if (continuation is not null) Continue();
    }

    public ValueTaskSourceStatus GetStatus(short token)
    {
        Check(token);
        return !isOver ? ValueTaskSourceStatus.Pending
            : IsCancelled ? ValueTaskSourceStatus.Canceled
            : Failure is not null ? ValueTaskSourceStatus.Faulted
            : ValueTaskSourceStatus.Succeeded;
    }

    public void OnCompleted(Action<object?> continuation, object? state, short token, ValueTaskSourceOnCompletedFlags flags)
    {
        Check(token);
        if (this.continuation is not null) throw new InvalidOperationException("A wait can be awaited once");
        this.continuation = continuation;
        this.state = state;
        context = SynchronizationContext.Current;
        // If it ended before it was awaited, End had nothing to call, so the continuation runs
        // now.
        if (isOver) Continue();
    }

    public void GetResult(short token)
    {
        Check(token);
        if (!isOver) throw new InvalidOperationException("The wait isn't over yet");
        // Everything is copied and cleared before TakeBack, since the object can then serve
        // another wait. The raised Version makes a second await of the old task fail in Check.
        // Throwing last gives back cancelled and failed waits too.
        var (cancellation, isCancelled, failure) = (Cancellation, IsCancelled, Failure);
        (Cancellation, IsCancelled, Condition, Failure) = (default, false, null, null);
        (continuation, state, context, isOver) = (null, null, null, false);
        Version++;
        list.TakeBack(this);
        if (isCancelled) throw new OperationCanceledException(cancellation);
        if (failure is not null) ExceptionDispatchInfo.Throw(failure);
    }

    void Continue() => new Resumption(continuation!, state, context).Run();

    void Check(short token)
    {
        if (token != Version) throw new InvalidOperationException("The wait is over and was already awaited");
    }
}
