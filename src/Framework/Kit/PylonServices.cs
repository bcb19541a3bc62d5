namespace Grellix.Framework;

/// <summary>The player's choice about his data.</summary>
public interface IPylonPrivacy
{
    /// <summary>Whether the settings menu offers it.</summary>
    bool ShouldShowPrivacySettings();

    void ShowPrivacySettings();
}

/// <summary>Tells the publisher's kit how far the player is.</summary>
public interface IPylonGameProgression
{
    /// <summary>The player is at this level, but hasn't just reached it.</summary>
    void SetLevel(int level);

    void LevelUp(int level, IReadOnlyDictionary<string, object>? additionalParams = null);
}

/// <summary>Tells the attribution service what the player does.</summary>
public interface IPylonAdjust
{
    /// <summary>The service's id of this player. May be empty or "NA".</summary>
    string? GetAdid();

    void LogEvent(string eventToken);
}

/// <summary>Adverts as the publisher's kit shows them. The game asks <c>IAdvertising</c> instead.</summary>
public interface IPylonMonetization
{
    /// <summary>A rewarded advert is ready now, or no longer.</summary>
    event Action<bool>? ReadyEvent;

    /// <summary>The same for one place of the game.</summary>
    event Action<bool, string>? ReadyEventLocation;

    bool IsInterstitialAvailable { get; }

    List<string> AdditionalRewardedToCache { get; }

    /// <returns>How it ended, and what it earned in US dollars, if that is known.</returns>
    Task<(AdResult Result, double? Revenue)> ShowRewarded(string location);

    Task<(AdResult Result, double? Revenue)> ShowInterstitial(string location);

    bool IsRewardedAdReady(string location);

    bool IsRewardedAdReady();

    bool ShowBanner();

    bool HideBanner();

    /// <summary>How much of the lower edge the banner covers, in pixels.</summary>
    int GetAdHeight();
}
