using System.Buffers;

namespace Grellix.Framework;

/// <summary>Owns the saved game of this run: finds it at the start, and writes it whenever it is asked to.</summary>
public sealed class UserDataService<T> : IUserDataService where T : UdObject
{
    const string SAVED_BY = "Brightloom.SavedBy";
    const double SECONDS_BETWEEN_COPIES = 3600;

    readonly Lifetime lifetime;
    readonly IAnalytics analytics;
    readonly Func<UdArgs, T> factory;
    readonly CloudCopy cloud;
    readonly ArrayBufferWriter<byte> buffer = new();
    readonly TaskCompletionSource<bool> backup = new();
    SaveFolder? folder;
    double lastHourCopy;
    UdRoot<T>? userData;

    public UserDataService(Lifetime lifetime, IAnalytics analytics, Func<UdArgs, T> factory, ICloudSaves cloudSaves, IRemoteConfigService? remoteConfig = null)
    {
        this.lifetime = lifetime;
        this.analytics = analytics;
        this.factory = factory;
        cloud = new CloudCopy(cloudSaves, remoteConfig, analytics, bytes => TryRead(bytes) is { } game ? GetSecondsPlayed(game) : null);
    }

    public UdRoot<T> UserData => userData ?? throw new InvalidOperationException("The saved game isn't loaded yet");

    public UdRoot Root => UserData;

    public Task<bool> Backup => backup.Task;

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
        await SaveFolder.CreateWithRetry();
        folder = new SaveFolder(lifetime);
        cloud.Settle();
        if (folder.HasLastStartFailed) await OfferBackup();
        await OfferCloudCopy();

        var (source, isAnyDamaged) = await FindSave();
        var fromCloud = source is { Name: "Main" } ? null : await FindLongerInCloud(source);
        if (fromCloud is null && isAnyDamaged) await (source is null ? SaveNotices.TellLost() : SaveNotices.TellRestored(source.Time));
        if (source is not null) await KeepNewer(source);
        userData = fromCloud ?? source?.Game ?? UdRoot.Create(factory);
        UserDataStatics.IsLoaded = true;
        LastSaveTime = lastHourCopy = Clock.RealTime;
        EndStart(source).Forget();
    }

    /// <summary>Returns when the game would outlast a power cut.</summary>
    public void SaveUserData() => SaveUserData(isFirstTime: false);

    /// <param name="isFirstTime">The success of the cloud copy is reported, too.</param>
    public void SaveUserData(bool isFirstTime) => Save(static writing => writing.GetAwaiter().GetResult(), autoSave: false, isFirstTime);

    public void SaveInBackground() => SaveInBackground(autoSave: false);

    /// <param name="autoSave">Nobody asked for the cloud copy: its outcome isn't reported.</param>
    public void SaveInBackground(bool autoSave) => Save(writing => Watch(writing).Forget(), autoSave, isFirstTime: false);

    /// <summary>Ends when the last save is in the cloud as well.</summary>
    public Task FinishCloudCopy() => cloud.Writing;

    void Save(Action<Task> follow, bool autoSave, bool isFirstTime)
    {
        if (userData is null || folder is null || UserDataStatics.SavesNothing) return;
        LastSaveTime = Clock.RealTime;
        if (userData.IsTransactionActive)
        {
            Log.Error("UserData cannot be saved because transaction is opened");
            return;
        }

        try
        {
            buffer.ResetWrittenCount();
            UdRoot.Serialize(userData, buffer);
            SaveSeal.Add(buffer);
            follow(folder.Write(buffer.WrittenSpan));
            if (Clock.RealTime - lastHourCopy >= SECONDS_BETWEEN_COPIES) KeepHour(buffer.WrittenSpan.ToArray());
            Log.Information($"Save UserData in {(Clock.RealTime - LastSaveTime) * 1000:0} ms");
            UserDataStatics.CannotSave = false;
            cloud.Write(buffer.WrittenSpan, GetSecondsPlayed(userData), autoSave, isFirstTime);
        }
        catch (IOException exception)
        {
            OnFailed(exception);
        }
    }

    /// <summary>Who never ends the game has a copy that is no older than that, too.</summary>
    void KeepHour(byte[] save)
    {
        lastHourCopy = Clock.RealTime;
        var path = UserDataStatics.UserDataHourFilePath;
        Task.Run(() =>
        {
            try
            {
                PlayerData.Replace(path, save, forceToDisk: true);
            }
            catch (IOException exception)
            {
                Log.Exception(exception, "The hourly copy of the saved game can't be written");
            }
        });
    }

    async Task Watch(Task writing)
    {
        try
        {
            await writing;
        }
        catch (IOException exception)
        {
            if (!UserDataStatics.SavesNothing) OnFailed(exception);
        }
    }

    void OnFailed(IOException exception)
    {
        UserDataStatics.CannotSave = true;
        Log.Exception(exception, "The game can't be saved");
        analytics.Send(new FailedToSaveUserDataAnalyticsEvent(exception.Message));
    }

    /// <summary>The last start has failed, perhaps because of what it has loaded.</summary>
    async Task OfferBackup()
    {
        var backup = await SaveFolder.Read(UserDataStatics.UserDataBackupFilePath);
        if (UserDataStatics.HasOlderGame && TryRead(backup) is not null && await SaveNotices.OfferBackup()) UserDataStatics.GoBackToBackup();
    }

    /// <summary>An earlier run has found a longer game in the cloud than it had loaded itself.</summary>
    async Task OfferCloudCopy()
    {
        var (found, main) = (UserDataStatics.UserDataCloudFilePath, UserDataStatics.UserDataFilePath);
        if (!File.Exists(found) || TryRead(await SaveFolder.Read(main)) is not { } game) return;
        var (there, here) = (GetSecondsPlayed(TryRead(await SaveFolder.Read(found))), GetSecondsPlayed(game));
        if (there > here && await SaveNotices.OfferCloudCopy(there, here))
        {
            PlayerData.SetAside(main, UserDataStatics.REPLACED);
            PlayerData.Move(found, main);
            return;
        }

        cloud.IsReplaceable = true;
        PlayerData.SetAside(found, UserDataStatics.REPLACED);
    }

    async Task<(Source? Source, bool IsAnyDamaged)> FindSave()
    {
        var isAnyDamaged = false;
        foreach (var (name, path) in UserDataStatics.Sources)
        {
            if (await SaveFolder.Read(path) is not { Length: > 0 } bytes) continue;
            UdRoot<T> game;
            try
            {
                game = Read(bytes);
            }
            catch (Exception exception)
            {
                isAnyDamaged = true;
                var aside = PlayerData.SetAside(path, ".corrupt");
                Log.Exception(exception, $"The saved game '{path}' is damaged and was renamed to '{aside}'");
                analytics.Send(new FailedToLoadUserDataAnalyticsEvent(name, exception));
                continue;
            }

            Log.Information($"The saved game comes from '{path}'");
            var source = new Source(name, bytes, File.GetLastWriteTime(path), game);
            // The next save writes over the temporary file, and it may be the only one.
            if (name == "Temp") PlayerData.Move(path, UserDataStatics.UserDataFilePath);
            return (source, isAnyDamaged);
        }

        return (null, isAnyDamaged);
    }

    /// <summary>A newer version may have saved content that this one takes for a mistake and clears away.</summary>
    static async Task KeepNewer(Source source)
    {
        if (!Version.TryParse(Preferences.Get(SAVED_BY, ""), out var savedBy) || savedBy <= Version.Parse(Host.Version)) return;
        try
        {
            PlayerData.Replace($"{UserDataStatics.UserDataFilePath}.{savedBy}", source.Content);
        }
        catch (IOException exception)
        {
            Log.Exception(exception, $"The saved game of version {savedBy} can't be kept");
            return;
        }

        await SaveNotices.TellOlder(savedBy);
    }

    /// <summary>Without its usual file the game may have been played further than any other file here knows.</summary>
    async Task<UdRoot<T>?> FindLongerInCloud(Source? here)
    {
        var there = TryRead(await cloud.Read() ?? PlayerData.Read(UserDataStatics.UserDataCloudFilePath));
        return here is null || GetSecondsPlayed(there) > GetSecondsPlayed(here.Game) ? there : null;
    }

    /// <summary>Only a saved game with which the game has started becomes the backup.</summary>
    async Task EndStart(Source? source)
    {
        await Wait.Until(() => lifetime.IsEnded || BootLoader.SuccessLaunch);
        if (lifetime.IsEnded) return;
        folder!.EndStart();
        Preferences.Set(SAVED_BY, Host.Version);
        if (source is null || UserDataStatics.SavesNothing)
        {
            backup.SetResult(false);
            return;
        }

        backup.SetResult(MakeBackup(source) && ReferenceEquals(source.Game, userData));
        SaveInBackground();
    }

    static bool MakeBackup(Source source)
    {
        try
        {
            if (source.Name != "Backup") PlayerData.Replace(UserDataStatics.UserDataBackupFilePath, source.Content);
            PlayerData.Delete(UserDataStatics.UserDataHourFilePath);
            return true;
        }
        catch (IOException exception)
        {
            Log.Exception(exception, "Failed to create UserData backup");
            return false;
        }
    }

    UdRoot<T> Read(byte[] save)
    {
        SaveSeal.Check(save);
        return UdRoot.FromMemory(factory, save);
    }

    UdRoot<T>? TryRead(byte[]? save)
    {
        try
        {
            return save is null or [] ? null : Read(save);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "A copy of the saved game is damaged");
            return null;
        }
    }

    static int GetSecondsPlayed(UdRoot<T>? game) =>
        game is not null && game.Value.TryGetChild("playtime", out var child) && child is UdPlaytimeRepo playtime ? playtime.Seconds.Value : 0;

    /// <summary>A saved game that was found.</summary>
    sealed record Source(string Name, byte[] Content, DateTime Time, UdRoot<T> Game);
}
