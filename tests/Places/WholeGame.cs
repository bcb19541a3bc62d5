using System.Reflection;
using Grellix.Engine.Tests;

namespace Grellix.Tests;

/// <summary>The real game without a window. Tests may change its list of modules.</summary>
public sealed class WholeGame : BootLoader
{
    /// <summary>When the first session begins. So no test depends on the hour in which it runs.</summary>
    public static readonly DateTime Noon = DateTime.UtcNow.Date.AddHours(12);

    readonly Func<IEnumerable<IScriptableModule>, IEnumerable<IScriptableModule>>? changeModules;

    WholeGame(string content, Func<IEnumerable<IScriptableModule>, IEnumerable<IScriptableModule>>? changeModules) : base(GamePlatform.ANDROID_PROD, new LoadingScreen())
    {
        this.changeModules = changeModules;
        ContentFolders = content.Length > 0 ? [Assets.HomeFolder, Path.Combine(SourceFolder.Root, "tests", "content", content)] : [Assets.HomeFolder];
        IsDebugLogsEnabled = true;
    }

    /// <summary>What the player was told because the start has failed.</summary>
    public string? Failure { get; private set; }

    /// <summary>Warnings and errors, but for three that belong to any game: nobody asks for updates yet, the player has been nowhere, and the kit counts adverts itself.</summary>
    public required IEnumerable<string> Warnings { get; init; }

    public GameData Data => Get<GameData>();

    /// <summary>Starts the game for each action, always with the same data folder, and closes it afterwards.</summary>
    /// <param name="sessions">What is done in them.</param>
    /// <param name="link">Opened the game.</param>
    /// <param name="changeModules">Gives other modules, or another order.</param>
    /// <param name="prepare">Puts files into the data folder.</param>
    /// <param name="content">A folder of <c>tests/content</c>, laid over the game's own content. Empty: the game's alone.</param>
    /// <param name="seed">Of everything that happens by chance.</param>
    /// <param name="beginning">The saved game of the first session. None: a new game, behind its intro and tutorial.</param>
    /// <param name="apart">From the begin of one session to that of the next. None: a few seconds.</param>
    public static void Play(
        Action<WholeGame>[] sessions, string? link = null, Func<IEnumerable<IScriptableModule>, IEnumerable<IScriptableModule>>? changeModules = null,
        Action<string>? prepare = null, string content = "hamlet", int seed = 1, Beginning? beginning = null, TimeSpan? apart = null)
    {
        var folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;
        prepare?.Invoke(folder);
        var begin = beginning?.Time ?? Noon;
        foreach (var session in sessions)
        {
            OwnThread.Run(() =>
            {
                Clock.UtcNow = begin;
                PlayerData.Open(folder);
                if (content.Length == 0 || beginning is not null) (beginning ?? new Beginning()).SaveToFolder();
                using var log = new LogCapture();
                var warnings = log.Messages.Where(static message => !message.Contains("force update") && !message.Contains("no player position") && !message.Contains("ad_impression"));
                Chance.Seed(seed);
                using var game = new WholeGame(content, changeModules) { LaunchAddress = link, Warnings = warnings };
                ProgramPanels.AnswerInAdvance = panel =>
                {
                    game.Failure = panel.Text;
                    return PanelAnswer.Yes;
                };
                Exception? failure = null;
                World.Default.Failed += (_, exception) => failure ??= exception;
                try
                {
                    game.Boot().TurnFrames();
                    World.Default.System<CalmSystem>().AwaitSteps(hasArrived: true);
                    session(game);
                    if (failure is not null) throw failure;
                }
                catch (Exception) when (failure is not null)
                {
                    throw new InvalidOperationException($"A system has failed: {failure.Message}", failure); // whatever the test has met after that
                }

                WindowEvents.Quit();
            });
            begin += apart ?? TimeSpan.FromSeconds(5);
        }

        TestFolder.Delete(folder);
    }

    public T Get<T>() where T : class => App.Container.Get<T>();

    protected override IReadOnlyList<Assembly> GetGameAssemblies() => [typeof(GameDef).Assembly, typeof(GameBootLoader).Assembly];

    protected override IEnumerable<IScriptableModule> GetModules(World world, SystemsGroupRegistration registration, IReadOnlyList<Assembly> assemblies)
    {
        var modules = GameModules.All(ModelLifetime, world, registration, assemblies);
        return changeModules?.Invoke(modules) ?? modules;
    }
}
