using System.Diagnostics.CodeAnalysis;

namespace Grellix.Framework;

/// <summary>The content files of one kind, found at once and read at once or when they are needed.</summary>
public sealed class AssetCache<T> : IEnumerableCache<T> where T : class
{
    const string DEBUG_TIMER_CATEGORY = "asset_cache";

    readonly OrderedDictionary<string, T?> assets = []; // nothing as long as it isn't read
    int version = Assets.Version;

    /// <param name="key">An address, or a label such as "Sounds".</param>
    /// <param name="loadOnDemand">Read only the first now.</param>
    public async Task Preload(string key, bool loadOnDemand = false)
    {
        using var timer = DebugTimer.Create(DEBUG_TIMER_CATEGORY, key);
        var paths = Assets.Find<T>(key);
        foreach (var path in paths) assets.Add(path, null);
        foreach (var path in loadOnDemand ? paths.Take(1) : paths) TryGet(path, out _);
        await Wait.NextFrame();
    }

    public T Get(string path) => TryGet(path, out var asset) ? asset : throw new InvalidOperationException($"Asset '{path}' not preloaded");

    public bool TryGet(string path, [NotNullWhen(true)] out T? asset)
    {
        if (version != Assets.Version) ForgetAll();
        if (!assets.TryGetValue(path, out asset)) return false;
        if (asset is null) assets[path] = asset = Assets.Load<T>(path);
        return true;
    }

    /// <summary>Those that are read already.</summary>
    public IEnumerable<string> EnumerateCachedPaths() => assets.Where(static entry => entry.Value is not null).Select(static entry => entry.Key);

    public IEnumerable<string> EnumeratePaths() => assets.Keys;

    void ForgetAll()
    {
        version = Assets.Version;
        foreach (var path in assets.Keys.ToList()) assets[path] = null;
    }
}

public static class AssetUtils
{
    /// <param name="key">Must lead to exactly one scene.</param>
    /// <param name="additive">Opens it beside the others, instead of leaving them.</param>
    public static Task<Scene> LoadSceneAsync(string key, bool additive = false)
    {
        if (Assets.Find<SceneFile>(key) is not [var address]) throw new InvalidOperationException($"Failed to load scene '{key}'");
        return additive ? Scenes.Add(address) : Scenes.Load(address);
    }
}
