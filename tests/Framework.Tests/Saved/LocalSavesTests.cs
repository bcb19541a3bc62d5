/*
 * Checks how saves on disk survive crashes, damage, full disks, locked files and changes of
 * version. Most tests put files made by Game into the save folder, start a TestGame there, and
 * compare the coins loaded, the titles of the messages shown and the bytes left behind. Sources
 * gives the files in the order in which the first theory describes them. The last test starts this
 * assembly as a program of its own and kills it while it saves; SaveUntilKilled is that program.
 */
using System.Buffers;
using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Grellix.Framework.Tests;

public sealed class LocalSavesTests : IDisposable
{
    /// <summary>
    /// Name of the environment variable that turns this assembly into the saver. Its value is the
    /// folder to save in.
    /// </summary>
    const string KilledSaver = "GRELLIX_TEST_SAVE";

    readonly string folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;

    /// <summary>
    /// Tests that place files before the first start have to create this folder themselves.
    /// </summary>
    string SaveFolder => Path.Combine(folder, "ud_data");

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>
    /// Builds the exact bytes that a save with so many coins must have. They serve both as files to
    /// load and as the expected result, so equal coins must give equal bytes. Without the check sum
    /// the result is the beginning of the one with it.
    /// </summary>
    static byte[] Game(int coins, bool hasCheckSum = true)
    {
        var root = UdRoot.Create(static args => new CoinsData(args));
        using (root.BeginTransactionScope()) root.Value.Coins.Value = coins;
        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(root, bytes);
        if (hasCheckSum) SaveSeal.Add(bytes);
        return bytes.WrittenSpan.ToArray();
    }

    // The usual file, the one that the next save was written to, the copy of the last hour, the backup and a very old file: each holds so many coins,
    // perhaps without a check sum (o), is damaged (x), empty (e) or not there (-).
    [Theory]
    [InlineData("1 2 - 3 4", 2, "", "")] // the program has ended while it was saving
    [InlineData("1 o2 - 3 4", 1, "", "")]
    [InlineData("1 x - 3 4", 1, "", "")]
    [InlineData("- o2 - 3 4", 2, "", "")]
    [InlineData("x o2 - 3 4", 2, "Main", "SAVE_RESTORED_TITLE")]
    [InlineData("- 2 - 3 4", 2, "", "")]
    [InlineData("x - - 3 4", 3, "Main", "SAVE_RESTORED_TITLE")]
    [InlineData("e x - x 4", 4, "Temp Backup", "SAVE_RESTORED_TITLE")]
    [InlineData("x - 5 3 4", 5, "Main", "SAVE_RESTORED_TITLE")]
    [InlineData("- - - - -", 0, "", "")]
    [InlineData("x x - x x", 0, "Main Temp Backup Legacy", "SAVE_LOST_TITLE")]
    public void The_next_source_loads_and_a_damaged_file_is_kept(string files, int coins, string damaged, string told) => OwnThread.Run(() =>
    {
        // Opened before any game starts, because the paths in Sources are needed to lay out the
        // files.
        PlayerData.Open(folder);
        Directory.CreateDirectory(SaveFolder);
        var sources = UserDataStatics.Sources;
        // Zip pairs by position, so "1 o2 - 3 4" puts 1 coin into Main, 2 without a check sum into
        // Temp, none into the copy of the hour, 3 into Backup and 4 into Legacy. Temp has no check
        // sum there and Main is whole, so 1 is loaded; with a check sum Temp would win with 2.
        foreach (var (file, (_, path)) in files.Split(' ').Zip(sources))
            if (file != "-") File.WriteAllBytes(path, file switch { "e" => [], "x" => [0x81, 0xa5, 0x63], _ => Game(int.Parse(file.TrimStart('o')), file[0] != 'o') });

        using var game = TestGame.Start(folder);
        Assert.Equal((coins, told), (game.Coins, game.Told));
        // Each event must name exactly one source, or Single throws. The space after the name
        // keeps a longer name from matching, and joining in the order of the events checks the
        // order in which the files were tried.
        Assert.Equal(damaged, string.Join(' ', game.Events.Select(sent => sources.Single(source => sent.Contains($"source={source.Name} ")).Name)));
        // A damaged file is kept beside its old place with its three bytes. An empty one counts as
        // missing: in "e x - x 4" Main is neither reported nor kept.
        foreach (var (name, path) in sources)
            Assert.Equal(damaged.Contains(name), File.Exists($"{path}.corrupt") && File.ReadAllBytes($"{path}.corrupt").Length == 3);
        if (coins == 0)
        {
            Assert.False(File.Exists(UserDataStatics.UserDataFilePath)); // a new game isn't saved before something asks for it
            return;
        }

        game.Service.SaveUserData();
        Assert.Equal(Game(coins), File.ReadAllBytes(UserDataStatics.UserDataFilePath));
        // The start has worked, so the loaded game has become the backup. Only the beginning is
        // compared, because a file loaded without a check sum may be kept without one.
        Assert.StartsWith(Convert.ToHexString(Game(coins, hasCheckSum: false)), Convert.ToHexString(File.ReadAllBytes(UserDataStatics.UserDataBackupFilePath)));
        Assert.False(File.Exists(UserDataStatics.UserDataTempFilePath));
    });

    [Fact]
    public void Whoever_never_leaves_the_game_can_lose_an_hour_at_most() => OwnThread.Run(() =>
    {
        using (var game = TestGame.Start(folder))
        {
            for (var hour = 1; hour <= 8; hour++)
            {
                game.Earn(1);
                // 62 frames of a minute pass the full hour with a little to spare. The copy is
                // written in the background, so the test then waits up to ten seconds of real time
                // for it.
                for (var minute = 0; minute < 62; minute++) Frame.Turn(60);
                Assert.True(SpinWait.SpinUntil(() => PlayerData.Read(UserDataStatics.UserDataHourFilePath)?.AsSpan().SequenceEqual(Game(hour)) == true, 10_000), $"Hour {hour}");
            }

            // The ninth coin reaches only the usual file. Once that is cut to ten bytes, the copy
            // of the eighth hour is the best one left, so exactly one coin is lost.
            game.Earn(1);
            game.Service.SaveUserData();
        }

        var path = UserDataStatics.UserDataFilePath;
        File.WriteAllBytes(path, File.ReadAllBytes(path)[..10]);
        using (var next = TestGame.Start(folder)) Assert.Equal((8, "SAVE_RESTORED_TITLE"), (next.Coins, next.Told));
        Assert.False(File.Exists(UserDataStatics.UserDataHourFilePath)); // now it would be older than the backup
    });

    [Fact]
    public void A_single_flipped_bit_is_noticed_and_saves_without_a_check_sum_load() => OwnThread.Run(() =>
    {
        var whole = Game(7);
        for (var bit = 0; bit < whole.Length * 8; bit++)
        {
            var damaged = whole.ToArray();
            // Walks through every bit of the save: bit 10, for example, is in byte 1 under the
            // mask 4, because % is evaluated before the shift.
            damaged[bit / 8] ^= (byte)(1 << bit % 8);
            var coins = 0;
            var failure = Record.Exception(() =>
            {
                SaveSeal.Check(damaged);
                coins = UdRoot.FromMemory(static args => new CoinsData(args), damaged).Value.Coins.Value;
            });
            // A flip may pass only if the coins are still 7. Failing in the check or while reading
            // is equally good; a wrong number of coins is not.
            Assert.True(failure is not null || coins == 7, $"Bit {bit} makes {coins} coins of 7");
        }

        // Written again without SaveSeal.Add, so there is no check sum. Check must accept this, or
        // saves without one could no longer be loaded.
        var older = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(UdRoot.FromMemory(static args => new CoinsData(args), whole), older);
        SaveSeal.Check(older.WrittenSpan);
    });

    // The first start after the save never ends. The program is killed, or the player has enough and closes the window.
    [Theory]
    [InlineData(PanelAnswer.No, 2, false)]
    [InlineData(PanelAnswer.Yes, 1, true)]
    public void Only_a_start_that_worked_makes_a_backup_and_after_a_failed_one_it_is_offered(PanelAnswer answer, int coins, bool isClosed) => OwnThread.Run(() =>
    {
        PlayerData.Open(folder);
        Directory.CreateDirectory(SaveFolder);
        File.WriteAllBytes(UserDataStatics.UserDataFilePath, Game(1));
        using (var game = TestGame.Start(folder))
        {
            game.Earn(1);
            game.Service.SaveUserData();
            Assert.Equal("", game.Told);
        }

        // Here only the loading is run, not the whole start as in TestGame.Start, so this start
        // never counts as one that worked.
        using (var failed = new TestGame(folder))
        {
            failed.Service.LoadOrCreateUserData().TurnFrames();
            Assert.Equal((2, ""), (failed.Coins, failed.Told));
            Frame.Turn(0);
            // The backup still has 1 coin although 2 were loaded: a save that may be the reason
            // for the failed start must not push out the last good one.
            Assert.Equal(Game(1), File.ReadAllBytes(UserDataStatics.UserDataBackupFilePath));
            Frame.Turn(60);
            if (isClosed) WindowEvents.Quit();
        }

        // No keeps the 2 coins that failed to start, Yes goes back to the backup with 1. The save
        // that was given up stays beside the usual file as .replaced, and the start after that
        // asks nothing.
        using (var game = TestGame.Start(folder, answer: answer)) Assert.Equal((coins, "SAVE_BACKUP_TITLE"), (game.Coins, game.Told));
        if (answer == PanelAnswer.Yes) Assert.Equal(Game(2), File.ReadAllBytes($"{UserDataStatics.UserDataFilePath}.replaced"));
        using (var game = TestGame.Start(folder)) Assert.Equal((coins, ""), (game.Coins, game.Told));
    });

    [Fact]
    public void An_older_version_keeps_the_game_of_a_newer_one_as_it_was() => OwnThread.Run(() =>
    {
        using (var newer = TestGame.Start(folder))
        {
            newer.Earn(3);
            newer.Service.SaveUserData();
            // Makes the save look like the work of a later version, which the next start compares
            // with its own.
            Preferences.Set("Brightloom.SavedBy", "99.1.0");
        }

        using (var older = TestGame.Start(folder))
        {
            Assert.Equal((3, "SAVE_OLDER_TITLE"), (older.Coins, older.Told));
            older.Earn(1);
            older.Service.SaveUserData();
        }

        // The file of the newer version is set aside under its version number before the older one
        // writes its 4 coins, and the player is told only once.
        Assert.Equal(Game(3), File.ReadAllBytes($"{UserDataStatics.UserDataFilePath}.99.1.0"));
        using (var again = TestGame.Start(folder)) Assert.Equal((4, ""), (again.Coins, again.Told));
    });

    [Fact]
    public void A_save_that_cannot_be_opened_ends_the_start_and_stays() => OwnThread.Run(() =>
    {
        PlayerData.Open(folder);
        Directory.CreateDirectory(SaveFolder);
        File.WriteAllBytes(UserDataStatics.UserDataFilePath, Game(1));
        File.WriteAllBytes(UserDataStatics.UserDataBackupFilePath, Game(2));

        // FileShare.None makes the save impossible to open while it is still whole. That is no
        // damage: the start has to fail with the path in its message and not fall back to the
        // backup with 2 coins.
        using (new FileStream(UserDataStatics.UserDataFilePath, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            using var locked = new TestGame(folder);
            var failure = Assert.Throws<IOException>(() => locked.Service.LoadOrCreateUserData().TurnFrames(seconds: 0.1));
            Assert.Contains(UserDataStatics.UserDataFilePath, failure.Message);
            // Nothing has been loaded, so this call must write nothing. The untouched backup and
            // the 1 coin at the next start show it.
            locked.Service.SaveUserData();
        }

        Assert.Equal(Game(2), File.ReadAllBytes(UserDataStatics.UserDataBackupFilePath));
        using var game = TestGame.Start(folder);
        Assert.Equal(1, game.Coins);

        // The first game is still running in this folder, so a second one is turned away before
        // both write the same files.
        var second = new TestGame(folder);
        Assert.Contains("already running", Assert.Throws<IOException>(() => second.Service.LoadOrCreateUserData().TurnFrames()).Message);
    });

    [Fact]
    public void The_game_is_saved_each_minute_and_when_its_window_is_minimised_restored_or_closed() => OwnThread.Run(() =>
    {
        using var game = TestGame.Start(folder);
        Frame.Turn(59);
        Assert.False(UserDataStatics.UserDataFileExists());
        Frame.Turn(1);
        // The save of each minute is written in the background, so the file may appear a little
        // after the frame.
        Assert.True(SpinWait.SpinUntil(UserDataStatics.UserDataFileExists, 10_000));

        // These three have to be finished when they return, because the program may be stopped
        // right afterwards. So the file is compared at once, without waiting, with 1, 2 and 3
        // coins.
        foreach (var act in new Action[] { () => WindowEvents.SetPaused(true), () => WindowEvents.SetPaused(false), WindowEvents.Quit })
        {
            game.Earn(1);
            act();
            Assert.Equal(Game(game.Coins), File.ReadAllBytes(UserDataStatics.UserDataFilePath));
        }

        // A save in the middle of a transaction must not write its half-done state: the 77 coins
        // aren't committed, and the file keeps 3.
        var root = game.Service.UserData;
        root.BeginTransaction();
        root.Value.Coins.Value = 77;
        game.Service.SaveUserData();
        Assert.Equal(Game(3), File.ReadAllBytes(UserDataStatics.UserDataFilePath));
        root.CommitTransaction();
    });

    [Fact]
    public void A_full_disk_keeps_nobody_from_playing() => OwnThread.Run(() =>
    {
        if (!File.Exists("/dev/full")) return; // only Linux has a disk that is always full

        PlayerData.Open(folder);
        Directory.CreateDirectory(SaveFolder);
        File.WriteAllBytes(UserDataStatics.UserDataFilePath, Game(1));
        File.WriteAllBytes(UserDataStatics.UserDataTempFilePath, Game(2)); // the program has ended while it was saving
        // Writing through these links fails for lack of space, as on a full disk. The 2 coins from
        // the interrupted save have to load even though the start can't write there.
        File.CreateSymbolicLink(Path.Combine(folder, ".trial"), "/dev/full");
        File.CreateSymbolicLink($"{UserDataStatics.UserDataFilePath}.next", "/dev/full");
        using var game = TestGame.Start(folder);
        Assert.Equal(2, game.Coins);
    });

    [Fact]
    public void A_full_disk_costs_nothing_but_the_save_and_the_player_knows() => OwnThread.Run(() =>
    {
        if (!File.Exists("/dev/full")) return; // only Linux has a disk that is always full

        using var game = TestGame.Start(folder);
        game.Earn(1);
        game.Service.SaveUserData();
        game.Earn(1);
        // The next save is written to this path first, so it fails before it touches the usual
        // file, which keeps its 1 coin.
        File.CreateSymbolicLink(UserDataStatics.UserDataTempFilePath, "/dev/full");
        game.Service.SaveUserData();
        Assert.StartsWith("user_data_save_failed error=No space left", Assert.Single(game.Events));
        Assert.Equal(Game(1), File.ReadAllBytes(UserDataStatics.UserDataFilePath));
        // The message is shown with the next frame and not from within the failed save.
        Frame.Turn(0);
        Assert.Equal("SAVE_FAILED_TITLE", game.Told);

        // Creating a link throws if the path exists, so the failed save must have removed the
        // first one. The new link makes the save at closing fail as well.
        File.CreateSymbolicLink(UserDataStatics.UserDataTempFilePath, "/dev/full");
        Assert.False(WindowEvents.MayClose());
        Frame.Turn(0);
        Assert.Equal("SAVE_FAILED_TITLE SAVE_LEAVE_TITLE", game.Told);

        // The link is gone again, so nothing stands in the way of closing, and the file has both
        // coins.
        Assert.True(WindowEvents.MayClose());
        Assert.Equal(Game(2), File.ReadAllBytes(UserDataStatics.UserDataFilePath));
        Assert.False(UserDataStatics.CannotSave);
    });

    [Theory]
    [InlineData("clean")]
    [InlineData("preset")]
    [InlineData("deleted")]
    public void A_chosen_start_is_still_there_after_quitting(string choice) => OwnThread.Run(() =>
    {
        // Lays out a content folder with one prepared save of 1000 coins. It must be open before
        // the selector is made, which lists it as saves/rich below the clean start.
        var content = Path.Combine(folder, "content");
        Directory.CreateDirectory(Path.Combine(content, "saves"));
        File.WriteAllBytes(Path.Combine(content, "saves", "rich.dat"), Game(1000));
        Assets.Open(content);

        using (var game = TestGame.Start(folder))
        {
            game.Earn(5);
            game.Service.SaveUserData();
            if (choice == "deleted") UserDataStatics.DeleteAllData();
            else
            {
                var selector = new UserDataUI.Selector();
                Assert.Equal("Clean install (no data):, saves/rich:", Show(selector));
                selector.Rows.ElementAt(choice == "clean" ? 0 : 1).Choose();
                Assert.Equal(choice == "clean" ? "Clean install (no data):+, saves/rich:" : "Clean install (no data):, saves/rich:+", Show(selector));
            }

            // The running game still has its 5 coins, and both the passing minute and quitting
            // would normally save them. Neither may overwrite what the player has just chosen.
            Frame.Turn(60);
            WindowEvents.Quit();
        }

        using var next = TestGame.Start(folder);
        Assert.Equal(choice == "preset" ? 1000 : 0, next.Coins);

        static string Show(UserDataUI.Selector selector) => string.Join(", ", selector.Rows.Select(row => $"{row.Text}:{row.Mark}"));
    });

    [Fact]
    public async Task A_killed_game_comes_back_with_its_last_save_or_a_newer_one()
    {
        // Four lanes kill 25 savers each. The number of the lane is the seed of its delays and the
        // name of its folder, so lanes never share files.
        await Parallel.ForEachAsync(Enumerable.Range(0, 4), new ParallelOptions { MaxDegreeOfParallelism = 4 }, async (lane, _) =>
        {
            var random = new Random(lane);
            var saved = 0;
            for (var i = 0; i < 25; i++)
            {
                // The test program is found beside the running assembly and gets the variable only
                // in its own environment, so the tests here aren't affected.
                using var saver = Process.Start(new ProcessStartInfo(Path.Combine(AppContext.BaseDirectory, "Framework.Tests"))
                {
                    Environment = { [KilledSaver] = Path.Combine(folder, $"{lane}") },
                    RedirectStandardOutput = true,
                })!;
                var loaded = int.Parse((await saver.StandardOutput.ReadLineAsync(CancellationToken.None))!);
                // The saver may be killed after a save reached the disk but before its line came
                // out. One coin more than was reported is therefore fine; fewer means a lost save.
                Assert.InRange(loaded, saved, saved + 1);
                // Waiting for one more line makes sure that each round finishes at least one save
                // before the kill.
                saved = int.Parse((await saver.StandardOutput.ReadLineAsync(CancellationToken.None))!);
                // A delay of 0 to 19 milliseconds lets the kill hit different moments of a save.
                await Task.Delay(random.Next(20), CancellationToken.None);
                saver.Kill();
                // The piece after the last line break is either empty or cut off, so the last
                // whole line is the one before it: "5\n6\n7" and "5\n6\n" both give 6. A single
                // piece holds no whole line, and the earlier number stays.
                var lines = (await saver.StandardOutput.ReadToEndAsync(CancellationToken.None)).Split('\n');
                if (lines.Length > 1) saved = int.Parse(lines[^2]); // the last line may have been cut
                await saver.WaitForExitAsync(CancellationToken.None);
            }
        });
    }

    /// <summary>This assembly is also the program that is killed. It tells what it has loaded, then each save that is finished.</summary>
    [ModuleInitializer]
    internal static void SaveUntilKilled()
    {
        // A module initializer runs before other code of the assembly. In a usual test run the
        // variable is missing and it returns at once; in the saver it never returns, so no tests
        // run there.
        if (Environment.GetEnvironmentVariable(KilledSaver) is not { } folder) return;

        using var taken = Frame.TakeThread();
        using var game = TestGame.Start(folder);
        Console.WriteLine(game.Coins);
        while (true)
        {
            game.Earn(1);
            game.Service.SaveInBackground();
            // Written only after the save call has returned, because the reading side takes each
            // number as a save that must not be lost.
            Console.WriteLine(game.Coins);
        }
    }
}
