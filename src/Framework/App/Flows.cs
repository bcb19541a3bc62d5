namespace Grellix.Framework;

/// <summary>Something that takes its time and mostly waits for the player: a small value with exactly one runner.</summary>
public interface IFlow;

/// <summary>A flow whose runner answers.</summary>
public interface IFlow<TResult>;

public interface IFlowRunnerBase;

public interface IFlowRunner<TFlow> : IFlowRunnerBase where TFlow : struct, IFlow
{
    Task Execute(FlowContext context, TFlow flow);
}

public interface IFlowRunner<TFlow, TResult> : IFlowRunnerBase where TFlow : struct, IFlow<TResult>
{
    Task<TResult> Execute(FlowContext context, TFlow flow);
}
