/*
 * Checks the boot and the main loop: a start that succeeds, one that fails, a command that breaks
 * off halfway, the update flow and the reports of exceptions. The first test boots the real game;
 * the others use SmallGame, which has only framework modules and collects its own analytics events
 * through AdapterModule. Nothing moves by itself here: the tests drive time by turning frames, and
 * each runs on a thread of its own. Small flow runners are registered in place of the real ones,
 * so a test decides when a flow ends or fails.
 */
using System.Reflection;

namespace Grellix.Game.Tests;

public class StartTests
{
    static readonly string content = Path.Combine(SourceFolder.Root, "tests", "content", "start");

    [Fact]
    public void The_game_starts_and_shows_its_first_place() => OwnThread.Run(() =>
    {
        // Opened before the boot, so that messages from its first steps are caught too.
        using var errors = new LogCapture();
        var folder = Directory.CreateTempSubdirectory("grellix");
        PlayerData.Open(folder.FullName);
        using var game = new GameBootLoader { ContentFolders = [Assets.HomeFolder, Path.Combine(SourceFolder.Root, "tests", "content", "hamlet")], IsDebugLogsEnabled = true };

        var start = game.Boot();
        // After one frame the loading screen must stand alone; FailureOf then turns the frames
        // that bring the boot to its end.
        Frame.Turn(1 / 60d);
        Assert.IsType<LoadingScreen>(Assert.Single(ScreenLayers.All));
        Assert.Null(FailureOf(start));

        Assert.True(BootLoader.SuccessLaunch);
        Assert.DoesNotContain(ScreenLayers.All, static layer => layer is LoadingScreen);
        Assert.NotNull(Scenes.Find("Land"));
        Assert.DoesNotContain(errors.Messages, static message => !message.Contains("force update") && !message.Contains("no player position")); // nobody asks for updates yet, and the player is new

        // The game has to let go of its files before the folder can be deleted. The using
        // declaration disposes it once more at the end of the test, so a second call must do no
        // harm.
        game.Dispose();
        // Waits at most 20 times 100 ms, about two seconds; the failure after that is passed on.
        // Refresh is needed because DirectoryInfo remembers its earlier answer to Exists.
        for (var i = 0; folder.Exists; i++, folder.Refresh())
        {
            try
            {
                folder.Delete(recursive: true);
            }
            catch (IOException) when (i < 20)
            {
                Thread.Sleep(100); // the last file is still being written
            }
        }
    });

    [Fact]
    public void A_start_that_fails_says_why_and_quits() => OwnThread.Run(() =>
    {
        ProgramPanel? shown = null;
        // Must be set before the boot, during which the panel appears. It answers at once and
        // keeps the panel for the checks below.
        ProgramPanels.AnswerInAdvance = panel =>
        {
            shown = panel;
            return PanelAnswer.Yes;
        };
        using var game = new SmallGame(new BrokenModule()) { ContentFolders = [content], IsDebugLogsEnabled = true };

        game.Boot().TurnFrames();
        Frame.Turn(0.1);

        Assert.False(BootLoader.SuccessLaunch);
        // The player is told the inner exception's message, not the outer "Nothing works".
        Assert.Equal(("The cellar is locked", "Quit"), (shown!.Text, shown.Yes));
        Assert.True(WindowEvents.IsQuitRequested);
        var failed = Assert.Single(game.Events);
        Assert.Equal("boot_failed", failed.Name);
        // The two messages have only 33 characters together, so the reason carries more than them
        // and is cut at 100.
        Assert.Equal(100, failed.Args.GetConverted()["fail_reason"].Length);
    });

    [Fact]
    public void A_half_written_command_stops_the_game_behind_an_open_popup() => OwnThread.Run(() =>
    {
        using var game = SmallGame.Started(content);
        _ = MessageBox.Show("Popup", "", "OK");
        var popup = new TaskCompletionSource();
        // This task is never completed, so the update flow keeps its slot to the end of the test.
        game.App.RegisterFlowRunner(typeof(AppUpdateFlow), new UpdateFlowRunner(() => popup.Task));
        Frame.Turn(0.1);

        // Begun and never ended, as a command leaves it that breaks off halfway. The game must
        // notice this although the update flow is still waiting.
        using (Reactive.Untracked()) game.App.UserDataService.Root.BeginTransaction();
        for (var i = 0; i < 4; i++) Frame.Turn(0.1);

        Assert.True(game.Lifetime.IsEnded);
        Assert.Equal(0, TimeScale.Value);
        Assert.Equal("scenes/Empty", Scenes.Current.Address);
    });

    [Fact]
    public void A_change_brings_one_update_flow_as_soon_as_the_slot_is_free() => OwnThread.Run(() =>
    {
        using var game = SmallGame.Started(content);
        var runs = 0;
        // The runner looks up this variable at each run, so assigning it later changes what the
        // next run does.
        Func<Task> next = () => Task.CompletedTask;
        game.App.RegisterFlowRunner(typeof(AppUpdateFlow), new UpdateFlowRunner(() =>
        {
            runs++;
            return next();
        }));
        var popup = new TaskCompletionSource();
        // The quit flow takes the slot until the popup's task is completed, and so holds back the
        // update flow.
        game.App.RegisterFlowRunner(typeof(AppQuitFlow), new QuitFlowRunner(popup.Task));
        Turn();
        Assert.Equal(1, runs);

        World.Default.InitiateFlow(new AppQuitFlow());
        game.Change();
        game.Change();
        Turn();
        Assert.Equal(1, runs);
        popup.SetResult();
        Turn();
        // The two changes made while the slot was taken bring one run together, not two.
        Assert.Equal(2, runs);

        next = () => throw new ArithmeticException("Lost");
        game.Change();
        Turn();
        Assert.Equal(3, runs);
        Assert.Equal(("Flow", "Lost"), (game.Events[^1].Args.GetConverted()["type"], game.Events[^1].Args.GetConverted()["message"]));
        game.Change();
        Turn();
        // The failed run was reported and freed the slot, so the next change brings a run as
        // usual.
        Assert.Equal(4, runs);
    });

    [Fact]
    public void Failures_are_reported_ten_at_once_then_ever_more_rarely() => OwnThread.Run(() =>
    {
        using var game = SmallGame.Started(content);
        var group = new SystemGroup();
        group.Add(new FailingSystem());
        World.Default.AddGroup(1, group);

        for (var i = 0; i < 10; i++) Frame.Turn(0.01);
        // Four more frames in which no time passes add no report: the first ten are used up.
        Turn(0);
        Assert.Equal(10, game.Events.Count(evt => evt.Name == "game_exception"));

        // At 0.1 s each the next reports come 1, 2 and 4 seconds after the one before.
        for (var i = 0; i < 75; i++) Frame.Turn(0.1);
        // 75 turns make 7.5 s, which hold the reports at 1, 3 and 7 s. With the wait doubled
        // again, the next would be due at 15 s.
        Assert.Equal(13, game.Events.Count(evt => evt.Name == "game_exception"));
    });

    /// <summary>What the player is told when the start doesn't work.</summary>
    static string? FailureOf(Task start)
    {
        // Ends when the start is done, when a panel opens or after 1000 frames, whichever comes
        // first. A null result says only that no panel is open, so the caller checks SuccessLaunch
        // as well.
        for (var i = 0; i < 1000 && !start.IsCompleted && ProgramPanels.Open is null; i++) Frame.Turn(1 / 60d);
        return ProgramPanels.Open?.Text;
    }

    static void Turn(double seconds = 0.1)
    {
        for (var i = 0; i < 4; i++) Frame.Turn(seconds);
    }

    [MadeByHand]
    sealed class FailingSystem : GameSystem
    {
        public override void Update(float dt) => throw new ArithmeticException();
    }

    [MadeByHand]
    sealed class UpdateFlowRunner(Func<Task> run) : IFlowRunner<AppUpdateFlow>
    {
        public Task Execute(FlowContext context, AppUpdateFlow flow) => run();
    }

    [MadeByHand]
    sealed class QuitFlowRunner(Task end) : IFlowRunner<AppQuitFlow>
    {
        public Task Execute(FlowContext context, AppQuitFlow flow) => end;
    }

    sealed class BrokenModule : ScriptableModule
    {
        public override void Setup(ModuleSetup module)
        {
        }

        /// <summary>
        /// Waits for analytics before it throws, so the boot_failed event has something to go
        /// through.
        /// </summary>
        public override async Task Install(Resolver resolver)
        {
            (await resolver.Get<IAnalytics>()).ToString();
            throw new InvalidOperationException("Nothing works", new IOException("The cellar is locked"));
        }
    }

    /// <summary>The framework without the game's own modules.</summary>
    sealed class SmallGame(params IScriptableModule[] modules) : BootLoader(GamePlatform.ANDROID_PROD, new LoadingScreen()), IAnalyticsAdapter
    {
        public List<BakedAnalyticsEvent> Events { get; } = [];

        public string Name => "Test";

        /// <summary>
        /// Boots to the end, turns one frame without time and forgets the events of the start, so
        /// that tests count from zero.
        /// </summary>
        public static SmallGame Started(string content)
        {
            var game = new SmallGame { ContentFolders = [content], IsDebugLogsEnabled = true };
            game.Boot().TurnFrames();
            Frame.Turn(0);
            game.Events.Clear();
            return game;
        }

        /// <summary>
        /// An empty transaction changes no value but is enough to call for an update flow.
        /// </summary>
        public void Change()
        {
            using (App.UserDataService.Root.BeginTransactionScope())
            {
            }
        }

        public void Send(BakedAnalyticsEvent evt) => Events.Add(evt);

        public void Flush()
        {
        }

        protected override IReadOnlyList<Assembly> GetGameAssemblies() => [];

        /// <summary>
        /// The game passes itself to AdapterModule as the adapter, which is how events reach its
        /// list. Modules given by a test come last.
        /// </summary>
        protected override IEnumerable<IScriptableModule> GetModules(World world, SystemsGroupRegistration registration, IReadOnlyList<Assembly> assemblies) =>
            [new LifetimeModule(ModelLifetime), new EcsModule(world, registration), new AnalyticsModule(), new AdapterModule(this), .. modules];
    }

    sealed class AdapterModule(IAnalyticsAdapter adapter) : ScriptableModule
    {
        public override void Setup(ModuleSetup module)
        {
        }

        public override async Task Install(Resolver resolver) => (await resolver.Get<IAnalyticsRegistration>()).RegisterAdapter(adapter);
    }
}
