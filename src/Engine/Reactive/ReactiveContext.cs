namespace Grellix.Engine;

/// <summary>Who is reading now, and which reactions wait. Each thread has its own, so tests run side by side.</summary>
sealed class ReactiveContext
{
    const int MostRounds = 100;

    [ThreadStatic] static ReactiveContext? current;

    readonly PriorityQueue<Reaction, long> waiting = new();
    readonly PriorityQueue<IKeptAlive, long> keptAlive = new();
    long made;
    bool isRunning, isAsked;

    public static ReactiveContext Current => current ??= new ReactiveContext();

    public ReactiveReader? Reader;

    /// <summary>Computations and held scopes (an open transaction) that reactions have to wait for.</summary>
    public int Depth;

    public long NextNumber() => ++made;

    public void Enqueue(Reaction reaction) => waiting.Enqueue(reaction, reaction.Number);

    public void Enqueue(IKeptAlive value) => keptAlive.Enqueue(value, value.Number);

    public void Leave()
    {
        if (--Depth == 0 && isAsked && !isRunning) RunWaiting();
    }

    public void RunWaiting()
    {
        if (Depth > 0 || isRunning)
        {
            isAsked = true;
            return;
        }

        isRunning = true;
        try
        {
            isAsked = false;
            var round = NextNumber();
            while (waiting.TryDequeue(out var reaction, out _)) reaction.RunAgain(round, MostRounds);
        }
        finally
        {
            isRunning = isAsked = false;
        }
    }

    public void RunFrame()
    {
        RunWaiting();
        for (var left = keptAlive.Count; left > 0 && keptAlive.TryDequeue(out var value, out _); left--) value.Update();
        RunWaiting();
    }
}

interface IKeptAlive
{
    long Number { get; }

    void Update();
}

/// <summary>Scopes of the reactive values, and the two moments at which reactions run.</summary>
public static class Reactive
{
    /// <summary>Reads inside leave no trace. Writes and commands are allowed there.</summary>
    public static UntrackedScope Untracked() => new(ReactiveContext.Current);

    /// <summary>Reactions wait from here on, until each hold has been released. An open transaction holds them.</summary>
    public static void Hold() => ReactiveContext.Current.Depth++;

    public static void Release() => ReactiveContext.Current.Leave();

    /// <summary>Runs the waiting reactions, or leaves them waiting while a computation, a reaction or a hold goes on.</summary>
    public static void RunReactions() => ReactiveContext.Current.RunWaiting();

    /// <summary>Once per frame, before the interface is built.</summary>
    public static void RunFrame() => ReactiveContext.Current.RunFrame();

    public readonly ref struct UntrackedScope
    {
        readonly ReactiveContext context;
        readonly ReactiveReader? outer;

        internal UntrackedScope(ReactiveContext context)
        {
            this.context = context;
            outer = context.Reader;
            context.Reader = null;
        }

        public void Dispose() => context.Reader = outer;
    }
}
