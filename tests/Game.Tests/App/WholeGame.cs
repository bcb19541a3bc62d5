using System.Reflection;

namespace Grellix.Game.Tests;

/// <summary>The real game without a window, in the hamlet. Tests may change its list of modules.</summary>
sealed class WholeGame : BootLoader
{
    readonly Func<IEnumerable<IScriptableModule>, IEnumerable<IScriptableModule>>? changeModules;

    WholeGame(Func<IEnumerable<IScriptableModule>, IEnumerable<IScriptableModule>>? changeModules) : base(GamePlatform.ANDROID_PROD, new LoadingScreen())
    {
        this.changeModules = changeModules;
        ContentFolders = [Assets.HomeFolder, Path.Combine(SourceFolder.Root, "tests", "content", "hamlet")];
        IsDebugLogsEnabled = true;
    }

    /// <summary>What the player was told because the start has failed.</summary>
    public string? Failure { get; private set; }

    /// <summary>Warnings and errors, but for two that belong to a new game: nobody asks for updates yet, and the player has been nowhere.</summary>
    public required IEnumerable<string> Warnings { get; init; }

    public GameData Data => Get<GameData>();

    /// <summary>Starts the game for each action, always with the same data folder, and closes it afterwards.</summary>
    /// <param name="sessions">What is done in them.</param>
    /// <param name="link">Opened the game.</param>
    /// <param name="changeModules">Gives other modules, or another order.</param>
    /// <param name="prepare">Puts files into the data folder.</param>
    public static void Play(
        Action<WholeGame>[] sessions, string? link = null, Func<IEnumerable<IScriptableModule>, IEnumerable<IScriptableModule>>? changeModules = null,
        Action<string>? prepare = null)
    {
        var folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;
        prepare?.Invoke(folder);
        foreach (var session in sessions)
        {
            OwnThread.Run(() =>
            {
                PlayerData.Open(folder);
                using var log = new LogCapture();
                var warnings = log.Messages.Where(static message => !message.Contains("force update") && !message.Contains("no player position"));
                using var game = new WholeGame(changeModules) { LaunchAddress = link, Warnings = warnings };
                ProgramPanels.AnswerInAdvance = panel =>
                {
                    game.Failure = panel.Text;
                    return PanelAnswer.Yes;
                };
                game.Boot().TurnFrames();
                session(game);
                WindowEvents.Quit();
            });
        }

        Directory.Delete(folder, recursive: true);
    }

    public T Get<T>() where T : class => App.Container.Get<T>();

    protected override IReadOnlyList<Assembly> GetGameAssemblies() => [typeof(GameDef).Assembly, typeof(GameBootLoader).Assembly];

    protected override IEnumerable<IScriptableModule> GetModules(World world, SystemsGroupRegistration registration, IReadOnlyList<Assembly> assemblies)
    {
        var modules = GameModules.All(Lifetime, world, registration, assemblies);
        return changeModules?.Invoke(modules) ?? modules;
    }
}
