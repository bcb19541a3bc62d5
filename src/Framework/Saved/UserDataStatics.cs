namespace Grellix.Framework;

/// <summary>The files of the saved game, the switches of its cloud copy, and what developer tools do with both.</summary>
public static class UserDataStatics
{
    public const string REMOTE_FILE_NAME = "zenthar_user_data_remote_save_google";
    public const string REMOTE_SAVE_ENABLED_GP = "REMOTE_SAVE_ENABLED_GP";
    public const string REMOTE_SAVE_TIME_INTERVAL_GP = "REMOTE_SAVE_TIME_INTERVAL_GP";

    /// <summary>Marks a game that the player didn't choose.</summary>
    internal const string REPLACED = ".replaced";

    /// <summary>A saved game with nothing in it. An empty file is a lost one: then the next source is asked.</summary>
    static readonly byte[] cleanStart = [0xc0];

    [ThreadStatic] static State? state;

    static State Current => state ??= new State();

    public static string UserDataFolder => PlayerData.PathOf("ud_data");

    public static string UserDataFilePath => Path.Combine(UserDataFolder, $"{AppPrefix.Current}_ud_data.dat");

    /// <summary>Only read, and only if nothing newer is there.</summary>
    public static string UserDataLegacyFilePath => Path.Combine(UserDataFolder, "ud_data.dat");

    public static string UserDataTempFilePath => Path.Combine(UserDataFolder, "ud_data.tmp");

    public static string UserDataBackupFilePath => Path.Combine(UserDataFolder, "ud_data.bak");

    /// <summary>A copy of the last hour. Each start that works deletes it, so where there is one it is newer than the backup.</summary>
    public static string UserDataHourFilePath => Path.Combine(UserDataFolder, "ud_data.hour");

    /// <summary>A longer game that was found in the cloud while another one was played. The next start offers it.</summary>
    public static string UserDataCloudFilePath => Path.Combine(UserDataFolder, "ud_data.cloud");

    /// <summary>Where a start looks for the saved game, in this order.</summary>
    public static IReadOnlyList<(string Name, string Path)> Sources =>
    [
        ("Main", UserDataFilePath),
        ("Temp", UserDataTempFilePath),
        ("Hour", UserDataHourFilePath),
        ("Backup", UserDataBackupFilePath),
        ("Legacy", UserDataLegacyFilePath),
    ];

    /// <summary>Cloud copies are written.</summary>
    public static bool RemoteSaveEnabled { get => Current.RemoteSaveEnabled; internal set => Current.RemoteSaveEnabled = value; }

    /// <summary>Seconds between two copies that nothing else asks for. At 1 or less there are none.</summary>
    public static float RemoteSaveTimeInterval { get => Current.RemoteSaveTimeInterval; internal set => Current.RemoteSaveTimeInterval = value; }

    /// <summary>Deletes the cloud copy, then calls back. Nothing until the saved game is loaded.</summary>
    public static Action<Action?>? DeleteGamesServicesSavedGame { get => Current.DeleteCopy; internal set => Current.DeleteCopy = value; }

    /// <summary>The files were replaced for the next start, and this run must not undo it. Or there is no folder for files.</summary>
    internal static bool SavesNothing => Current.SavesNothing || !PlayerData.IsOpen;

    /// <summary>The last save has failed.</summary>
    public static bool CannotSave { get => Current.CannotSave; internal set => Current.CannotSave = value; }

    public static void ForceEnableRemoteSave(float interval)
    {
        RemoteSaveEnabled = true;
        RemoteSaveTimeInterval = interval;
    }

    /// <summary>This run has loaded the saved game, so no other one has it.</summary>
    internal static bool IsLoaded { get => Current.IsLoaded; set => Current.IsLoaded = value; }

    /// <summary>There is an older game to go back to.</summary>
    internal static bool HasOlderGame =>
        PlayerData.Read(UserDataFilePath) is { } main && PlayerData.Read(UserDataBackupFilePath) is { Length: > 0 } backup && SaveSeal.IsRight(backup) != false && !backup.AsSpan().SequenceEqual(main);

    public static void CreateUserDataDirectory() => PlayerData.Guard(() => Directory.CreateDirectory(UserDataFolder));

    public static bool UserDataFileExists() => File.Exists(UserDataFilePath);

    /// <summary>The next start begins anew. This run saves nothing more.</summary>
    public static void DeleteAllData()
    {
        Current.SavesNothing = true;
        foreach (var (_, path) in Sources.Reverse()) PlayerData.Delete(path); // a save that is still being written comes from "Temp" to "Main"
    }

    /// <summary>The next start loads this content, or begins a new game if it is empty. This run saves nothing more.</summary>
    /// <remarks>At no moment is there no game, or the next start would take the one from the cloud.</remarks>
    public static void ReplaceAllData(ReadOnlySpan<byte> content)
    {
        CreateUserDataDirectory();
        Current.SavesNothing = true;
        PlayerData.Delete(UserDataTempFilePath); // a save that is still being written would take the place of this one
        PlayerData.Replace(UserDataFilePath, content.IsEmpty ? cleanStart : content, forceToDisk: true);
        foreach (var (_, path) in Sources)
            if (path != UserDataFilePath) PlayerData.Delete(path);
        if (File.Exists(UserDataCloudFilePath)) PlayerData.SetAside(UserDataCloudFilePath, REPLACED); // a later run finds it again
    }

    /// <summary>The next start, or this one if it hasn't loaded yet, takes the backup. The other game is kept beside it.</summary>
    internal static void GoBackToBackup()
    {
        var backup = PlayerData.Read(UserDataBackupFilePath)!;
        PlayerData.SetAside(UserDataFilePath, REPLACED);
        PlayerData.Replace(UserDataFilePath, backup, forceToDisk: true);
    }

    internal static void Reset() => state = null;

    sealed class State
    {
        public bool RemoteSaveEnabled, SavesNothing, CannotSave, IsLoaded;
        public float RemoteSaveTimeInterval = -1;
        public Action<Action?>? DeleteCopy;
    }
}
