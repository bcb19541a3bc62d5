/*
 * Checks ScriptableModuleInstaller: modules first declare in Setup what they provide, then
 * register it in Install, and the installer has to bring them to an end whatever order they depend
 * on each other in. The tests describe modules with the Module helper, start them through the
 * local Install helper and turn frames until the returned task is done. Weather, Harbour, Market
 * and Ship at the end form the dependency chain that the modules provide. Wrong wiring must end in
 * an exception with an exact message.
 */
namespace Grellix.Framework.Tests;

public class ModuleTests
{
    readonly ServicesContainer container = new();
    /// <summary>
    /// Module adds each name here as its Install begins, so the list shows the order of starting,
    /// not of finishing.
    /// </summary>
    readonly List<string> installed = [];

    [Fact]
    public void Modules_install_from_any_order()
    {
        // A fixed seed makes a failing order come back on the next run.
        var random = new Random(4);
        for (var round = 0; round < 100; round++)
        {
            // Each round needs an empty container, or types registered in the round before would
            // hide a wrong order.
            var services = new ServicesContainer();
            IScriptableModule[] modules =
            [
                Module("Market", setup => setup.Provides<Market>(), resolver => resolver.Register<Market>().ToAsync<Market>()),
                Module("Harbour", setup => setup.Provides<Harbour>(), resolver => resolver.Register<Harbour>().ToAsync<Harbour>()),
                Module("Ship", setup => setup.ProvidesFactory<string, int, Ship>(), resolver => resolver.RegisterFactory<string, int, Ship>()),
                Module("Weather", setup => setup.ProvidesDynamic(type => type == typeof(Weather)), resolver =>
                {
                    // The resolver is asked about any type, and null means that it isn't the one
                    // to make it.
                    resolver.RegisterDynamic(type => type == typeof(Weather) ? new Weather() : null);
                    return Task.CompletedTask;
                }),
            ];
            // Market needs Harbour and the Ship factory, and Harbour needs Weather. After
            // shuffling, a module often stands before its providers and has to wait for them.
            random.Shuffle(modules);

            Install(services, modules).TurnFrames();

            var market = services.Get<Market>();
            Assert.Same(services.Get<Harbour>(), market.Harbour);
            Assert.Same(services.Get<Weather>(), market.Harbour.Weather);
            // The factory takes a name and a size, while the constructor of Ship has its home
            // between them. The two arguments must reach their own parameters, and Harbour must
            // come from the container.
            var (one, other) = (market.MakeShip("one", 1), market.MakeShip("other", 2));
            Assert.Equal(("one", 1, "other", 2), (one.Name, one.Size, other.Name, other.Size));
            Assert.Same(one.Weather, other.Weather);
            Assert.Same(services.Get<Harbour>(), one.Home);
        }
    }

    /// <summary>
    /// Each case wires the modules wrongly in one way. In "circle" both modules ask for the other's
    /// type before registering their own, "forgotten" declares without registering, and
    /// "undeclared" registers without declaring. "awaited" takes the default branch and waits for a
    /// module type that isn't in the list.
    /// </summary>
    [Theory]
    [InlineData("missing", "No provider found for 'Grellix.Framework.Tests.Harbour' in module 'Market'")]
    [InlineData("two", "Type 'Grellix.Framework.Tests.Harbour' cannot be provided by 'B' because it already provided by 'A'")]
    [InlineData("circle", "Type 'Grellix.Framework.Tests.Market' not registered. Possible due to module circular dependency: Market → Harbour → Market")]
    [InlineData("forgotten", "Module 'Harbour' declared as 'Grellix.Framework.Tests.Harbour' provider but not register 'Grellix.Framework.Tests.Harbour' instance during Install phase")]
    [InlineData("undeclared", "Module 'Harbour' cannot register type 'Grellix.Framework.Tests.Harbour' because module not declared as provider for that type")]
    [InlineData("awaited", "Module 'LifetimeModule' cannot be awaited because it does not exist")]
    public void A_module_that_is_wired_wrongly_ends_the_install_with_a_message(string fault, string message)
    {
        using var log = new LogCapture();
        IScriptableModule[] modules = fault switch
        {
            "missing" => [Module("Market", setup => setup.Provides<Market>(), resolver => resolver.Register<Market>().ToAsync<Market>())],
            "two" => [Module("A", setup => setup.Provides<Harbour>()), Module("B", setup => setup.Provides<Harbour>())],
            "circle" =>
            [
                Module("Market", setup => setup.Provides<Market>(), resolver => resolver.Get<Harbour>()),
                Module("Harbour", setup => setup.Provides<Harbour>(), resolver => resolver.Get<Market>()),
            ],
            "forgotten" => [Module("Harbour", setup => setup.Provides<Harbour>())],
            "undeclared" => [Module("Harbour", install: resolver =>
            {
                resolver.Register<Harbour>().To(new Harbour(new Weather()));
                return Task.CompletedTask;
            })],
            _ => [Module("Harbour", install: resolver => resolver.WaitForModuleInstall<LifetimeModule>())],
        };

        var error = Assert.ThrowsAny<Exception>(() => Install(container, modules).TurnFrames());

        // The failure may arrive wrapped in other exceptions, so the message is taken from the
        // innermost one.
        Assert.Equal(message, error.GetBaseException().Message);
    }

    [Fact]
    public void Priorities_sort_and_the_rest_keeps_its_order()
    {
        var progress = new List<float>();
        // EARLY and LATE stand at the wrong ends on purpose. The forty modules between them share
        // priority 0 and must keep their order, which an unstable sort would not ensure.
        IScriptableModule[] modules =
        [
            Module("late", priority: ScriptableModulePriority.LATE),
            .. Enumerable.Range(0, 40).Select(number => Module($"{number}")),
            Module("early", priority: ScriptableModulePriority.EARLY),
            new Unsupported(),
        ];

        var frames = Install(container, modules, progress.Add).TurnFrames();

        Assert.Equal(["early", .. Enumerable.Range(0, 40).Select(number => $"{number}"), "late"], installed);
        // Progress is reported once per installed module, 40 + 2 = 42 times, and ends at exactly
        // 1. The Unsupported module isn't counted.
        Assert.Equal((42, 1f), (progress.Count, progress[^1]));
        // Far fewer frames than modules: an install that is ready at once must not cost a frame of
        // its own.
        Assert.InRange(frames, 1, 5);
    }

    [Fact]
    public void A_slow_start_is_reported_each_minute()
    {
        using var log = new LogCapture();
        var analytics = new SlowStartReports();
        // Registered before the install starts, so that the installer finds it when it has
        // something to report.
        container.Register(typeof(IPylonAnalytics), analytics);
        var end = new TaskCompletionSource();
        var install = Install(container, [Module("Sleepy", install: _ => end.Task)]);

        // The counter counts frames: 605 * 0.2 = 121 seconds, just past the second minute, hence
        // two reports.
        for (var seconds = 0; seconds < 605; seconds++) Frame.Turn(0.2); // frames give at most a quarter second each
        Assert.Equal(["[Sleepy]", "[Sleepy]"], analytics.Unfinished);

        // Once the module has finished, another 121 seconds must add no report, so the watch has
        // to end with the install.
        end.SetResult();
        install.TurnFrames();
        for (var seconds = 0; seconds < 605; seconds++) Frame.Turn(0.2);
        Assert.Equal(2, analytics.Unfinished.Count);
    }

    [Fact]
    public void A_class_that_cannot_be_made_is_named()
    {
        using var log = new LogCapture();
        // Market needs a Harbour that nobody registered. The exception names the class and the
        // module, while the log names the constructor parameter that failed.
        var error = Assert.ThrowsAny<Exception>(() => Install(container, [Module("Market", install: resolver => resolver.CreateInstance<Market>())]).TurnFrames());

        Assert.IsType<ScriptableModule.ScriptableModuleTypeResolveException>(error);
        Assert.Equal("Failed to resolve instance of 'Market' in module 'Market'", error.Message);
        Assert.Equal(["Failed to construct ctor of type 'Market in parameter: harbour'"], log.Messages);
    }

    static Task Install(ServicesContainer container, IScriptableModule[] modules, Action<float>? progress = null) =>
        ScriptableModuleInstaller.Install(modules, "ANDROID_PROD", progress ?? (static _ => { }), container);

    /// <summary>
    /// Wraps the given install step so that its start is recorded first. Without a setup the module
    /// declares nothing, and without an install step it is done at once.
    /// </summary>
    TestModule Module(string name, Action<ScriptableModule.ModuleSetup>? setup = null, Func<ScriptableModule.Resolver, Task>? install = null, int priority = 0) =>
        new(name, priority, setup, resolver =>
        {
            installed.Add(name);
            return install?.Invoke(resolver) ?? Task.CompletedTask;
        });

    sealed record TestModule(string Name, int Priority, Action<ScriptableModule.ModuleSetup>? OnSetup, Func<ScriptableModule.Resolver, Task> OnInstall)
        : IScriptableModule, IScriptableModuleWithPriority
    {
        public void Setup(ScriptableModule.ModuleSetup module) => OnSetup?.Invoke(module);

        public Task Install(ScriptableModule.Resolver resolver) => OnInstall(resolver);
    }

    /// <summary>
    /// Both methods throw, so the test that lists this module fails if the installer calls either
    /// of them.
    /// </summary>
    sealed class Unsupported : ScriptableModule
    {
        public Unsupported() => Platforms = ["ANDROID_PROD"];

        public override void Setup(ModuleSetup module) => throw new InvalidOperationException();

        public override Task Install(Resolver resolver) => throw new InvalidOperationException();
    }

    /// <summary>
    /// Accepts only the report of a slow start and keeps the list of unfinished modules from it.
    /// Any other call throws, as the installer has no reason to make one.
    /// </summary>
    sealed class SlowStartReports : IPylonAnalytics
    {
        public List<object> Unfinished { get; } = [];

        public void LogEvent(string eventName, IReadOnlyDictionary<string, object> parameters)
        {
            Assert.Equal("boot_modules_slow", eventName);
            Unfinished.Add(parameters["unfinished_modules"]);
        }

        public void RegisterFirebaseIdCallback(Action<string> callback) => throw new NotSupportedException();

        public string GetStringValue(string variantName) => throw new NotSupportedException();

        public void ReportRVOffered(RvAnalyticData? data) => throw new NotSupportedException();

        public void ReportShopEntered(ShopAnalyticsData data) => throw new NotSupportedException();

        public void ReportIAP(IAPAnalyticsData data) => throw new NotSupportedException();

        public void HandleShopClosed() => throw new NotSupportedException();
    }
}

sealed class Weather;

sealed class Harbour(Weather weather)
{
    public readonly Weather Weather = weather;
}

sealed class Market(Harbour harbour, Func<string, int, Ship> makeShip)
{
    public readonly Harbour Harbour = harbour;
    public readonly Func<string, int, Ship> MakeShip = makeShip;
}

/// <summary>
/// The constructor mixes values from the caller with one from the container, which is the case that
/// the factory test is about.
/// </summary>
sealed class Ship(string name, Harbour home, int size)
{
    public readonly string Name = name;
    public readonly Harbour Home = home;
    public readonly int Size = size;
    /// <summary>
    /// Filled by injection and not by the constructor, so it is null while the constructor runs.
    /// </summary>
    [Inject] public readonly Weather Weather = null!;
}
