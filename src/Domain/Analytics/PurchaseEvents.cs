/*
 * Reports the start and end of a purchase and the currency it moves, each record building its
 * arguments anew from its constructor values.
 */
namespace Grellix.Domain;

public sealed record PurchaseInitiatedAnalyticsEvent(string? PurchaseKey) : IAnalyticsEvent
{
    public string Name => "purchase_initiated";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("purchase_key", PurchaseKey);
}

public sealed record PurchaseEndAnalyticsEvent(string? PurchaseKey) : IAnalyticsEvent
{
    public string Name => "purchase_end";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("purchase_key", PurchaseKey);
}

public sealed record IAPCurrencyTransactionEvent(string? ShopName, string? CurrencyName, long CurrencyAmount, string? Reason, string? ExtraReason) : IAnalyticsEvent
{
    public string Name => "currency_transaction";
    /// <summary>
    /// The amount is sent as "currency_delta" with the sign it was given; nothing here turns
    /// spending into a negative number.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("shop_name", ShopName).Add("currency_name", CurrencyName).Add("currency_delta", CurrencyAmount).Add("reason", Reason).Add("reason_extra", ExtraReason);
}
