namespace Grellix.Game;

/// <summary>Starts an investment mine. With less than half a load it asks first, unless the player wants to keep something.</summary>
public readonly record struct StartMineFlow(string MineKey, bool TakesHalf = false) : IFlow;

public sealed class StartMineFlowRunner(MinesModel mines, CurrenciesModel currencies) : IFlowRunner<StartMineFlow>
{
    public async Task Execute(FlowContext context, StartMineFlow flow)
    {
        var mine = mines.Get(flow.MineKey);
        if (!flow.TakesHalf && currencies.Get(mine.InvestmentCurrency!).Amount < mine.ProductionCapacity * 0.5 && !await NavigatorRoutes.PushInvestmentMineMessage(context.RootNavigator)) return;

        // The world went on while the player thought about it.
        if (!mine.IsIdle || !mine.CanStart) return;
        context.Execute(new CollectAutomaticMinesCommand(mine.InvestmentCurrency!));
        context.Execute(new StartMineCommand(mine.Key, flow.TakesHalf));
    }
}
