namespace Grellix.Domain;

/// <summary>Something of the store was bought for money, or came free with it.</summary>
public readonly record struct OnPurchaseSuccessEventData(string StoreItemKey, StoreItemType StoreItemType);

/// <summary>A pack of currency was bought.</summary>
/// <param name="GemAmount">Its price.</param>
public readonly record struct OnCurrencyPurchaseSuccessEventData(bool isGift, string PurchaseKey, string? CategoryKey, int GemAmount);

/// <summary>A gift of the shop was taken.</summary>
public readonly record struct OnStoreGiftCollectedEventData;
