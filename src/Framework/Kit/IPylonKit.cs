namespace Grellix.Framework;

/// <summary>
/// The far side of the publisher's kit. Whoever brings a real one writes this class anew; all rules of the game stay on this side.
/// Everything happens on the main thread, except crash reports.
/// </summary>
public interface IPylonKit
{
    /// <summary>The remote values were fetched, or couldn't be.</summary>
    event Action<bool>? RemoteFetchCompleted;

    /// <summary>It is known what the player allows.</summary>
    event Action? ConsentReady;

    event Action<string>? InstallationIdArrived;

    event Action<string>? DeepLinkReceived;

    /// <summary>A rewarded advert for this location is ready now, or no longer.</summary>
    event Action<bool, string>? RewardedReadyChanged;

    /// <summary>Whether the machine is online. Also asked before <see cref="Start"/>.</summary>
    bool IsConnected { get; }

    bool IsRemoteFetchComplete { get; }

    /// <summary>The attribution service's id of this player. Nothing or "NA" until it is known.</summary>
    string? AttributionId { get; }

    /// <summary>Whether user properties are taken.</summary>
    bool IsPremium { get; }

    bool HasPrivacySettings { get; }

    /// <summary>How much of the lower edge the banner covers, in pixels.</summary>
    int BannerHeight { get; }

    /// <summary>Called once. The events follow, each in its own time.</summary>
    void Start();

    /// <summary>The settings of one service as JSON, or nothing.</summary>
    string? GetConfiguration(string service);

    /// <summary>A remote value. Empty if there is none.</summary>
    string GetValue(string key);

    void SendEvent(AnalyticsTargets targets, string name, IReadOnlyDictionary<string, object> parameters);

    void SendAttribution(string token, IReadOnlyDictionary<string, object> parameters);

    void SetUserProperties(IReadOnlyDictionary<string, string> properties);

    void SetCrashUser(string id);

    /// <summary>Any thread may call it.</summary>
    void SendCrash(string message, string trace);

    /// <summary>Tells the revenue tracker all that the player has ever paid: with each purchase, and as soon as it is known what he allows.</summary>
    /// <param name="dollars">The whole sum.</param>
    /// <param name="isNewPurchase">He has just bought something.</param>
    void ReportRevenue(double dollars, bool isNewPurchase);

    bool IsRewardedReady(string location);

    /// <summary>Nothing at once if there is no advert to show.</summary>
    Task<ShownAd?> ShowRewarded(string location);

    /// <summary>Nothing at once if there is no advert to show.</summary>
    Task<ShownAd?> ShowInterstitial(string location);

    bool ShowBanner();

    bool HideBanner();

    void ShowPrivacySettings();
}

/// <summary>An advert that was on the screen.</summary>
/// <param name="IsEarned">The player has watched enough of it for his reward.</param>
/// <param name="Revenue">What it earned, if that is known.</param>
public sealed record ShownAd(bool IsEarned, AdRevenue? Revenue);

/// <param name="Dollars">For this one impression.</param>
/// <param name="Network">Who served it.</param>
/// <param name="AdUnitId">What was served.</param>
public sealed record AdRevenue(double Dollars, string Network, string AdUnitId);

/// <summary>The back ends of the kit that an event is for.</summary>
[Flags]
public enum AnalyticsTargets
{
    None = 0,
    DeltaDna = 2,
    Firebase = 4,
}
