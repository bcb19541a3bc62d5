/*
 * Runs a small game for the tests, with real files and a cloud in memory. TestGame sets up the
 * static services, then builds a UserDataService over CoinsData; Start also loads the data and
 * turns frames until that is done. TestCloud serves as cloud saves and remote configuration, and
 * its operations pass through Answer, which waits for a frame and then applies the chosen fault.
 * Since nothing moves without frames, tests have to wait with TurnUntil.
 */
namespace Grellix.Framework.Tests;

public sealed class CoinsData : UdObject
{
    public readonly UdValue<int> Coins;
    public readonly UdPlaytimeRepo Playtime;

    public CoinsData(UdArgs args) : base(args)
    {
        // The keys within one record must differ, or its construction throws.
        Coins = Child("coins");
        Playtime = new(Child("playtime"));
    }
}

/// <summary>One run of a small game with files and a cloud. Must be used on a thread of its own.</summary>
sealed class TestGame : IDisposable
{
    readonly LifetimeController lifetime = new();
    readonly SentEvents sent = new();
    readonly List<string> told = [];

    /// <param name="folder">The player's data.</param>
    /// <param name="cloud">Without one there is no cloud, and remote configuration neither.</param>
    /// <param name="answer">To all questions.</param>
    public TestGame(string folder, TestCloud? cloud = null, PanelAnswer answer = PanelAnswer.No)
    {
        // Replaces the panels by a fixed answer and notes their titles, so a test can check
        // through Told that the player was asked nothing.
        ProgramPanels.AnswerInAdvance = panel =>
        {
            told.Add(panel.Title);
            return answer;
        };
        PlayerData.Open(folder);
        InternetUtils.Initialize(() => cloud is not null);
        BootLoader.SuccessLaunch = false;
        // Without a cloud the service still gets an empty TestCloud for saves, but null in the
        // last place, and InternetUtils is told that there is no connection.
        Service = new UserDataService<CoinsData>(lifetime.Lifetime, sent.Analytics, static args => new CoinsData(args), cloud ?? new TestCloud(), cloud);
    }

    public UserDataService<CoinsData> Service { get; }

    public IReadOnlyList<string> Events => sent.All;

    /// <summary>The panels that the player has seen.</summary>
    public string Told => string.Join(' ', told);

    public int Coins => Service.UserData.Value.Coins.Value;

    /// <summary>
    /// The events start only when the data is loaded, and the launch counts as successful only
    /// after that. At 0.5 seconds a frame, a wait of 30 game seconds takes 60 frames; at 0.001 it
    /// would take 30,000.
    /// </summary>
    public static TestGame Start(string folder, TestCloud? cloud = null, PanelAnswer answer = PanelAnswer.No)
    {
        var game = new TestGame(folder, cloud, answer);
        // Time only flies where the game waits in vain: an answer from another thread needs some real milliseconds.
        TurnUntil(game.Service.LoadOrCreateUserData(), cloud is { Fault: CloudFault.NeverAnswers, FaultyOperation: not "" } ? 0.5 : 0.001);
        UserDataEvents.Start(game.Service, game.lifetime.Lifetime);
        BootLoader.SuccessLaunch = true;
        Frame.Turn(0);
        return game;
    }

    /// <summary>Copies are zipped on other threads, so frames mustn't run far ahead of them.</summary>
    public static void TurnUntil(Task task, double seconds = 0)
    {
        // A finished task takes no frame at all. The limit is 60 seconds of real time, whatever
        // time the frames pretend. Failed and cancelled tasks are completed too, so they end the
        // loop and reach Done().
        for (var end = Environment.TickCount64 + 60_000; !task.IsCompleted; Thread.Sleep(1))
        {
            if (Environment.TickCount64 > end) throw new TimeoutException("It doesn't end");
            Frame.Turn(seconds);
        }

        task.Done();
    }

    public void Earn(int coins, int secondsPlayed = 0)
    {
        // The transaction covers only the coins. The seconds are added after it has ended, so they
        // must be of a kind that can be written without one.
        using (Service.UserData.BeginTransactionScope()) Service.UserData.Value.Coins.Value += coins;
        Service.UserData.Value.Playtime.Seconds.Value += secondsPlayed;
    }

    /// <summary>
    /// The static settings made by the constructor stay until the next game replaces them.
    /// </summary>
    public void Dispose() => lifetime.End();
}

enum CloudFault
{
    None,
    Fails,
    Throws,
    NeverAnswers,
}

/// <summary>A cloud and its remote configuration in memory. Each operation can be made to fail.</summary>
sealed class TestCloud : ICloudSaves, ICloudSave, IRemoteConfigService, IRemoteConfig
{
    /// <summary>
    /// Null until something is committed or set. It outlives a game, so a second game given the
    /// same cloud finds what the first one left.
    /// </summary>
    public byte[]? Content { get; set; }

    public int Commits { get; private set; }

    /// <summary>"sign in", "open", "read", "commit" or "config".</summary>
    public string FaultyOperation { get; set; } = "";

    public CloudFault Fault { get; set; }

    public bool IsAvailable => true;

    public bool IsSignedIn { get; private set; }

    public string PlayerName => "tester";

    /// <summary>
    /// The configuration doesn't go through Answer: naming "config" takes it away, whatever Fault
    /// says.
    /// </summary>
    public IRemoteConfig? Current => FaultyOperation == "config" ? null : this;

    event Action<RemoteConfigResponse> IRemoteConfigService.FetchCompleted
    {
        add { }
        remove { }
    }

    public string EnvironmentId => "test";

    public RemoteConfigOrigin Origin => RemoteConfigOrigin.Remote;

    public string AssignmentId => "test";

    /// <summary>
    /// Whatever error Answer returns, the caller sees Canceled and IsSignedIn stays as it was.
    /// </summary>
    public async Task<CloudSignInStatus> SignIn()
    {
        if (await Answer("sign in") != CloudStatus.Success) return CloudSignInStatus.Canceled;
        IsSignedIn = true;
        return CloudSignInStatus.Success;
    }

    /// <summary>
    /// The save is handed out even with an error status, so callers must look at the status first;
    /// Read does the same with its bytes.
    /// </summary>
    public async Task<(CloudStatus Status, ICloudSave? Save)> Open(string name) => (await Answer("open"), this);

    public async Task<(CloudStatus Status, byte[]? Bytes)> Read() => (await Answer("read"), Content);

    public async Task<CloudStatus> Commit(byte[] bytes, TimeSpan playedTime, string description)
    {
        var status = await Answer("commit");
        if (status != CloudStatus.Success) return status;
        // Keeps the caller's array itself, not a copy, and only after success, so a failed commit
        // leaves the earlier content.
        Content = bytes;
        Commits++;
        return status;
    }

    public async Task<CloudStatus> Delete()
    {
        // The status is ignored: the content goes unless Answer throws or never returns.
        await Answer("delete");
        Content = null;
        return CloudStatus.Success;
    }

    Task IRemoteConfigService.Initialize() => Task.CompletedTask;

    Task IRemoteConfigService.SignInAnonymously() => Task.CompletedTask;

    void IRemoteConfigService.SetEnvironment(string environmentId)
    {
    }

    void IRemoteConfigService.StartFetch()
    {
    }

    public bool HasKey(string key) => true;

    public string GetString(string key, string otherwise) => otherwise;

    public bool GetBool(string key, bool otherwise) => true;

    public int GetInt(string key, int otherwise) => otherwise;

    /// <summary>
    /// Gives 30 for every key, as GetBool gives true, while strings and whole numbers fall back to
    /// the caller's default.
    /// </summary>
    public float GetFloat(string key, float otherwise) => 30;

    /// <summary>
    /// The wait for a frame comes first, so no operation finishes within its own call. With
    /// "commit" and Throws, signing in, opening and reading succeed and only the commit throws;
    /// NeverAnswers awaits a task that nobody completes.
    /// </summary>
    async Task<CloudStatus> Answer(string operation)
    {
        await Wait.NextFrame();
        if (operation != FaultyOperation) return CloudStatus.Success;
        if (Fault == CloudFault.NeverAnswers) await new TaskCompletionSource().Task;
        return Fault == CloudFault.Throws ? throw new InvalidOperationException($"No {operation} today") : CloudStatus.InternalError;
    }
}
