using System.Reflection;

[assembly: RegisterAppPrefix("GRELLIX")]

namespace Grellix.Game;

/// <summary>Starts the game.</summary>
public sealed class GameBootLoader() : BootLoader(GamePlatform.ANDROID_PROD, new LoadingScreen())
{
    protected override IReadOnlyList<Assembly> GetGameAssemblies() => [typeof(GameDef).Assembly, typeof(GameBootLoader).Assembly];

    protected override IEnumerable<IScriptableModule> GetModules(World world, SystemsGroupRegistration registration, IReadOnlyList<Assembly> assemblies) =>
        GameModules.All(Lifetime, world, registration, assemblies);

    protected override Task Init()
    {
        Later("AppQuitFlowRunner"); // asks this by itself
        DebugConsole.AddButton(Lifetime, "Ask whether to quit", () => AskWhetherToQuit().Forget());
        return Task.CompletedTask;
    }

    async Task AskWhetherToQuit()
    {
        if (await NavigatorRoutes.Alert(App.FlowContext.RootNavigator, AlertDialogWidget.YesNo("QUIT_GAME"))) WindowEvents.RequestQuit();
    }
}
