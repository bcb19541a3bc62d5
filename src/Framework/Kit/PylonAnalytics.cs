/*
 * Gathers the game's reports and sends them to the kit, and answers questions about remote values.
 * Events end in the LogEvent that takes targets, which blocks one reserved name and adds the
 * shared extras. A purchase also goes through CurrencyRates and PurchaseTotals before its revenue
 * is reported. Between calls the class remembers the extras, the overriding values and the shop
 * that was opened last.
 */
namespace Grellix.Framework;

/// <summary>Reports to the publisher's kit, and its remote values.</summary>
public sealed class PylonAnalytics(IPylonKit kit) : IPylonAnalytics
{
    const string RESERVED_EVENT = "ad_impression";
    const string NONE = "NA";

    /// <summary>
    /// An entry stays until SetExtra replaces it. PylonGameProgression keeps the current level and
    /// mission here.
    /// </summary>
    readonly Dictionary<string, object> extras = [];
    readonly PurchaseTotals purchases = new();
    /// <summary>
    /// Set when a shop is entered and emptied when it closes. ReportIAP uses it as the source of a
    /// purchase that names none, so a purchase should be reported before HandleShopClosed.
    /// </summary>
    string lastShopOpenTrigger = "";

    /// <summary>Values that win over the remote ones.</summary>
    public Dictionary<string, string> OverridingValues { get; } = [];

    public void LogEvent(string eventName, IReadOnlyDictionary<string, object> parameters) => LogEvent(AnalyticsTargets.Firebase, eventName, parameters);

    public void LogEvent(AnalyticsTargets targets, string eventName, IReadOnlyDictionary<string, object> parameters)
    {
        Log.Information($"PylonAnalytics::LogEvent:eventName={eventName}");
        if (eventName == RESERVED_EVENT)
        {
            Log.Warning("PylonAnalytics::LogEvent: eventName is ad_impression. This is a reserved event name and should not be used. It will not be sent.");
            return;
        }

        var all = new Dictionary<string, object>(parameters); // a kit may send them later, from another thread
        // TryAdd lets the event's own parameter win: if it brings userLevel 7 while the extra says
        // 5, 7 is sent.
        foreach (var (key, value) in extras) all.TryAdd(key, value);
        kit.SendEvent(targets, eventName, all);
    }

    /// <summary>A parameter of all further events that don't have one of this name.</summary>
    public void SetExtra(string key, object value) => extras[key] = value;

    /// <summary>
    /// Without premium the properties are dropped, not kept for later.
    /// </summary>
    public void SetUserProperties(IReadOnlyDictionary<string, string> properties)
    {
        if (kit.IsPremium) kit.SetUserProperties(properties);
        else Log.Information("PylonAnalytics::SetUserProperties: API only available in PREMIUM mode");
    }

    public void RegisterFirebaseIdCallback(Action<string> callback) => CouponsManager.Instance.RegisterFirebaseIdCallback(callback);

    /// <summary>
    /// An override counts as soon as its name is present, even if its text is empty.
    /// </summary>
    public string GetStringValue(string variantName) => OverridingValues.TryGetValue(variantName, out var value) ? value : kit.GetValue(variantName);

    public void ReportRVOffered(RvAnalyticData? data)
    {
        // Null is allowed and reports nothing.
        if (data is null) return;
        LogEvent("rvOffer", new Dictionary<string, object>
        {
            ["gameLocation"] = data.Placement ?? NONE,
            ["rvType"] = data.RvType ?? NONE,
            ["rvVariant"] = data.RvVariant ?? NONE,
            ["timeLimited"] = data.TimeLimited,
        });
    }

    public void ReportShopEntered(ShopAnalyticsData data)
    {
        lastShopOpenTrigger = data.ShopName ?? "";
        LogEvent("shopEntered", new Dictionary<string, object>
        {
            ["shopSource"] = data.ShopSource ?? NONE,
            ["shopId"] = data.ShopId ?? NONE,
            ["shopName"] = data.ShopName ?? NONE,
        });
    }

    public void HandleShopClosed() => lastShopOpenTrigger = "";

    /// <summary>
    /// The transaction event goes out even if the price can't be converted; only the revenue part
    /// is then left out. eventValueUSD is the caller's own figure, not the converted one. An empty
    /// source button, like a null one, is replaced by the last opened shop.
    /// </summary>
    public void ReportIAP(IAPAnalyticsData data)
    {
        ReportPurchase(data.LocalizedPriceValue, data.LocalizedPriceISO);
        LogEvent("iapTransaction", new Dictionary<string, object>
        {
            ["transactionId"] = data.TransactionId ?? "",
            ["shopId"] = data.ShopId ?? "",
            ["shopName"] = data.ShopName ?? "",
            ["buttonName"] = data.ButtonName ?? "",
            ["gameLocation"] = data.GameLocation ?? "",
            ["sourceButtonToShop"] = string.IsNullOrEmpty(data.SourceButtonToShop) ? lastShopOpenTrigger : data.SourceButtonToShop,
            ["productName"] = data.ProductName ?? "",
            ["product_id"] = data.ProductId ?? "",
            ["eventValueUSD"] = data.EventValueUSD,
        });
    }

    /// <summary>What was paid in earlier sessions.</summary>
    public void ReportEarlierPurchases() => kit.ReportRevenue(purchases.Dollars, isNewPurchase: false);

    /// <summary>
    /// With 20 dollars paid before, a price of 10 GBP sends usdAmount 12.7 and then a revenue of
    /// 32.7. A price that isn't positive or has an unknown currency changes no total and sends
    /// nothing.
    /// </summary>
    void ReportPurchase(float price, string currency)
    {
        if (!CurrencyRates.TryConvertToDollars(price, currency, out var dollars, out var error))
        {
            Log.Warning($"PylonAnalytics ReportPurchase: {error}");
            return;
        }

        LogEvent("purchaseReported", new Dictionary<string, object> { ["usdAmount"] = dollars });
        purchases.Add(dollars);
        // Must follow Add, because the kit expects the whole sum including this purchase.
        kit.ReportRevenue(purchases.Dollars, isNewPurchase: true);
        SetUserProperties(new Dictionary<string, string> { ["pylonInAppNoAds"] = "false" });
        SetUserProperties(new Dictionary<string, string> { ["pylonInAppPurchases"] = Text(purchases.Count) });
        SetUserProperties(new Dictionary<string, string> { ["pylonInAppRevenue"] = Text(purchases.Dollars) });
    }

    /// <summary>
    /// The invariant culture keeps the decimal point the same whatever language the device uses.
    /// </summary>
    static string Text(IFormattable number) => number.ToString(null, System.Globalization.CultureInfo.InvariantCulture);
}
