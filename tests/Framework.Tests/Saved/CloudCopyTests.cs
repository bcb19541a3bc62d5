/*
 * Plays small games against a TestCloud to check when the copy in the cloud is loaded, offered,
 * replaced or left alone. StartElsewhere gives each game a new numbered folder, while a start with
 * an explicit path returns to an earlier one. CloudWith plays the first game, so its files are in
 * folder 1 and its save is the cloud's first commit. The tests then compare the coins, what the
 * player was told and the number of commits.
 */
namespace Grellix.Framework.Tests;

public sealed class CloudCopyTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;

    /// <summary>
    /// Raised before it is used, so after StartElsewhere it is the name of the newest folder.
    /// </summary>
    int runs;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>Plays on another machine, or on this one after its files were lost.</summary>
    TestGame StartElsewhere(TestCloud cloud) => TestGame.Start(Path.Combine(folder, $"{++runs}"), cloud);

    /// <summary>
    /// The upload goes on after SaveUserData returns. Without turning frames until it has finished,
    /// the commits would be counted too early.
    /// </summary>
    static void Save(TestGame game)
    {
        game.Service.SaveUserData();
        TestGame.TurnUntil(game.Service.FinishCloudCopy());
    }

    /// <summary>
    /// The game is disposed on return and only the cloud lives on, with one commit. Tests that
    /// start from here therefore expect 1 for an untouched copy and 2 for a replaced one.
    /// </summary>
    TestCloud CloudWith(int coins, int secondsPlayed)
    {
        var cloud = new TestCloud();
        using var game = StartElsewhere(cloud);
        game.Earn(coins, secondsPlayed);
        Save(game);
        Assert.Equal(1, cloud.Commits);
        return cloud;
    }

    [Fact]
    public void A_new_installation_takes_the_copy_and_one_with_files_does_not() => OwnThread.Run(() =>
    {
        var cloud = CloudWith(coins: 100, secondsPlayed: 50);
        using (var game = StartElsewhere(cloud))
        {
            Assert.Equal(100, game.Coins);
            Assert.StartsWith("save_state_success action=loaded", Assert.Single(game.Events));
            // The cloud now holds 101 coins and 51 seconds, which tells its copy apart from the
            // 100 coins still in folder 1.
            game.Earn(1, 1);
            Save(game);
            Assert.Equal(2, cloud.Commits);
        }

        using (var game = TestGame.Start(Path.Combine(folder, "1"), cloud))
        {
            Assert.Equal(100, game.Coins);
            TestGame.TurnUntil(game.Service.FinishCloudCopy());
        }

        // Replacing everything with nothing is a choice of the player, so the next start in this
        // folder stays at 0 coins and doesn't take the 101 from the cloud.
        using (var clean = StartElsewhere(cloud)) UserDataStatics.ReplaceAllData([]);
        using (var clean = TestGame.Start(Path.Combine(folder, $"{runs}"), cloud))
        {
            Assert.Equal(0, clean.Coins);
            TestGame.TurnUntil(clean.Service.FinishCloudCopy());
        }

        // An empty file isn't a clean start that was chosen: a power cut may leave one.
        using (var game = StartElsewhere(cloud)) File.WriteAllBytes(UserDataStatics.UserDataFilePath, []);
        using (var game = TestGame.Start(Path.Combine(folder, $"{runs}"), cloud)) Assert.Equal(101, game.Coins);
    });

    [Theory]
    [InlineData("config", CloudFault.NeverAnswers)]
    [InlineData("sign in", CloudFault.Fails)]
    [InlineData("sign in", CloudFault.NeverAnswers)]
    [InlineData("open", CloudFault.Fails)]
    [InlineData("open", CloudFault.Throws)]
    [InlineData("read", CloudFault.Throws)]
    [InlineData("read", CloudFault.NeverAnswers)]
    public void A_failing_cloud_leaves_a_new_game_that_never_replaces_a_richer_copy(string operation, object fault) => OwnThread.Run(() =>
    {
        var cloud = CloudWith(coins: 100, secondsPlayed: 50);
        (cloud.FaultyOperation, cloud.Fault) = (operation, (CloudFault)fault);
        using var game = StartElsewhere(cloud);
        Assert.Equal(0, game.Coins);
        cloud.FaultyOperation = "";
        // The cloud works again, and the running game signs in late. From here on it could upload.
        Frame.Turn(0.1);
        cloud.SignIn().TurnFrames();

        // The seconds played decide: 49 are fewer than the 50 in the cloud, so the copy stays.
        // With 2 more it is 51, and the copy is replaced.
        game.Earn(1, 49);
        Save(game);
        Assert.Equal(1, cloud.Commits);
        game.Earn(1, 2);
        Save(game);
        Assert.Equal(2, cloud.Commits);
    });

    [Theory]
    [InlineData(PanelAnswer.Yes, 100, 90)]
    [InlineData(PanelAnswer.No, 1, 5)]
    public void A_longer_game_that_the_cloud_told_too_late_is_offered_at_the_next_start(PanelAnswer answer, int coins, int secondsInCloud) => OwnThread.Run(() =>
    {
        var cloud = CloudWith(coins: 100, secondsPlayed: 90);
        (cloud.FaultyOperation, cloud.Fault) = ("sign in", CloudFault.NeverAnswers);
        // The sign-in hangs during the start, so the game begins with 0 coins and learns of the 90
        // seconds in the cloud only afterwards. It must not interrupt the running game with a
        // question.
        using (var game = StartElsewhere(cloud))
        {
            cloud.FaultyOperation = "";
            cloud.SignIn().TurnFrames();
            game.Earn(1, 5);
            Save(game);
            Assert.Equal("", game.Told);
        }

        var own = Path.Combine(folder, $"{runs}");
        using (var game = TestGame.Start(own, cloud, answer))
        {
            // Yes takes the 100 coins from the cloud, No keeps the one coin of this folder.
            Assert.Equal((coins, "SAVE_CLOUD_TITLE"), (game.Coins, game.Told));
            TestGame.TurnUntil(game.Service.FinishCloudCopy());
        }

        using (var game = TestGame.Start(own, cloud)) Assert.Equal((coins, ""), (game.Coins, game.Told));
        // After No the copy has been replaced by the game of 5 seconds, although it was the
        // shorter one: the player's answer outweighs the length.
        using (var other = StartElsewhere(cloud)) Assert.Equal((coins, secondsInCloud), (other.Coins, other.Service.UserData.Value.Playtime.Seconds.Value));
    });

    [Fact]
    public void A_backup_gives_way_to_a_newer_copy() => OwnThread.Run(() =>
    {
        var cloud = CloudWith(coins: 100, secondsPlayed: 50);
        var own = Path.Combine(folder, "1");
        using (var game = TestGame.Start(own, cloud))
        {
            game.Earn(5, 5);
            Save(game);
        }

        // With the usual file gone, the backup in this folder competes with the cloud, which got
        // the 105 coins from the last save.
        File.Delete(Path.Combine(own, "ud_data", $"{AppPrefix.Current}_ud_data.dat"));
        using (var game = TestGame.Start(own, cloud)) Assert.Equal(105, game.Coins);
    });

    [Theory]
    [InlineData(new byte[] { 1, 2, 3 })]
    [InlineData(new byte[] { 0x1f, 0x8b, 8, 0, 0 })]
    public void A_damaged_copy_leads_to_a_new_game_and_is_replaced(byte[] content) => OwnThread.Run(() =>
    {
        var cloud = new TestCloud { Content = content };
        using var game = StartElsewhere(cloud);
        Assert.Equal(0, game.Coins);
        // A copy that can't be read has no playing time to defend, so even this tiny game may
        // replace it.
        game.Earn(1);
        Save(game);
        Assert.Equal(1, cloud.Commits);
    });

    [Fact]
    public void A_copy_that_failed_is_sent_again_with_the_next_save_and_closing_waits_for_it() => OwnThread.Run(() =>
    {
        var cloud = new TestCloud();
        using var game = StartElsewhere(cloud);
        (cloud.FaultyOperation, cloud.Fault) = ("commit", CloudFault.Fails);
        game.Earn(1);
        Save(game);
        Assert.Equal(0, cloud.Commits);

        cloud.FaultyOperation = "";
        game.Earn(1);
        // No frames are turned by the test here: Quit itself has to save and to wait until the
        // upload is through.
        WindowEvents.Quit();
        Assert.Equal(1, cloud.Commits);
        Assert.Contains(game.Events, sent => sent.StartsWith("save_state_success action=saved"));
    });

    [Theory]
    [InlineData(false, "SAVE_CLOUD_TITLE")]
    [InlineData(true, "")]
    public void An_erased_game_begins_anew_and_its_copy_is_offered_later_if_it_is_still_there(bool isCopyErased, string told) => OwnThread.Run(() =>
    {
        // 5000 seconds keep the copy longer than each new game, which plays only one second, so no
        // save of theirs may replace it.
        var cloud = CloudWith(coins: 100, secondsPlayed: 5000);
        var own = Path.Combine(folder, "1");
        using (var game = TestGame.Start(own, cloud))
        {
            Save(game);
            UserDataStatics.ReplaceAllData([]);
        }

        PlayAnew(static () => UserDataStatics.ReplaceAllData([])); // once more, when the copy has been found
        PlayAnew(() =>
        {
            if (isCopyErased) DeleteCopy();
        });
        // If the copy is still in the cloud, the player is asked now, and not before. The coin of
        // the new game remains in both cases.
        using (var game = TestGame.Start(own, cloud)) Assert.Equal((1, told), (game.Coins, game.Told));

        void PlayAnew(Action end)
        {
            using var game = TestGame.Start(own, cloud, PanelAnswer.Yes);
            // The prepared answer is Yes, so a question asked too early would bring back the 100
            // coins and fail here.
            Assert.Equal((0, ""), (game.Coins, game.Told));
            game.Earn(1, 1);
            Save(game);
            Assert.True(File.Exists(UserDataStatics.UserDataCloudFilePath));
            end();
        }
    });

    /// <summary>
    /// The end of the deletion is told by a callback, so frames are turned until it has come. Both
    /// callers have a game running at that time.
    /// </summary>
    static void DeleteCopy()
    {
        var isDeleted = false;
        UserDataStatics.DeleteGamesServicesSavedGame!(() => isDeleted = true);
        Wait.Until(() => isDeleted).AsTask().TurnFrames();
    }

    [Fact]
    public void After_the_copy_was_deleted_this_run_uploads_no_other() => OwnThread.Run(() =>
    {
        var cloud = CloudWith(coins: 1, secondsPlayed: 1);
        using var game = StartElsewhere(cloud);
        DeleteCopy();
        // This save would normally be uploaded; the content must stay null because the player has
        // just had the copy deleted.
        Save(game);
        Assert.Null(cloud.Content);
    });
}
