using System.Reflection;
using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>What is there before everything else: makes the application and starts it, step by step.</summary>
public abstract class BootLoader : IDisposable
{
    const string DEBUG_TIMER_BOOT = "boot";

    readonly LifetimeController lifetimeController = new();
    readonly ExceptionReporter exceptions;
    readonly PreloaderUI preloaderUi;

    /// <param name="platform">One of <see cref="GamePlatform"/>: modules and configuration choose by it.</param>
    /// <param name="preloaderUi">Covers the screen until the game can be played.</param>
    protected BootLoader(string platform, PreloaderUI preloaderUi)
    {
        SuccessLaunch = false;
        this.preloaderUi = preloaderUi;
        ModelLifetime = Lifetime.CreateNested().Lifetime;
        App.Current = App = new App(platform);
        exceptions = new ExceptionReporter(App);
    }

    /// <summary>The start has come to its end without a failure.</summary>
    [field: ThreadStatic]
    public static bool SuccessLaunch { get; internal set; }

    public App App { get; }

    /// <summary>The link that the game was opened with, if any.</summary>
    public string? LaunchAddress { get; init; }

    /// <summary>Where the content is, the game's own folder first. Nothing stands for that one alone.</summary>
    public string[] ContentFolders { get; init; } = [];

    /// <summary>Writes everything to the log, not only errors.</summary>
    public bool IsDebugLogsEnabled { get; init; }

    /// <summary>Ends when the game stops.</summary>
    public Lifetime Lifetime => lifetimeController.Lifetime;

    /// <summary>Of services and models. It ends last: what ends with the game, as an open page, still reads and writes them.</summary>
    protected Lifetime ModelLifetime { get; }

    /// <summary>The game's own code, in the order in which it is scanned for handlers and systems.</summary>
    protected abstract IReadOnlyList<Assembly> GetGameAssemblies();

    /// <summary>All modules, in order.</summary>
    protected abstract IEnumerable<IScriptableModule> GetModules(World world, SystemsGroupRegistration registration, IReadOnlyList<Assembly> assemblies);

    /// <summary>Another page is on top now.</summary>
    protected virtual void OnNavigatorRouteChanged(PageRoute route)
    {
        App.FlowContext.RequestAppUpdateFlow();
        Log.Information($"Route changed: {route.Name}");
    }

    /// <summary>A step of the start for derived classes.</summary>
    protected virtual Task Init() => Task.CompletedTask;

    /// <summary>Starts the game. The task ends when it can be played, or when the start has failed and the player knows.</summary>
    public async Task Boot()
    {
        using var bootTimer = DebugTimer.Create(DEBUG_TIMER_BOOT, "Boot");
        World.Default.Failed += exceptions.OnException;
        App.FlowFailed += exception => exceptions.OnException("Flow", exception);
        WindowEvents.OnPaused(Lifetime, OnPaused);
        WindowEvents.OnQuitting(Lifetime, Quit);
        preloaderUi.Show();
        if (!IsDebugLogsEnabled) Log.Level = LogLevel.Error;

        try
        {
            Frame.IsHurried = true;
            await Startup();
            App.Container.Get<IAnalytics>().Send("boot_time", new("seconds", (int)bootTimer.Elapsed.TotalSeconds), new("installer", "unknown"));
            SuccessLaunch = true;
            Log.Information("Bootloader::APP LAUNCH SUCCESS!");
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "Bootloader::APP LAUNCH FAILED!");
            var reason = ReasonOf(exception);
            Log.Error($"The game can't start: {reason}");
            SendBootErrorAnalytics((int)bootTimer.Elapsed.TotalSeconds, exception);
            End(); // nothing half-started may be saved
            Frame.IsHurried = false;
            await TellFailure(reason);
            WindowEvents.RequestQuit();
        }
    }

    /// <summary>What began it. Of a file's failure the outermost message counts: only that one names the file.</summary>
    static string ReasonOf(Exception exception)
    {
        while (exception is not IOException && exception.InnerException is { } cause) exception = cause;
        return exception.Message;
    }

    /// <summary>Perhaps the saved game is to blame. Then the next start would fail as well.</summary>
    static async Task TellFailure(string message)
    {
        try
        {
            if (!UserDataStatics.IsLoaded || !UserDataStatics.HasOlderGame) await MessageBox.Show(Host.Product, message, LocalizationService.Localize("CORE_UNHANDLED_ERROR_QUIT", "Quit"));
            else if (await SaveNotices.OfferBackupAfter(message)) UserDataStatics.GoBackToBackup();
        }
        catch (IOException exception)
        {
            Log.Exception(exception, "The backup can't take the place of the saved game");
        }
    }

    /// <summary>As if a link had opened the game.</summary>
    public void EmulateDeepLinkActivation(string link) => App.QueueDeepLink(link);

    public virtual void Dispose()
    {
        End();
        World.Default.Failed -= exceptions.OnException;
        App.Current = null;
    }

    /// <summary>The back ends end with the game, so what was reported until now has to reach them first.</summary>
    void End()
    {
        try
        {
            FlushAnalytics();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "The last reports are lost");
        }

        lifetimeController.End();
    }

    void FlushAnalytics()
    {
        if (App.Container.TryGet<IAnalytics>(out var analytics)) analytics.Flush();
    }

    async Task Startup()
    {
        var world = World.Default;
        var registration = new SystemsGroupRegistration();

        await Wait.Frames(5);
        await Step("initialize_assets", () => Assets.Open(ContentFolders.Length > 0 ? ContentFolders : [Assets.HomeFolder]));
        await Step("load_services_scene", static () => AssetUtils.LoadSceneAsync("scenes/Services"));
        await Step("init_dirty_data_type_model", DirtyDataTypeModel.Initialize);
        DebugLogAppInfo();
        await Step("run_reactive_ui_app", RunInterface);
        await Step("configure_localization", ConfigureLocalization);
        await Init();
        await Step("install_modules", () => InstallModules(world, registration));
        await Step("force_update_check", static () => InternetUtils.HasConnection() ? BootEvents.InvokeForceUpdateCheck() : Task.CompletedTask);
        await Step("init_app_container", InitializeModels);
        await Step("preload_ui", static () => { _ = Styles.Current; }); // templates are read when they are needed
        await Step("run_app_startup_flow", RunStartupFlow);
        await Step("install_world", () => InstallRegistrationsToWorld(Lifetime, world, registration));
        Frame.IsHurried = false;
        new MainLoop(App, lifetimeController).Run().Forget(); // what greets the player is there before he can play
        await Wait.Frames(3); // the first pictures of the place take longer: a full bar would stand still meanwhile, and the fading would be over with them
        await preloaderUi.AnimateHide();
        if (Preferences.WereLost) ProgramPanels.Tell(LocalizationService.Localize("PREFERENCES_LOST_TITLE"), LocalizationService.Localize("PREFERENCES_LOST_TEXT"), seconds: 12);
        FeaturesUI.ShowIfWanted().Forget();
    }

    /// <summary>Each step begins in a frame of its own, so that the bar goes on.</summary>
    static async Task Step(string name, Func<Task> work)
    {
        await Wait.NextFrame();
        using (DebugTimer.Create(DEBUG_TIMER_BOOT, name)) await work();
    }

    static Task Step(string name, Action work) => Step(name, () =>
    {
        work();
        return Task.CompletedTask;
    });

    /// <summary>The first page is empty: the loading screen covers it.</summary>
    async Task RunInterface()
    {
        MainCameraControl.Init();
        ScreenSafeArea.Init();
        var appNavigator = new GlobalKey<NavigatorState>();
        var loader = new PageRoute(new RouteSettings("loader", ModalType.FullScreen), static _ => new EmptyWidget());
        _ = new WidgetApp(new NavigatorWidget(loader) { Key = appNavigator }, Lifetime);
        while (appNavigator.Current is null) await Wait.NextFrame();

        var navigator = appNavigator.Current;
        App.SetNavigator(navigator);
        Reaction.On(Lifetime, () => navigator.Top, OnNavigatorRouteChanged);
    }

    async Task ConfigureLocalization()
    {
        var pages = new AssetCache<LocalizationPage>();
        await pages.Preload("Localizations");
        var isForDevelopers = App.Platform == GamePlatform.EDITOR || App.Platform.EndsWith("_DEV", StringComparison.Ordinal);
        LocalizationService.Configure(pages.EnumeratePaths().Select(pages.Get), isForDevelopers);
    }

    async Task InstallModules(World world, SystemsGroupRegistration registration)
    {
        Assembly[] assemblies = [.. GetGameAssemblies(), typeof(BootLoader).Assembly];
        using (ModelSafety.EnterModulesInstallPhase())
            await ScriptableModuleInstaller.Install(GetModules(world, registration, assemblies), App.Platform, preloaderUi.UpdateProgress, App.Container);
        FlushAnalytics();
    }

    void InitializeModels()
    {
        foreach (var model in App.Container.OfType<Model>().ToList()) model.Initialize();
    }

    async Task RunStartupFlow()
    {
        if (!string.IsNullOrEmpty(LaunchAddress)) App.QueueDeepLink(LaunchAddress);
        var link = App.TryConsumeDeepLink(out var queued) ? queued : null;
        if (App.IsFlowHandlerExist<AppStartupFlow>()) await App.InitiateFlow(new AppStartupFlow(link), checkSingle: true);
    }

    /// <summary>The groups run in the order of their registration.</summary>
    static void InstallRegistrationsToWorld(Lifetime lifetime, World world, SystemsGroupRegistration registration)
    {
        var order = 10001;
        foreach (var install in registration.ActionInstallers)
        {
            var group = new SystemGroup();
            install(group);
            var groupOrder = order++;
            lifetime.Bracket(() => world.AddGroup(groupOrder, group), () => world.RemoveGroup(group));
        }
    }

    /// <summary>The player may leave in the middle of anything, so this asks no other flow: a question that is open would keep all reminders away.</summary>
    void OnPaused(bool isPaused)
    {
        Scenes.Pause(isPaused);
        if (SuccessLaunch && App.IsFlowHandlerExist<AppPauseFlow>()) _ = App.InitiateFlow(new AppPauseFlow(isPaused), checkSingle: false);
    }

    /// <summary>Whoever quits is away, too.</summary>
    void Quit()
    {
        if (!WindowEvents.IsPaused) OnPaused(true);
        Scenes.Quit();
    }

    void SendBootErrorAnalytics(int seconds, Exception exception)
    {
        var reason = exception.ToString();
        if (App.Container.TryGet<IAnalytics>(out var analytics))
            analytics.Send("boot_failed", new("seconds", seconds), new("fail_reason", reason[..Math.Min(reason.Length, 100)]));
    }

    void DebugLogAppInfo() => Log.Information($"""
        Product = {Host.Product}
        AppPrefix = {AppPrefix.Current}
        Platform = {App.Platform}
        Version = {Host.Version}
        EngineVersion = {Environment.Version}
        """);
}

/// <summary>The platforms that modules and configuration know.</summary>
public static class GamePlatform
{
    public const string UNKNOWN = "UNKNOWN";
    public const string EDITOR = "EDITOR";
    public const string ANDROID_DEV = "ANDROID_DEV";
    public const string ANDROID_PROD = "ANDROID_PROD";
    public const string IOS_DEV = "IOS_DEV";
    public const string IOS_PROD = "IOS_PROD";
    public const string STEAM_DEV = "STEAM_DEV";
    public const string STEAM_PROD = "STEAM_PROD";
}
