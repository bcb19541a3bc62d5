namespace Grellix.Framework;

/// <summary>The publisher kit's reports and tuning values.</summary>
public interface IPylonAnalytics
{
    void LogEvent(string eventName, IReadOnlyDictionary<string, object> parameters);

    /// <summary>Hands out the analytics installation id, now or when it arrives.</summary>
    void RegisterFirebaseIdCallback(Action<string> callback);

    /// <summary>A remote tuning value. An unknown name yields the kit's empty answer.</summary>
    string GetStringValue(string variantName);

    void ReportRVOffered(RvAnalyticData? data);

    void ReportShopEntered(ShopAnalyticsData data);

    void ReportIAP(IAPAnalyticsData data);

    void HandleShopClosed();
}

/// <summary>A shop that was opened, and from where.</summary>
public sealed record ShopAnalyticsData(string ShopSource, string ShopName, string ShopId);

/// <summary>A rewarded video that was offered.</summary>
public sealed class RvAnalyticData(string placement, string rvType, string rvVariant, bool timeLimited)
{
    public string Placement { get; } = placement;

    /// <summary>One of <see cref="AnalyticConstants.RvTypes"/>.</summary>
    public string RvType { get; } = rvType;

    public string RvVariant { get; } = rvVariant;

    public string TimeLimited { get; } = timeLimited ? "true" : "false";
}

/// <summary>A completed purchase.</summary>
public sealed class IAPAnalyticsData
{
    public string? ShopId;
    public string? ShopName;
    public string? ButtonName;
    public string? TransactionId;
    public string? GameLocation;
    public double EventValueUSD;
    public string? SourceButtonToShop;
    public string? ProductId;
    public string? ProductName;
    public string LocalizedPriceISO = "USD";
    public float LocalizedPriceValue;
}

public static class AnalyticConstants
{
    /// <summary>What a rewarded video pays with.</summary>
    public static class RvTypes
    {
        public const string Currency = "currency";
        public const string Booster = "booster";
        public const string Upgrade = "upgrade";
        public const string EventResources = "event_resources";
        public const string SpeedUp = "speed_up";
        public const string Unit = "unit_unlock";
        public const string Revive = "revive";
        public const string EmptyStep = "empty_step";
        public const string GetAll = "get_all";
    }
}
