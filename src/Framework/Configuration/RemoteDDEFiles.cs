using System.IO.Compression;
using System.Text;
using System.Text.Json;

namespace Grellix.Framework;

/// <summary>Configuration files from outside, which take the place of the game's own of the same name.</summary>
/// <remarks>
/// The publisher's kit tells for each feature which files there are: <c>{ "units.yaml": "file.yaml", "all": "file.zip.base64" }</c>.
/// They stand in the folder "remote" of the player's data. Nothing else is read.
/// </remarks>
public sealed class RemoteDDEFiles : IEnumerableCache<string>
{
    const string FOLDER = "remote";
    const string TABLE_ENDING = ".yaml";
    const string ARCHIVE_ENDING = ".zip.base64";
    const int MOST_BYTES = 16 * 1024 * 1024;

    readonly OrderedDictionary<string, string> overrideFiles = [];

    /// <summary>The game's own files.</summary>
    public IEnumerableCache<string> TextAssetCache { get; set; } = new FuncEnumerableCache<string>(static path => throw new KeyNotFoundException(path), static () => []);

    public bool IsEmpty => overrideFiles.Count == 0;

    /// <summary>Reads the files of all features. Of two with the same name the later stays.</summary>
    public void Init(IPylonAnalytics kit, IEnumerable<string> features)
    {
        foreach (var feature in features) LoadFeature(kit, feature);
    }

    public void Clear() => overrideFiles.Clear();

    public string Get(string path) => overrideFiles.TryGetValue(path[(path.LastIndexOf('/') + 1)..], out var text) ? text : TextAssetCache.Get(path);

    public IEnumerable<string> EnumeratePaths() =>
        TextAssetCache.EnumeratePaths().Concat(overrideFiles.Keys.Select(static name => $"Configs/default/{name}")).Distinct();

    void LoadFeature(IPylonAnalytics kit, string featureName)
    {
        var value = kit.GetStringValue($"fileConfig_{featureName}");
        if (string.IsNullOrEmpty(value)) return;

        Dictionary<string, string>? files;
        try
        {
            files = JsonSerializer.Deserialize<Dictionary<string, string>>(value);
        }
        catch (JsonException exception)
        {
            Log.Exception(exception, $"The list of files of '{featureName}' can't be read");
            return;
        }

        foreach (var (name, path) in files ?? [])
        {
            if (path.EndsWith(ARCHIVE_ENDING, StringComparison.Ordinal)) ImportBase64Zip(path);
            else if (path.EndsWith(TABLE_ENDING, StringComparison.Ordinal)) overrideFiles[NameOf(name)] = ReadText(path);
        }
    }

    void ImportBase64Zip(string filePath)
    {
        using var archive = new ZipArchive(new MemoryStream(Convert.FromBase64String(ReadText(filePath))));
        var left = MOST_BYTES;
        foreach (var entry in archive.Entries)
        {
            if (!entry.FullName.EndsWith(TABLE_ENDING, StringComparison.Ordinal)) continue;
            using var stream = entry.Open();
            var bytes = stream.ReadAtMost(left);
            left -= bytes.Length;
            overrideFiles[NameOf(entry.FullName)] = TextOf(bytes);
        }
    }

    static string NameOf(string file) => file.LastIndexOf(TABLE_ENDING, StringComparison.Ordinal) is >= 0 and var end
        ? file[..end]
        : throw new FormatException($"'{file}' is no name of a configuration file");

    static string ReadText(string path)
    {
        using var stream = File.OpenRead(FindFile(path));
        return TextOf(stream.ReadAtMost(MOST_BYTES));
    }

    static string TextOf(byte[] bytes) => Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF');

    /// <summary>The list comes from outside, so it mustn't lead to any other file, not by links either.</summary>
    static string FindFile(string path)
    {
        var folder = PlayerData.PathOf(FOLDER);
        var file = Path.GetFullPath(path, folder);
        for (var at = file; at is not null; at = Path.GetDirectoryName(at))
        {
            if (at == folder && file != folder) return file;
            if (new FileInfo(at).LinkTarget is not null) break;
        }

        throw new UnauthorizedAccessException($"'{path}' doesn't stand in '{folder}'");
    }
}
