namespace Grellix.Engine;

/// <summary>One folder of the content: how its files are called.</summary>
/// <param name="Label">Stands for all of them.</param>
/// <param name="Folder">Where they are, below the content folder.</param>
/// <param name="Prefix">What their addresses begin with.</param>
/// <param name="Endings">The files that count. Others are a mistake.</param>
/// <param name="ByName">The address is the file's mere name, whatever folder it is in.</param>
public sealed record AssetKind(string Label, string Folder, string Prefix, string[] Endings, bool ByName = false)
{
    /// <summary>Single files for everything, such as the palette.</summary>
    public static readonly AssetKind Common = new("Common", "", "", [".xml"]);
    public static readonly AssetKind Configs = new("Configs", "configs", "Configs/", [".yaml"]);
    public static readonly AssetKind Localizations = new("Localizations", "localizations", "Localizations/", [".tsv"]);
    public static readonly AssetKind Interface = new("UI", "interface", "ui/", [".xml"]);
    public static readonly AssetKind Scenes = new("Scenes", "scenes", "scenes/", [".xml"]);
    public static readonly AssetKind Templates = new("Templates", "objects", "", [".xml"]);
    public static readonly AssetKind Pictures = new("Pictures", "pictures", "", [".svg", ".png"], ByName: true);
    public static readonly AssetKind Sounds = new("Sounds", "sounds", "", [".wav", ".ogg"], ByName: true);

    /// <summary>How cold it is where.</summary>
    public static readonly AssetKind Climates = new("Climates", "climates", "climates/", [".txt"]);

    /// <summary>Large grounds that are laid out tile by tile.</summary>
    public static readonly AssetKind Tiles = new("Tiles", "tiles", "tiles/", [".txt"]);

    /// <summary>Saved games to start from.</summary>
    public static readonly AssetKind SavedGames = new("UserDataPresets", "saves", "saves/", [".dat"]);

    public static readonly IReadOnlyList<AssetKind> All = [Common, Configs, Localizations, Interface, Scenes, Templates, Pictures, Sounds, Climates, Tiles, SavedGames];

    /// <summary>The address of a file, given by its path below the folder.</summary>
    internal string AddressOf(string path) =>
        Prefix + (ByName ? Path.GetFileNameWithoutExtension(path) : Path.ChangeExtension(path, null).Replace('\\', '/'));
}

/// <summary>What the content check needs of a reader without knowing its type.</summary>
public abstract class AssetReader
{
    private protected AssetReader(AssetKind kind) => Kind = kind;

    public AssetKind Kind { get; }

    internal abstract object ReadAny(string address, string path);
}

/// <summary>Makes something of one kind of file. Scans find the derived classes. A field of type T then takes an address.</summary>
public abstract class AssetReader<T>(AssetKind kind) : AssetReader(kind) where T : class
{
    public abstract T Read(string address, string path);

    internal override object ReadAny(string address, string path) => Read(address, path);
}

/// <summary>The files of the game's content, by address. Letter case counts.</summary>
public static class Assets
{
    [ThreadStatic] static Dictionary<(AssetKind Kind, string Address), AssetFile>? files;
    [ThreadStatic] static Dictionary<(Type Type, string Address), object>? loaded;
    [ThreadStatic] static Dictionary<(AssetKind Kind, string Address), ContentElement?>? elements;
    [ThreadStatic] static List<Problem>? problems;
    [ThreadStatic] static string[]? open;

    /// <summary>Rises when other folders are opened. What was read from the former ones is then out of date.</summary>
    [field: ThreadStatic]
    public static int Version { get; private set; }

    /// <summary>The game's own content: the folder "content" beside the program or above it.</summary>
    public static string HomeFolder
    {
        get
        {
            for (var folder = AppContext.BaseDirectory; folder is not null; folder = Path.GetDirectoryName(folder))
                if (File.Exists(Path.Combine(folder, "content", "palette.xml")) || Directory.Exists(Path.Combine(folder, "content", "configs")))
                    return Path.Combine(folder, "content");
            throw new DirectoryNotFoundException($"No folder 'content' beside or above {AppContext.BaseDirectory}");
        }
    }

    /// <summary>What is wrong with the files' names and with the palette.</summary>
    internal static IReadOnlyList<Problem> Problems => problems ??= [];

    /// <summary>Roots of files that were read, with all that they take over. Nothing for those that can't be used.</summary>
    internal static Dictionary<(AssetKind Kind, string Address), ContentElement?> Elements => elements ??= [];

    static Dictionary<(AssetKind Kind, string Address), AssetFile> Files => files ??= [];

    static Dictionary<(Type Type, string Address), object> Loaded => loaded ??= [];

    /// <summary>Opens a content folder, and others over it: their "configs" replace the former ones as a whole, other files are added or replace those of the same name.</summary>
    public static void Open(params ReadOnlySpan<string> folders)
    {
        OpenQuietly(folders);
        foreach (var problem in Problems) Log.Error(problem.ToString());
    }

    /// <summary>Forgets all that was read, as if the same folders had just been opened.</summary>
    public static void Reopen() => OpenQuietly(open ?? []);

    internal static void OpenQuietly(ReadOnlySpan<string> folders)
    {
        Version++;
        Files.Clear();
        Loaded.Clear();
        Elements.Clear();
        problems = [];
        open = folders.ToArray();
        foreach (var folder in folders)
        {
            if (!Directory.Exists(folder)) throw new DirectoryNotFoundException($"There is no content folder '{folder}'");
            foreach (var kind in AssetKind.All) Add(Path.GetFullPath(folder), kind);
        }

        PaletteFile.Load(problems);
    }

    /// <summary>The addresses under a key or a label ("UI"), in order. An unknown one has none.</summary>
    public static IReadOnlyList<string> Find(string keyOrLabel) => Find(keyOrLabel, static _ => true);

    /// <summary>Only those of things of this type.</summary>
    public static IReadOnlyList<string> Find<T>(string keyOrLabel) where T : class
    {
        var reader = ReaderOf<T>();
        return Find(keyOrLabel, kind => kind == reader.Kind);
    }

    public static bool Has(AssetKind kind, string address) => Files.ContainsKey((kind, address));

    /// <summary>The file at an address.</summary>
    public static string PathOf(AssetKind kind, string address) => FileOf(kind, address).Path;

    /// <summary>The file's path below the content folder, as messages name it.</summary>
    public static string NameOf(AssetKind kind, string address) => FileOf(kind, address).Name;

    /// <summary>What a file describes. It is read once.</summary>
    public static T Load<T>(string address) where T : class
    {
        if (Loaded.TryGetValue((typeof(T), address), out var known)) return (T)known;

        var reader = ReaderOf<T>();
        var made = reader.Read(address, PathOf(reader.Kind, address));
        Loaded[(typeof(T), address)] = made;
        return made;
    }

    internal static AssetReader<T> ReaderOf<T>() where T : class =>
        (AssetReader<T>?)ContentClasses.MakeOne(typeof(AssetReader<T>)) ?? throw new InvalidOperationException($"Nothing reads files for {typeof(T).Name}");

    internal static AssetFile FileOf(AssetKind kind, string address) =>
        Files.TryGetValue((kind, address), out var file) ? file : throw new KeyNotFoundException($"There is no '{address}' in {kind.Folder}");

    static IReadOnlyList<string> Find(string keyOrLabel, Func<AssetKind, bool> counts)
    {
        var found = new List<string>();
        foreach (var (kind, address) in Files.Keys)
            if (counts(kind) && (address == keyOrLabel || kind.Label == keyOrLabel)) found.Add(address);
        found.Sort(StringComparer.Ordinal);
        return found;
    }

    static void Add(string content, AssetKind kind)
    {
        var folder = Path.Combine(content, kind.Folder);
        if (!Directory.Exists(folder)) return;

        if (kind == AssetKind.Configs)
            foreach (var old in Files.Keys.Where(static key => key.Kind == AssetKind.Configs).ToList()) Files.Remove(old);

        var paths = Directory.GetFiles(folder, "*", kind == AssetKind.Common ? SearchOption.TopDirectoryOnly : SearchOption.AllDirectories);
        Array.Sort(paths, StringComparer.Ordinal);
        foreach (var path in paths)
        {
            if (Path.GetFileName(path).StartsWith('.')) continue;

            var file = new AssetFile(path, Path.GetRelativePath(content, path).Replace('\\', '/'), content);
            var key = (kind, kind.AddressOf(Path.GetRelativePath(folder, path)));
            if (!kind.Endings.Contains(Path.GetExtension(path)))
                problems!.Add(new Problem(file.Name, 1, $"Files of this kind aren't read here, only {string.Join(", ", kind.Endings)}"));
            else if (Files.TryGetValue(key, out var other) && other.Content == content)
                problems!.Add(new Problem(file.Name, 1, $"'{key.Item2}' is also {other.Name}"));
            else
                Files[key] = file;
        }
    }
}

/// <summary>A file of the content.</summary>
/// <param name="Path">Where it is.</param>
/// <param name="Name">Its path below the content folder, as messages name it.</param>
/// <param name="Content">The content folder.</param>
sealed record AssetFile(string Path, string Name, string Content);
