using System.Globalization;

namespace Grellix.Framework;

/// <summary>What the player is told and asked about the files of his game. All of it also works behind the loading screen.</summary>
static class SaveNotices
{
    /// <returns>Whether he goes back to the backup.</returns>
    public static Task<bool> OfferBackup() =>
        Warn("SAVE_BACKUP_TITLE", "SAVE_BACKUP_TEXT", "SAVE_BACKUP_YES", "SAVE_BACKUP_NO", File.GetLastWriteTime(UserDataStatics.UserDataBackupFilePath));

    /// <summary>The start has just failed with the game that it has loaded.</summary>
    /// <returns>Whether the next one takes the backup.</returns>
    public static Task<bool> OfferBackupAfter(string failure) =>
        Warn("SAVE_BACKUP_TITLE", "SAVE_STUCK_TEXT", "SAVE_BACKUP_YES", "CORE_UNHANDLED_ERROR_QUIT", failure, File.GetLastWriteTime(UserDataStatics.UserDataBackupFilePath));

    /// <returns>Whether he takes the one from the cloud.</returns>
    public static Task<bool> OfferCloudCopy(int secondsThere, int secondsHere) =>
        Ask("SAVE_CLOUD_TITLE", "SAVE_CLOUD_TEXT", "SAVE_CLOUD_YES", "SAVE_CLOUD_NO", Duration(secondsThere), Duration(secondsHere));

    public static void TellOfCloudCopy() => ProgramPanels.Tell(Text("SAVE_CLOUD_FOUND_TITLE"), Text("SAVE_CLOUD_FOUND_TEXT"), seconds: 12);

    public static Task TellRestored(DateTime savedAt) => Tell("SAVE_RESTORED_TITLE", "SAVE_RESTORED_TEXT", savedAt, UserDataStatics.UserDataFolder);

    public static Task TellOlder(Version savedBy) => Tell("SAVE_OLDER_TITLE", "SAVE_OLDER_TEXT", savedBy, UserDataStatics.UserDataFolder);

    public static Task TellLost() => Tell("SAVE_LOST_TITLE", "SAVE_LOST_TEXT", UserDataStatics.UserDataFolder);

    public static Task TellUnsaved() => Tell("SAVE_FAILED_TITLE", "SAVE_FAILED_TEXT", UserDataStatics.UserDataFolder);

    public static void TellSavedAgain() => ProgramPanels.Tell(Text("SAVE_WORKS_TITLE"), Text("SAVE_WORKS_TEXT"));

    /// <summary>Nothing else that he is told may hide it: who closes the window once more means it.</summary>
    /// <returns>Whether he leaves all the same.</returns>
    public static Task<bool> AskToLeaveUnsaved() => Warn("SAVE_LEAVE_TITLE", "SAVE_LEAVE_TEXT", "SAVE_LEAVE_YES", "SAVE_LEAVE_NO", UserDataStatics.UserDataFolder);

    static Task<bool> Ask(string title, string text, string yes, string no, params object[] values) =>
        MessageBox.Ask(Text(title), Text(text, values), Text(yes), Text(no));

    /// <summary>Progress is lost with a yes, so the other button stands out.</summary>
    static Task<bool> Warn(string title, string text, string yes, string no, params object[] values) =>
        MessageBox.Ask(Text(title), Text(text, values), Text(yes), Text(no), isNoAdvised: true, isUrgent: true);

    static Task<bool> Tell(string title, string text, params object[] values) => MessageBox.Show(Text(title), Text(text, values), Text("ALERT_BUTTON_OK"));

    /// <summary>Dates are written as in the player's language, whatever the machine's is.</summary>
    static string Text(string key, params object[] values) =>
        string.Format(CultureInfo.GetCultureInfo(LocalizationService.SelectedLang), LocalizationService.Localize(key), values);

    static string Duration(int seconds) => $"{seconds / 3600} h {seconds / 60 % 60} min";
}
