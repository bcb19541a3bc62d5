/*
 * Installs the kit in stages. Services that need only the kit are registered first; then the
 * events are connected, the kit is started, and the install waits in turn for remote values, the
 * attribution id and consent. The kit's events set flags that EndsInTime watches. Each wait has
 * its own time limit, and running out of time lets the install go on with what it has.
 */
namespace Grellix.Framework;

/// <summary>Starts the publisher's kit and publishes what the game uses of it. Waits for remote values and the player's consent, but not for ever.</summary>
public sealed class PylonModule(IPylonKit kit) : ScriptableModule, IScriptableModuleWithPriority
{
    const string DEBUG_TIMER_CATEGORY = "PYLON MODULE";
    const float ADID_RETRY_SECONDS = 0.5f;

    /// <summary>
    /// One flag per thread, so that a report on one thread doesn't silence errors on another.
    /// ThreadStatic works only on static fields.
    /// </summary>
    [ThreadStatic] static bool isReportingCrash;

    /// <summary>
    /// Assigned in Install before the kit's events are connected, because their handlers use it
    /// without a null check.
    /// </summary>
    PylonAnalytics analytics = null!;
    bool remoteConfigCompleted, consentCompleted;

    /// <summary>Whether the player sees interstitials at all.</summary>
    public Func<bool> CanShowInterstitial { get; init; } = static () => true;

    public int Priority => ScriptableModulePriority.EARLY;

    public override void Setup(ModuleSetup module)
    {
        module.Provides<IPylonKit>();
        module.Provides<PylonAnalytics>();
        module.Provides<PylonGameProgression>();
        module.Provides<IPylonAnalytics>();
        module.Provides<IPylonPrivacy>();
        module.Provides<IPylonGameProgression>();
        module.Provides<IPylonAdjust>();
        module.Provides<IPylonMonetization>();
        module.Provides<IUserTrackingService>();
        InternetUtils.Initialize(() => kit.IsConnected); // other modules ask while they install
    }

    public override async Task Install(Resolver resolver)
    {
        using var timer = DebugTimer.Create(DEBUG_TIMER_CATEGORY, "TOTAL INSTALL");
        analytics = new PylonAnalytics(kit);
        var progression = new PylonGameProgression(kit, analytics);
        resolver.Register<IPylonKit>().To(kit);
        resolver.Register<PylonAnalytics>().To(analytics);
        resolver.Register<PylonGameProgression>().To(progression);
        resolver.Register<IPylonAnalytics>().To(analytics);
        resolver.Register<IPylonPrivacy>().To(new PylonPrivacy(kit));
        resolver.Register<IPylonGameProgression>().To(progression);

        // The handlers must be in place before Start: an event raised earlier would be lost, and
        // its wait would run to the time limit.
        kit.InstallationIdArrived += OnReceivedInstallationId;
        kit.RemoteFetchCompleted += OnRemoteFetchCompleted;
        kit.ConsentReady += OnConsentReady;
        kit.DeepLinkReceived += HandleDeepLink;
        var listening = Log.Listen(OnLogMessageReceived);
        (await resolver.Get<Lifetime>()).Register(listening.Dispose);

        var config = BootConfigurationsProvider.GetPylonModuleConfig;
        kit.Start();
        // A time-out is booked as a failed answer. That closes the matter, so remote settings
        // arriving later aren't applied by this module.
        if (!await EndsInTime(() => remoteConfigCompleted, config.RemoteConfigTimeout, "WAIT REMOTE CONFIG")) OnRemoteFetchCompleted(false);
        analytics.SetUserProperties(new Dictionary<string, string> { ["mmp"] = "1" });

        var sessions = (await resolver.Get<UdUserStatsRepo>()).SessionsCount.Value;
        Log.Information($"PylonInit::sessionCount={sessions}");
        if (sessions == 0) progression.MissionStarted(1);

        // The id is fixed here. If the search fails, PylonAdjust keeps the null or "NA" it was
        // given, even if the kit learns the id later.
        resolver.Register<IPylonAdjust>().To(new PylonAdjust(kit, await CollectAdjustAdid(config.AdjustAdIdTimeout)));
        // Passed as a function, so the answer can change while the game runs. The cooldown is
        // asked only if CanShowInterstitial agrees.
        var monetization = new PylonMonetization(kit, () => CanShowInterstitial() && InterstitialCooldownState.HasReachedInterstitialThreshold());
        monetization.Initialize();
        resolver.Register<IPylonMonetization>().To(monetization);
        // The result doesn't matter: consent that comes later still reaches OnConsentReady.
        await EndsInTime(() => consentCompleted, config.ConsentTimeout, "WAIT CONSENT");
        resolver.Register<IUserTrackingService>().To(new DummyUserTrackingService());
    }

    /// <summary>The first answer counts. One that comes after the time-out is ignored.</summary>
    void OnRemoteFetchCompleted(bool isSuccess)
    {
        Log.Information($"PylonModule::OnRemoteFetchCompletedEvent - isSuccess: {isSuccess}");
        if (remoteConfigCompleted)
        {
            Log.Warning("PylonModule::OnRemoteFetchCompletedEvent - Already completed, ignoring");
            return;
        }

        remoteConfigCompleted = true;
        // After a failure or time-out neither manager is touched. The values are read through
        // analytics, so that OverridingValues apply here too.
        if (isSuccess)
        {
            EmergencyFixesConfigManager.Instance.SetEmergencyFixesConfigData(analytics.GetStringValue);
            RemoteSegmentationManager.Instance.SetUserSegmentation(analytics.GetStringValue("PU_segmentation"));
        }
    }

    void OnConsentReady()
    {
        consentCompleted = true;
        // Sends the whole stored sum, marked as not being a new purchase.
        analytics.ReportEarlierPurchases();
    }

    void OnReceivedInstallationId(string id)
    {
        Log.Information($"PylonModule::OnReceivedFirebaseInstallationIdEvent - id: {id}");
        // The coupons manager also takes the callbacks of RegisterFirebaseIdCallback, so the id
        // has to go there as well as to the crash reports.
        CouponsManager.Instance.SetInstallationId(id);
        kit.SetCrashUser(id);
    }

    static void HandleDeepLink(string link)
    {
        if (link.Length > 0) App.Current.QueueDeepLink(link);
    }

    /// <summary>Comes from any thread. An error that happens while one is reported isn't reported itself.</summary>
    void OnLogMessageReceived(LogEntry entry)
    {
        // If SendCrash logs an error itself, that error comes back here on the same thread;
        // without the flag this could recurse endlessly. It is cleared in finally, since otherwise
        // an exception would stop this thread's reports for good.
        if (entry.Level != LogLevel.Error || isReportingCrash) return;
        isReportingCrash = true;
        try
        {
            kit.SendCrash(entry.Message, entry.Exception?.ToString() ?? "");
        }
        finally
        {
            isReportingCrash = false;
        }
    }

    /// <summary>
    /// Asks at once and then about every half second; a limit of 2 seconds gives roughly four
    /// tries, one of 0 none. If it fails, the last answer is returned as it is, which may be null,
    /// empty or "NA".
    /// </summary>
    async Task<string?> CollectAdjustAdid(float timeout)
    {
        using var timer = DebugTimer.Create(DEBUG_TIMER_CATEGORY, "COLLECT ADJUST ADID");
        var deadline = Clock.RealTime + timeout;
        string? id = null;
        while (Clock.RealTime < deadline)
        {
            id = kit.AttributionId;
            if (IsKnown(id)) break;
            await Wait.UnscaledSeconds(ADID_RETRY_SECONDS);
        }

        if (IsKnown(id)) Log.Information($"PylonModule::CollectAdjustAdid - Success! Got ADID '{id}'");
        else Log.Warning("PylonModule::CollectAdjustAdid - Failed to get valid ADID ");
        return id;

        static bool IsKnown(string? id) => !string.IsNullOrEmpty(id) && !id.Equals("NA", StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// Unscaled time keeps a paused or slowed game from stretching the limit. The condition is
    /// asked once more after the wait, so an answer that arrives together with the deadline still
    /// counts as in time.
    /// </summary>
    static async Task<bool> EndsInTime(Func<bool> hasEnded, float timeout, string step)
    {
        using var timer = DebugTimer.Create(DEBUG_TIMER_CATEGORY, step);
        var deadline = Clock.UnscaledTime + timeout;
        await Wait.Until(() => hasEnded() || Clock.UnscaledTime >= deadline);
        if (hasEnded()) return true;
        Log.Warning($"PylonModule: {step} - Timed out after {timeout}s");
        return false;
    }
}
