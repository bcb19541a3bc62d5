/*
 * Checks that the start of the game gets past the remote config service whatever that service
 * does, and that a file of the player can take its place. The first theory installs
 * EngineServicesModule with a FaultyService, which breaks one chosen operation, and a Consumer
 * that waits for the two providers. It then compares the frames used, the one reported event and
 * what the providers know. The second theory reads a local services file through
 * LocalRemoteConfigService.
 */
namespace Grellix.Framework.Tests;

public sealed class EngineServicesTests : IDisposable
{
    readonly TestApp<PurseData> app = new(static args => new PurseData(args));
    readonly SentEvents events = new();

    public void Dispose()
    {
        // The connection check is static and outlives the test, so it is set back to offline for
        // whoever runs next.
        InternetUtils.Initialize(static () => false);
        app.Dispose();
    }

    // Where the service fails, how, what is reported, and how many seconds the start waits.
    [Theory]
    [InlineData("", "", "status=Remote_Success", 1)]
    [InlineData("initialize", "fails", "status=exception", 4)]
    [InlineData("initialize", "fails once", "status=Remote_Success", 2)]
    [InlineData("initialize", "never answers", "status=Remote_Success", 6)]
    [InlineData("sign in", "fails", "status=exception", 4)]
    [InlineData("sign in", "never answers", "status=Remote_Success", 6)]
    [InlineData("environment", "fails", "status=exception", 4)]
    [InlineData("fetch", "fails", "status=exception", 4)]
    [InlineData("fetch", "never answers", "status=timeout", 6)]
    public void Whatever_the_service_does_the_start_goes_on(string operation, string fault, string status, int seconds)
    {
        using var log = new LogCapture();
        InternetUtils.Initialize(static () => true);
        var service = new FaultyService(operation, fault);
        var consumer = new Consumer();
        // The consumer is listed first although the others provide what it needs; its awaits in
        // Install let it wait for them.
        var install = ScriptableModuleInstaller.Install(
            [consumer, new AnalyticsOf(events), new EngineServicesModule(service)], GamePlatform.ANDROID_PROD, static _ => { }, app.App.Container);

        // Frames last 0.1 seconds, so ten make a second: a start that may wait 6 seconds has to
        // end within 60 frames. The upper bound is what catches a start that hangs.
        Assert.InRange(install.TurnFrames(seconds: 0.1), 1, seconds * 10);

        Assert.True(EngineServicesModule.IsEngineServicesDone);
        // Retries must not report again: one event is expected even where an operation failed
        // several times.
        Assert.StartsWith($"engine_remote_config {status}", Assert.Single(events.All));
        var isKnown = status == "status=Remote_Success";
        // After a failure the providers are still there, hence the null-forgiving operators, but
        // they find nothing under the key.
        Assert.Equal(isKnown, consumer.Variants!.TryGetVariantsString("Speed", out var variants));
        Assert.Equal(isKnown ? "A,B" : null, variants);
        Assert.Equal(isKnown, consumer.Events!.TryGetEventsDate("Speed", out _));
    }

    [Theory]
    [InlineData("""{ "remote": { "Speed": "A,B", "Count": 3, "On": true } }""", "A,B", 3, true)]
    [InlineData("""{ "remote": [] }""", "none", -1, false)]
    [InlineData("""{ "remote": { "Speed": """, "none", -1, false)]
    [InlineData(null, "none", -1, false)]
    public void The_players_file_stands_in_for_the_services(string? file, string speed, int count, bool isOn)
    {
        using var log = new LogCapture();
        var folder = Directory.CreateTempSubdirectory("grellix");
        // The folder has to be open before PathOf is asked, and the file has to be written before
        // LocalServices reads it.
        PlayerData.Open(folder.FullName);
        if (file is not null) File.WriteAllText(PlayerData.PathOf("services.json"), file);

        var service = new LocalRemoteConfigService(LocalServices.Read());
        Assert.Null(service.Current);
        service.StartFetch();
        // The fetch gets one frame to finish, in which no time passes. Before the fetch Current is
        // null.
        Frame.Turn(0);

        Assert.Equal((speed, count, isOn), (service.Current!.GetString("Speed", "none"), service.Current.GetInt("Count", -1), service.Current.GetBool("On")));
        // Only the file that is cut off ends with a colon and a space, and only it is worth a
        // message. A list in place of the object, or no file at all, silently gives the fallback
        // values.
        Assert.Equal(file?.EndsWith(": ") == true ? 1 : 0, log.Messages.Count(static message => message.Contains("services.json")));
        folder.Delete(recursive: true);
    }

    sealed class Consumer : ScriptableModule
    {
        public IFeatureVariantProvider? Variants { get; private set; }

        public IEventsProvider? Events { get; private set; }

        public override void Setup(ModuleSetup module)
        {
        }

        public override async Task Install(Resolver resolver)
        {
            // Each Get ends when a module has registered the type, so the properties stay null
            // until the install has come this far.
            Variants = await resolver.Get<IFeatureVariantProvider>();
            Events = await resolver.Get<IEventsProvider>();
        }
    }

    sealed class AnalyticsOf(SentEvents events) : ScriptableModule
    {
        /// <summary>
        /// Setup announces the type and Install below registers it.
        /// </summary>
        public override void Setup(ModuleSetup module) => module.Provides<IAnalytics>();

        public override Task Install(Resolver resolver)
        {
            resolver.Register<IAnalytics>().To(events.Analytics);
            return Task.CompletedTask;
        }
    }

    /// <summary>Knows one value, unless one of its operations "fails", "fails once" or "never answers".</summary>
    sealed class FaultyService(string faultyOperation, string fault) : IRemoteConfigService, IRemoteConfig
    {
        int calls;
        bool isFetched;

        public event Action<RemoteConfigResponse>? FetchCompleted;

        public bool IsSignedIn => false;

        public IRemoteConfig? Current => isFetched ? this : null;

        public string EnvironmentId => "";

        public RemoteConfigOrigin Origin => RemoteConfigOrigin.Remote;

        public string AssignmentId => "";

        public Task Initialize() => Answer("initialize");

        public Task SignInAnonymously() => Answer("sign in");

        /// <summary>
        /// There is no task to hand back here, so Done has to bring a failure out to the caller.
        /// </summary>
        public void SetEnvironment(string environmentId) => Answer("environment").Done();

        public void StartFetch()
        {
            // An answer that never comes isn't completed, so no event is raised and only the
            // caller's time limit ends the wait. A failed answer is completed and goes on to Done,
            // before anything counts as fetched.
            if (Answer("fetch") is not { IsCompleted: true } answer) return;
            answer.Done();
            // Set before the event, so that a handler that reads Current already finds the config.
            isFetched = true;
            FetchCompleted?.Invoke(new RemoteConfigResponse(Origin, RemoteConfigStatus.Success));
        }

        public bool HasKey(string key) => key == "Speed";

        /// <summary>
        /// Answers the same for any key; HasKey alone limits the known values to Speed.
        /// </summary>
        public string GetString(string key, string otherwise) => "A,B";

        public bool GetBool(string key, bool otherwise) => otherwise;

        public int GetInt(string key, int otherwise) => otherwise;

        public float GetFloat(string key, float otherwise) => otherwise;

        Task Answer(string operation)
        {
            // The call is counted only for the fault "fails once", because && is evaluated before
            // || and stops early. The first call makes 1 and fails, the second makes 2 and
            // succeeds.
            if (operation != faultyOperation || fault == "fails once" && ++calls > 1) return Task.CompletedTask;
            return fault == "never answers" ? new TaskCompletionSource().Task : Task.FromException(new IOException($"No {operation} today"));
        }
    }
}
