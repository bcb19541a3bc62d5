/*
 * Shows rewarded and interstitial adverts through the kit and turns each outcome into an AdResult
 * with its revenue. Initialize links the ready events to the kit's signal, so neither fires before
 * it has run. While an advert runs, WithoutMusic counts it in advertsOnScreen and SetMusic mutes
 * or unmutes by that count. Banner calls go straight to the kit and leave the music alone.
 */
namespace Grellix.Framework;

/// <summary>Adverts of the publisher's kit. The music is silent as long as one is on the screen.</summary>
/// <param name="kit">Shows them.</param>
/// <param name="canRunInterstitial">Whether the player may be interrupted now.</param>
public sealed class PylonMonetization(IPylonKit kit, Func<bool> canRunInterstitial) : IPylonMonetization
{
    const string ANY_LOCATION = "default";
    const string UNKNOWN = "NA";

    int advertsOnScreen;

    public event Action<bool>? ReadyEvent;

    public event Action<bool, string>? ReadyEventLocation;

    /// <summary>The kit doesn't tell: it is asked with each show.</summary>
    public bool IsInterstitialAvailable => false;

    public List<string> AdditionalRewardedToCache { get; } = [];

    public void Initialize() => kit.RewardedReadyChanged += (isReady, location) =>
    {
        // News about "default" raises both events, news about any other location only the second.
        if (location == ANY_LOCATION) ReadyEvent?.Invoke(isReady);
        ReadyEventLocation?.Invoke(isReady, location);
    };

    public async Task<(AdResult Result, double? Revenue)> ShowRewarded(string location)
    {
        // Also asked when none is ready: it may tell the player why.
        var showing = kit.IsRewardedReady(location) ? WithoutMusic(() => kit.ShowRewarded(location)) : kit.ShowRewarded(location);
        if (await showing is not { } shown) return (AdResult.NotAvailable("NO_FILL"), null);
        var network = shown.Revenue?.Network ?? UNKNOWN;
        // A cancelled advert still reports its dollars if the kit gave revenue.
        return (shown.IsEarned ? AdResult.Completed(network, shown.Revenue?.AdUnitId ?? UNKNOWN) : AdResult.Canceled(network), shown.Revenue?.Dollars);
    }

    public async Task<(AdResult Result, double? Revenue)> ShowInterstitial(string location)
    {
        if (!canRunInterstitial()) return (AdResult.NotAvailable("NOT_ELIGIBLE"), null);
        return await WithoutMusic(() => kit.ShowInterstitial(location)) is { } shown
            ? (AdResult.Completed(shown.Revenue?.Network ?? UNKNOWN, UNKNOWN), shown.Revenue?.Dollars)
            : (AdResult.NotAvailable("NO_FILL"), null);
    }

    public bool IsRewardedAdReady(string location) => kit.IsRewardedReady(location);

    public bool IsRewardedAdReady() => kit.IsRewardedReady(ANY_LOCATION);

    public bool ShowBanner() => kit.ShowBanner();

    public bool HideBanner() => kit.HideBanner();

    public int GetAdHeight() => kit.BannerHeight;

    async Task<ShownAd?> WithoutMusic(Func<Task<ShownAd?>> show)
    {
        // A count, not a flag, since shows may overlap: at 2 the first to end leaves 1 and the
        // music stays muted, the second leaves 0 and unmutes.
        advertsOnScreen++;
        SetMusic();
        try
        {
            // The await must stay inside the try: returning the bare task would run the finally
            // while the advert is still showing.
            return await show();
        }
        finally
        {
            advertsOnScreen--;
            SetMusic();
        }
    }

    void SetMusic()
    {
        if (!App.Current.Container.TryGet<ISoundTrackService>(out var music)) Log.Warning("An advert finds no music to pause");
        else if (advertsOnScreen > 0) music.Mute();
        else music.Unmute();
    }
}
