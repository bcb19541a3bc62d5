using System.Runtime.CompilerServices;

namespace Grellix.Framework;

public sealed partial class App
{
    readonly List<IFlowRunnerBase> flowRunners = [];
    readonly List<long> flowRuns = []; // the numbers of the runs, beside their runners
    readonly ConditionalWeakTable<Exception, App> toldFailures = [];
    long flowRunsBegun, taps;
    string? deepLink;

    /// <summary>The runner of the flow started last, if one runs.</summary>
    public static IFlowRunnerBase? ExecutingFlow => current?.flowRunners.LastOrDefault();

    /// <summary>A flow has failed. Each failure is told once, however many flows it passes through.</summary>
    public event Action<Exception>? FlowFailed;

    /// <summary>The runners of all flows that go on, the latest last.</summary>
    public IReadOnlyList<IFlowRunnerBase> FlowRunners => flowRunners;

    internal Dictionary<IFlowRunnerBase, int> FlowInterruptionScopes { get; } = [];

    public void RegisterFlowRunner(Type flowType, IFlowRunnerBase handler)
    {
        ArgumentNullException.ThrowIfNull(flowType);
        ArgumentNullException.ThrowIfNull(handler);
        if (!TryRegister(typeof(IFlowRunner<>), handler, flowType))
            Log.Warning($"Failed to register flow runner for flow '{flowType.Name}'");
    }

    public void RegisterFlowRunner(Type flowType, Type resultType, IFlowRunnerBase handler)
    {
        ArgumentNullException.ThrowIfNull(flowType);
        ArgumentNullException.ThrowIfNull(handler);
        if (!TryRegister(typeof(IFlowRunner<,>), handler, flowType, resultType))
            Log.Warning($"Failed to register flow runner for flow '{flowType.Name}'");
    }

    public bool IsFlowHandlerExist<TFlow>() where TFlow : struct, IFlow => FindHandler<IFlowRunner<TFlow>>() is not null;

    /// <summary>Whether a flow that asks first may start: none runs, or the latest one lets others in.</summary>
    public bool IsFlowExecutionAllowed() =>
        flowRunners.Count == 0 || FlowInterruptionScopes.GetValueOrDefault(flowRunners[^1]) > 0;

    public void QueueDeepLink(string? link)
    {
        Log.Information($"[App.QueueDeepLink] [Link: {link}]");
        deepLink = link;
    }

    public bool TryConsumeDeepLink(out string? link)
    {
        (link, deepLink) = (deepLink, null);
        return !string.IsNullOrEmpty(link);
    }

    /// <summary>The place that a link asks for. Links come from outside: one that is no address asks for none.</summary>
    public static string? GetSceneNameFromUrl(string? url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address)) return null;
        foreach (var piece in address.Query.TrimStart('?').Split('&'))
            if (piece.Split('=') is ["scene", var name])
                return Uri.UnescapeDataString(name);
        return null;
    }

    internal async Task<bool> InitiateFlow<TFlow>(TFlow flow, bool checkSingle) where TFlow : struct, IFlow
    {
        if (!await MayStart(checkSingle)) return false;
        try
        {
            var runner = FindHandler<IFlowRunner<TFlow>>() ?? throw MissingRunner<TFlow>();
            using var run = new FlowRun(this, runner);
            await runner.Execute(FlowContext, flow);
            return true;
        }
        catch (Exception exception)
        {
            TellFailure<TFlow>(exception);
            throw;
        }
    }

    /// <summary>So many taps have asked for something.</summary>
    public long Taps => taps;

    /// <summary>The player has asked for something that another flow doesn't let in yet.</summary>
    public bool IsTapWaiting { get; private set; }

    /// <summary>While another flow lets none in, the tap waits. It is dropped when another tap comes meanwhile, or a page that is more than a few words.</summary>
    internal async Task<bool> InitiateFlowOfTap<TFlow>(TFlow flow) where TFlow : struct, IFlow
    {
        var (tap, page) = (++taps, TopPage);
        while (!await InitiateFlow(flow, checkSingle: true))
        {
            IsTapWaiting = true;
            await Wait.NextFrame();
            IsTapWaiting = false;
            if (taps != tap || TopPage != page) return false;
        }

        return true;
    }

    /// <summary>A few words that are said in passing are none.</summary>
    PageRoute? TopPage => Navigator?.Routes.LastOrDefault(static page => !page.IsInPassing);

    internal async Task<TResult> InitiateFlow<TFlow, TResult>(TFlow flow, bool checkSingle) where TFlow : struct, IFlow<TResult>
    {
        var (hasRun, result) = await TryFlow<TFlow, TResult>(flow, checkSingle);
        return hasRun ? result : throw new InvalidOperationException("Another flow already running");
    }

    internal async Task<(bool HasRun, TResult Result)> TryFlow<TFlow, TResult>(TFlow flow, bool checkSingle) where TFlow : struct, IFlow<TResult>
    {
        if (!await MayStart(checkSingle)) return default;
        try
        {
            var runner = FindHandler<IFlowRunner<TFlow, TResult>>() ?? throw MissingRunner<TFlow>();
            using var run = new FlowRun(this, runner);
            return (true, await runner.Execute(FlowContext, flow));
        }
        catch (Exception exception)
        {
            TellFailure<TFlow>(exception);
            throw;
        }
    }

    /// <summary>A flow that a handler starts waits for the end of the command, because it may execute some itself.</summary>
    async ValueTask<bool> MayStart(bool checkSingle)
    {
        if (executingCommands > 0 && !await EndOfCommand()) return false;
        return !checkSingle || IsFlowExecutionAllowed();
    }

    static InvalidOperationException MissingRunner<TFlow>() => new($"No runner is registered for '{typeof(TFlow).Name}'");

    void TellFailure<TFlow>(Exception exception)
    {
        if (exception is OperationCanceledException || !toldFailures.TryAdd(exception, this)) return;
        Log.Exception(exception, $"The flow '{typeof(TFlow).Name}' failed");
        FlowFailed?.Invoke(exception);
    }

    /// <summary>One run's own entry: a flow that nobody waits for may outlive the one that started it.</summary>
    readonly struct FlowRun : IDisposable
    {
        readonly App app;
        readonly long number;

        public FlowRun(App app, IFlowRunnerBase runner)
        {
            this.app = app;
            number = ++app.flowRunsBegun;
            app.flowRunners.Add(runner);
            app.flowRuns.Add(number);
        }

        public void Dispose()
        {
            var place = app.flowRuns.LastIndexOf(number);
            app.flowRuns.RemoveAt(place);
            app.flowRunners.RemoveAt(place);
        }
    }
}
