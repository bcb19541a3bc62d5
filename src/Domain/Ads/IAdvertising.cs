namespace Grellix.Domain;

/// <summary>All adverts of the game. Whoever rewards the player for one starts a <see cref="ShowRewardedAdFlow"/> instead of showing it here.</summary>
public interface IAdvertising
{
    bool IsInterstitialAvailable { get; }

    /// <summary>A rewarded advert is ready. Whoever reads it reactively hears of each change.</summary>
    bool IsRewardedAvailable { get; }

    /// <summary>Units of further rewarded adverts that callers want to have ready.</summary>
    List<string> AdditionalRewardedToCache { get; }

    /// <summary>Hears the outcome of every interstitial, refusals too. Listeners add themselves with <c>+=</c>.</summary>
    Action<AdResult>? OnInterstitialResult { get; set; }

    /// <param name="location">Where in the game it is offered.</param>
    Task<AdResult> ShowRewarded(string location);

    /// <summary>Shows one between two screens. Nobody needs to wait for it.</summary>
    Task<AdResult> ShowInterstitial(string location);

    bool IsRewardedAdReady(string location);

    void CacheAdditionalRewarded(string adUnitId);

    void CacheRewarded();

    void CacheInterstitial();
}

public static class AdGameProperties
{
    /// <summary>Rewarded adverts are skipped and count as watched.</summary>
    public static readonly BoolGamePropertyName NoRewarded = "ad_no_rewarded";

    public static readonly IntGamePropertyName RewardedSucceed = "ad_rewarded_succeed";
    public static readonly IntGamePropertyName RewardedCanceled = "ad_rewarded_canceled";
    public static readonly IntGamePropertyName RewardedFailed = "ad_rewarded_failed";
}

public static class MaxSdkGameProperties
{
    /// <summary>A rewarded advert counts as ready, whatever the kit says.</summary>
    public static readonly BoolGamePropertyName RewardedAlwaysAvailable = "max_sdk_rewarded_always_available";
}
