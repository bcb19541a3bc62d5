/*
 * Builds the game's configuration from the tables in the given cache, with remote files taking
 * their place where there are some. Install fills remoteFiles first, and CreateDef then reads
 * through that same object. A failure of the remote files at either step ends in Forget, which
 * logs it and empties remoteFiles, so the game goes on with its own tables.
 */
namespace Grellix.Domain;

/// <summary>Publishes the game's configuration with all its tables. Files from outside may replace whole tables.</summary>
public sealed class GameDefModule : GameDefBaseModule<GameDef>
{
    const string DEBUG_TIMER_CATEGORY = "game_def_module";

    readonly RemoteDDEFiles remoteFiles = new();

    /// <summary>The publisher's kit may name files for each of them.</summary>
    public IReadOnlyList<string> RemoteFileFeatures { get; init; } = ["Configs"];

    public override void Setup(ModuleSetup module)
    {
        module.Provides<RemoteDDEFiles>();
        base.Setup(module);
    }

    public override async Task Install(Resolver resolver)
    {
        using var total = DebugTimer.Create(DEBUG_TIMER_CATEGORY, "install_total");
        try
        {
            using var timer = DebugTimer.Create(DEBUG_TIMER_CATEGORY, "remote_files_init");
            remoteFiles.Init(await resolver.Get<IPylonAnalytics>(), RemoteFileFeatures);
        }
        catch (Exception exception)
        {
            Forget(exception);
        }

        resolver.Register<RemoteDDEFiles>().To(remoteFiles);
        await base.Install(resolver);
    }

    protected override GameDef CreateDef(IEnumerableCache<string> cache)
    {
        remoteFiles.TextAssetCache = cache;
        try
        {
            var def = ReadTables();
            // Only rows lost through the remote files count. If the remote set lacks A and B and
            // the own set lacks B, A is thrown; if both lack just B, the definition stays. The own
            // tables are parsed here only when something is missing.
            if (!remoteFiles.IsEmpty && FindMissingRows(def) is { Count: > 0 } missing && missing.Except(FindMissingRows(GameDef.FromCache(cache))).FirstOrDefault() is { } row)
                throw new KeyNotFoundException(row);
            return def;
        }
        catch (Exception exception) when (!remoteFiles.IsEmpty)
        {
            // Empties remoteFiles before the second read, whose own failure goes to the caller.
            Forget(exception);
            return ReadTables();
        }
    }

    GameDef ReadTables()
    {
        // The list is static, so without this a second read would log the first one's findings
        // again.
        DirtyDataParser.Errors.Clear();
        var def = GameDef.FromCache(remoteFiles);
        foreach (var finding in DirtyDataParser.Errors) Log.Error(finding.ToString());
        return def;
    }

    /// <summary>Rows that code or other tables ask for. Without one of them the game may not even start.</summary>
    static List<string> FindMissingRows(GameDef def)
    {
        var tables = new CheckedTables(def);
        return
        [
            .. KeysInCodeRule.FindMissing(tables).Select(static one => one.Message),
            .. new ReferencesRule().FindMissing(tables).Select(static one => $"{one.Column.Path}: {one.Message}"),
        ];
    }

    void Forget(Exception exception)
    {
        Log.Exception(exception, "Failed to initialize remote DDE files");
        remoteFiles.Clear();
    }
}
