using System.Reflection;

[assembly: RegisterAppPrefix("GRELLIX")]

namespace Grellix.Game;

/// <summary>Starts the game.</summary>
public sealed class GameBootLoader() : BootLoader(GamePlatform.ANDROID_PROD, new LoadingScreen())
{
    protected override IReadOnlyList<Assembly> GetGameAssemblies() => [typeof(GameDef).Assembly, typeof(GameBootLoader).Assembly];

    protected override IEnumerable<IScriptableModule> GetModules(World world, SystemsGroupRegistration registration, IReadOnlyList<Assembly> assemblies) =>
        GameModules.All(Lifetime, world, registration, assemblies);
}
