namespace Grellix.Engine;

/// <summary>Something that is done again whenever what it read has changed: after the command that changed it, or in the next frame.</summary>
public sealed class Reaction : ReactiveReader, IDisposable
{
    readonly Lifetime lifetime;
    readonly Action action;
    readonly string name;
    long round;
    int runsInRound;

    /// <summary>Runs the action now, and again whenever something that it read has changed.</summary>
    public Reaction(Lifetime lifetime, Action action, string? name = null)
    {
        this.lifetime = lifetime;
        this.action = action;
        this.name = name ?? action.Method.ToString()!;
        Number = ReactiveContext.Current.NextNumber();
        if (lifetime.IsEnded) return;

        lifetime.Register(this);
        Run();
    }

    internal long Number { get; }

    /// <summary>Runs the effect with the value that is read, and again only when that value differs.</summary>
    public static Reaction On<T>(Lifetime lifetime, Func<T> read, Action<T> effect, bool skipFirst = false, string? name = null)
    {
        var value = new Computed<T>(lifetime, read, name: name);
        var seen = -1;
        return new Reaction(lifetime, () =>
        {
            var current = value.Value;
            if (value.Version == seen) return;

            var isFirst = seen < 0;
            seen = value.Version;
            if (isFirst && skipFirst) return;
            using (Reactive.Untracked()) effect(current);
        }, name ?? effect.Method.ToString());
    }

    private protected override void OnStale() => ReactiveContext.Current.Enqueue(this);

    internal void RunAgain(long currentRound, int mostRuns)
    {
        if (lifetime.IsEnded || !IsStale) return;
        if (round != currentRound) (round, runsInRound) = (currentRound, 0);
        if (++runsInRound > mostRuns)
        {
            Log.Error($"The reaction '{name}' wakes itself without end and was stopped");
            IsStale = false;
            return;
        }

        if (SourcesChanged()) Run();
        else IsStale = false;
    }

    void Run()
    {
        using (BeginRun())
        {
            try
            {
                action();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"The reaction '{name}' failed");
            }

            if (lifetime.IsEnded) DropSources();
        }
    }

    void IDisposable.Dispose() => DropSources();
}
