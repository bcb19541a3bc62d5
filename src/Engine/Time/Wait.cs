namespace Grellix.Engine;

/// <summary>Waits of the main thread, which end in the frame's task step. A cancelled one ends quietly: what follows it isn't done, and nothing is logged.</summary>
public static class Wait
{
    public static ValueTask NextFrame(CancellationToken cancellation = default) => Waits.Add(cancellation, frames: 1);

    /// <summary>Until what the interface shows now has been seen: where pictures take long, several frames make one. For whatever stops the program for a while.</summary>
    public static ValueTask Picture() => Frames(Clocks.MostSteps + 1);

    public static ValueTask Frames(int count, CancellationToken cancellation = default) =>
        count > 0 ? Waits.Add(cancellation, frames: count) : Done(cancellation);

    /// <summary>Seconds of scaled time, and at least until the next frame: a loop whose interval is 0 must not stop the program.</summary>
    public static ValueTask Seconds(float seconds, CancellationToken cancellation = default) =>
        Waits.Add(cancellation, seconds, WaitClock.Scaled);

    /// <summary>Seconds that a pause doesn't stop.</summary>
    public static ValueTask UnscaledSeconds(float seconds, CancellationToken cancellation = default) =>
        Waits.Add(cancellation, seconds, WaitClock.Unscaled);

    /// <summary>Seconds of the machine's clock, which also runs within a frame.</summary>
    public static ValueTask RealSeconds(float seconds, CancellationToken cancellation = default) =>
        Waits.Add(cancellation, seconds, WaitClock.Real);

    /// <summary>Asks now, then once in each frame.</summary>
    public static ValueTask Until(Func<bool> condition, CancellationToken cancellation = default) =>
        !cancellation.IsCancellationRequested && condition() ? default : Waits.Add(cancellation, condition: condition);

    public static ValueTask All(params ReadOnlySpan<ValueTask> waits) => new(Task.WhenAll(AsTasks(waits)));

    /// <summary>Ends with the first of them and tells its index. The others go on unobserved.</summary>
    public static async Task<int> First(params ValueTask[] waits)
    {
        var tasks = AsTasks(waits);
        var first = await Task.WhenAny(tasks);
        foreach (var other in tasks)
            if (other != first) other.Forget();
        await first;
        return Array.IndexOf(tasks, first);
    }

    static WaitList Waits => FrameLoop.Current.Waits;

    static ValueTask Done(CancellationToken cancellation) =>
        cancellation.IsCancellationRequested ? ValueTask.FromCanceled(cancellation) : default;

    static Task[] AsTasks(ReadOnlySpan<ValueTask> waits)
    {
        var tasks = new Task[waits.Length];
        for (var i = 0; i < waits.Length; i++) tasks[i] = waits[i].AsTask();
        return tasks;
    }
}
