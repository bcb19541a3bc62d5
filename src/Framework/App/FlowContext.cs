namespace Grellix.Framework;

/// <summary>What a flow's runner works with. All runners share it.</summary>
public sealed class FlowContext(App app)
{
    /// <summary>The main loop runs the update flow as soon as it may, then takes this back.</summary>
    internal bool AppUpdateFlowRequested;

    /// <summary>Flows open their pages here.</summary>
    public NavigatorState RootNavigator => app.Navigator ?? throw new InvalidOperationException("The interface isn't there yet");

    public void Execute<TCommand>(TCommand command) where TCommand : struct, ICommand => app.ExecuteWithTransaction(command);

    /// <param name="command">The command.</param>
    /// <param name="_">Never read: it only names the type of the result.</param>
    public TResult Execute<TCommand, TResult>(TCommand command, TResult _) where TCommand : struct, ICommand<TResult> =>
        app.ExecuteWithTransaction<TCommand, TResult>(command);

    public void Execute(BatchCommand batchCommand) => app.ExecuteWithTransaction(batchCommand);

    /// <summary>Runs another flow inside this one.</summary>
    /// <returns>Whether it ran.</returns>
    public Task<bool> InitiateFlow<TFlow>(TFlow flow, bool checkSingle = false) where TFlow : struct, IFlow =>
        app.InitiateFlow(flow, checkSingle);

    /// <param name="flow">The flow.</param>
    /// <param name="_">Never read: it only names the type of the result.</param>
    /// <param name="checkSingle">Refuse it with an error while another flow runs.</param>
    public Task<TResult> InitiateFlow<TFlow, TResult>(TFlow flow, TResult _, bool checkSingle = false) where TFlow : struct, IFlow<TResult> =>
        app.InitiateFlow<TFlow, TResult>(flow, checkSingle);

    /// <summary>The world's systems read it during the next frame.</summary>
    public void PublishEvent<TEvent>(TEvent data) where TEvent : struct => World.Default.PublishNextFrame(data);

    /// <summary>Until the scope is disposed, other flows may start while this runner's flow is the latest one.</summary>
    public FlowInterruptionScope AllowFlowInterruption(IFlowRunnerBase runner)
    {
        ArgumentNullException.ThrowIfNull(runner);
        var scope = new FlowInterruptionScope(runner, app.FlowInterruptionScopes);
        scope.Enter();
        return scope;
    }

    /// <summary>Waits in real time while other flows may start. A pause of the world doesn't stop it.</summary>
    public async Task WaitForSeconds(IFlowRunnerBase runner, float duration)
    {
        using (AllowFlowInterruption(runner)) await Wait.UnscaledSeconds(duration);
    }

    public async Task NextFrameInterruptible(IFlowRunnerBase runner)
    {
        using (AllowFlowInterruption(runner)) await Wait.NextFrame();
    }

    public void RequestAppUpdateFlow() => AppUpdateFlowRequested = true;
}

/// <summary>While it is open, other flows may start. It belongs to the runner: all runs of one flow type share it.</summary>
public readonly struct FlowInterruptionScope(IFlowRunnerBase runner, Dictionary<IFlowRunnerBase, int> scopes) : IDisposable
{
    public void Enter() => scopes[runner] = scopes.GetValueOrDefault(runner) + 1;

    public void Dispose()
    {
        if (scopes.TryGetValue(runner, out var count)) scopes[runner] = Math.Max(0, count - 1);
    }
}
