namespace Grellix.Domain;

/// <summary>Buys something for money and grants it.</summary>
/// <param name="StoreItemKey">The item of the store that led here.</param>
/// <param name="PurchaseKey">What is bought.</param>
/// <param name="AnalyticsLocation">The shop, for reports.</param>
/// <param name="ExtraDrops">Come on top of the purchase's own rewards.</param>
/// <param name="OnEnd">Called once, after the minigame if the player is in it, with whether he has bought.</param>
/// <param name="NewCollectScreen">Whether the rewards get a screen of their own.</param>
/// <param name="PlayerLocation">Where the player is in the world, for reports.</param>
/// <param name="OfferId">The offer or button that led here, for reports.</param>
public readonly record struct PurchaseFlow(
    string? StoreItemKey,
    string PurchaseKey,
    string? AnalyticsLocation,
    IReadOnlyList<Drop>? ExtraDrops = null,
    Action<bool>? OnEnd = null,
    bool NewCollectScreen = false,
    string? PlayerLocation = null,
    string? OfferId = null) : IFlow
{
    /// <summary>Executed together with the granting, and not at all when nothing is bought. So no restart sells twice, or for nothing.</summary>
    public BatchCommand? CommitWith { get; init; }
}

public sealed class PurchaseFlowRunner(
    LookupCollection<PurchaseDef> purchases, IStore store, IAnalytics analytics, IPurchaseHandler purchaseHandler, IPylonAnalytics pylonAnalytics, IGameData gameData)
    : IFlowRunner<PurchaseFlow>
{
    public async Task Execute(FlowContext context, PurchaseFlow flow)
    {
        var isBought = false;
        try
        {
            if (await Buy(context, flow) is { } receipt)
            {
                isBought = true; // whatever fails from now on
                Report(flow, receipt);
            }

            if (!gameData.IsPlayingMinigame()) return;
            using (context.AllowFlowInterruption(this)) await Wait.Until(() => !gameData.IsPlayingMinigame());
        }
        finally
        {
            flow.OnEnd?.Invoke(isBought);
        }
    }

    /// <summary>What he has paid for and was granted. None if he has bought nothing.</summary>
    async Task<Receipt?> Buy(FlowContext context, PurchaseFlow flow)
    {
        analytics.Send(new PurchaseInitiatedAnalyticsEvent(flow.PurchaseKey));
        if (!purchases.TryGet(flow.PurchaseKey, out _))
        {
            Log.Error($"There is no purchase '{flow.PurchaseKey}'");
            return null;
        }

        return await store.Buy(flow.PurchaseKey) is { } receipt && TryGrant(context, flow, receipt) ? receipt : null;
    }

    void Report(PurchaseFlow flow, Receipt receipt)
    {
        analytics.Send(new PurchaseEndAnalyticsEvent(flow.PurchaseKey));
        purchaseHandler.HandleSuccessfulPurchase();
        pylonAnalytics.ReportIAP(new IAPAnalyticsData
        {
            TransactionId = receipt.Id,
            ProductId = flow.PurchaseKey,
            ShopName = flow.AnalyticsLocation,
            GameLocation = flow.PlayerLocation,
            SourceButtonToShop = flow.OfferId,
            EventValueUSD = receipt.PriceUsd,
            LocalizedPriceValue = (float)receipt.PriceUsd,
        });
    }

    /// <summary>False if what belongs to the purchase was refused. Then the player has his money back.</summary>
    bool TryGrant(FlowContext context, PurchaseFlow flow, Receipt receipt)
    {
        var batch = new BatchCommand();
        if (flow.CommitWith is { } own) batch.Add(own);
        batch.Add(new PurchaseAddDropCommand(flow.PurchaseKey, flow.ExtraDrops, flow.NewCollectScreen));
        try
        {
            context.Execute(batch);
            return true;
        }
        catch (InvalidOperationException refusal)
        {
            if (App.Current.UserDataService.Root.IsTransactionActive) throw; // half written
            Log.Warning($"'{flow.PurchaseKey}' isn't sold: {refusal.Message}");
            store.TakeBack(receipt);
            return false;
        }
    }
}
