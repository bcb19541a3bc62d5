/*
 * Checks when flows may start, how refusals and failures are reported, how flows and commands mix,
 * and how deep links are read and kept. A TaskCompletionSource inside a flow lets the test decide
 * when it ends, so several flows can be held open at once. The constructor gathers what FlowFailed
 * tells in failures. The flows and runners at the end are the pieces the tests put together, and
 * they earn through the purse and EarnCommand.
 */
namespace Grellix.Framework.Tests;

public class FlowTests : IDisposable
{
    readonly TestApp<PurseData> app = new(args => new PurseData(args));
    readonly List<Exception> failures = [];

    public FlowTests() => app.App.FlowFailed += failures.Add;

    public void Dispose() => app.Dispose();

    // What holds the slot, and whether a flow that asks for it runs.
    [Theory]
    [InlineData("nothing", true)]
    [InlineData("flow", false)]
    [InlineData("flow with scope", true)]
    [InlineData("flow with scope, then another inside", false)]
    [InlineData("flow, then another with scope inside", true)]
    [InlineData("ended flow whose inner one goes on", false)]
    [InlineData("failed flow", true)]
    public void The_latest_flow_decides_whether_another_starts(string slot, bool runs)
    {
        var outer = new TaskCompletionSource();
        var inner = new TaskCompletionSource();
        // The text of the case picks the flows. "flow, then another with scope inside" gives an
        // outer flow without scope and an inner one with it, so the asking flow may run.
        if (slot != "nothing") _ = Start(new WaitFlow(outer, HasScope: slot.StartsWith("flow with scope")));
        if (slot.Contains("inner") || slot.Contains("another")) _ = Start(new InnerFlow(inner, HasScope: slot.Contains("another with scope")));
        if (slot.StartsWith("ended")) outer.SetResult();
        if (slot.StartsWith("failed")) outer.SetException(new ArithmeticException());

        var started = new TaskCompletionSource();
        // Only this start asks for the single slot; the flows above were started without the check
        // and so could overlap.
        var task = app.App.InitiateFlow(new AskingFlow(started), checkSingle: true);

        // A refused flow is completed at once with false, while one that runs waits for started.
        Assert.Equal(runs, !task.IsCompleted);
        started.SetResult();
        Assert.Equal(runs, task.Done());

        // Some cases have already ended the outer flow, where SetResult would throw. Afterwards no
        // runner may be left in the list.
        inner.TrySetResult();
        outer.TrySetResult();
        Assert.Empty(app.App.FlowRunners);
    }

    [Fact]
    public void A_refused_flow_with_a_result_fails_or_answers_false()
    {
        _ = Start(new WaitFlow(new TaskCompletionSource(), HasScope: false));

        var refused = app.App.FlowContext.InitiateFlow(new CountFlow(), 0, checkSingle: true);
        // Through the context a refusal becomes a failed task, as there is no result to give.
        // World.Default checks without being asked and answers false, and without the check the
        // flow runs and returns 7. None of this counts as a flow failure.
        Assert.Equal("Another flow already running", refused.Exception!.InnerException!.Message);
        Assert.False(World.Default.InitiateFlow(new CountFlow(), 0).Done());
        Assert.Equal(7, app.App.FlowContext.InitiateFlow(new CountFlow(), 0).Done());
        Assert.Empty(failures);
    }

    [Fact]
    public void A_failure_is_told_once_however_many_flows_it_passes()
    {
        var task = Start(new OuterFlow());

        Assert.IsType<ArithmeticException>(task.Exception!.InnerException);
        // The exception passes from the inner flow through the outer one, and failures must still
        // hold it only once.
        Assert.Equal(task.Exception.InnerExceptions, failures);
        Assert.Empty(app.App.FlowRunners);
    }

    [Fact]
    public void A_flow_that_a_handler_starts_begins_after_the_command()
    {
        // The flow is held back until the command has ended: 2 coins from the handler, then 10
        // from the flow's own command.
        app.Execute(new StartFlowCommand(Refuses: false));
        Assert.Equal(12, app.Data.Coins.Value); // the flow itself earns, which it couldn't inside the command
        Assert.True(StartFlowCommandHandler.Answer!.Done());

        Assert.Throws<InvalidOperationException>(() => app.Execute(new StartFlowCommand(Refuses: true)));
        // When the command throws, the waiting flow never starts and its task answers false. The
        // handler throws before adding its 2 coins, so 12 remains.
        Assert.False(StartFlowCommandHandler.Answer!.Done());
        Assert.Equal(12, app.Data.Coins.Value);
    }

    [Theory]
    [InlineData("game://open?scene=a%20b&x=1", "a b")]
    [InlineData("game://open?x=1&scene=cave", "cave")]
    [InlineData("game://open?scene=a=b", null)]
    [InlineData("game://open", null)]
    [InlineData("no address", null)]
    public void A_link_names_its_place(string link, string? place) => Assert.Equal(place, App.GetSceneNameFromUrl(link));

    [Fact]
    public void Only_the_last_link_is_kept()
    {
        app.App.QueueDeepLink("game://one");
        app.App.QueueDeepLink("game://two");
        Assert.True(app.App.TryConsumeDeepLink(out var link));
        Assert.Equal("game://two", link);
        // Consuming empties the slot, so a link is handed out once.
        Assert.False(app.App.TryConsumeDeepLink(out _));
    }

    /// <summary>
    /// Leaves out checkSingle, so the flow starts even while others are running.
    /// </summary>
    Task<bool> Start<TFlow>(TFlow flow) where TFlow : struct, IFlow => app.App.FlowContext.InitiateFlow(flow);
}

readonly record struct WaitFlow(TaskCompletionSource End, bool HasScope) : IFlow;

readonly record struct InnerFlow(TaskCompletionSource End, bool HasScope) : IFlow;

readonly record struct AskingFlow(TaskCompletionSource End) : IFlow;

sealed class WaitFlowRunner : IFlowRunner<WaitFlow>
{
    public async Task Execute(FlowContext context, WaitFlow flow)
    {
        // The scope lasts until End completes and marks this flow as one that others may
        // interrupt. Without it the variable is null, which using accepts.
        using var scope = flow.HasScope ? context.AllowFlowInterruption(this) : default(IDisposable);
        await flow.End.Task;
    }
}

sealed class InnerFlowRunner : IFlowRunner<InnerFlow>
{
    public async Task Execute(FlowContext context, InnerFlow flow)
    {
        using var scope = flow.HasScope ? context.AllowFlowInterruption(this) : default(IDisposable);
        await flow.End.Task;
    }
}

sealed class AskingFlowRunner : IFlowRunner<AskingFlow>
{
    public Task Execute(FlowContext context, AskingFlow flow) => flow.End.Task;
}

readonly record struct CountFlow : IFlow<int>;

sealed class CountFlowRunner : IFlowRunner<CountFlow, int>
{
    public Task<int> Execute(FlowContext context, CountFlow flow) => Task.FromResult(7);
}

readonly record struct OuterFlow : IFlow;

sealed class OuterFlowRunner : IFlowRunner<OuterFlow>
{
    public async Task Execute(FlowContext context, OuterFlow flow) => await context.InitiateFlow(new FailingFlow());
}

readonly record struct FailingFlow : IFlow;

sealed class FailingFlowRunner : IFlowRunner<FailingFlow>
{
    /// <summary>
    /// Throws straight away instead of returning a failed task, so the caller has to cope with an
    /// exception from the call itself.
    /// </summary>
    public Task Execute(FlowContext context, FailingFlow flow) => throw new ArithmeticException();
}

readonly record struct EarnFlow : IFlow;

sealed class EarnFlowRunner : IFlowRunner<EarnFlow>
{
    public Task Execute(FlowContext context, EarnFlow flow)
    {
        // Opens a transaction of its own, so it works only when no command is running.
        context.Execute(new EarnCommand(10, 1));
        return Task.CompletedTask;
    }
}

readonly record struct StartFlowCommand(bool Refuses) : ICommand;

sealed class StartFlowCommandHandler(PurseData purse) : ICommandHandler<StartFlowCommand>
{
    /// <summary>
    /// Holds the task for the test to look at after the command. It is kept per thread, so parallel
    /// tests don't mix their answers.
    /// </summary>
    [ThreadStatic] public static Task<bool>? Answer;

    public void Execute(CommandContext context, StartFlowCommand command)
    {
        Answer = App.Current.FlowContext.InitiateFlow(new EarnFlow());
        if (command.Refuses) throw new InvalidOperationException();
        purse.Coins.Value += 2;
    }
}
