using System.Runtime.CompilerServices;

namespace Grellix.Engine;

/// <summary>The life of one view on the screen, and how deep it lies in others. What lies further out is brought up to date first.</summary>
public sealed class ViewScope(Lifetime lifetime, int depth)
{
    public Lifetime Lifetime => lifetime;

    internal int Depth => depth;

    /// <summary>Does the action now, and in each frame in which something that it read has changed.</summary>
    public ViewReaction Follow(Action action, [CallerArgumentExpression(nameof(action))] string? name = null) => new(this, action, name);

    /// <summary>A scope for what stands within.</summary>
    internal ViewScope Inner(Lifetime inner) => new(inner, depth + 1);
}

/// <summary>A reaction of the interface: it waits for the frame's interface step, so that nothing is built in the middle of a command.</summary>
public sealed class ViewReaction(ViewScope scope, Action action, string? name) : ReactiveAction(scope.Lifetime, action, name)
{
    long round;
    int runsInRound;
    bool isReported;

    internal int Depth { get; } = scope.Depth;

    private protected override void OnStale() => ViewUpdates.Current.Enqueue(this);

    /// <returns>False if it has had its share of this frame.</returns>
    internal bool RunAgain(long currentRound, int mostRuns)
    {
        if (IsEnded || !IsStale) return true;
        if (round != currentRound) (round, runsInRound) = (currentRound, 0);
        if (runsInRound == mostRuns)
        {
            if (!isReported) Log.Error($"{Name} wakes itself without end; it goes on in the next frame");
            isReported = true;
            return false;
        }

        runsInRound++; // asking whether something has changed may build, and so wake it again
        if (SourcesChanged() && !IsEnded) Run();
        return true;
    }
}

/// <summary>The part of the interface that is out of date.</summary>
sealed class ViewUpdates
{
    const int MostRuns = 30;

    readonly PriorityQueue<ViewReaction, (int, long)> waiting = new();
    readonly List<ViewReaction> nextFrame = [];

    [field: ThreadStatic]
    public static ViewUpdates Current => field ??= new ViewUpdates();

    public void Enqueue(ViewReaction reaction) => waiting.Enqueue(reaction, (reaction.Depth, reaction.Number));

    /// <summary>Once per frame, before the layout.</summary>
    public void Run()
    {
        var round = ReactiveContext.Current.NextNumber();
        while (waiting.TryDequeue(out var reaction, out _))
            if (!reaction.RunAgain(round, MostRuns))
                nextFrame.Add(reaction);
        foreach (var reaction in nextFrame) Enqueue(reaction);
        nextFrame.Clear();
        WidgetTree.Current.EndReplaced();
    }
}
