using System.Runtime.CompilerServices;

namespace Grellix.Engine;

/// <summary>An action that knows what it has read. When it runs again is up to its kind.</summary>
public abstract class ReactiveAction : ReactiveReader, IDisposable
{
    readonly Lifetime lifetime;
    readonly Action action;
    readonly string? name;

    private protected ReactiveAction(Lifetime lifetime, Action action, string? name)
    {
        (this.lifetime, this.action, this.name) = (lifetime, action, name);
        Number = Context.NextNumber();
        if (lifetime.IsEnded) return;

        lifetime.Register(this);
        Run();
    }

    internal long Number { get; }

    private protected bool IsEnded => lifetime.IsEnded;

    private protected string Name => name is null ? $"{action.Target}" : Reactive.Shorten(name);

    /// <summary>Runs now, though nothing may have changed.</summary>
    public void Run()
    {
        var outer = Context.Reader;
        BeginRun();
        Context.Reader = this;
        Context.Enter();
        try
        {
            action();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"The reaction '{Name}' failed");
        }

        Context.Reader = outer;
        if (lifetime.IsEnded) DropSources();
        else EndRun();
        Context.Leave();
    }

    void IDisposable.Dispose() => DropSources();
}

/// <summary>Something that is done now, and again whenever what it read has changed: after the command that changed it, or in the next frame.</summary>
public sealed class Reaction(Lifetime lifetime, Action action, [CallerArgumentExpression(nameof(action))] string? name = null)
    : ReactiveAction(lifetime, action, name)
{
    long round;
    int runsInRound;

    /// <summary>Runs the effect with the value that is read, and again only when that value differs.</summary>
    public static Reaction On<T>(
        Lifetime lifetime, Func<T> read, Action<T> effect, bool skipFirst = false, [CallerArgumentExpression(nameof(read))] string? name = null)
    {
        T last = default!;
        var isFirst = true;
        return new Reaction(lifetime, () =>
        {
            var current = read();
            if (!isFirst && Reactive.AreSame(last, current)) return;

            var isSkipped = isFirst && skipFirst;
            (last, isFirst) = (current, false);
            if (isSkipped) return;
            using (Reactive.Untracked()) effect(current);
        }, name);
    }

    private protected override void OnStale() => Context.Enqueue(this);

    internal void RunAgain(long currentRound, int mostRuns)
    {
        if (IsEnded || !IsStale || !SourcesChanged() || IsEnded) return;
        if (round != currentRound) (round, runsInRound) = (currentRound, 0);
        if (++runsInRound <= mostRuns)
        {
            Run();
            return;
        }

        // Leaves the last change alone. The next one finds the reaction ready again.
        AcceptSources();
        if (runsInRound == mostRuns + 1) Log.Error($"The reaction '{Name}' wakes itself without end and was stopped");
    }
}
