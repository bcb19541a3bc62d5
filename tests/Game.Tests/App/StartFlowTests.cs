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
                Assert.Equal(["scenes/Hamlet", "scenes/DropAnimationScene"], Scenes.All.Skip(1).Select(static scene => scene.Address));
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["Money"].AddAmount(70);
                game.App.UserDataService.SaveUserData();
                names = SavedNames();
            },
            game =>
            {
                game.App.UserDataService.SaveUserData();
                Assert.Equal(names, SavedNames());
                Assert.Equal(70, game.Get<CurrenciesModel>().Get("Money").Amount);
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
        Assert.Equal(("main_menu", answer), (game.App.FlowContext.RootNavigator.Top.Name, WindowEvents.IsQuitRequested));
    }]);

    [Fact]
    public void A_start_command_that_fails_leaves_the_saved_game_alone()
    {
        byte[]? saved = null;
        WholeGame.Play(
            [
                static game => Assert.Null(game.Failure),
                game =>
                {
                    Assert.Equal("The decorations are gone", game.Failure);
                    Frame.Turn(100);
                    WindowEvents.Quit();
                    Assert.Equal(saved, File.ReadAllBytes(UserDataStatics.UserDataFilePath));
                },
            ],
            changeModules: modules =>
            {
                if (!UserDataStatics.UserDataFileExists()) return modules;
                saved = File.ReadAllBytes(UserDataStatics.UserDataFilePath);
                return modules.Append(new BrokenCommandModule());
            });
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Modules_find_each_other_in_any_order(int seed) =>
        WholeGame.Play([game => Assert.Null(game.Failure)], changeModules: modules =>
        {
            var shuffled = modules.ToArray();
            new Random(seed).Shuffle(shuffled);
            return shuffled;
        });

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

        void Add(JsonElement element, string path)
        {
            names.Add(path);
            if (element.ValueKind != JsonValueKind.Object) return;
            foreach (var member in element.EnumerateObject()) Add(member.Value, $"{path}/{member.Name}");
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
            App.Current.RegisterCommandHandler(typeof(InitialConfigureDecorationsCommand), new Handler());
            return Task.CompletedTask;
        }

        [Later]
        sealed class Handler : ICommandHandler<InitialConfigureDecorationsCommand>
        {
            public void Execute(CommandContext context, InitialConfigureDecorationsCommand command) => throw new IOException("The decorations are gone");
        }
    }
}
