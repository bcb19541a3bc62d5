/*
 * Checks the shop tables and reports rows that can't be sold as they stand. Check first goes
 * through the purchases for their prices, then through the store items, where SoldBy tells which
 * column has to be filled for the item's type. It changes nothing; each finding goes to
 * tables.Report with its row and column.
 */
namespace Grellix.Domain;

/// <summary>Each item of the shop has what it sells, a name, and a price that pocket money can reach.</summary>
sealed class StoreRule : TablesRule
{
    /// <summary>
    /// In cents, and still allowed: 2000 passes, 2001 and 0 are reported.
    /// </summary>
    const int DearestCents = 2000;

    protected override void Check(CheckedTables tables)
    {
        foreach (var purchase in tables.Def.Purchases.Items)
            if (purchase.priceUdsCents is <= 0 or > DearestCents) tables.Report(purchase, "price_usd_cents", $"{purchase.key}: It must cost something, and 20.00$ at most: nobody can save more");

        foreach (var item in tables.Def.StoreItems.Items)
        {
            var (column, key) = SoldBy(item);
            // An empty column name means that the type needs no key, so such an item passes both
            // tests.
            if (column.Length > 0 && string.IsNullOrEmpty(key)) tables.Report(item, column, $"{item.key}: A {item.itemType} sells what stands here");

            // Who confirms a purchase sees the card of the same name.
            else if (item.itemType is StoreItemType.CurrencyPurchase or StoreItemType.PurchaseForCurrency or StoreItemType.PowerUp && key != item.key)
                tables.Report(item, column, $"{item.key}: It has to have the key of its card");
        }
    }

    /// <summary>
    /// The column name is only for the report; the key is what gets tested. A new item type has to
    /// be added here, or it goes unchecked.
    /// </summary>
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
