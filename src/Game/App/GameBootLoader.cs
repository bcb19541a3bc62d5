/*
 * Gives the boot loader the game's assemblies and the list of its modules, and lets content be
 * read ahead of time through Rehearse. That method starts two rehearsals: one follows the tables
 * to the first location, the other takes the pictures of two currencies and the main menu.
 */
using System.Reflection;

[assembly: RegisterAppPrefix("GRELLIX")]

namespace Grellix.Game;

/// <summary>Starts the game.</summary>
public sealed class GameBootLoader() : BootLoader(GamePlatform.ANDROID_PROD, new LoadingScreen())
{
    /// <summary>The tables, the first place with its buildings, and beside them the HUD with its pictures. Can begin before there is a window.</summary>
    public static void Rehearse(string[] contentFolders)
    {
        ContentRehearsal.Start(contentFolders, static () =>
        {
            DirtyDataTypeModel.Initialize();
            // The tables come before the other reads, since they name the scene and the building
            // templates.
            var tables = GameDef.FromCache(new FuncEnumerableCache<string>(Assets.Load<string>, static () => Assets.Find<string>(AssetKind.Configs.Label)));
            var place = tables.Locations.Get(CoreConstants.Locations.MAIN);
            ContentRehearsal.Read(AssetKind.Scenes, place.locationScene);
            foreach (var building in tables.Constructions.Items)
                if (building.location == place.key) ContentRehearsal.Read(AssetKind.Templates, building.template);
        });
        ContentRehearsal.Start(contentFolders, static () =>
        {
            foreach (var currency in (ReadOnlySpan<string>)[CurrencyKeys.Money, CurrencyKeys.HardCurrency]) Pictures.Find(currency);
            // The comparison is ordinal, so case counts: "ui/Main Menu/X" is read, "ui/main
            // menu/X" is not.
            foreach (var address in Assets.Find(AssetKind.Interface.Label))
                if (address.StartsWith("ui/Main Menu/", StringComparison.Ordinal)) ContentRehearsal.Read(AssetKind.Interface, address);
        });
    }

    protected override IReadOnlyList<Assembly> GetGameAssemblies() => [typeof(GameDef).Assembly, typeof(GameBootLoader).Assembly];

    protected override IEnumerable<IScriptableModule> GetModules(World world, SystemsGroupRegistration registration, IReadOnlyList<Assembly> assemblies) =>
        GameModules.All(ModelLifetime, world, registration, assemblies);
}
