namespace Grellix.Framework;

/// <summary>The folder of the saved game, held by this run alone.</summary>
/// <remarks>Its lock says in one byte that a start has begun, and is emptied when that has ended well or the player has soon left.</remarks>
sealed class SaveFolder
{
    const float SECONDS_TO_OPEN_FILE = 2;

    /// <summary>Who closes the game after so long a start has given it up.</summary>
    const float SECONDS_TO_START = 30;

    readonly FileStream held;
    Task writing = Task.CompletedTask;

    /// <summary>Fails if another game has it: two in one folder would overwrite each other's progress.</summary>
    public SaveFolder(Lifetime lifetime)
    {
        held = Hold();
        lifetime.Register(held);
        HasLastStartFailed = held.Length > 0;
        MarkStart(isRunning: true);
        var started = Clock.RealTime;
        WindowEvents.OnQuitting(lifetime, () =>
        {
            if (Clock.RealTime - started < SECONDS_TO_START) EndStart();
        });
        lifetime.Register(WaitForDisk);
        FinishInterruptedSave();
    }

    /// <summary>The game didn't begin then, though the player gave it time.</summary>
    public bool HasLastStartFailed { get; }

    /// <summary>Saves the game. When this returns, a crash of the program can't harm the new save any more; when the task has ended, a power cut can't either.</summary>
    public Task Write(ReadOnlySpan<byte> save)
    {
        WaitForDisk(); // there is only one file for the next save
        var (next, path) = (UserDataStatics.UserDataTempFilePath, UserDataStatics.UserDataFilePath);
        PlayerData.WriteNext(next, save);
        return writing = Task.Run(() => PlayerData.PutInPlace(next, path, forceToDisk: true));
    }

    public void EndStart() => MarkStart(isRunning: false);

    /// <summary>All of a file's content. One that can't be opened isn't a damaged one: nothing older may take its place.</summary>
    public static async Task<byte[]?> Read(string path)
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

    public static async Task CreateWithRetry()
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

    static FileStream Hold()
    {
        FileStream? file = null;
        try
        {
            PlayerData.Guard(() => file = new FileStream(Path.Combine(UserDataStatics.UserDataFolder, "lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None, 0));
            return file!;
        }
        catch (IOException exception) when (exception.InnerException is not UnauthorizedAccessException)
        {
            throw new IOException($"{Host.Product} is already running with the saved game in '{UserDataStatics.UserDataFolder}'.");
        }
    }

    /// <summary>The program has ended before the last save took its place. Its check sum says whether it is whole.</summary>
    static void FinishInterruptedSave()
    {
        var next = UserDataStatics.UserDataTempFilePath;
        if (PlayerData.Read(next) is { } save && SaveSeal.IsRight(save) == true) PlayerData.MoveWhole(next, UserDataStatics.UserDataFilePath, forceToDisk: true);
    }

    /// <summary>Whether the last save has worked is the business of whoever asked for it.</summary>
    void WaitForDisk() => Task.WaitAny(writing);

    void MarkStart(bool isRunning)
    {
        try
        {
            held.SetLength(isRunning ? 1 : 0);
        }
        catch (IOException exception)
        {
            Log.Exception(exception, "The start can't be marked"); // then the next one asks nothing, or once too often
        }
    }
}
