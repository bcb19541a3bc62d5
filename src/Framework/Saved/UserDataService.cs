using System.Buffers;

namespace Grellix.Framework;

/// <summary>Owns the saved game of this run: finds it at the start, and writes it whenever it is asked to.</summary>
public sealed class UserDataService<T> : IUserDataService where T : UdObject
{
    const float SECONDS_TO_OPEN_FILE = 2;

    readonly Lifetime lifetime;
    readonly IAnalytics analytics;
    readonly Func<UdArgs, T> factory;
    readonly CloudCopy cloud;
    readonly ArrayBufferWriter<byte> buffer = new();
    UdRoot<T>? userData;

    public UserDataService(Lifetime lifetime, IAnalytics analytics, Func<UdArgs, T> factory, ICloudSaves cloudSaves, IRemoteConfigService? remoteConfig = null)
    {
        this.lifetime = lifetime;
        this.analytics = analytics;
        this.factory = factory;
        cloud = new CloudCopy(cloudSaves, remoteConfig, analytics, bytes => GetSecondsPlayed(UdRoot.FromMemory(factory, bytes).Value));
    }

    public UdRoot<T> UserData => userData ?? throw new InvalidOperationException("The saved game isn't loaded yet");

    public UdRoot Root => UserData;

    /// <summary>When the game was last saved, or tried to, on the machine's clock.</summary>
    public double LastSaveTime { get; private set; }

    /// <summary>Loads the newest readable save or begins a new game. A save that is there but can't be opened is an error.</summary>
    public async Task LoadOrCreateUserData()
    {
        UserDataStatics.Reset();
        if (!PlayerData.IsOpen)
        {
            userData = UdRoot.Create(factory);
            return;
        }

        UserDataStatics.DeleteGamesServicesSavedGame = onDelete => cloud.Delete(onDelete).Forget();
        await CreateUserDataDirectoryWithRetry();
        HoldFolder();

        cloud.Settle();
        if (!await TryLoadThenSaveLocally())
        {
            userData = await TryLoadUserCloudData() ?? UdRoot.Create(factory);
        }

        LastSaveTime = Clock.RealTime;
    }

    public void SaveUserData() => SaveUserData(forceToDisk: false);

    /// <summary>Writes the game to its file, then has it copied to the cloud.</summary>
    /// <param name="forceToDisk">Returns when it would outlast a power cut, too.</param>
    /// <param name="autoSave">Nobody asked for the cloud copy: its outcome isn't reported.</param>
    /// <param name="isFirstTime">Its success is reported, too.</param>
    public void SaveUserData(bool forceToDisk, bool autoSave = false, bool isFirstTime = false)
    {
        if (userData is null || UserDataStatics.SavesNothing) return;
        LastSaveTime = Clock.RealTime;
        if (userData.IsTransactionActive)
        {
            Log.Error("UserData cannot be saved because transaction is opened");
            return;
        }

        if (TryWriteFile(userData, forceToDisk)) cloud.Write(buffer.WrittenSpan, GetSecondsPlayed(userData.Value), autoSave, isFirstTime);
    }

    /// <summary>Ends when the last save is in the cloud as well.</summary>
    public Task FinishCloudCopy() => cloud.Writing;

    bool TryWriteFile(UdRoot root, bool forceToDisk)
    {
        try
        {
            var started = Clock.RealTime;
            buffer.ResetWrittenCount();
            UdRoot.Serialize(root, buffer);
            PlayerData.Replace(UserDataStatics.UserDataFilePath, buffer.WrittenSpan, forceToDisk, UserDataStatics.UserDataTempFilePath);
            Log.Information($"Save UserData in {(Clock.RealTime - started) * 1000:0} ms");
            return true;
        }
        catch (IOException exception)
        {
            Log.Exception(exception, "The game can't be saved");
            analytics.Send(new FailedToSaveUserDataAnalyticsEvent(exception.Message));
            return false;
        }
    }

    /// <summary>Two games in one folder would overwrite each other's progress.</summary>
    void HoldFolder()
    {
        var path = Path.Combine(UserDataStatics.UserDataFolder, "lock");
        try
        {
            PlayerData.Guard(() => lifetime.Register(new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None)));
        }
        catch (IOException exception) when (exception.InnerException is not UnauthorizedAccessException)
        {
            throw new IOException($"{Host.Product} is already running with the saved game in '{UserDataStatics.UserDataFolder}'.");
        }
    }

    async Task<bool> TryLoadThenSaveLocally()
    {
        foreach (var (name, path) in UserDataStatics.Sources)
        {
            if (await ReadPatiently(path) is not { Length: > 0 } bytes) continue;
            try
            {
                userData = UdRoot.FromMemory(factory, bytes);
            }
            catch (Exception exception)
            {
                var aside = PlayerData.SetAside(path, ".corrupt");
                Log.Exception(exception, $"The saved game '{path}' is damaged and was renamed to '{aside}'");
                analytics.Send(new FailedToLoadUserDataAnalyticsEvent(name, exception));
                continue;
            }

            Log.Information($"The saved game comes from '{path}'");
            CreateBackup(name, path, bytes);
            TryWriteFile(userData, forceToDisk: false);
            return true;
        }

        return false;
    }

    /// <summary>Keeps the game as it was at this start.</summary>
    static void CreateBackup(string source, string path, byte[] bytes)
    {
        try
        {
            // The next save writes over the temporary file, and it may be the only one.
            if (source == "Temp") PlayerData.Guard(() => File.Move(path, UserDataStatics.UserDataFilePath, overwrite: true));
            if (source != "Backup") PlayerData.Replace(UserDataStatics.UserDataBackupFilePath, bytes);
        }
        catch (IOException exception)
        {
            Log.Exception(exception, "Failed to create UserData backup");
        }
    }

    /// <summary>A file that can't be opened isn't a damaged one: nothing older may take its place.</summary>
    static async Task<byte[]?> ReadPatiently(string path)
    {
        for (var started = Clock.RealTime; ; await Wait.RealSeconds(0.1f))
        {
            try
            {
                return PlayerData.Read(path);
            }
            catch (IOException exception)
            {
                if (Clock.RealTime - started >= SECONDS_TO_OPEN_FILE) throw new IOException($"The saved game can't be opened. {exception.Message}");
            }
        }
    }

    static async Task CreateUserDataDirectoryWithRetry()
    {
        for (var attempt = 1; ; attempt++)
        {
            try
            {
                UserDataStatics.CreateUserDataDirectory();
                return;
            }
            catch (IOException exception) when (attempt < 6)
            {
                Log.Exception(exception, "Failed to create UserData folder");
            }

            await Wait.RealSeconds(1);
        }
    }

    async Task<UdRoot<T>?> TryLoadUserCloudData()
    {
        try
        {
            return await cloud.Read() is { Length: > 0 } bytes ? UdRoot.FromMemory(factory, bytes) : null;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "The cloud copy of the game is damaged");
            return null;
        }
    }

    static int GetSecondsPlayed(T data) => data.TryGetChild("playtime", out var child) && child is UdPlaytimeRepo playtime ? playtime.Seconds.Value : 0;
}
