/*
 * Starts the game with nothing but old preferences and checks that their contents are carried into
 * today's saved game, however a start ends. Describe writes down what the player has, and the
 * tests compare it with Found or with an undisturbed run. The preference named by Mark tells later
 * starts that the old game has been carried over. Two tests hook into PlayerData.StepDone, one to
 * record each change on the disk, the other to refuse writing; the hook is shared, so they take it
 * away again.
 */
using System.Security.Cryptography;
using System.Text;

namespace Grellix.Game.Tests;

/// <summary>The whole start with a game of years ago, whose entries stand in the preferences.</summary>
public class OldGameStartTests
{
    const string Mark = "Money_Migrated";

    /// <summary>What the player finds of it in today's world.</summary>
    const string Found = """
        Money 300.5, Caviar 302.5, HardCurrency 311.5, Metall1 316.5, Metall2 317.5, Metall3 318.5, SnowFlake 315.5
        Bot_Catchers, Bot_Catching_speed, Bot_Delivers, Bot_Delivers_Cargo, Capacity, Catching_Radius, Catching_Speed, Catching_Tentacles, HP, Move_Speed
        black_market 6, campfire_1 1, campfire_2 2, campfire_3 3
        Quest_1, Quest_10, Quest_11, Quest_2, Quest_3, Quest_4, Quest_5, Quest_6, Quest_7, Quest_8, Quest_9, Quest_Main
        1 load sold, 121 minutes
        """;

    static void Prepare(string folder)
    {
        File.Copy(OldGame.PreferencesFile, Path.Combine(folder, "preferences.json"));
        Directory.CreateDirectory(Path.Combine(folder, "ud_data")); // without a saved game
    }

    static string Describe(WholeGame game)
    {
        var data = game.Data;
        // The lines follow the order of Found. Names are sorted by ordinal comparison, which puts
        // Quest_10 before Quest_2; currencies and buildings keep the order of their lookups.
        return string.Join('\n',
            List(data.Currencies.Lookup.Where(static one => one.Amount.Value > 0).Select(static one => $"{one.MyKey} {one.Amount.Value}")),
            List(data.Upgrades.Lookup.Where(static one => one.Lvl.Value > 0 && MigrationConstants.UPGRADES_OF_VARIABLES.Any(old => old.Upgrade == one.MyKey)).Select(static one => one.MyKey).Order(StringComparer.Ordinal)),
            List(data.Constructions.Lookup.Where(static one => one.MyKey is "black_market" || one.MyKey.StartsWith("campfire", StringComparison.Ordinal)).Select(static one => $"{one.MyKey} {one.Lvl.Value}")),
            List(data.Quests.Lookup.Where(static one => one.QuestFinished.Value && MigrationConstants.QUESTS.Contains(one.MyKey)).Select(static one => one.MyKey).Order(StringComparer.Ordinal)),
            $"{game.Get<GamePropertiesModel>().Get(GameProperties.Ints.CargoSold)} load sold, {data.Playtime.Seconds.Value / 60} minutes");

        static string List(IEnumerable<string> all) => string.Join(", ", all);
    }

    /// <summary>Until the start is over, and what it has begun.</summary>
    static void Turn()
    {
        for (var i = 0; i < 10; i++) Frame.Turn(PlayedPlace.Step);
    }

    static bool IsMarked => Preferences.Has(Mark);

    [Fact]
    public void He_finds_all_that_there_is_today_and_each_start_leaves_it_so()
    {
        // The first start carries the game over but leaves no mark yet; the second and third find
        // it. What the player has must be the same each time, so nothing is added twice.
        WholeGame.Play([Start(false), Start(true), Start(true)], content: "", prepare: Prepare);

        static Action<WholeGame> Start(bool isMarked) => game =>
        {
            Turn();
            Assert.Equal(Found, Describe(game));
            Assert.InRange(game.Get<LocationsModel>().Main.CurrentLevel, 6, 15); // 19,512 points
            Assert.Equal(isMarked, IsMarked);
            Assert.Empty(game.Warnings);
        };
    }

    [Fact]
    public void A_lost_game_is_carried_again_until_it_is_safe_and_one_begun_anew_is_new()
    {
        // The first loss comes before the mark, so the second start carries the old game again. By
        // the third the mark is there, so after that loss the fourth start begins with no money.
        WholeGame.Play([Play(isOld: true, isLost: true), Play(isOld: true), Play(isOld: true, isLost: true), Play(isOld: false)], prepare: Prepare);

        static Action<WholeGame> Play(bool isOld, bool isLost = false) => game =>
        {
            Turn();
            Assert.Equal(isOld ? 300.5 : 0, game.Get<CurrenciesModel>().Get("Money").Amount);
            if (isLost) UserDataStatics.DeleteAllData();
        };
    }

    /// <summary>Also while the disk takes nothing more.</summary>
    [Fact]
    public void Whenever_the_program_ends_the_next_start_has_the_same_game()
    {
        // One entry for each state of the disk, from the preferences alone up to the last change.
        // Each stands for a moment at which the program could have ended.
        var disk = new List<Dictionary<string, byte[]>> { new() { ["preferences.json"] = File.ReadAllBytes(OldGame.PreferencesFile) } };
        var root = "";
        PlayerData.StepDone = Note;
        var whole = "";
        // The folder must be known before the first step is noted, because Relative measures from
        // it. The second session's description is what each interrupted game has to reach.
        WholeGame.Play([game => Turn(), game => { Turn(); whole = Describe(game); }], prepare: folder => Prepare(root = folder));
        PlayerData.StepDone = null;
        // Fewer than ten states would mean that the recording has missed the start.
        Assert.InRange(disk.Count, 10, 200);

        // Of the preferences only the marks matter.
        foreach (var state in disk.DistinctBy(static state => (GetSaves(state), Encoding.UTF8.GetString(state["preferences.json"]).Contains(Mark, StringComparison.Ordinal))))
        {
            WholeGame.Play([Check], prepare: folder =>
            {
                Directory.CreateDirectory(Path.Combine(folder, "ud_data"));
                foreach (var (path, content) in state) File.WriteAllBytes(Path.Combine(folder, path), content);
            });
        }

        // Two states count as the same save if their files have the same names and hashes, which
        // spares a whole game for each step that changes nothing here.
        static string GetSaves(Dictionary<string, byte[]> state) =>
            string.Join(' ', state.Where(static file => file.Key.StartsWith("ud_data", StringComparison.Ordinal)).Select(static file => $"{file.Key} {Convert.ToHexString(SHA256.HashData(file.Value))}"));

        void Check(WholeGame game)
        {
            Turn();
            Assert.Equal(whole, Describe(game));
        }

        void Note(FileStep step)
        {
            // Steps may be reported from several threads, and each state builds on the one before.
            lock (disk)
            {
                // A copy, so that the states already noted stay as they were.
                var files = new Dictionary<string, byte[]>(disk[^1]);
                switch (step)
                {
                    case FileStep.Written(var path, var content): files[Relative(path)] = content; break;
                    // A move of a file that was never noted falls through to the default and adds
                    // no state.
                    case FileStep.Moved(var path, var to) when files.Remove(Relative(path), out var content): files[Relative(to)] = content; break;
                    case FileStep.Deleted(var path): files.Remove(Relative(path)); break;
                    default: return;
                }

                disk.Add(files);
            }
        }

        string Relative(string path) => Path.GetRelativePath(root, path);
    }

    [Fact]
    public void A_full_disk_costs_nothing()
    {
        var (isFull, starts) = (true, 0);
        PlayerData.StepDone = step =>
        {
            // The exception stands for the full disk; only writing fails, moving and deleting go
            // on.
            if (isFull && step is FileStep.Written) throw new IOException("No space left");
        };
        WholeGame.Play([Play(isFullThen: true), Play(), Play(), Play(isMarked: true)], prepare: Prepare, changeModules: modules =>
        {
            // Runs at each start: the disk is full during the first three and free from the fourth
            // on.
            isFull = ++starts < 4;
            return modules;
        });
        PlayerData.StepDone = null;

        Action<WholeGame> Play(bool isFullThen = false, bool isMarked = false) => game =>
        {
            Turn();
            Assert.Equal((BigDouble)300.5, game.Get<CurrenciesModel>().Get("Money").Amount);
            Assert.Equal(isMarked, IsMarked);
            // Decides whether the session can still save while it closes. After the first it
            // can't, so the second carries the old game again; after the second and third it can.
            // The mark can't be written until the fourth start, when the disk is free.
            isFull = isFullThen;
        };
    }
}
