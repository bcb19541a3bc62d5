/*
 * Starts loading the templates in Setup and publishes the filled cache in Install. Setup has to
 * run first, because it assigns both the cache and the task that Install relies on.
 */
namespace Grellix.Game;

/// <summary>Publishes the templates of world objects.</summary>
public sealed class GameMainModule : ScriptableModule, IScriptableModuleWithPriority
{
    AssetCache<Template>? cache;
    Task? cachePreloadTask;

    public string TemplatesAssetGroup { get; init; } = "Templates";

    public int Priority { get; init; } = ScriptableModulePriority.LATE;

    public override void Setup(ModuleSetup module)
    {
        module.Provides<TemplateCache>();
        cache = new AssetCache<Template>();
        cachePreloadTask = cache.Preload(TemplatesAssetGroup, loadOnDemand: true);
    }

    public override async Task Install(Resolver resolver)
    {
        // A failed preload throws here, before the cache is registered.
        await cachePreloadTask!;
        SceneObjectPool.Initialize();
        resolver.Register<TemplateCache>().To(new TemplateCache(cache!));
    }
}
