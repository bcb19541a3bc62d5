namespace Grellix.Engine;

/// <summary>Who is reading now, and which reactions wait. Each thread has its own, so tests run side by side.</summary>
sealed class ReactiveContext
{
    const int MostRounds = 100;

    [ThreadStatic] static ReactiveContext? current;

    readonly PriorityQueue<Reaction, long> waiting = new();
    readonly PriorityQueue<IKeptAlive, long> keptAlive = new();
    readonly List<IKeptAlive> nextFrame = [];
    readonly Stack<ReactiveNode> toTell = [];
    long lastNumber;
    int depth;
    bool isRunning, isAsked, isTelling;

    public static ReactiveContext Current => current ??= new ReactiveContext();

    /// <summary>The run that is noting what it reads.</summary>
    public ReactiveReader? Reader;

    public long NextNumber() => ++lastNumber;

    public void Enqueue(Reaction reaction) => waiting.Enqueue(reaction, reaction.Number);

    public void Enqueue(IKeptAlive value) => keptAlive.Enqueue(value, value.Number);

    /// <summary>Whether a node may tell its readers at once. If not, it has its turn later.</summary>
    public bool MayTell(ReactiveNode node)
    {
        if (isTelling) toTell.Push(node);
        return !isTelling && (isTelling = true);
    }

    /// <summary>The next one that waits. With the last one the telling ends.</summary>
    public ReactiveNode? NextToTell()
    {
        isTelling = toTell.TryPop(out var node);
        return node;
    }

    /// <summary>From here on reactions have to wait: something is being computed or committed.</summary>
    public void Enter() => depth++;

    public void Leave()
    {
        if (--depth == 0 && isAsked && !isRunning) RunWaiting();
    }

    public void RunWaiting()
    {
        if (depth > 0 || isRunning)
        {
            isAsked = true;
            return;
        }

        isRunning = true;
        var round = NextNumber();
        while (waiting.TryDequeue(out var reaction, out _)) reaction.RunAgain(round, MostRounds);
        isRunning = isAsked = false;
    }

    public void RunFrame()
    {
        RunWaiting();

        // Values made meanwhile have their turn too, but none has two in one frame.
        var frame = NextNumber();
        while (keptAlive.TryDequeue(out var value, out _))
            if (!value.Update(frame))
                nextFrame.Add(value);
        foreach (var value in nextFrame) Enqueue(value);
        nextFrame.Clear();
    }
}

interface IKeptAlive
{
    long Number { get; }

    /// <summary>Brings the value up to date, unless it had its turn in this frame.</summary>
    bool Update(long frame);
}

/// <summary>Scopes of the reactive values, and the two moments at which reactions run.</summary>
public static class Reactive
{
    /// <summary>Reads inside leave no trace. Writes and commands are allowed there.</summary>
    public static UntrackedScope Untracked() => new(ReactiveContext.Current);

    /// <summary>Reactions wait from here on, until each hold has been released.</summary>
    public static void Hold() => ReactiveContext.Current.Enter();

    public static void Release() => ReactiveContext.Current.Leave();

    /// <summary>Runs the waiting reactions, or has them run as soon as the present computation, reaction or hold has ended.</summary>
    public static void RunReactions() => ReactiveContext.Current.RunWaiting();

    /// <summary>Once per frame, before the interface is built.</summary>
    public static void RunFrame() => ReactiveContext.Current.RunFrame();

    /// <summary>Whether readers needn't hear of the difference.</summary>
    public static bool AreSame<T>(T one, T other) => ReactiveEquality<T>.Comparer.Equals(one, other);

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

    /// <summary>Names a value or a reaction in errors by the beginning of its code.</summary>
    internal static string Shorten(string? code)
    {
        code = string.Join(' ', (code ?? "?").Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries));
        return code.Length <= 100 ? code : $"{code[..100]}…";
    }
}
