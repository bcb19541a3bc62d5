namespace Grellix.Game;

/// <summary>Begins the time of items that are sold for a while only, once the player has seen them.</summary>
public readonly record struct SetStoreItemEndLifeTimeFlow : IFlow;

public sealed class SetStoreItemEndLifeTimeFlowRunner(StoreItemsModel items) : IFlowRunner<SetStoreItemEndLifeTimeFlow>
{
    public Task Execute(FlowContext context, SetStoreItemEndLifeTimeFlow flow)
    {
        foreach (var item in items.TimedValues)
            if (item.ShouldStartLifeTime) context.Execute(new SetStoreItemEndLifeTimeCommand(item.Key));
        return Task.CompletedTask;
    }
}
