namespace Grellix.Game;

/// <summary>Before a purchase: offers what would cover a price that is too high, otherwise buys.</summary>
/// <param name="ShopName">Where the player is, for the analytics.</param>
/// <param name="Prices">In the order in which they are looked at.</param>
/// <param name="BuyAction">Buys. It checks for itself whether the player can pay.</param>
/// <param name="MaxPurchasesCount">How much is offered at once.</param>
/// <param name="WaitForCollect">Whether the offer waits until its reward has been collected.</param>
/// <param name="AfterTopUpBuy">Hears whether something of the offer was bought.</param>
public readonly record struct CheckPriceTopUpFlow(
    string ShopName,
    IReadOnlyDictionary<string, BigDouble> Prices,
    Action? BuyAction,
    int MaxPurchasesCount = 1,
    bool WaitForCollect = false,
    Action<bool>? AfterTopUpBuy = null) : IFlow;

public sealed class CheckPriceTopUpFlowRunner : IFlowRunner<CheckPriceTopUpFlow>
{
    public Task Execute(FlowContext context, CheckPriceTopUpFlow flow)
    {
        Later("PurchasesTopUpWidget"); // offers its items for the first price that they would cover, and ends
        using (context.AllowFlowInterruption(this)) flow.BuyAction?.Invoke();
        return Task.CompletedTask;
    }
}
