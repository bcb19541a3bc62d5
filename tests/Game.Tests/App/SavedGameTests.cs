namespace Grellix.Game.Tests;

public class SavedGameTests
{
    [Fact]
    public void The_game_starts_without_its_preferences_and_the_player_knows() => WholeGame.Play(
        [static game =>
        {
            Assert.Null(game.Failure);
            Assert.Contains(ScreenLayers.All, static layer => layer.Find(LocalizationService.Localize("PREFERENCES_LOST_TITLE")) is not null);
        }],
        prepare: static folder => Directory.CreateDirectory(Path.Combine(folder, "preferences.json")));

    [Theory]
    [InlineData(true, 125)]
    [InlineData(false, 65)]
    public void The_next_start_knows_how_long_was_played(bool isClosed, int leastSeconds)
    {
        var folder = Directory.CreateTempSubdirectory("grellix-test-");
        Play(data =>
        {
            for (var i = 0; i < 125 * 10; i++) Frame.Turn(0.1);
            Assert.Equal(2, data.Playtime.Minutes.Value);
            if (isClosed) WindowEvents.Quit();
        });
        Play(data =>
        {
            Assert.InRange(data.Playtime.Seconds.Value, leastSeconds, 126);
            Assert.Equal(data.Playtime.Seconds.Value / 60, data.Playtime.Minutes.Value);
        });
        folder.Delete(recursive: true);

        void Play(Action<GameData> play) => OwnThread.Run(() =>
        {
            PlayerData.Open(folder.FullName);
            using var game = new GameBootLoader { ContentFolders = [Path.Combine(SourceFolder.Root, "tests", "content", "start")] };
            game.Boot().TurnFrames();
            play(game.App.Container.Get<GameData>());
        });
    }
}
