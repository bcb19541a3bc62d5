using System.Reflection;

[assembly: RegisterAppPrefix("GRELLIX")]

namespace Grellix.Game;

/// <summary>Starts the game.</summary>
public sealed class GameBootLoader() : BootLoader(GamePlatform.ANDROID_PROD, new LoadingScreen())
{
    /// <summary>The tables, the HUD, and the first place with its buildings. Can begin before there is a window.</summary>
    public static void Rehearse(string[] contentFolders) => ContentRehearsal.Start(contentFolders, static () =>
    {
        DirtyDataTypeModel.Initialize();
        var tables = GameDef.FromCache(new FuncEnumerableCache<string>(Assets.Load<string>, static () => Assets.Find<string>(AssetKind.Configs.Label)));
        foreach (var address in Assets.Find(AssetKind.Interface.Label))
            if (address.StartsWith("ui/Main Menu/", StringComparison.Ordinal)) ContentRehearsal.Read(AssetKind.Interface, address);
        var place = tables.Locations.Get(CoreConstants.Locations.MAIN);
        ContentRehearsal.Read(AssetKind.Scenes, place.locationScene);
        foreach (var building in tables.Constructions.Items)
            if (building.location == place.key) ContentRehearsal.Read(AssetKind.Templates, building.template);
    });

    protected override IReadOnlyList<Assembly> GetGameAssemblies() => [typeof(GameDef).Assembly, typeof(GameBootLoader).Assembly];

    protected override IEnumerable<IScriptableModule> GetModules(World world, SystemsGroupRegistration registration, IReadOnlyList<Assembly> assemblies) =>
        GameModules.All(ModelLifetime, world, registration, assemblies);
}
