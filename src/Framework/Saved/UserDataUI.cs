namespace Grellix.Framework;

/// <summary>Lets developers choose with which saved game the next start begins.</summary>
public static class UserDataUI
{
    const string ShowUserDataSelectorOnceKey = "Brightloom_ShowUserDataSelectorOnce";

    public static bool ShowUserDataSelectorOnce
    {
        get => Preferences.Get(ShowUserDataSelectorOnceKey, 1) != 0;
        set
        {
            Preferences.Set(ShowUserDataSelectorOnceKey, value ? 1 : 0);
            Preferences.Save();
        }
    }

    /// <summary>Shows the selector, and ends when it is closed.</summary>
    public static Task ShowUserDataSelectorUI()
    {
        var selector = new Selector();
        return DebugPages.Show("user_data_selector", () => new DebugListWidget("User Data")
        {
            Items = [.. selector.Rows.Select(static row => new DebugListItemWidget { Key = row.Text, PrimaryText = row.Text, SecondaryText = row.Mark, OnClick = row.Choose })],
        });
    }

    /// <summary>The rows of the selector, each with what it does. The chosen one is marked.</summary>
    public sealed class Selector
    {
        /// <summary>"" is a clean start, nothing is the game as it was saved.</summary>
        readonly Atom<string?> choice = new(new FileInfo(UserDataStatics.UserDataFilePath) is { Exists: true, Length: > 1 } ? null : "");

        public IEnumerable<(string Text, string Mark, Action Choose)> Rows =>
        [
            ("Clean install (no data)", MarkOf(""), () => Choose("", [])),
            .. Assets.Find(AssetKind.SavedGames.Label).Select(preset =>
                (preset, MarkOf(preset), (Action)(() => Choose(preset, File.ReadAllBytes(Assets.PathOf(AssetKind.SavedGames, preset)))))),
        ];

        string MarkOf(string row) => choice.Value == row ? "+" : "";

        void Choose(string row, byte[] content)
        {
            UserDataStatics.ReplaceAllData(content);
            choice.Value = row;
        }
    }
}
