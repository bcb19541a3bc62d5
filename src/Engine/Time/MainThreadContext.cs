namespace Grellix.Engine;

/// <summary>Brings what follows an `await` back to the main thread, into the frame's task step.</summary>
sealed class MainThreadContext(FrameLoop loop) : SynchronizationContext
{
    public override void Post(SendOrPostCallback callback, object? state) => loop.Resume(new Resumption(callback, state, this));

    public override void Send(SendOrPostCallback callback, object? state)
    {
        if (loop.IsOnThisThread)
        {
            callback(state);
            return;
        }

        using var done = new ManualResetEventSlim();
        Post(_ =>
        {
            try
            {
                callback(state);
            }
            finally
            {
                done.Set();
            }
        }, null);
        done.Wait();
    }

    public override SynchronizationContext CreateCopy() => this;
}

/// <summary>Something that goes on after an `await`, under the context that it was left with, so that the tasks around it go on at once, too.</summary>
/// <param name="Callback">An action, with or without state, or a callback of the context: kept as it came, to allocate nothing.</param>
readonly record struct Resumption(Delegate Callback, object? State, SynchronizationContext? Context)
{
    public void Run()
    {
        var outer = SynchronizationContext.Current;
        if (outer != Context) SynchronizationContext.SetSynchronizationContext(Context);
        try
        {
            switch (Callback)
            {
                case Action<object?> action: action(State); break;
                case SendOrPostCallback callback: callback(State); break;
                case Action action: action(); break;
            }
        }
        catch (OperationCanceledException)
        {
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "A task that nobody awaits failed");
        }
        finally
        {
            if (outer != Context) SynchronizationContext.SetSynchronizationContext(outer);
        }
    }
}
