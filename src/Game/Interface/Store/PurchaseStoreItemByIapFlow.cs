namespace Grellix.Game;

/// <summary>Sells an item of the store for money, or hands out one that is free. One purchase runs at a time: who starts another meanwhile hears "no".</summary>
public readonly record struct PurchaseStoreItemByIapFlow : IFlow
{
    public PurchaseStoreItemByIapFlow(
        string storeItemKey, string? analyticsLocation, IReadOnlyList<DropDef>? extraItems = null, bool newCollectScreen = false, string? offerId = null)
    {
        StoreItemKey = storeItemKey;
        AnalyticsLocation = analyticsLocation;
        ExtraItems = extraItems;
        NewCollectScreen = newCollectScreen;
        OfferId = offerId;
        IncreaseCounter = true;
    }

    public PurchaseStoreItemByIapFlow(
        string storeItemKey, string? analyticsLocation, bool waitForCollect, Action<bool>? onEnd,
        IReadOnlyList<DropDef>? extraItems = null, bool newCollectScreen = false, string? offerId = null)
        : this(storeItemKey, analyticsLocation, extraItems, newCollectScreen, offerId)
    {
        WaitForCollect = waitForCollect;
        OnEnd = onEnd;
    }

    public PurchaseStoreItemByIapFlow(
        string storeItemKey, string? analyticsLocation, bool waitForCollect, Action<bool, bool>? onEnd,
        IReadOnlyList<DropDef>? extraItems = null, bool newCollectScreen = false, bool increaseCounter = true, string? offerId = null)
        : this(storeItemKey, analyticsLocation, extraItems, newCollectScreen, offerId)
    {
        WaitForCollect = waitForCollect;
        OnEndWithNewCollect = onEnd;
        IncreaseCounter = increaseCounter;
    }

    public string StoreItemKey { get; }

    /// <summary>Where it is sold, for reports.</summary>
    public string? AnalyticsLocation { get; }

    /// <summary>The offer that sells it, for reports.</summary>
    public string? OfferId { get; }

    /// <summary>Come on top of all that the item holds.</summary>
    public IReadOnlyList<DropDef>? ExtraItems { get; }

    /// <summary>Told once whether he has it.</summary>
    public Action<bool>? OnEnd { get; }

    /// <summary>The same, and whether he has seen his reward.</summary>
    public Action<bool, bool>? OnEndWithNewCollect { get; }

    /// <summary>Shows the reward before it tells how it ended.</summary>
    public bool WaitForCollect { get; }

    public bool NewCollectScreen { get; }

    /// <summary>It counts as a purchase of the item.</summary>
    public bool IncreaseCounter { get; }

    /// <summary>Executed together with the granting, and not at all when nothing is bought: the step of a chain, the day of a pack. So no restart sells it twice.</summary>
    public BatchCommand? CommitWith { get; init; }
}

public sealed class PurchaseStoreItemByIapFlowRunner(StoreItemsModel items, CurrenciesModel currencies, IAnalytics analytics, GameData gameData)
    : IFlowRunner<PurchaseStoreItemByIapFlow>, ISellingRunner
{
    const string FREE = "free_item";

    public async Task Execute(FlowContext context, PurchaseStoreItemByIapFlow flow)
    {
        var (isBought, isCollected) = (false, false);
        try
        {
            var item = items.Get(flow.StoreItemKey);
            if (SellingRunners.IsAnotherActive || !item.CanBuyByCount) return;

            var drops = BuildDrops(context, item, flow);
            if (item.ItemType == StoreItemType.FreeItem) isBought = HandOut(context, flow, item, drops);
            else await Sell(context, flow, item, drops, isSold => isBought = isSold); // he has it even if something fails afterwards
            if (!isBought || !flow.WaitForCollect) return;
            await context.InitiateFlow(new DropOpeningFlow());
            isCollected = true;
        }
        finally
        {
            flow.OnEnd?.Invoke(isBought);
            flow.OnEndWithNewCollect?.Invoke(isBought, isCollected);
        }
    }

    static List<Drop> BuildDrops(FlowContext context, StoreItemModel item, PurchaseStoreItemByIapFlow flow) =>
        [.. item.ExtraDrops.Concat(flow.ExtraItems ?? []).Select(def => context.Execute(new BuildDropCommand(def), default(Drop)))];

    Task Sell(FlowContext context, PurchaseStoreItemByIapFlow flow, StoreItemModel item, List<Drop> drops, Action<bool> onEnd)
    {
        if (string.IsNullOrEmpty(item.IapPurchaseKey)) throw new InvalidOperationException($"Failed to purchase {item.Key}: no iap purchase key");

        return context.InitiateFlow(new PurchaseFlow(item.Key, item.IapPurchaseKey, flow.AnalyticsLocation, drops, End, flow.NewCollectScreen, gameData.GetPlayerLocation(), flow.OfferId)
        {
            CommitWith = WhatBelongsTo(flow),
        });

        void End(bool isSold)
        {
            onEnd(isSold);
            if (isSold) context.PublishEvent(new OnPurchaseSuccessEventData(item.Key, item.ItemType));
        }
    }

    bool HandOut(FlowContext context, PurchaseStoreItemByIapFlow flow, StoreItemModel item, List<Drop> drops)
    {
        if (drops.Count == 0)
        {
            if (flow.CommitWith is { } own) context.Execute(own);
            return true;
        }

        var batch = WhatBelongsTo(flow);
        batch.Add(new QueueDropCommand(Drop.LootBox(FREE, item.Key, [.. drops]), DropSourceType.InGame, FREE, item.Key, flow.NewCollectScreen, ScreenType.General));
        context.Execute(batch);
        context.PublishEvent(new OnPurchaseSuccessEventData(item.Key, item.ItemType));
        foreach (var def in item.ExtraDrops.OfType<CurrencyDropDef>())
            analytics.Send(new TransactionEvent(
                TransactionEvent.NewId(), flow.AnalyticsLocation, AnalyticsNumbers.ToLong(currencies.CalculateAmount(def)), currencies.Get(def.currency), "StoreGift", FREE));
        return true;
    }

    static BatchCommand WhatBelongsTo(PurchaseStoreItemByIapFlow flow)
    {
        var batch = new BatchCommand();
        if (flow.CommitWith is { } own) batch.Add(own);
        if (flow.IncreaseCounter) batch.Add(new ChangeStoreItemBuyCountCommand(flow.StoreItemKey, 1));
        return batch;
    }
}
