/*
 * Plays whole starts of the game and checks what the start flow leaves behind: the saved file, the
 * screens, the order of modules and the analytics. Each entry in the list given to WholeGame.Play
 * is one start, and later entries find what earlier ones saved. Variables outside the lambdas
 * carry values from one start to the next. SavedNames reduces the saved file to its paths, while
 * SentArguments and BrokenCommandModule stand in at the edges of the game, one to listen and one
 * to fail.
 */
using System.Text.Json;
using MessagePack;

namespace Grellix.Game.Tests;

public class StartFlowTests
{
    [Fact]
    public void A_second_start_finds_the_same_game_and_adds_no_record()
    {
        SortedSet<string>? names = null;
        WholeGame.Play([
            game =>
            {
                Assert.Empty(game.Warnings);
                Assert.Equal(["scenes/Hamlet", "scenes/DropAnimationScene"], Scenes.All.Skip(1).Select(static scene => scene.Address));
                // The scope ends with this statement, so the amount is written in full before the
                // save below.
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["Money"].AddAmount(70);
                game.App.UserDataService.SaveUserData();
                names = SavedNames();
            },
            game =>
            {
                Assert.Empty(game.Warnings);
                game.App.UserDataService.SaveUserData();
                // Only paths are compared, not values: the session count may grow, but a record
                // added by the second start would show as a new path.
                Assert.Equal(names, SavedNames());
                Assert.Equal(70, game.Get<CurrenciesModel>().Get("Money").Amount);
                // Each start counts as one session.
                Assert.Equal(2, (int)game.Data.UserStats.SessionsCount.Value);
            },
        ]);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Escape_over_the_place_asks_before_the_game_ends(bool answer) => WholeGame.Play([game =>
    {
        Press(KeyCode.Escape);
        var question = game.App.FlowContext.RootNavigator.Top;
        Assert.Equal("alert_ALERT_TITLE_QUIT_GAME", question.Name);
        question.Close(answer);
        Frame.Turn(1);
        Frame.Turn(1);
        // Either answer leads back to the main menu; only the request to quit follows the answer.
        Assert.Equal(("main_menu", answer), (game.App.FlowContext.RootNavigator.Top.Name, WindowEvents.IsQuitRequested));
    }]);

    [Fact]
    public void A_start_command_that_fails_leaves_the_saved_game_alone()
    {
        // Stays null through the first start and is filled by the module hook of the second.
        byte[]? saved = null;
        WholeGame.Play(
            [
                static game => Assert.Null(game.Failure),
                game =>
                {
                    // The text comes from the exception that the broken handler throws.
                    Assert.Equal("The decorations are gone", game.Failure);
                    // A long turn and then a quit give the game both occasions to save, so a write
                    // by either would show in the bytes.
                    Frame.Turn(100);
                    WindowEvents.Quit();
                    Assert.Equal(saved, File.ReadAllBytes(UserDataStatics.UserDataFilePath));
                },
            ],
            changeModules: modules =>
            {
                // No file means the first start, which must run whole to create one. At the second
                // the bytes are read before the broken module is added, so they show the state
                // before the failure.
                if (!UserDataStatics.UserDataFileExists()) return modules;
                saved = File.ReadAllBytes(UserDataStatics.UserDataFilePath);
                return modules.Append(new BrokenCommandModule());
            });
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Modules_find_each_other_in_any_order(int seed) =>
        WholeGame.Play([static game =>
        {
            Assert.Null(game.Failure);
            Assert.Empty(game.Warnings);
        }], changeModules: modules =>
        {
            var shuffled = modules.ToArray();
            // A fixed seed gives the same order on each run, so a failure can be repeated.
            new Random(seed).Shuffle(shuffled);
            return shuffled;
        });

    [Fact]
    public void Events_formulas_and_properties_follow_the_game() => WholeGame.Play([static game =>
    {
        // Registered before anything is sent, since Of finds only events that came after this.
        var sent = new SentArguments(game.Get<IAnalyticsRegistration>());
        var properties = game.Get<GamePropertiesModel>();
        Assert.Equal((1, false), (properties.Get(GameProperties.Ints.Level), properties.Get(GameProperties.Booleans.ShopIapButtonUnlocked)));

        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            // Half an hour ago counts as hour 1 in the properties below, but as day 0 in the
            // event.
            game.Data.UserStats.FirstOpenTime.Value = new GameTime(Clock.UtcNow.AddMinutes(-30));
            // Both amounts lie beyond long.MaxValue, about 9.2e18, and the second, 1e400, even
            // beyond a double. The event has to report long.MaxValue for each instead of
            // overflowing.
            game.Data.Currencies.Lookup["Money"].AddAmount(1e20);
            game.Data.Currencies.Lookup["HardCurrency"].AddAmount(new BigDouble(1, 400));
            game.Data.Purchases.Lookup.GetOrCreate("gems", out _);
            game.Data.Items.UnlockedItems.GetOrCreate(CoreConstants.NO_ADS_ITEM, out _).IsCollected.Value = true;
        }

        // The sale must be counted before the sync, which brings the properties up to date with
        // it: the shop button is locked above and unlocked below.
        game.App.FlowContext.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.CargoSold, 1));
        game.App.FlowContext.Execute(new SyncGamePropertiesCommand());
        game.EmulateDeepLinkActivation("zenthar://event/fair");
        Frame.Turn(0.1);
        Frame.Turn(0.1);

        var link = sent.Of("deeplink");
        Assert.Equal("zenthar://event/fair", link["url"]);
        Assert.Equal(("0", "no", "not_subscribed"), (link["days_from_installation"], link["ads"], link["sub_status"]));
        Assert.Equal($"{long.MaxValue} {long.MaxValue} 0", $"{link["meat_balance"]} {link["hc_balance"]} {link["ticket_balance"]}");
        Assert.Equal(1, game.Get<AppSharedFormulaContext>().Find("paid_user")());
        Assert.Equal((1, true), (properties.Get(GameProperties.Ints.HoursSinceFirstOpen), properties.Get(GameProperties.Booleans.ShopIapButtonUnlocked)));
        Assert.Empty(game.Warnings);
    }]);

    /// <summary>
    /// The key is held for one short frame and then released. The two long turns afterwards let the
    /// screen that it calls up arrive before the caller looks at the navigator.
    /// </summary>
    static void Press(KeyCode key)
    {
        Input.KeyDown(key);
        Frame.Turn(1 / 60d);
        Input.KeyUp(key);
        Frame.Turn(1);
        Frame.Turn(1);
    }

    /// <summary>The names of everything in the saved game.</summary>
    static SortedSet<string> SavedNames()
    {
        var names = new SortedSet<string>();
        using var saved = JsonDocument.Parse(MessagePackSerializer.ConvertToJson(File.ReadAllBytes(UserDataStatics.UserDataFilePath)));
        Add(saved.RootElement, "");
        return names;

        // Walks the tree from the root, whose path is empty. For {"a":{"b":1}} it adds "", "/a"
        // and "/a/b". Anything but an object ends the walk, so an array counts as one name
        // whatever it holds.
        void Add(JsonElement element, string path)
        {
            names.Add(path);
            if (element.ValueKind != JsonValueKind.Object) return;
            foreach (var member in element.EnumerateObject()) Add(member.Value, $"{path}/{member.Name}");
        }
    }

    sealed class SentArguments : IAnalyticsAdapter
    {
        readonly Dictionary<string, Dictionary<string, string>> events = [];

        public SentArguments(IAnalyticsRegistration registration) => registration.RegisterAdapter(this);

        public string Name => "Test";

        public Dictionary<string, string> Of(string name) => events[name];

        /// <summary>
        /// A later event of the same name replaces the earlier one, so Of returns the arguments of
        /// the last and throws when none has come.
        /// </summary>
        public void Send(BakedAnalyticsEvent evt) => events[evt.Name] = evt.Args.GetConverted();

        public void Flush()
        {
        }
    }

    sealed class BrokenCommandModule : ScriptableModule, IScriptableModuleWithPriority
    {
        public int Priority => int.MaxValue;

        public override void Setup(ModuleSetup module)
        {
        }

        public override Task Install(Resolver resolver)
        {
            // The start runs this command, so the throwing handler turns into a failure of the
            // start itself.
            App.Current.RegisterCommandHandler(typeof(InitialConfigureDecorationsCommand), new Handler());
            return Task.CompletedTask;
        }

        [MadeByHand]
        sealed class Handler : ICommandHandler<InitialConfigureDecorationsCommand>
        {
            public void Execute(CommandContext context, InitialConfigureDecorationsCommand command) => throw new IOException("The decorations are gone");
        }
    }
}
