using System.Buffers;
using System.Numerics;

namespace Grellix.Domain.Tests;

/// <summary>The game's own tables without a world. Where one can go stands in a list of gates.</summary>
sealed class GuidedGame : IDisposable
{
    readonly Dictionary<string, string> tables;
    readonly TestApp<GameData> app;

    /// <param name="savedGame">Goes on. None: a new game.</param>
    /// <param name="change">Changes the tables: their names without a path, and what stands in them.</param>
    public GuidedGame(byte[]? savedGame = null, Action<Dictionary<string, string>>? change = null)
    {
        tables = Directory.GetFiles(Path.Combine(SourceFolder.Root, "content", "configs", "default"), "*.yaml").ToDictionary(static file => Path.GetFileNameWithoutExtension(file), File.ReadAllText);
        change?.Invoke(tables);
        app = new TestApp<GameData>(static args => new GameData(args), savedGame ?? [0x80]);
        app.Provide(GameDef.FromCache(new FuncEnumerableCache<string>(path => tables[Path.GetFileName(path)], () => tables.Keys.Select(static name => $"Configs/default/{name}"))));
        Ways = new ListedWays(app);
        app.Provide<IWays>(Ways);
        app.MakeModels();
        app.Get<GamePropertiesModel>().RegisterAutoSyncedProperty(app.Lifetime, GameProperties.Ints.Level, () => Get<LocationsModel>().Main.Level);
        StartCommands.Run(app.App.FlowContext, app.Data);
        app.Execute(new SyncGamePropertiesCommand());
        Guidance = app.Get<GuidanceModel>();
    }

    public GuidanceModel Guidance { get; }

    public ListedWays Ways { get; }

    public T Get<T>() where T : class => app.Get<T>();

    public void Execute<TCommand>(TCommand command) where TCommand : struct, ICommand => app.Execute(command);

    public void Write(Action<GameData> change) => app.Write(change);

    public void Add(string currency, double amount) => Write(data => data.Currencies.Lookup.GetOrCreate(currency, out _).AddAmount(Math.Ceiling(amount)));

    public byte[] Save()
    {
        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(app.Saved, bytes);
        return bytes.WrittenSpan.ToArray();
    }

    /// <summary>With the beds that belong to it.</summary>
    public void Build(string building, int level) => Write(data =>
    {
        data.Constructions.Lookup.GetOrCreate(building, out _).Lvl.Value = level;
        foreach (var farm in Get<UnitFarmsModel>().Values)
            if (farm.ConstructionKey == building) farm.Data.IsUnlocked.Value = true;
    });

    /// <summary>The file and line of a quest, for whoever has to mend it.</summary>
    public string PlaceOf(string quest)
    {
        foreach (var (name, text) in tables.Where(static table => table.Key.StartsWith("quests", StringComparison.Ordinal)))
            if (text.IndexOf($"\nkey: \"{quest}\"", StringComparison.Ordinal) + 1 is > 0 and var at) return $"{name}.yaml:{text.AsSpan(0, at).Count('\n') + 1}: {quest}";
        return quest;
    }

    public void Dispose() => app.Dispose();
}

/// <summary>The world's gates as a list, in the order in which one comes to them.</summary>
sealed class ListedWays(TestApp<GameData> game) : IWays
{
    static readonly string[] toSnow = ["CompletedQuestsCount >= Gate_Quest_Unlock_Required_Count", "steps_2_Opened", "Snow_Gate"];

    readonly Atom<bool> isOnWay = new(false), areCarriersComing = new(false), isInFight = new(false);

    readonly Atom<string> news = new(""), feared = new("");

    readonly Atom<Vector3> here = new(default);

    readonly Atom<string?> turned = new(null);

    public Vector3 Here { get => here.Value; set => here.Value = value; }

    /// <summary>He was there before he went home. Null: he comes from nowhere else.</summary>
    public string? Turned { get => turned.Value; set => turned.Value = value; }

    public string Land => Turned ?? Lands.At(Here, CoreConstants.Locations.MAIN);

    public int OpenGates => toSnow.Count(gate => new FormulaPredicate(gate).Calc(game.Get<AppSharedFormulaContext>()));

    public bool IsOnWay { get => isOnWay.Value; set => isOnWay.Value = value; }

    public bool AreCarriersComing { get => areCarriersComing.Value; set => areCarriersComing.Value = value; }

    public bool IsInFight { get => isInFight.Value; set => isInFight.Value = value; }

    public string News { get => news.Value; set => news.Value = value; }

    public string Home => ConstructionModel.HomeKey;

    public string Guest { get; set; } = "";

    public StepPlace? Prey { get; set; }

    public StepPlace? Asked { get; set; }

    public string Feared { get => feared.Value; set => feared.Value = value; }

    public string CompassRing { get; set; } = "";

    public string Treasure { get; set; } = "";

    /// <summary>On every way that isn't closed.</summary>
    public string? Door { get; set; }

    public Way To(Vector3 place, float within, string location) => new(Vector3.Distance(Here, place), Door, Condition: ClosedTo(place, within, location).FirstOrDefault());

    public IEnumerable<string> ClosedTo(Vector3 place, float within, string location)
    {
        var formulas = game.Get<AppSharedFormulaContext>();
        return GatesTo(place, location).Where(gate => gate.Length == 0 || !new FormulaPredicate(gate).Calc(formulas));
    }

    /// <summary>As it was played, which is what the world's own ways come to.</summary>
    static string[] GatesTo(Vector3 at, string location) => location switch
    {
        "Main" when at.Z < -150 => at is { X: > 47 and < 110, Z: < -370 } ? [.. toSnow, "Reactor_1_Started", "Quest_Zone3_1_1_Finished"] : [.. toSnow, "Reactor_1_Started"],
        "Main" when at.X >= 347 => toSnow,
        "Main" when at is { X: > 265, Z: < -55 } => [.. toSnow[..2], ""], // the sandbank, which closes again
        "Main" when at.X > 187 => toSnow[..2],
        "Main" when at.X > 97 => toSnow[..1],
        "Main" when at.Z > 140 => ["Quest_5_Finished"],
        "Main" => [],
        _ => ["Quest_Rocket_2_Finished"],
    };
}
