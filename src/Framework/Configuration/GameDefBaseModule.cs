/*
 * Loads the configuration texts in two steps and registers what CreateDef makes of them. Setup
 * starts the preload without awaiting it and announces the types on offer, and Install awaits that
 * task before it builds the root, so Setup must run first. Tables are found by the type of the
 * root's public fields, while ConfigTextReader supplies the text of a single file.
 */
using System.Reflection;

namespace Grellix.Framework;

/// <summary>Reads the configuration and publishes it: the root with all tables, and each table by itself.</summary>
public abstract class GameDefBaseModule<TDef> : ScriptableModule, IScriptableModuleWithPriority where TDef : class
{
    static readonly FieldInfo[] autoProvidedFields = typeof(TDef).GetFields(BindingFlags.Instance | BindingFlags.Public);

    readonly AssetCache<string> cache = new();
    Task? cachePreloadTask;

    /// <summary>An address or label.</summary>
    public string ConfigsAssetGroup { get; init; } = AssetKind.Configs.Label;

    public int Priority => ScriptableModulePriority.LATE;

    public override void Setup(ModuleSetup module)
    {
        module.Provides<TDef>();
        module.ProvidesDynamic(type => FindField(type) is not null);
        using (DebugTimer.Create("game_def_setup", $"{typeof(TDef).Name}/preload_configs")) cachePreloadTask = cache.Preload(ConfigsAssetGroup);
    }

    public override async Task Install(Resolver resolver)
    {
        using (DebugTimer.Create("game_def_install", $"{typeof(TDef).Name}/await_cache_preload")) await cachePreloadTask!;

        TDef gameDef;
        using (DebugTimer.Create("game_def_install", $"{typeof(TDef).Name}/create_def")) gameDef = CreateDef(cache);
        resolver.Register<TDef>().To(gameDef);
        // The field is read at each request, and its type must match exactly. If two fields have
        // the same type, only the first found can be had this way.
        resolver.RegisterDynamic(type => FindField(type)?.GetValue(gameDef));
    }

    protected abstract TDef CreateDef(IEnumerableCache<string> cache);

    static FieldInfo? FindField(Type type) => Array.Find(autoProvidedFields, field => field.FieldType == type);
}

sealed class ConfigTextReader() : AssetReader<string>(AssetKind.Configs)
{
    public override string Read(string address, string path) => File.ReadAllText(path);
}
