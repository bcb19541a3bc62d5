using System.Globalization;

namespace Grellix.Game;

/// <summary>Acts the publisher's kit on this computer: adverts are little scenes, reports go to a file, remote values come from one.</summary>
sealed class LocalPylonKit : IPylonKit
{
    const string ANY_LOCATION = "default";
    const float REWARDED_SECONDS = 3, INTERSTITIAL_SECONDS = 2;
    const string LAST_INTERSTITIAL = "last_interstitial";

    /// <summary>What is asked for and not in the player's file.</summary>
    static readonly Dictionary<string, string> usualValues = new()
    {
        [AfkBannerSystem.AfkEnabled] = "true", // its strip is no advert, so it comes without being asked for
        ["rv_booster_offer_active_time_sec"] = "45",
        ["rv_booster_offer_delay_after_sec"] = "1500", // by default one would come each half minute
    };

    static readonly TimeSpan betweenInterstitials = TimeSpan.FromMinutes(30);

    /// <summary>What every advert earns, so that milestones can be reached.</summary>
    static readonly AdRevenue revenue = new(0.1, "local", "little_scene");

    readonly BannerStrip banner = new();
    readonly ScenesOfToday scenes;
    readonly LocalServices services;
    readonly AnalyticsLog log;
    bool hasAds;
    int adverts;

    /// <param name="services">What the player's file says.</param>
    /// <param name="log">Takes all reports.</param>
    /// <param name="getNow">The clock of the game, whose days count. Without one, that of the computer.</param>
    public LocalPylonKit(LocalServices services, AnalyticsLog log, Func<DateTime>? getNow = null)
    {
        this.services = services;
        this.log = log;
        hasAds = services.IsOn("ads");
        scenes = new ScenesOfToday(getNow ?? (static () => Clock.UtcNow));
    }

    public event Action<bool>? RemoteFetchCompleted;

    public event Action? ConsentReady;

    public event Action<string>? InstallationIdArrived;

    public event Action<string>? DeepLinkReceived
    {
        add { } // the program itself is given links
        remove { }
    }

    public event Action<bool, string>? RewardedReadyChanged;

    /// <summary>Whether there are adverts at all. Can be switched while the game runs.</summary>
    public bool HasAds
    {
        get => hasAds;
        set
        {
            hasAds = value;
            if (!value) banner.Hide();
            RewardedReadyChanged?.Invoke(value, ANY_LOCATION);
        }
    }

    public bool IsConnected => true;

    public bool IsRemoteFetchComplete { get; private set; }

    public string? AttributionId { get; private set; }

    public bool IsPremium => false;

    public bool HasPrivacySettings => true;

    public int BannerHeight => banner.PixelHeight;

    public void Start() => Frame.Post(() =>
    {
        var id = CouponsManager.Instance.GetInstallationId();
        if (id == CouponsManager.DefaultInstallationId) id = Guid.NewGuid().ToString();
        AttributionId = id;
        InstallationIdArrived?.Invoke(id);
        IsRemoteFetchComplete = true;
        RemoteFetchCompleted?.Invoke(true);
        ConsentReady?.Invoke();
    });

    public string? GetConfiguration(string service) => services.Get("configuration", service);

    public string GetValue(string key) => services.Get("kit", key) ?? usualValues.GetValueOrDefault(key, "");

    public void SendEvent(AnalyticsTargets targets, string name, IReadOnlyDictionary<string, object> parameters) => log.Add("event", name, parameters);

    public void SendAttribution(string token, IReadOnlyDictionary<string, object> parameters) => log.Add("attribution", token, parameters);

    public void SetUserProperties(IReadOnlyDictionary<string, string> properties) => log.Add("user", "properties", properties);

    public void SetCrashUser(string id) => log.Add("user", "crashes", id);

    public void SendCrash(string message, string trace) => log.Add("crash", message, trace);

    public void ReportRevenue(double dollars, bool isNewPurchase) => log.Add("revenue", isNewPurchase ? "purchase" : "total", dollars);

    public bool IsRewardedReady(string location) => hasAds && scenes.AreLeft;

    public async Task<ShownAd?> ShowRewarded(string location)
    {
        if (!hasAds) return null;
        if (!scenes.AreLeft)
        {
            ProgramPanels.Tell(LocalizationService.Localize("NO_MORE_SCENES"), LocalizationService.Localize("NEW_SCENES"));
            return null;
        }

        if (!await Show(REWARDED_SECONDS)) return new ShownAd(false, revenue with { Dollars = 0 });
        scenes.CountOne();
        return new ShownAd(true, revenue);
    }

    public async Task<ShownAd?> ShowInterstitial(string location)
    {
        if (!hasAds || !IsTimeForInterstitial()) return null;
        Preferences.Set(LAST_INTERSTITIAL, Clock.UtcNow.ToString("O", CultureInfo.InvariantCulture));
        await Show(INTERSTITIAL_SECONDS);
        return new ShownAd(false, revenue);
    }

    public bool ShowBanner() => hasAds && banner.Show();

    public bool HideBanner() => banner.Hide();

    public void ShowPrivacySettings() => ProgramPanels.Show(new ProgramPanel(LocalizationService.Localize("PRIVACY_TITLE"))
    {
        Text = string.Format(LocalizationService.Localize("PRIVACY_TEXT"), PlayerData.Folder),
        Yes = LocalizationService.Localize("ALERT_BUTTON_OK"),
    });

    /// <summary>A clock that was put back keeps none away.</summary>
    static bool IsTimeForInterstitial() =>
        !DateTime.TryParse(Preferences.Get(LAST_INTERSTITIAL, ""), CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var last)
        || (Clock.UtcNow - last).Duration() >= betweenInterstitials;

    /// <summary>The world stands still meanwhile.</summary>
    /// <returns>Whether the player has watched to the end.</returns>
    async Task<bool> Show(float seconds)
    {
        var number = adverts++;
        var pause = $"Advert {number}";
        TimeScale.Pause(pause);
        try
        {
            return await ProgramPanels.Show(new ProgramPanel(LocalizationService.Localize("ADVERT_TITLE"))
            {
                Picture = AdvertScene.Choose(number, seconds),
                PictureHeight = 700,
                Seconds = seconds,
                No = LocalizationService.Localize("ADVERT_SKIP"),
            }) == PanelAnswer.TimeIsUp;
        }
        finally
        {
            TimeScale.Resume(pause);
        }
    }
}
