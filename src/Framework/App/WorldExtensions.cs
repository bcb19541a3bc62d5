namespace Grellix.Framework;

/// <summary>The way from the world and the screens to commands, flows and services.</summary>
public static class WorldExtensions
{
    public static void Execute<TCommand>(this World world, TCommand command) where TCommand : struct, ICommand =>
        App.Current.ExecuteWithTransaction(command);

    /// <param name="world">Any world.</param>
    /// <param name="command">The command.</param>
    /// <param name="_">Never read: it only names the type of the result.</param>
    public static TResult Execute<TCommand, TResult>(this World world, TCommand command, TResult _) where TCommand : struct, ICommand<TResult> =>
        App.Current.ExecuteWithTransaction<TCommand, TResult>(command);

    public static void Execute(this World world, BatchCommand batchCommand) => App.Current.ExecuteWithTransaction(batchCommand);

    /// <summary>Starts a flow. Who doesn't care whether it ran drops the task.</summary>
    /// <returns>False at once when another flow holds the slot, true when the run has ended.</returns>
    public static Task<bool> InitiateFlow<TFlow>(this World world, TFlow flow, bool checkSingle = true) where TFlow : struct, IFlow =>
        App.Current.InitiateFlow(flow, checkSingle);

    /// <summary>Starts what a tap asks for, at once or as soon as no other flow is in the way and the page is still on top.</summary>
    /// <returns>Whether it ran.</returns>
    public static Task<bool> InitiateFlowOfTap<TFlow>(this World world, TFlow flow) where TFlow : struct, IFlow => App.Current.InitiateFlowOfTap(flow);

    /// <summary>Starts a flow and drops its result.</summary>
    /// <returns>False at once when another flow holds the slot, true when the run has ended.</returns>
    public static async Task<bool> InitiateFlow<TFlow, TResult>(this World world, TFlow flow, TResult _) where TFlow : struct, IFlow<TResult> =>
        (await App.Current.TryFlow<TFlow, TResult>(flow, checkSingle: true)).HasRun;

    public static NavigatorState GetNavigatorState(this World world) => App.Current.FlowContext.RootNavigator;

    public static T Get<T>(this World world) where T : class => (T)App.Current.Container.Get(typeof(T));

    /// <summary>The main loop runs the update flow in its next pass.</summary>
    public static void RequestAppUpdateFlow(this World world) => App.Current.FlowContext.RequestAppUpdateFlow();
}
