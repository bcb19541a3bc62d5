namespace Grellix.Game;

/// <summary>Offers the boosters beside which the player has stopped.</summary>
public readonly record struct BoosterSpawnerPopupFlow : IFlow;

public sealed class BoosterSpawnPopupFlowRunner(BoostersSpawnsModel spawners) : IFlowRunner<BoosterSpawnerPopupFlow>
{
    public Task Execute(FlowContext context, BoosterSpawnerPopupFlow flow)
    {
        foreach (var spawner in spawners.Values)
            if (spawner is { IsActive: true, ShouldShowPopup: true }) return ShowAll(context);
        return Task.CompletedTask;
    }

    async Task ShowAll(FlowContext context)
    {
        foreach (var spawner in spawners.Values.FindAll(static spawner => spawner is { IsActive: true, ShouldShowPopup: true }))
        {
            if (context.RootNavigator.Count > 1) // another page was faster. Whoever still stands there is asked again.
            {
                spawner.SetPopupAShown(false);
                continue;
            }

            spawner.SetPopupAShown(true);
            await NavigatorRoutes.PushBoosterSpawnPopup(context.RootNavigator, spawner.Key);
        }
    }
}

/// <summary>Offers a booster whose bubble was tapped.</summary>
public readonly record struct OpenBoosterOfferFlow(string SpawnerKey) : IFlow;

public sealed class OpenBoosterOfferFlowRunner(BoostersSpawnsModel spawners) : IFlowRunner<OpenBoosterOfferFlow>
{
    public Task Execute(FlowContext context, OpenBoosterOfferFlow flow)
    {
        spawners.Get(flow.SpawnerKey).SetPopupAShown(true); // or who stands beside it would be asked again
        return NavigatorRoutes.PushBoosterSpawnPopup(context.RootNavigator, flow.SpawnerKey);
    }
}

/// <summary>Looks whether the player can pay for a booster, and offers what is missing. The page about it is the question. Who hears "yes" takes the price.</summary>
public readonly record struct StartBoosterPurchaseFlow(float Price, string CurrencyKey, string CategoryKey, Action<bool>? OnResult) : IFlow;

public sealed class StartBoosterPurchaseFlowRunner(CurrenciesModel currencies) : IFlowRunner<StartBoosterPurchaseFlow>
{
    public async Task Execute(FlowContext context, StartBoosterPurchaseFlow flow)
    {
        var price = new Dictionary<string, BigDouble> { [flow.CurrencyKey] = flow.Price };
        var canBuy = false;
        using (context.AllowFlowInterruption(this))
        {
            await context.InitiateFlow(
                new CheckPriceTopUpFlow("Booster", price, () => canBuy = currencies.CanPay(price), WaitForCollect: true, AfterTopUpBuy: bought => canBuy = bought && currencies.CanPay(price), AsksItself: true),
                checkSingle: false);
        }

        flow.OnResult?.Invoke(canBuy);
    }
}

/// <summary>Shows an advert for a booster.</summary>
public readonly record struct ShowBoosterAdFlow(string Key, Action<bool>? OnAdWatched) : IFlow;

public sealed class ShowBoosterAdFlowRunner : IFlowRunner<ShowBoosterAdFlow>
{
    public Task Execute(FlowContext context, ShowBoosterAdFlow flow) => context.InitiateFlow(
        new ShowRewardedAdWithCallbackFlow(new RvAnalyticData($"booster_{flow.Key}", "booster", flow.Key, true), flow.OnAdWatched), checkSingle: false);
}
