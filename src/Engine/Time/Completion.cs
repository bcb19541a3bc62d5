/*
 * Lets code await a result that is supplied later, and go on in the task step of a frame. The
 * TrySet methods wrap their outcome in a finished task, which TryEnd stores once under the gate;
 * awaiters that came earlier are then handed to the frame loop as resumptions. The variant without
 * a value wraps a Completion of bool. The Forget methods take tasks whose outcome nobody wants and
 * let only failures reach the log.
 */
using System.Runtime.CompilerServices;

namespace Grellix.Engine;

/// <summary>Something that will be there later. The first result counts; who awaits it goes on in the frame's task step, never inside the call that completes it.</summary>
public sealed class Completion<T>
{
    /// <summary>
    /// Chosen when the completion is made, so its awaiters go on in that loop whichever thread
    /// completes it.
    /// </summary>
    readonly FrameLoop loop = FrameLoop.Nearest;
    readonly Lock gate = new();
    List<Resumption>? waiting;
    Task<T>? result;

    public bool IsCompleted => Volatile.Read(ref result) is not null;

    /// <summary>For whoever needs a task, as to wait for several.</summary>
    public Task<T> Task => result ?? AsTask();

    public bool TrySetResult(T value) => TryEnd(System.Threading.Tasks.Task.FromResult(value));

    public bool TrySetException(Exception exception) => TryEnd(System.Threading.Tasks.Task.FromException<T>(exception));

    public bool TrySetCanceled() => TryEnd(System.Threading.Tasks.Task.FromCanceled<T>(new CancellationToken(true)));

    public Awaiter GetAwaiter() => new(this);

    async Task<T> AsTask() => await this;

    bool TryEnd(Task<T> with)
    {
        lock (gate)
        {
            if (result is not null) return false;
            Volatile.Write(ref result, with);
        }

        // Runs outside the lock, because once result is set OnCompleted leaves the list alone and
        // no second caller gets this far.
        foreach (var resumption in waiting ?? []) loop.Resume(resumption);
        waiting = null;
        return true;
    }

    void OnCompleted(Action continuation)
    {
        var resumption = new Resumption(continuation, null, SynchronizationContext.Current);
        lock (gate)
        {
            // The result may have come between the awaiter's IsCompleted check and this call.
            // Nobody would walk the list again then, so the resumption is queued directly.
            if (result is null)
            {
                (waiting ??= []).Add(resumption);
                return;
            }
        }

        loop.Resume(resumption);
    }

    public readonly struct Awaiter(Completion<T> completion) : ICriticalNotifyCompletion
    {
        public bool IsCompleted => completion.IsCompleted;

        /// <summary>
        /// Going through the task's awaiter rethrows the stored exception itself, not wrapped in an
        /// AggregateException.
        /// </summary>
        public T GetResult() => (completion.result ?? throw new InvalidOperationException("It isn't completed yet")).GetAwaiter().GetResult();

        public void OnCompleted(Action continuation) => completion.OnCompleted(continuation);

        public void UnsafeOnCompleted(Action continuation) => completion.OnCompleted(continuation);
    }
}

/// <summary>Something that will have happened later.</summary>
public sealed class Completion
{
    readonly Completion<bool> inner = new();

    public bool IsCompleted => inner.IsCompleted;

    public Task Task => inner.Task;

    public bool TrySet() => inner.TrySetResult(true);

    public bool TrySetException(Exception exception) => inner.TrySetException(exception);

    public bool TrySetCanceled() => inner.TrySetCanceled();

    public Completion<bool>.Awaiter GetAwaiter() => inner.GetAwaiter();
}

public static class TaskExtensions
{
    /// <summary>For tasks that nobody awaits: a failure is logged, a cancellation is not.</summary>
    public static void Forget(this Task task)
    {
        if (!task.IsCompletedSuccessfully) Watch(new ValueTask(task));
    }

    public static void Forget(this ValueTask task)
    {
        // A ValueTask may be backed by a reusable source, which is released only when its result
        // is fetched.
        if (task.IsCompletedSuccessfully) task.GetAwaiter().GetResult();
        else Watch(task);
    }

    public static void Forget<T>(this ValueTask<T> task)
    {
        if (task.IsCompletedSuccessfully) task.GetAwaiter().GetResult();
        else task.AsTask().Forget();
    }

    static async void Watch(ValueTask task)
    {
        try
        {
            await task;
        }
        catch (OperationCanceledException)
        {
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "A task that nobody awaits failed");
        }
    }
}
