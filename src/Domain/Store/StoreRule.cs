namespace Grellix.Domain;

/// <summary>Each item of the shop has what it sells, a name, and a price that pocket money can reach.</summary>
sealed class StoreRule : TablesRule
{
    /// <summary>So much can be saved up, and so much comes each midnight.</summary>
    const int DearestCents = 2000, DailyCents = 100;

    protected override void Check(CheckedTables tables)
    {
        foreach (var purchase in tables.Def.Purchases.Items)
            if (purchase.priceUdsCents is <= 0 or > DearestCents) tables.Report(purchase, "price_usd_cents", $"{purchase.key}: It must cost something, and 20.00$ at most: nobody can save more");

        foreach (var item in tables.Def.StoreItems.Items)
        {
            var (column, key) = SoldBy(item);
            if (column.Length > 0 && string.IsNullOrEmpty(key)) tables.Report(item, column, $"{item.key}: A {item.itemType} sells what stands here");

            // Who confirms a purchase sees the card of the same name.
            else if (item.itemType is StoreItemType.CurrencyPurchase or StoreItemType.PurchaseForCurrency or StoreItemType.PowerUp && key != item.key)
                tables.Report(item, column, $"{item.key}: It has to have the key of its card");
            if (item.lifeTime > 0 && IsTooDear(tables, item, item.lifeTime / 3600)) tables.Report(item, "life_time", $"{item.key}: Nobody gets so much pocket money in that time as it costs");
        }
    }

    /// <summary>Whoever has just spent all looks in daily, and still can't pay it before it is gone.</summary>
    internal static bool IsTooDear(CheckedTables tables, StoreItemDef item, double hours) =>
        tables.Def.Purchases.TryGet(item.iapPurchaseKey, out var purchase) && purchase.priceUdsCents > DailyCents * Math.Floor(hours / 24);

    static (string Column, string? Key) SoldBy(StoreItemDef item) => item.itemType switch
    {
        StoreItemType.CurrencyPurchase => ("currency_purchase_key", item.currencyPurchaseKey),
        StoreItemType.IapPurchase or StoreItemType.IapWithBonusPurchase or StoreItemType.KeyIapPurchase or StoreItemType.BundleIapPurchase => ("iap_purchase_key", item.iapPurchaseKey),
        StoreItemType.Gift => ("store_gift_key", item.storeGiftKey),
        StoreItemType.PowerUp => ("upgrade_key", item.upgradeKey),
        StoreItemType.IapTimedCard => ("timed_card_key", item.timedCardKey),
        StoreItemType.PurchaseForCurrency => ("purchase_for_currency_key", item.purchaseForCurrencyKey),
        _ => ("", null),
    };
}
