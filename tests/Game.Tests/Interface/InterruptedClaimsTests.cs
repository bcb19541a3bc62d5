/*
 * Plays three claiming scenarios, copying the save folder as rewards are claimed, then starts a
 * separate game from each copy and finishes the claims there. Each test hands Interrupt its setup,
 * one claiming step, a test for remaining rewards and the final check. ClaimAll repeats the step
 * and calls Remember around the waits, which fills the list of snapshots. The replays use the same
 * step and the same check, so exact totals expose both a lost reward and a doubled one.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>
/// The game ends without warning while rewards are claimed: right after the tap, while something flies, behind each page.
/// Whatever was on the disk at that moment, who goes on from there ends up with everything, and has each thing once.
/// </summary>
public sealed class InterruptedClaimsTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance for each test, so this folder and the list below belong to one
    /// test alone and Dispose removes only its own snapshots.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;
    /// <summary>
    /// Snapshot folders in the order taken. Each is named after its index here, so the fourth one
    /// kept is "3".
    /// </summary>
    readonly List<string> moments = [];

    /// <summary>Each game has a thread of its own.</summary>
    [ThreadStatic] static int row;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact, Trait("Pace", "slow")]
    public void Ranks() => Interrupt(
        new Beginning().With(static data => data.AscendUnlocked.Value = true),
        static _ => World.Default.Execute(new AscendCompleteCurrentTasksCommand()),
        static game => Try("Open chest") || Try("Collect rank") || TryTask(game) || TryTab(game, TaskTab.Ranks, "ascend_popup"),
        static game => game.Get<AscendsModel>().CanClaim || game.Data.LastAscendTierClaimed.Value == 0,
        static game =>
        {
            Assert.Equal([80, 40, 500], Amounts(game, "AscendCurrency", "HardCurrency", "Money"));
            Assert.Equal((2, 1), (game.Get<AscendTiersModel>().CurrentTier, game.Data.LastAscendTierClaimed.Value));
        });

    [Fact, Trait("Pace", "slow")]
    public void Missions() => Interrupt(
        new Beginning().With("upgrades", 11),
        static game =>
        {
            var programme = game.Get<DailyMissionsModels>().GetFirstAvailable()!;
            World.Default.Execute(new StartDailyMissionsCommand(programme));
            World.Default.Execute(new IntroduceDailyMissionsCommand(programme));
            foreach (var task in game.Get<DailyMissionTasksModels>().GetDailyMissionTasksPerDay(0)) World.Default.Execute(new ProgressDailyMissionTaskCommand(task, task.Goal));
            // Comes after the commands above, so hard currency gained up to here does not enter
            // the expected 20.
            World.Default.Execute(new ResetCurrenciesCommand("HardCurrency"));
            // The final check expects 28 of this currency: these 8 plus 20 from the claims.
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("DailyMissionsCurrency").Amount.Value = 8;
        },
        static game => Try("Claim") || TryTab(game, TaskTab.Missions, "daily_missions_screen") || (HasChest(game) && Try("15")),
        static game => game.Get<DailyMissionTasksModels>().HasUnclaimedTasks || HasChest(game),
        static game => Assert.Equal([28, 20, 50], Amounts(game, "DailyMissionsCurrency", "HardCurrency", "Caviar"))); // 5 Gems are the quest's, whose reward the line at the top gives

    /// <summary>Three stages of the star shower, with the pass.</summary>
    [Fact, Trait("Pace", "slow")]
    public void Stages()
    {
        const string Shower = "Event_Shower";
        Interrupt(
            new Beginning(),
            static game =>
            {
                World.Default.Execute(new StartEventCommand(Shower));
                World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get(Shower)));
                World.Default.Execute(new ResetCurrenciesCommand("HardCurrency"));
                using (game.App.UserDataService.Root.BeginTransactionScope())
                {
                    // The key of the currency differs from the event's id, so the constant above
                    // cannot be used here.
                    game.Data.Currencies.Get("Event_MeteorShower").Amount.Value = 13;
                    game.Get<ItemsModel>().Add("star_pass");
                }
            },
            static game =>
            {
                var navigator = game.App.FlowContext.RootNavigator;
                // With a page open, only the event menu is worked on. False on another page, or
                // when there is no "Take", makes ClaimAll go back.
                if (navigator.Count > 1) return navigator.Top.Name == $"event_menu_{Shower}" && Try("Take");
                // The flow is not awaited. The turns that ClaimAll runs after this step give the
                // menu time to open.
                World.Default.InitiateFlow(new OpenEventMenuFlow(Shower)).Forget();
                return true;
            },
            static game => game.Get<MultiprogressEventProgressesModel>().HasUnclaimedRewards(game.Get<TimedEventsModel>().Get(Shower)),
            static game => Assert.Equal([25], Amounts(game, "HardCurrency")));
    }

    static bool HasChest(WholeGame game) => game.Get<DailyMissionTasksModels>().IsReady(game.Get<DailyMissionsModels>().GetFirstAvailable()!, 1);

    /// <summary>
    /// Evaluated lazily, in the order of the keys given, so the amounts are read while the
    /// assertion compares them.
    /// </summary>
    static IEnumerable<BigDouble> Amounts(WholeGame game, params string[] currencies) => currencies.Select(key => game.Get<CurrenciesModel>().Get(key).Amount);

    /// <summary>Of the ranks. The others have a button of the same name, further down in the list. The tasks keep their places, and those at the top can be claimed first when the page opens anew.</summary>
    static bool TryTask(WholeGame game)
    {
        // False here passes control on to TryTab, which opens the popup if it is not on top. If it
        // is, TryTab is false too and ClaimAll goes back.
        if (game.App.FlowContext.RootNavigator.Top.Name != "ascend_popup" || !game.Get<AscendsModel>().CanClaim) return false;
        const int Seen = 6;
        row = (row + 1) % (Seen + 1);
        if (row == Seen)
        {
            game.App.FlowContext.RootNavigator.Back();
            return true;
        }

        // Row 0 is tapped at y = 756 and row 5 at 756 + 162 * 5 = 1566. Whether a button was hit
        // is not checked; a miss merely moves on to the next row in the next round.
        var place = new Vector2(824, 756 + 162 * row);
        Input.PointerDown(0, place);
        TestInterface.Turn(2);
        Input.PointerUp(0, place);
        return true;
    }

    static bool TryTab(WholeGame game, TaskTab tab, string page)
    {
        if (game.App.FlowContext.RootNavigator.Top.Name == page) return false;
        // TryTask adds one before it taps, so -1 leads to row 0.
        row = -1; // what can be claimed comes first
        return Try($"{tab} tab") || Try("rootRect");
    }

    static bool Try(string element)
    {
        if (ScreenLayers.Find(element) is null) return false;
        TestInterface.Tap(element);
        return true;
    }

    void Interrupt(Beginning beginning, Action<WholeGame> begin, Func<WholeGame, bool> claim, Func<WholeGame, bool> hasMore, Action<WholeGame> check)
    {
        WholeGame.Play(
            [
                game =>
                {
                    TestInterface.Turn(30);
                    begin(game);
                    // Saved before the first snapshot, since a replay does not run begin again and
                    // has only what is on the disk.
                    game.App.UserDataService.SaveUserData();
                    ClaimAll(game, claim, hasMore, Remember);
                    check(game);
                },
            ],
            content: "", beginning: beginning);
        // Both bounds are inclusive. Too few snapshots would let the test pass with hardly an
        // interruption tried, while each one more costs a whole game.
        Assert.InRange(moments.Count, 6, 60);
        // The replays pass an empty remember, so the list does not change while it is enumerated.
        // The folder in the prepare lambda is the replay's own and hides the field.
        Parallel.ForEach(moments, new ParallelOptions { MaxDegreeOfParallelism = 4 }, moment => WholeGame.Play(
            [
                game =>
                {
                    ClaimAll(game, claim, hasMore, static () => { });
                    check(game);
                },
            ],
            content: "", prepare: folder => Copy(moment, folder)));
    }

    static void ClaimAll(WholeGame game, Func<WholeGame, bool> claim, Func<WholeGame, bool> hasMore, Action remember)
    {
        var navigator = game.App.FlowContext.RootNavigator;
        // An open page or an undelivered drop keeps the loop going even when nothing is left to
        // claim. After 120 rounds it ends without failing, and the caller's check decides.
        for (var i = 0; i < 120 && (hasMore(game) || navigator.Count > 1 || !game.Data.Drops.IsEmpty); i++)
        {
            // A step that found nothing to do closes the top page, but never the last one.
            if (!claim(game) && navigator.Count > 1) navigator.Back();
            remember();
            TestInterface.Turn(40);
            remember();
            TestInterface.Turn(40);
        }

        // Runs even if the loop had no round, and takes no snapshot.
        TestInterface.Turn(120);
    }

    /// <summary>Unless nothing was written since the last time.</summary>
    void Remember()
    {
        var moment = Path.Combine(folder, $"{moments.Count}");
        Copy(PlayerData.Folder, moment);
        // Only the latest snapshot is compared. A deleted duplicate frees its name, as the count
        // has not grown, and the next call uses it again.
        if (moments.Count > 0 && Same(moments[^1], moment)) Directory.Delete(moment, recursive: true);
        else moments.Add(moment);
    }

    /// <summary>
    /// The names are compared first, so the bytes are read only when both folders hold the same
    /// files.
    /// </summary>
    static bool Same(string one, string other) =>
        Files(one).SequenceEqual(Files(other)) && Files(one).All(file => File.ReadAllBytes(Path.Combine(one, file)).AsSpan().SequenceEqual(File.ReadAllBytes(Path.Combine(other, file))));

    /// <summary>
    /// Relative paths make two folders comparable, and sorting is needed because the enumeration
    /// order is not guaranteed.
    /// </summary>
    static List<string> Files(string folder) => [.. Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Where(static file => Path.GetFileName(file) != "lock" && !file.EndsWith(".tmp", StringComparison.Ordinal)).Select(file => Path.GetRelativePath(folder, file)).Order(StringComparer.Ordinal)];

    /// <summary>A save that is just being written may get its name meanwhile. Then the copy begins anew.</summary>
    static void Copy(string from, string to)
    {
        while (true)
        {
            try
            {
                foreach (var file in Files(from))
                {
                    // Created before the copy, so the target exists when a missing source file
                    // leads to its deletion below.
                    Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(to, file))!);
                    File.Copy(Path.Combine(from, file), Path.Combine(to, file), overwrite: true);
                }

                return;
            }
            catch (FileNotFoundException)
            {
                // Everything copied so far goes, so files from the abandoned attempt do not mix
                // with the new listing.
                Directory.Delete(to, recursive: true);
            }
        }
    }
}
