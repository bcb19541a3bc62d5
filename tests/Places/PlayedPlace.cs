using System.Buffers;
using System.Numerics;

namespace Grellix.Tests;

/// <summary>
/// A place that runs without a window: with a fixed step, and the same again with the same seed and input. Its systems
/// are those of the game; services and models are made when they are needed, or provided before.
/// </summary>
/// <remarks>Each thread has one world, so a test runs inside <c>OwnThread.Run</c>.</remarks>
public sealed class PlayedPlace : IDisposable
{
    public const double Step = 1 / 60d;

    readonly List<KeyCode> held = [];
    readonly Ear ear;
    readonly PlaceStore store = new();
    Exception? failure;

    /// <param name="content">A folder of <c>tests/content</c>, laid over the game's own content. Empty: the game's alone.</param>
    /// <param name="seed">Of everything that happens by chance.</param>
    /// <param name="setUp">Provides definitions and services before the systems are made.</param>
    /// <param name="savedGame">What <see cref="Save"/> gave. Without one a new game begins, behind its intro and tutorial.</param>
    public PlayedPlace(string content = "", int seed = 1, Action<TestApp<GameData>>? setUp = null, byte[]? savedGame = null)
    {
        if (content.Length > 0) Assets.Open(Assets.HomeFolder, Path.Combine(Assets.HomeFolder, "..", "tests", "content", content));
        else Assets.Open(Assets.HomeFolder);

        World.Failed += (_, exception) => failure ??= exception;
        var now = Clock.UtcNow;
        App = new TestApp<GameData>(static args => new GameData(args), savedGame ?? new Beginning().Save(hasTutorial: content.Length == 0), typeof(SimulationOrder).Assembly);
        if (savedGame is not null) Clock.UtcNow = now; // a new application begins at a fixed time
        Chance.Seed(seed);
        var templates = new AssetCache<Template>();
        templates.Preload("Templates", loadOnDemand: true).TurnFrames();
        App.Provide(new TemplateCache(templates));
        ear = new Ear(Heard);
        App.Provide<ISoundEffectService>(ear);
        App.Provide<ISoundTrackService>(ear);
        App.Provide<IWebCarrier>(new NetworkCarrier()); // nobody has an address
        App.Provide<IStore>(store);
        App.Provide<IPylonMonetization>(new PylonMonetization(App.Get<IPylonKit>(), static () => false));
        InternetUtils.Initialize(static () => true);
        setUp?.Invoke(App);
        BeginGame();
        foreach (var system in SimulationOrder.Rows.Distinct()) World.Register((GameSystem)App.Get(system));
    }

    public TestApp<GameData> App { get; }

    public World World => World.Default;

    /// <summary>The keys of all sounds that were played.</summary>
    public List<string> Heard { get; } = [];

    /// <summary>Leaves the place that is open and goes to another one ("scenes/Main"). It has begun when this returns.</summary>
    public void Enter(string address)
    {
        Scenes.Load(address).Done();
        Turn();
    }

    /// <summary>Lets frames pass. A system that fails ends the test.</summary>
    /// <param name="frames">How many.</param>
    /// <param name="eachFrame">Called before each, for input that changes.</param>
    public void Turn(int frames = 1, Action<int>? eachFrame = null)
    {
        for (var frame = 0; frame < frames; frame++)
        {
            eachFrame?.Invoke(frame);
            Frame.Turn(Step);
            if (failure is not null) throw new InvalidOperationException($"A system has failed: {failure.Message}", failure);
        }
    }

    /// <summary>Lets time pass in frames of the fixed step.</summary>
    public void Wait(double seconds) => Turn((int)Math.Ceiling(seconds / Step));

    /// <summary>Holds exactly these keys from the next frame on.</summary>
    public void Hold(params ReadOnlySpan<KeyCode> keys)
    {
        foreach (var key in held) Input.KeyUp(key);
        held.Clear();
        held.AddRange(keys);
        foreach (var key in held) Input.KeyDown(key);
    }

    /// <summary>The game as it would be found at the next start.</summary>
    public byte[] Save()
    {
        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(App.Saved, bytes);
        return bytes.WrittenSpan.ToArray();
    }

    /// <summary>Where money is paid. Without one nothing is sold.</summary>
    public IStore? Store { set => store.Own = value; }

    /// <summary>The track that plays.</summary>
    public string Music => ear.Music;

    public T System<T>() where T : GameSystem => World.System<T>();

    /// <summary>The entity that an object's providers gave it.</summary>
    public Entity EntityOf(string name) =>
        Scenes.Find(name) is { } one && EntityProvider.TryGetEntity(one, out var entity) ? entity : throw new InvalidOperationException($"'{name}' has no entity");

    public Vector3 PositionOf(string name) => EntityOf(name).Get<PositionComponent>().position;

    public void Dispose()
    {
        Scenes.LeaveAll();
        World.Dispose();
        App.Dispose();
    }

    /// <summary>As in play, if the content has a configuration.</summary>
    void BeginGame()
    {
        var configs = new AssetCache<string>();
        configs.Preload("Configs").TurnFrames();
        if (!configs.EnumeratePaths().Any()) return;
        App.Provide(GameDef.FromCache(configs));
        App.MakeModels();
        StartCommands.Run(App.App.FlowContext, App.Data);
    }

    /// <summary>Notes what is played.</summary>
    sealed class Ear(List<string> heard) : ISoundEffectService, ISoundTrackService
    {
        public string Music { get; private set; } = "";

        public void PlayOneShot(string key) => heard.Add(key);

        public void PlayTrack(string key) => Music = key;

        public void PlayTrack(string key, int trackIndex) => Music = key;

        public void StopTrack(string key)
        {
        }

        public void Mute()
        {
        }

        public void Unmute()
        {
        }
    }
}

/// <summary>Needs no folder for receipts.</summary>
sealed class PlaceStore : IStore
{
    public IStore? Own { get; set; }

    public IReadOnlyList<Receipt> Receipts => Own?.Receipts ?? [];

    public string PriceText(string? key) => Own?.PriceText(key) ?? "–";

    public Task<Receipt?> Buy(string purchaseKey) => Own?.Buy(purchaseKey) ?? Task.FromResult<Receipt?>(null);

    public int DaysLeft(string purchaseKey) => Own?.DaysLeft(purchaseKey) ?? 0;

    public void TakeBack(Receipt receipt) => Own?.TakeBack(receipt);
}
