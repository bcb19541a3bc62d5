namespace Grellix.Framework;

/// <summary>Finds the sounds while other modules are set up, then makes the service that plays them.</summary>
public abstract class SoundModule<TService> : ScriptableModule, IScriptableModuleWithPriority where TService : class
{
    readonly AssetCache<SoundAsset> cache = new();
    Task? cachePreloadTask;

    /// <summary>An address or label.</summary>
    public string SoundAssetGroup { get; init; } = AssetKind.Sounds.Label;

    public int Priority { get; init; } = ScriptableModulePriority.LATE;

    public override void Setup(ModuleSetup module)
    {
        module.Provides<TService>();
        cachePreloadTask = cache.Preload(SoundAssetGroup, loadOnDemand: true);
    }

    public override async Task Install(Resolver resolver)
    {
        await cachePreloadTask!;
        await Register(resolver, cache);
    }

    private protected abstract Task Register(Resolver resolver, ICache<SoundAsset> sounds);
}
