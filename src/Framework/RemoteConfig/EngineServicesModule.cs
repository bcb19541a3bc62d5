namespace Grellix.Framework;

/// <summary>Fetches the remote configuration in the background while other modules install, then publishes what answers from it.</summary>
public sealed class EngineServicesModule(IRemoteConfigService service) : ScriptableModule, IScriptableModuleWithPriority
{
    const string DEBUG_TIMER_CATEGORY = "engine_services";
    const float TIMEOUT_SECONDS = 5;
    const int MOST_TRIES = 3;

    readonly TaskCompletionSource<RemoteConfigResponse> response = new();
    Task background = Task.CompletedTask;

    public string EnvironmentId { get; init; } = "production";

    public bool IsFeatureVariantProvider { get; init; } = true;

    public bool IsEventsProvider { get; init; } = true;

    public int Priority => ScriptableModulePriority.LATE;

    /// <summary>The work in the background has ended, well or badly. What there is of the remote configuration can be read now.</summary>
    [field: ThreadStatic]
    public static bool IsEngineServicesDone { get; private set; }

    public override void Setup(ModuleSetup module)
    {
        module.Provides<IRemoteConfigService>();
        if (IsFeatureVariantProvider) module.Provides<IFeatureVariantProvider>();
        if (IsEventsProvider) module.Provides<IEventsProvider>();
        IsEngineServicesDone = false;
        background = RunInBackground();
    }

    public override async Task Install(Resolver resolver)
    {
        var analytics = await resolver.Get<IAnalytics>();
        analytics.Send("engine_remote_config", await GetStatus());
        resolver.Register<IRemoteConfigService>().To(service);
        if (IsFeatureVariantProvider) resolver.Register<IFeatureVariantProvider>().To(new EngineRemoteConfigFeatureVariantProvider(service));
        if (IsEventsProvider) resolver.Register<IEventsProvider>().To(new EngineRemoteConfigEventsProvider(service));
    }

    async Task<AnalyticsArg> GetStatus()
    {
        try
        {
            await background;
            return new AnalyticsArg("status", response.Task.IsCompleted ? $"{response.Task.Result.Origin}_{response.Task.Result.Status}" : "timeout");
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "The remote configuration can't be fetched");
            return new("status", "exception") { new AnalyticsArg("type", exception.GetType().Name) { new("message", exception.Message) } };
        }
    }

    async Task RunInBackground()
    {
        try
        {
            service.FetchCompleted += answer => response.TrySetResult(answer);
            await Wait.Seconds(0.2f);
            await WithRetry(Initialize);
            await WithRetry(Fetch);
            await InTime(response.Task);
        }
        finally
        {
            IsEngineServicesDone = true;
        }
    }

    async Task Initialize()
    {
        if (!InternetUtils.HasConnection()) return;
        using (DebugTimer.Create(DEBUG_TIMER_CATEGORY, "initialize")) await InTime(service.Initialize());
        if (service.IsSignedIn) return;
        using (DebugTimer.Create(DEBUG_TIMER_CATEGORY, "sign_in_anon")) await InTime(service.SignInAnonymously());
    }

    async Task Fetch()
    {
        using var timer = DebugTimer.Create(DEBUG_TIMER_CATEGORY, "fetch_config");
        service.SetEnvironment(EnvironmentId);
        service.StartFetch();
        await Wait.NextFrame();
    }

    static async Task WithRetry(Func<Task> call)
    {
        for (var tries = 1; ; tries++)
        {
            try
            {
                await call();
                return;
            }
            catch (Exception) when (tries < MOST_TRIES)
            {
                await Wait.UnscaledSeconds(1);
            }
        }
    }

    /// <summary>Whoever takes longer isn't waited for. That is no failure.</summary>
    static async Task InTime(Task task)
    {
        if (await Task.WhenAny(task, Wait.UnscaledSeconds(TIMEOUT_SECONDS).AsTask()) == task) await task;
    }
}
