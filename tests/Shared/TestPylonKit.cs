/*
 * Plays the part of the kit from memory: values, configuration and adverts are what the test put
 * in, and what the game sends becomes a line of text in Reports. The events are raised by hand
 * with the methods from CompleteFetch to ChangeReadiness, which change no property of the kit.
 * Start does nothing unless the test has set Started.
 */
namespace Grellix.Tests;

/// <summary>A publisher's kit that notes what it hears and does what the test says.</summary>
sealed class TestPylonKit : IPylonKit
{
    public event Action<bool>? RemoteFetchCompleted;

    public event Action? ConsentReady;

    public event Action<string>? InstallationIdArrived;

    public event Action<string>? DeepLinkReceived;

    public event Action<bool, string>? RewardedReadyChanged;

    /// <summary>All reports as "name key=value key=value". Crashes come from any thread.</summary>
    public List<string> Reports { get; } = [];

    public Dictionary<string, string> Values { get; } = [];

    public Dictionary<string, string> Configuration { get; } = [];

    /// <summary>How the next adverts end. Without an entry there are none.</summary>
    public Queue<ShownAd> Adverts { get; } = [];

    /// <summary>How it answers when it is started. By itself it says nothing.</summary>
    public Action? Started { get; set; }

    public bool IsConnected { get; set; } = true;

    public bool IsRemoteFetchComplete { get; set; } = true;

    public string? AttributionId { get; set; } = "attribution";

    public bool IsPremium { get; set; }

    public bool HasPrivacySettings => true;

    public int BannerHeight { get; private set; }

    public void Start() => Started?.Invoke();

    public string? GetConfiguration(string service) => Configuration.GetValueOrDefault(service);

    /// <summary>
    /// A missing key gives an empty text here, while GetConfiguration gives null.
    /// </summary>
    public string GetValue(string key) => Values.GetValueOrDefault(key, "");

    public void SendEvent(AnalyticsTargets targets, string name, IReadOnlyDictionary<string, object> parameters) => Note(name, parameters);

    public void SendAttribution(string token, IReadOnlyDictionary<string, object> parameters) => Note($"attribution:{token}", parameters);

    public void SetUserProperties(IReadOnlyDictionary<string, string> properties) => Note("properties", properties);

    public void SetCrashUser(string id) => Note($"crash user {id}", new Dictionary<string, string>());

    public void SendCrash(string message, string trace)
    {
        lock (Reports) Reports.Add($"crash {message}");
    }

    public void ReportRevenue(double dollars, bool isNewPurchase) => Note("revenue", new Dictionary<string, object> { ["dollars"] = dollars, ["new"] = isNewPurchase });

    /// <summary>
    /// Readiness follows the queue and ignores the location. Filling the queue raises no event; a
    /// test that needs one calls ChangeReadiness.
    /// </summary>
    public bool IsRewardedReady(string location) => Adverts.Count > 0;

    /// <summary>
    /// Takes the advert out of the queue, so two entries serve two calls, and an empty queue gives
    /// null. The task is already complete, so awaiting it does not suspend. Interstitials take from
    /// the same queue.
    /// </summary>
    public Task<ShownAd?> ShowRewarded(string location) => Task.FromResult(Adverts.TryDequeue(out var shown) ? shown : null);

    public Task<ShownAd?> ShowInterstitial(string location) => ShowRewarded(location);

    public bool ShowBanner()
    {
        BannerHeight = 100;
        return true;
    }

    public bool HideBanner()
    {
        BannerHeight = 0;
        return true;
    }

    public void ShowPrivacySettings()
    {
    }

    public void CompleteFetch(bool isSuccess) => RemoteFetchCompleted?.Invoke(isSuccess);

    public void GiveConsent() => ConsentReady?.Invoke();

    public void GiveInstallationId(string id) => InstallationIdArrived?.Invoke(id);

    public void OpenLink(string link) => DeepLinkReceived?.Invoke(link);

    public void ChangeReadiness(bool isReady, string location) => RewardedReadyChanged?.Invoke(isReady, location);

    /// <summary>
    /// A name "win" with level 3 becomes "win level=3", and without parameters the name stands
    /// alone. Numbers follow the current culture, and a bool reads True or False.
    /// </summary>
    void Note<T>(string name, IReadOnlyDictionary<string, T> parameters) =>
        Reports.Add(string.Join(' ', [name, .. parameters.Select(pair => $"{pair.Key}={pair.Value}")]));
}
