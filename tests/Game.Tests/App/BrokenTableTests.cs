/*
 * Starts the whole game with content or a save folder that can't be used and checks what the
 * player is told. Start boots the game, answers its panels in advance and returns the text of the
 * last one, or null if none came up.
 */
namespace Grellix.Game.Tests;

public class BrokenTableTests
{
    [Fact]
    public void A_broken_table_stops_the_start_and_leaves_the_save_alone() => OwnThread.Run(() =>
    {
        var folder = Directory.CreateTempSubdirectory("grellix").FullName;
        var configs = Directory.CreateDirectory(Path.Combine(folder, "broken", "configs", "default")).FullName;
        File.WriteAllText(Path.Combine(configs, "currencies.yaml"), "---\nkey: \"Money\"\nmax_amount: lots\n");
        PlayerData.Open(Path.Combine(folder, "player"));
        var content = Path.Combine(SourceFolder.Root, "tests", "content", "start");

        // A good start comes first, because it writes the save that the broken one must leave byte
        // for byte the same.
        Assert.Null(Start(content));
        var saved = File.ReadAllBytes(UserDataStatics.UserDataFilePath);

        Assert.Equal(
            "Configs/default/currencies(3,13): CurrencyDef.Money: Failed to parse 'max_amount(BigDouble)' property of 'CurrencyDef': Expected a number",
            Start(content, Path.Combine(folder, "broken")));
        Assert.Equal(saved, File.ReadAllBytes(UserDataStatics.UserDataFilePath));
        TestFolder.Delete(folder);
    });

    [Fact]
    public void A_saved_game_that_may_not_be_opened_is_named_with_its_path() => OwnThread.Run(() =>
    {
        var folder = Directory.CreateTempSubdirectory("grellix").FullName;
        PlayerData.Open(folder);
        var inTheWay = Directory.CreateDirectory(Path.Combine(UserDataStatics.UserDataFolder, "lock")).FullName; // denied, as a file of somebody else is
        Assert.Contains(inTheWay, Start(Path.Combine(SourceFolder.Root, "tests", "content", "start")));
        TestFolder.Delete(folder);
    });

    /// <summary>What the player is told when the game can't start.</summary>
    static string? Start(params string[] content)
    {
        using var log = new LogCapture();
        string? told = null;
        ProgramPanels.AnswerInAdvance = panel =>
        {
            told = panel.Text;
            return PanelAnswer.Yes;
        };
        using var game = new GameBootLoader { ContentFolders = content, IsDebugLogsEnabled = true };
        game.Boot().TurnFrames();
        // Saves only after a start without a panel, so a failed one changes the file only if
        // booting itself does.
        if (told is null) game.App.UserDataService.SaveUserData();
        return told;
    }
}
