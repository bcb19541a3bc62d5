/*
 * Starts the game on saved folders that are damaged, extreme or left by an earlier start, and
 * checks what it makes of them. WholeGame.Play takes a list of plays, one for each start, and
 * hooks that set up the folder, the modules or the saved data. The playtime test boots the game by
 * hand instead, twice on one folder, so the second start can read only what the first left on
 * disk.
 */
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

    [Fact]
    public void Reports_from_the_first_moment_to_the_last_arrive()
    {
        var log = "";
        WholeGame.Play(
            [
                static game => WindowEvents.OnQuitting(Lifetime.Eternal, () => game.Get<IAnalytics>().Send("the_end")),
                static _ => { },
            ],
            prepare: folder =>
            {
                Directory.CreateDirectory(Path.Combine(folder, "ud_data"));
                // Three arbitrary bytes are no valid save, so loading fails before the first play
                // begins.
                File.WriteAllBytes(Path.Combine(folder, "ud_data", "ud_data.bak"), [1, 2, 3]);
            },
            changeModules: modules =>
            {
                // This hook runs at each start. At the first there is no log yet; at the second it
                // holds what the first start wrote, up to the event sent while quitting. The empty
                // second play is there to bring this call.
                if (File.Exists(PlayerData.PathOf("analytics.log"))) log = File.ReadAllText(PlayerData.PathOf("analytics.log"));
                return modules;
            });
        Assert.Contains("\"user_data_load_failed\"", log);
        Assert.Contains("\"the_end\"", log);
    }

    /// <summary>Damage in a file of an older version, which had no check sum, can bring such levels.</summary>
    [Fact]
    public void Levels_beyond_all_measure_do_not_hang_the_start() => WholeGame.Play(
        [static game =>
        {
            Assert.Null(game.Failure);
            for (var i = 0; i < 10; i++) Frame.Turn(0.1);
            // A million levels in each upgrade still give only 100 rods and 100 catchers.
            Assert.Equal((100, 100), ((int)game.Get<HeroesModel>().LocationPlayer.RodsCount.ToDoubleUnsafe(), game.Get<BotsModel>().CatchersCount));
        }],
        content: "",
        beginning: new Beginning().With(static data =>
        {
            foreach (var key in (string[])["Card_Tentacle", "Bot_Catchers"]) data.Upgrades.Lookup.GetOrCreate(key, out _).Lvl.Value = 1_000_000;
        }));

    [Theory]
    [InlineData(true, 125)]
    [InlineData(false, 65)]
    public void The_next_start_knows_how_long_was_played(bool isClosed, int leastSeconds)
    {
        var folder = Directory.CreateTempSubdirectory("grellix-test-");
        Play(data =>
        {
            // 1250 turns of 0.1 s make 125 s, which is two full minutes.
            for (var i = 0; i < 125 * 10; i++) Frame.Turn(0.1);
            Assert.Equal(2, data.Playtime.Minutes.Value);
            if (isClosed) WindowEvents.Quit();
        });
        Play(data =>
        {
            // Without a quit up to a minute may be lost, 125 - 60 = 65; after a quit nothing may
            // be.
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
