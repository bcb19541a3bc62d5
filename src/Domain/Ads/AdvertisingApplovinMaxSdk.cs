namespace Grellix.Domain;

/// <summary>The game's adverts, shown by the publisher's kit. Tells the world what each one has earned.</summary>
public sealed class AdvertisingApplovinMaxSdk : IAdvertising
{
    const float REFRESH_SECONDS = 1;
    const string UNKNOWN = "NA";

    readonly Lifetime lifetime;
    readonly Features features;
    readonly GamePropertiesModel properties;
    readonly MaxSdkAdConfiguration configuration;
    readonly World world;
    readonly IPylonMonetization monetization;
    readonly Atom<int> version;
    readonly Computed<bool> isRewardedAvailable;

    public AdvertisingApplovinMaxSdk(
        Lifetime lifetime, Features features, GamePropertiesModel properties, MaxSdkAdConfiguration configuration, World world, IPylonMonetization monetization)
    {
        this.lifetime = lifetime;
        this.features = features;
        this.properties = properties;
        this.configuration = configuration;
        this.world = world;
        this.monetization = monetization;
        version = new Atom<int>(lifetime, 0);
        isRewardedAvailable = new Computed<bool>(lifetime, () => IsAlwaysReady || monetization.IsRewardedAdReady());
        monetization.ReadyEvent += _ => RefreshAdAvailability();
        monetization.ReadyEventLocation += (_, _) => RefreshAdAvailability();
        RefreshAgainAndAgain().Forget();
    }

    /// <summary>The kit keeps to itself whether one is ready.</summary>
    public bool IsInterstitialAvailable => false;

    public bool IsRewardedAvailable => isRewardedAvailable.Value;

    public List<string> AdditionalRewardedToCache { get; } = [];

    public Action<AdResult>? OnInterstitialResult { get; set; }

    public string CurrentRewardedAdUnit => configuration.RewardedAdUnitOverride?.AdUnit ?? configuration.Rewarded;

    public bool IsRewardedAdReady(string location) => IsAlwaysReady || monetization.IsRewardedAdReady(location);

    public async Task<AdResult> ShowRewarded(string location)
    {
        RefreshAdAvailability();
        var (result, revenue) = await monetization.ShowRewarded(location);
        if (NetworkOf(result) is { } network) PublishImpression(AdType.Rewarded, "REWARDED", network, location, CurrentRewardedAdUnit, revenue ?? 0);
        RefreshAdAvailability();
        return result;
    }

    public async Task<AdResult> ShowInterstitial(string location)
    {
        var result = AdResult.NotAvailable("DISABLED");
        if (AreInterstitialsEnabled())
        {
            RefreshAdAvailability();
            (result, var revenue) = await monetization.ShowInterstitial(location);
            RefreshAdAvailability();
            if (result is AdCompleted completed) PublishImpression(AdType.Interstitial, "INTERSTITIAL", completed.AdNetwork, location, UNKNOWN, revenue ?? 0);
        }

        OnInterstitialResult?.Invoke(result);
        return result;
    }

    public void CacheAdditionalRewarded(string adUnitId) => Log.Information("CacheAdditionalRewarded: Caching happens through Pylon");

    public void CacheRewarded() => Log.Information("CacheRewarded: Caching reward happens on on Kestrel side");

    public void CacheInterstitial() => Log.Information("CacheInterstitial: Interstitials Not supported");

    /// <summary>Whoever has read whether an advert is ready asks again.</summary>
    public void RefreshAdAvailability()
    {
        if (!lifetime.IsEnded) version.Invalidate();
    }

    public bool AreInterstitialsEnabled()
    {
        var areEnabled = features.IsEnabled(MaxSdkFeatureToggles.InterstitialsEnabled);
        Log.Information($"AreInterstitialsEnabled: {areEnabled}");
        return areEnabled;
    }

    /// <summary>Otherwise the kit knows. Whoever reads this asks it again after each refresh.</summary>
    bool IsAlwaysReady
    {
        get
        {
            _ = version.Value; // the kit's answer can't be followed by itself
            return properties.Get(MaxSdkGameProperties.RewardedAlwaysAvailable);
        }
    }

    /// <summary>Nothing if no advert was shown.</summary>
    static string? NetworkOf(AdResult result) => result switch
    {
        AdCompleted completed => completed.AdNetwork,
        AdCanceled canceled => canceled.AdNetwork,
        _ => null,
    };

    void PublishImpression(AdType type, string format, string network, string location, string unit, double revenue)
    {
        world.PublishNextFrame(new AdImpressionEvent(type, null, network, location, unit, revenue));
        world.PublishNextFrame(new RevenuePaidEvent(unit, format, network, UNKNOWN, location, UNKNOWN, revenue));
    }

    async Task RefreshAgainAndAgain()
    {
        while (!lifetime.IsEnded)
        {
            RefreshAdAvailability();
            await Wait.UnscaledSeconds(REFRESH_SECONDS);
        }
    }
}

/// <summary>What the mediation service knows the game's adverts by.</summary>
/// <param name="SdkKey">The game itself.</param>
/// <param name="Rewarded">The unit of rewarded adverts.</param>
/// <param name="Inter">The unit of interstitials.</param>
/// <param name="RewardedAdUnitOverride">Chooses the rewarded unit in place of the usual one.</param>
public sealed record MaxSdkAdConfiguration(string SdkKey, string Rewarded, string Inter, IMaxSdkAdUnitOverride? RewardedAdUnitOverride = null);

public interface IMaxSdkAdUnitOverride
{
    string? AdUnit { get; }

    /// <summary>Goes on to the next unit.</summary>
    void OnAdClosed();
}

/// <summary>Begins with any of the units. As nobody tells it of closed adverts, that one stays until the next start.</summary>
public sealed class MaxSdkRotatedAdUnitOverride(IReadOnlyList<string> adUnits) : IMaxSdkAdUnitOverride
{
    int adUnitIndex = Chance.Whole(0, adUnits.Count);

    public string AdUnit => adUnits[adUnitIndex];

    public void OnAdClosed() => adUnitIndex = (adUnitIndex + 1) % adUnits.Count;

    /// <summary>Reads "unit | unit | unit". Nothing if there is none.</summary>
    public static MaxSdkRotatedAdUnitOverride? Read(string text)
    {
        var units = text.Split('|', StringSplitOptions.RemoveEmptyEntries);
        return units.Length == 0 ? null : new MaxSdkRotatedAdUnitOverride([.. units.Select(static unit => unit.Trim())]);
    }
}

[KeysOf(typeof(FeatureDef))]
public static class MaxSdkFeatureToggles
{
    public static readonly FeatureToggleName InterstitialsEnabled = "InterstitialsEnabled";
}

public sealed class AdvertisingMaxSdkModule(MaxSdkAdConfiguration adConfiguration) : ScriptableModule
{
    /// <summary>Two lists of rewarded units. Of both the second counts.</summary>
    static readonly FeatureToggleName[] rotatedUnits = ["MaxSdkRotatedRewardedAdUnits_Android", "MaxSdkRotatedRewardedAdUnits_iOS"];

    public override void Setup(ModuleSetup module) => module.Provides<IAdvertising>();

    public override async Task Install(Resolver resolver)
    {
        await resolver.Get<IUserTrackingService>();
        var properties = (await resolver.Get<ICheatGamePropertiesRegistry>()).In(ConsoleGroups.Offers);
        properties.Register(AdGameProperties.NoRewarded);
        properties.Register(MaxSdkGameProperties.RewardedAlwaysAvailable);

        var features = await resolver.Get<Features>();
        var configuration = adConfiguration;
        foreach (var name in rotatedUnits)
        {
            if (!features.IsFeatureExist(name) || MaxSdkRotatedAdUnitOverride.Read(features.GetText(name)) is not { } units) continue;
            configuration = configuration with { RewardedAdUnitOverride = units };
            Log.Information($"MaxSdk - Register RotatedAdUnit override: {features.GetText(name)}");
        }

        await resolver.Register<IAdvertising>().ToAsync<AdvertisingApplovinMaxSdk, MaxSdkAdConfiguration>(configuration);
    }
}
