using System.Runtime.CompilerServices;

namespace Grellix.Engine;

/// <summary>Something that is done again whenever what it read has changed: after the command that changed it, or in the next frame.</summary>
public sealed class Reaction : ReactiveReader, IDisposable
{
    readonly Lifetime lifetime;
    readonly Action action;
    readonly string? name;
    long round;
    int runsInRound;

    /// <summary>Runs the action now, and again whenever something that it read has changed.</summary>
    public Reaction(Lifetime lifetime, Action action, [CallerArgumentExpression(nameof(action))] string? name = null)
    {
        this.lifetime = lifetime;
        this.action = action;
        this.name = name;
        Number = ReactiveContext.Current.NextNumber();
        if (lifetime.IsEnded) return;

        lifetime.Register(this);
        Run();
    }

    internal long Number { get; }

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

    private protected override void OnStale() => ReactiveContext.Current.Enqueue(this);

    internal void RunAgain(long currentRound, int mostRuns)
    {
        if (lifetime.IsEnded || !IsStale || !SourcesChanged() || lifetime.IsEnded) return;
        if (round != currentRound) (round, runsInRound) = (currentRound, 0);
        if (++runsInRound <= mostRuns)
        {
            Run();
            return;
        }

        // Leaves the last change alone. The next one finds the reaction ready again.
        AcceptSources();
        if (runsInRound == mostRuns + 1) Log.Error($"The reaction '{Reactive.Shorten(name)}' wakes itself without end and was stopped");
    }

    void Run()
    {
        var context = ReactiveContext.Current;
        var outer = context.Reader;
        BeginRun();
        context.Reader = this;
        context.Enter();
        try
        {
            action();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"The reaction '{Reactive.Shorten(name)}' failed");
        }

        context.Reader = outer;
        if (lifetime.IsEnded) DropSources();
        context.Leave();
    }

    void IDisposable.Dispose() => DropSources();
}
