/*
 * Stands in for a real ad service: both show methods queue an impression event on the world and
 * return an already finished task with a completed result. Flows and listeners therefore take the
 * same path as after a watched advert. The module at the end registers the class as IAdvertising.
 */
namespace Grellix.Domain;

/// <summary>Every advert is ready, and watched as soon as it is asked for.</summary>
public sealed class DummyAdvertising(World world) : IAdvertising
{
    const string NAME = "dummy";

    public bool IsInterstitialAvailable => true;

    public bool IsRewardedAvailable => true;

    public List<string> AdditionalRewardedToCache { get; } = [];

    public Action<AdResult>? OnInterstitialResult { get; set; }

    public Task<AdResult> ShowRewarded(string location) => Task.FromResult(Show(AdType.Rewarded));

    public Task<AdResult> ShowInterstitial(string location)
    {
        var result = Show(AdType.Interstitial);
        // Listeners run before the caller gets its task; InterstitialAdModel uses this to mark an
        // interstitial as seen.
        OnInterstitialResult?.Invoke(result);
        return Task.FromResult(result);
    }

    public bool IsRewardedAdReady(string location) => true;

    /// <summary>
    /// Nothing has to be loaded, because availability is constantly true.
    /// </summary>
    public void CacheAdditionalRewarded(string adUnitId)
    {
    }

    public void CacheRewarded()
    {
    }

    public void CacheInterstitial()
    {
    }

    AdResult Show(AdType type)
    {
        world.PublishNextFrame(new AdImpressionEvent(type, null, NAME, NAME, NAME, 0.1));
        return AdResult.Completed(NAME, "dummy_ad_unit");
    }
}

/// <summary>Takes the place of <see cref="AdvertisingMaxSdkModule"/> where no advert shall be seen.</summary>
public sealed class DummyAdvertisingModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<IAdvertising>();

    public override async Task Install(Resolver resolver)
    {
        // The service itself is discarded; the await only makes registration wait until it
        // resolves.
        await resolver.Get<IUserTrackingService>();
        (await resolver.Get<ICheatGamePropertiesRegistry>()).In(ConsoleGroups.Offers).Register(AdGameProperties.NoRewarded);
        await resolver.Register<IAdvertising>().ToAsync<DummyAdvertising>();
    }
}
