namespace Grellix.Framework;

/// <summary>Commands that run one after the other in a single transaction.</summary>
public sealed class BatchCommand
{
    readonly List<Action> executors = [];

    public string Name { get; init; } = "BatchCommand";

    public bool Empty => executors.Count == 0;

    /// <summary>The handler registered now will run it, whatever is registered later.</summary>
    public void Add<TCommand>(TCommand command) where TCommand : struct, ICommand
    {
        var app = App.Current;
        var handler = app.FindHandler<ICommandHandler<TCommand>>();
        executors.Add(() => app.Execute(handler, command));
    }

    /// <summary>All that the other one holds now.</summary>
    public void Add(BatchCommand other) => executors.AddRange(other.executors);

    public void Clear() => executors.Clear();

    internal void Execute()
    {
        foreach (var executor in executors) executor();
    }
}
