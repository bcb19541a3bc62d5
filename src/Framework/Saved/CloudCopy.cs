using System.Globalization;

namespace Grellix.Framework;

/// <summary>Keeps a zipped copy of the saved game in the player's cloud, once remote configuration has switched that on.</summary>
/// <param name="saves">The cloud.</param>
/// <param name="remoteConfig">Without it there are no copies.</param>
/// <param name="analytics">Hears how it went.</param>
/// <param name="getSecondsPlayed">Reads them from a saved game. Nothing if that is damaged, or from a version that this one can't read.</param>
sealed class CloudCopy(ICloudSaves saves, IRemoteConfigService? remoteConfig, IAnalytics analytics, Func<byte[], int?> getSecondsPlayed)
{
    const int MOST_BYTES = 3 * 1024 * 1024;
    const int MOST_UNPACKED_BYTES = 64 * 1024 * 1024;

    /// <summary>A start waits so long.</summary>
    const float PATIENCE_SECONDS = 10;

    /// <summary>So much longer the game in the cloud must have been played for the player to be asked which one he wants.</summary>
    const int SECONDS_WORTH_ASKING = 60;

    Task<bool> signIn = Task.FromResult(false);
    Copy? waiting;
    bool isDeleted;

    /// <summary>How long the game in the cloud was played. Unknown until it is looked at, and of no matter once it is replaced.</summary>
    int? secondsInCloud;

    /// <summary>The player has chosen to play on without what is in the cloud.</summary>
    public bool IsReplaceable { get; set; }

    /// <summary>Ends when all that was given to <see cref="Write"/> is in the cloud, or has failed.</summary>
    public Task Writing { get; private set; } = Task.CompletedTask;

    /// <summary>Asks for the switches and signs in. Nobody has to wait for it.</summary>
    public void Settle()
    {
        signIn = Guard(async () => await ReadSwitches() && await saves.SignIn() == CloudSignInStatus.Success);
    }

    /// <summary>The game in the cloud, if there is one and the service answers in time. Else the first copy that is written looks for it.</summary>
    public async Task<byte[]?> Read()
    {
        byte[]? data = null;
        var reading = Guard(async () =>
        {
            if (await signIn) (_, data) = await Fetch(isReported: true);
            return true;
        });
        await Task.WhenAny(reading, Wait.RealSeconds(PATIENCE_SECONDS).AsTask());
        return data;
    }

    /// <summary>Copies a saved game, if copies are wanted and the player is signed in. Of several that wait, only the newest is sent.</summary>
    public void Write(ReadOnlySpan<byte> data, int secondsPlayed, bool autoSave, bool isFirstTime)
    {
        if (!UserDataStatics.RemoteSaveEnabled || isDeleted || !BootLoader.SuccessLaunch || !saves.IsAvailable || !saves.IsSignedIn) return;

        waiting = new Copy(data.ToArray(), secondsPlayed, autoSave, isFirstTime);
        if (Writing.IsCompleted) Writing = WriteWaiting();
    }

    /// <summary>Deletes the copy and writes no other in this run.</summary>
    public async Task Delete(Action? onDelete)
    {
        if (!saves.IsAvailable) return;
        isDeleted = true;
        waiting = null;
        await Writing;
        if (await saves.Open(UserDataStatics.REMOTE_FILE_NAME) is not (CloudStatus.Success, { } save)) return;
        if (await save.Delete() != CloudStatus.Success) return;
        PlayerData.Delete(UserDataStatics.UserDataCloudFilePath); // or the next start would still offer it
        Log.Information("The cloud copy of the game is deleted");
        onDelete?.Invoke();
    }

    async Task<bool> ReadSwitches()
    {
        if (remoteConfig is null || !InternetUtils.HasConnection()) return false;
        await Wait.Until(() => remoteConfig.Current is not null || EngineServicesModule.IsEngineServicesDone);
        if (remoteConfig.Current is not { } config) return false;

        if (config.HasKey(UserDataStatics.REMOTE_SAVE_ENABLED_GP))
            UserDataStatics.RemoteSaveEnabled = config.GetBool(UserDataStatics.REMOTE_SAVE_ENABLED_GP);
        if (config.HasKey(UserDataStatics.REMOTE_SAVE_TIME_INTERVAL_GP))
            UserDataStatics.RemoteSaveTimeInterval = config.GetFloat(UserDataStatics.REMOTE_SAVE_TIME_INTERVAL_GP);
        Log.Information($"Cloud copies of the game: {UserDataStatics.RemoteSaveEnabled}, every {UserDataStatics.RemoteSaveTimeInterval} s, says {config.EnvironmentId} ({config.Origin}, {config.AssignmentId})");
        return UserDataStatics.RemoteSaveEnabled && UserDataStatics.RemoteSaveTimeInterval > 0;
    }

    async Task WriteWaiting()
    {
        while (waiting is { } copy)
        {
            waiting = null;
            await Guard(async () =>
            {
                if (await MayReplace(copy)) await Write(copy);
                return true;
            });
        }
    }

    /// <summary>A game that was begun while the sign-in failed must not replace the one that the player really plays.</summary>
    async Task<bool> MayReplace(Copy copy)
    {
        if (IsReplaceable) return true;
        if (secondsInCloud is null)
        {
            var (isRead, data) = await Fetch(isReported: false);
            if (!isRead) return false;
            var seconds = data is null or [] ? 0 : getSecondsPlayed(data);
            var isWorthAsking = seconds >= copy.SecondsPlayed + SECONDS_WORTH_ASKING;
            if (seconds is null || isWorthAsking) PlayerData.Replace(UserDataStatics.UserDataCloudFilePath, data);
            if (isWorthAsking) SaveNotices.TellOfCloudCopy();
            if (seconds > copy.SecondsPlayed) Log.Warning($"The game in the cloud was played for {seconds} s, this one for {copy.SecondsPlayed} s: the cloud's stays");
            secondsInCloud = seconds ?? 0;
        }

        return secondsInCloud <= copy.SecondsPlayed;
    }

    async Task Write(Copy copy)
    {
        var zipped = await Task.Run(() => GZipTool.Compress(copy.Data));
        if (zipped.Length > MOST_BYTES)
        {
            var message = $"Save data too large: {zipped.Length} bytes (limit: {MOST_BYTES})";
            Log.Error(message);
            if (!copy.AutoSave) SendError("saved", message, zipped.Length, copy.Data.Length);
            return;
        }

        var (status, save) = await saves.Open(UserDataStatics.REMOTE_FILE_NAME);
        if (status != CloudStatus.Success || save is null)
        {
            if (!copy.AutoSave) SendError("saved", $"{status}", zipped.Length, copy.Data.Length);
            return;
        }

        status = await save.Commit(zipped, TimeSpan.Zero, $"Saved game at {DateTime.Now}");
        Log.Information($"Cloud copy of the game: {status}, {copy.Data.Length} bytes, {zipped.Length} zipped");
        if (status == CloudStatus.Success) secondsInCloud = 0;
        if (copy.AutoSave || !copy.IsFirstTime) return;
        if (status == CloudStatus.Success) SendSuccess("saved", zipped.Length, copy.Data.Length);
        else SendError("saved", $"{status}", zipped.Length, copy.Data.Length);
    }

    async Task<(bool IsRead, byte[]? Data)> Fetch(bool isReported)
    {
        if (!saves.IsAvailable) return (false, null);
        var (status, save) = await saves.Open(UserDataStatics.REMOTE_FILE_NAME);
        byte[]? bytes = null;
        if (status == CloudStatus.Success && save is not null) (status, bytes) = await save.Read();
        if (status != CloudStatus.Success || bytes is null or [])
        {
            if (isReported) SendError("loaded", $"{status}", 0, 0);
            return (status == CloudStatus.Success, null);
        }

        var data = await Task.Run(() => Unzip(bytes));
        if (isReported) SendSuccess("loaded", data.Length == bytes.Length ? 0 : bytes.Length, data.Length);
        return (true, data);
    }

    /// <summary>Old copies weren't zipped.</summary>
    static byte[] Unzip(byte[] bytes)
    {
        try
        {
            return GZipTool.Decompress(bytes, MOST_UNPACKED_BYTES);
        }
        catch (InvalidDataException)
        {
            return bytes;
        }
    }

    void SendError(string action, string message, int zippedSize, int size) =>
        analytics.Send("save_state_error", [.. Describe(action), new("error_message", message), .. DescribeSizes(zippedSize, size)]);

    void SendSuccess(string action, int zippedSize, int size)
    {
        List<AnalyticsArg> args =
        [
            .. Describe(action),
            new("save_timestamp", DateTime.Now.ToString(CultureInfo.InvariantCulture)),
            .. DescribeSizes(zippedSize, size),
        ];
        if (zippedSize > 0 && size > 0)
            args.Add(new("compression_ratio_percent", (zippedSize * 100.0 / size).ToString("F1", CultureInfo.InvariantCulture)));
        analytics.Send("save_state_success", [.. args]);
    }

    static AnalyticsArg[] Describe(string action) => [new("action", action), new("save_uuid", UserDataStatics.REMOTE_FILE_NAME)];

    static IEnumerable<AnalyticsArg> DescribeSizes(int zippedSize, int size)
    {
        if (zippedSize > 0) yield return new("compressed_size_bytes", $"{zippedSize}");
        if (size > 0) yield return new("uncompressed_size_bytes", $"{size}");
    }

    /// <summary>A service that fails is logged. Nothing else depends on it.</summary>
    static async Task<bool> Guard(Func<Task<bool>> action)
    {
        try
        {
            return await action();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "The cloud copy of the game failed");
            return false;
        }
    }

    sealed record Copy(byte[] Data, int SecondsPlayed, bool AutoSave, bool IsFirstTime);
}
