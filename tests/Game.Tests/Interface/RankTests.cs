/*
 * Plays the ranks from their unlocking to the last medal: tasks give Laurels, Laurels reach the
 * rewards of a rank, and claimed rewards lead to the next rank. Most of the tests run a whole game
 * and bring it to a rank by commands, then open the tab and tap or read the models. Where a test
 * gives Play two steps, the second goes on from what the first has left behind. Two tests write
 * their own tables of tasks and rewards before the game starts, so that the sums can be worked out
 * by hand.
 */
using System.Numerics;
using Element = Grellix.Engine.Templates.Element;
using ElementLayer = Grellix.Engine.Templates.ElementLayer;
using Text = Grellix.Engine.Templates.Text;

namespace Grellix.Game.Tests;

public class RankTests
{
    [Fact]
    public void Quests_and_ranks_can_share_a_page() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var closed = 0;
        new TestInterface(place.App.App, place.App.Get).Show<GlobalQuestWindowState>(new GlobalQuestWindowWidget { OnClose = () => closed++ });
        // Both texts are asked for each time, so a page that shows the two lists at once fails
        // just as one that shows neither.
        Assert.Equal((true, false), (IsShown("Your own rocket"), IsShown("Rank 1")));
        TestInterface.Tap("To ranks");
        Assert.Equal((false, true), (IsShown("Your own rocket"), IsShown("Rank 1")));
        TestInterface.Tap("To quests");
        Assert.Equal((true, false), (IsShown("Your own rocket"), IsShown("Rank 1")));
        TestInterface.Tap("Close both");
        Assert.Equal(1, closed);

        static bool IsShown(string text) => ScreenLayers.Find(text) is not null;
    });

    /// <summary>The game is closed behind the first page that a claim brings.</summary>
    [Fact]
    public void Each_reward_of_a_rank_is_paid_once_and_its_medal_is_seen() => WholeGame.Play(
        [
            game =>
            {
                TestInterface.OpenTab(game, TaskTab.Ranks);
                TestInterface.Await("Continue");
                Assert.True(game.Data.AscendUnlocked.Value); // all counts from the level on
                TestInterface.Tap("Continue");
                TestInterface.Turn(60);
                // Unlocked, but with no rank claimed yet. The claims below therefore have a first
                // rank-up still ahead of them.
                Assert.Equal((true, 0), (game.Data.AscendUnlocked.Value, game.Data.LastAscendTierClaimed.Value)); // the first rank-up is still to be seen

                // Kept in a list, because the tasks are claimed one by one below and the first is
                // needed once more afterwards.
                var tasks = game.Get<AscendsModel>().Open.ToList();
                World.Default.Execute(new AscendCompleteCurrentTasksCommand());
                foreach (var task in tasks) World.Default.Execute(new AscendClaimTaskCommand(task));
                // A second claim of the same task has to throw. If it passed quietly, the Laurels
                // could be paid twice and the 80 in the next step would be wrong.
                Assert.Throws<InvalidOperationException>(() => World.Default.Execute(new AscendClaimTaskCommand(tasks[0])));
                TestInterface.Turn(5);
            },
            game =>
            {
                var tiers = game.Get<AscendTiersModel>();
                // A set, because the same page can still be on top in a later round and must count
                // once. Two different rank-up pages would make two entries and fail the check for
                // a single one.
                var (pages, hasSeenReward) = (new HashSet<PageRoute>(), false);
                for (var i = 0; i < 40; i++)
                {
                    TestInterface.Turn(40);
                    // With only the first page left there is nothing to go back from, so the round
                    // just lets time pass until another reward comes up.
                    if (game.App.FlowContext.RootNavigator is not { Count: > 1 } navigator) continue;
                    pages.Add(navigator.Top);
                    hasSeenReward |= ScreenLayers.Find("Collect rank") is not null;
                    navigator.Back(); // the first time it opens the chest
                }

                // The amounts are those of one payment: after closing the game and going back
                // through the pages, nothing is missing and nothing has come twice.
                Assert.Equal((80, 40, 2, 1), (tiers.AscendCurrencyModel.Amount, game.Get<CurrenciesModel>().Get("HardCurrency").Amount, tiers.CurrentTier, game.Data.LastAscendTierClaimed.Value));
                Assert.Single(pages, static page => page.Name == "ascend_rank_up_popup");
                Assert.True(hasSeenReward);
            },
        ],
        content: "", beginning: new Beginning().With(static data => data.Locations.Lookup.GetOrCreate("Main", out _).LevelIndex.Value = 4));

    /// <summary>The lock names the level, so it opens there, whatever else is new.</summary>
    [Fact]
    public void Ranks_begin_at_the_level_that_their_lock_names_and_the_first_tap_says_what_they_are() => WholeGame.Play(
        [
            static game =>
            {
                SetLevel(game, 4);
                TestInterface.Turn(60);
                Assert.Equal((false, false), (game.Data.AscendUnlocked.Value, game.Get<TaskPages>().Has(TaskTab.Ranks)));
                SetLevel(game, 5);
                TestInterface.Turn(240);
                // At level 5 the ranks are unlocked, but their page does not open by itself, so
                // "Continue" must not be on the screen yet.
                Assert.Equal((true, null), (game.Data.AscendUnlocked.Value, ScreenLayers.Find("Continue")));
                // Taps away what the new level has brought until the hud can be reached. It gives
                // up after 20 rounds of 30 turns.
                for (var i = 0; i < 20 && ScreenLayers.Find("rootRect") is null; i++)
                {
                    if (ScreenLayers.Find("Tap to go on") is not null) TestInterface.Tap("Tap to go on"); // a gate has opened, too
                    TestInterface.Turn(30);
                }

                TestInterface.OpenTab(game, TaskTab.Ranks);
                TestInterface.Turn(60);
                TestInterface.Tap("Continue");
                TestInterface.Turn(60);
                Assert.NotNull(ScreenLayers.Find("Rank 1"));
                Assert.True(game.Get<NewButtons>().HasCome(HudButton.Ranks));
            },
        ],
        content: "");

    [Fact]
    public void Who_has_Laurels_already_is_not_told_that_they_come_from_now_on() => WholeGame.Play(
        [
            static game =>
            {
                // One Laurel is enough to count as knowing them. It is added before the tab is
                // opened for the first time, since that is when the explanation would come.
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<AscendTiersModel>().AscendCurrencyModel.Data.AddAmount(1);
                TestInterface.OpenTab(game, TaskTab.Ranks);
                TestInterface.Turn(60);
                Assert.Equal((true, false), (ScreenLayers.Find("Rank 1") is not null, game.Get<GamePropertiesModel>().Get(GameProperties.Booleans.RanksUnexplained)));
            },
        ],
        content: "", beginning: new Beginning().With(static data => data.Locations.Lookup.GetOrCreate("Main", out _).LevelIndex.Value = 4));

    /// <summary>
    /// The data counts levels from zero, so level 5 is stored as 4. That is also the index with
    /// which two of the beginnings above start at level 5.
    /// </summary>
    static void SetLevel(WholeGame game, int level)
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Locations.Get("Main").LevelIndex.Value = level - 1;
    }

    /// <summary>An empty page would be one more list to learn.</summary>
    [Fact]
    public void Their_tab_comes_with_the_first_thing_to_take_and_stays() => WholeGame.Play(
        [
            static game =>
            {
                World.Default.Execute(new AscendUnlockCommand(1));
                var (pages, task) = (game.Get<TaskPages>(), game.Get<AscendsModel>().Get("rank_1_catch"));
                // Unlocked ranks alone do not bring the tab. It needs a task that can be claimed,
                // which the next command provides.
                Assert.False(pages.Has(TaskTab.Ranks));
                World.Default.Execute(new AscendSetProgressCommand(task, task.Def.TaskTarget));
                Assert.Equal((true, TaskTab.Ranks), (pages.Has(TaskTab.Ranks), pages.WithReward));
                game.App.FlowContext.InitiateFlow(new OpenAscendPopupFlow()).Forget();
                TestInterface.Turn(60);
                // FindAll makes a new list, so claiming inside the loop does not disturb what it
                // runs over. Afterwards the tab has nothing to give, but must remain.
                foreach (var done in game.Get<AscendsModel>().Open.FindAll(static one => one.CanClaim)) World.Default.Execute(new AscendClaimTaskCommand(done));
                Assert.Equal((true, false), (pages.Has(TaskTab.Ranks), pages.HasReward(TaskTab.Ranks)));
            },
        ],
        content: "");

    [Fact]
    public void After_the_last_rank_there_is_no_next_medal() => WholeGame.Play(
        [
            static game =>
            {
                World.Default.Execute(new AscendUnlockCommand(7));
                TestInterface.OpenTab(game, TaskTab.Ranks);
                TestInterface.Await("Info");
                // At rank 7 the medal stays that of the rank itself and no tasks are open. A
                // search for the picture of a further rank would show up among the warnings.
                Assert.Equal(("Rank_7", true, 0), (game.Get<AscendTiersModel>().CurrentMedalImageKey, game.Get<AscendTiersModel>().Completed, game.Get<AscendsModel>().Open.Count));
                Assert.Empty(game.Warnings);

                World.Default.Execute(new ResetFullAscendProgressCommand());
                // The reset returns to rank 1 with no Laurels and its 8 tasks, but the ranks stay
                // unlocked, so he does not have to earn the tab again.
                Assert.Equal((1, 0, true, 8), (game.Get<AscendTiersModel>().CurrentTier, game.Get<AscendTiersModel>().AscendCurrencyModel.Amount, game.Data.AscendUnlocked.Value, game.Get<AscendsModel>().Open.Count));
            },
        ],
        content: "");

    /// <summary>Who claims one after the other finds the next one where he has seen it.</summary>
    [Fact]
    public void Tasks_keep_their_places_until_their_page_is_closed() => WholeGame.Play(
        [
            static game =>
            {
                World.Default.Execute(new AscendUnlockCommand(1));
                World.Default.Execute(new AscendCompleteCurrentTasksCommand());
                TestInterface.OpenTab(game, TaskTab.Ranks);
                TestInterface.Await("Claim");
                TestInterface.Turn(60);
                var place = ScreenLayers.Find("Catch Glimmers");
                // Taps by place, as several rows have a button with the same word. The check that
                // rank_1_catch is claimed proves that the right row was hit.
                TapAt(new Vector2(824, 756));
                TestInterface.Turn(120);
                Assert.True(game.Get<AscendsModel>().Get("rank_1_catch").IsClaimed);
                Assert.Equal(place, ScreenLayers.Find("Catch Glimmers"));
            },
        ],
        content: "");

    [Fact]
    public void One_tap_claims_all_tasks_that_are_done() => WholeGame.Play(
        [
            static game =>
            {
                World.Default.Execute(new AscendUnlockCommand(1));
                TestInterface.OpenTab(game, TaskTab.Ranks);
                TestInterface.Await("Info");
                // With nothing to claim the button must be missing, or finding it later would
                // prove nothing.
                Assert.Null(ScreenLayers.Find("Claim all"));
                var tasks = game.Get<AscendsModel>().Open.ToList();
                World.Default.Execute(new AscendCompleteCurrentTasksCommand());
                TestInterface.Turn(60);
                TestInterface.Tap("Claim all");
                TestInterface.Turn();
                Assert.All(tasks, static task => Assert.True(task.IsClaimed));
                // The sum of the rewards shows that each task was paid, and paid once.
                Assert.Equal(tasks.Sum(static task => task.Def.Reward), game.Get<AscendTiersModel>().AscendCurrencyModel.Amount);
            },
        ],
        content: "");

    /// <summary>What they have reached flies to its counter, and covers nothing.</summary>
    [Fact]
    public void Whoever_has_claimed_all_closes_the_page_with_one_tap() => WholeGame.Play(
        [
            static game =>
            {
                World.Default.Execute(new AscendUnlockCommand(1));
                var (tiers, laurels) = (game.Get<AscendTiersModel>(), 0);
                // Completes tasks from the top while their rewards add up to no more than 30. With
                // rewards of 10, 15 and 10 the sums are 10, 25 and 35, so the first two are taken.
                // The sum grows inside the condition, and ToList ends that count before the
                // commands change the tasks.
                foreach (var task in game.Get<AscendsModel>().Open.TakeWhile(task => (laurels += task.Def.Reward) <= 30).ToList()) World.Default.Execute(new AscendSetProgressCommand(task, task.Def.TaskTarget));
                TestInterface.OpenTab(game, TaskTab.Ranks);
                TestInterface.Await("Claim all");
                TestInterface.Tap("Claim all");
                TestInterface.Turn(90);
                // The first reward of the rank is reached and the last is not, so there are flying
                // rewards but no rank-up page that would need a tap of its own.
                Assert.Equal((true, false), (tiers.GetAllCurrentTiers[0].IsClaimed, tiers.GetAllCurrentTiers[^1].IsClaimed));
                TestInterface.Tap("×");
                TestInterface.Turn(10);
                Assert.Equal(1, game.App.Navigator!.Count);
            },
        ],
        content: "");

    [Fact]
    public void What_two_ranks_ask_for_is_listed_for_the_lower_one_first() => WholeGame.Play(
        [
            static game =>
            {
                World.Default.Execute(new AscendUnlockCommand(1));
                using (game.App.UserDataService.Root.BeginTransactionScope())
                {
                    // Marks the rewards of rank 1 as claimed while its tasks stay open. So tasks
                    // of two ranks are open together, and both ask for films.
                    foreach (var row in game.Get<AscendTiersModel>().GetAllCurrentTiers) row.Data.Claimed.Value = true;
                    game.Data.LastAscendTierClaimed.Value = 1;
                }

                TestInterface.OpenTab(game, TaskTab.Ranks);
                TestInterface.Await("Info");
                Assert.Equal(1, CountFilms());
                // With the lower rank's task claimed, the row for the higher one takes over. The
                // count stays at 1, as the two were never listed side by side.
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Ascend.Lookup["rank_1_adverts"].Claimed.Value = true;
                TestInterface.Turn(5);
                Assert.Equal(1, CountFilms()); // now for the next one

                static int CountFilms() => ScreenLayers.All.OfType<ElementLayer>().Sum(static layer => Count(layer.Root));
                // Goes down the whole tree of elements: one for a text with exactly these words,
                // plus what its children count. An element without children adds nothing, which
                // ends the descent.
                static int Count(Element element) => (element is Text { Characters: "Watch films" } ? 1 : 0) + element.children.Sum(Count);
            },
        ],
        content: "");

    /// <summary>All tasks at once reach nine rewards. Later versions have a further rank.</summary>
    [Fact]
    public void Three_ranks_at_once_pay_nine_rewards_and_a_fourth_one_goes_on_from_there() => WholeGame.Play(
        [
            game =>
            {
                World.Default.Execute(new AscendUnlockCommand(1));
                World.Default.Execute(new AscendCompleteCurrentTasksCommand());
                TestInterface.OpenTab(game, TaskTab.Ranks);
                TestInterface.Await("Claim");
                // The rows lie 162 apart, and each is tapped twice. The total of 210 Laurels below
                // is three times 70, so the second tap must not pay again.
                foreach (var row in (float[])[756, 918, 1080])
                    for (var tap = 0; tap < 2; tap++) TapAt(new Vector2(824, row));
                TakeRewards(game);

                var tiers = game.Get<AscendTiersModel>();
                // Nine rewards of 1, 2, 4 and so on up to 256 Gems make 511. A missing or doubled
                // one would change the sum, and the sum tells which it was.
                Assert.Equal((210, 511, "Rank_4", true, 3), (tiers.AscendCurrencyModel.Amount, Gems(game), tiers.CurrentMedalImageKey, tiers.Completed, game.Data.LastAscendTierClaimed.Value));
                // Replaces the tables with ones for four ranks before the next step, which then
                // finds a player who had completed all there was.
                WriteRanks(PlayerData.Folder, 4);
            },
            game =>
            {
                TestInterface.Turn(60);
                Assert.Equal((511, false), (Gems(game), game.Get<AscendTiersModel>().Completed));
                World.Default.Execute(new AscendCompleteCurrentTasksCommand());
                World.Default.Execute(new AscendClaimTaskCommand(Assert.Single(game.Get<AscendsModel>().Open)));
                TakeRewards(game);
                // The fourth rank adds 512, 1024 and 2048 to the 511, which makes 4095. The
                // earlier nine are not paid again.
                Assert.Equal((4095, 5), (Gems(game), game.Get<AscendTiersModel>().CurrentTier));
                Assert.Empty(game.Warnings);
            },
        ],
        content: "", prepare: static folder => WriteRanks(folder, 3));

    /// <summary>One task for each kind, and what happens: who has counted how much.</summary>
    [Fact]
    public void Each_kind_of_task_counts_what_it_is_about_and_nothing_else() => WholeGame.Play(
        [
            game =>
            {
                var (world, data) = (World.Default, game.App.UserDataService.Root);
                // Gives him one helper that catches, needed below to show that its catches do not
                // count as his own.
                game.Get<BotsModel>().RegisterBoosts(game.Lifetime, new() { catchersCount = new() { additive = new("1") } }, new(), BoostInfos.Initial);
                TestInterface.Await("A catching crab! It hunts for you, day and night.");
                TestInterface.Turn(60);
                TestInterface.Tap("A catching crab! It hunts for you, day and night.");
                TestInterface.Turn(120);
                world.Execute(new AscendUnlockCommand(1));
                Assert.True(world.Filter.With<BotComponent>().Build().TryFirst(out var helper));
                Assert.True(world.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
                // Does nothing on purpose: if progress came by itself in these turns, the later
                // numbers could not be laid to what was done.
                Expect("", () => { });
                Expect("EatUnit 1", () => world.PublishNextFrame(new UnitEatenEvent("hopper", player, player, true)));
                Expect("", () => world.PublishNextFrame(new UnitEatenEvent("hopper", helper, helper, true)));
                Expect("", () => world.PublishNextFrame(new UnitEatenEvent("puffer", player, player, true)));
                Expect("GetCurrency 4", () => world.PublishNextFrame(new HeroCollectCurrencyEventData("Money", 4, true)));
                Expect("", () => world.PublishNextFrame(new HeroCollectCurrencyEventData("Money", 4, false)));
                // Money from a drop counts for the drop task alone. If it also counted as
                // collected, the list would hold a GetCurrency entry as well.
                Expect("GetCurrencyFromDrop 7", () => world.Execute(new QueueDropCommand(Drop.BigDouble("currency", "Money", 7), DropSourceType.InGame, "", "", false, ScreenType.NoScreen)));
                Expect("GetCurrencyFarm 90", () =>
                {
                    var pond = game.Get<MinesModel>().Get("pond").Data;
                    // The date is set to now together with the amount, so that the pond has no
                    // time past for which it would add more to the 90.
                    using (data.BeginTransactionScope()) (pond.Amount.Value, pond.LastUpdateDate.Value) = (90, game.Get<ITimeService>().Now);
                    world.Execute(new CollectMinesCommand("pond"));
                });
                Expect("UnlockBuilding 1", () => world.InitiateFlow(new OpenConstructionFlow("pond")).Forget());
                // Two currencies are spent, but the task is about Money, so the 2 Caviar must not
                // appear in the count.
                Expect("SpendCurrencyOnStore 5", () => world.PublishNextFrame(new SpendCurrenciesOnUpgradeEvent("upgrades", "Capacity", new Dictionary<string, BigDouble> { ["Money"] = 5, ["Caviar"] = 2 })));
                Expect("FullyUpgrade 1", () => world.Execute(new UpgradeCommand("HP", "upgrades", true)));
                Expect("LevelUpConstruction 2", () =>
                {
                    using (data.BeginTransactionScope()) game.Data.Constructions.Get("spring").Lvl.Value = 2;
                });
                Expect("WatchRv 1", () => world.PublishNextFrame(new AdImpressionEvent(AdType.Rewarded, null, "", "", "", 0)));
                Expect("", () => world.PublishNextFrame(new AdImpressionEvent(AdType.Interstitial, null, "", "", "", 0)));
                // There are two tasks of this kind, one for Quest_5 and one for no quest in
                // particular. The change in the data moves one of them and the event further down
                // the other, or there would be two entries here.
                Expect("CompleteQuest 1", () =>
                {
                    using (data.BeginTransactionScope()) game.Data.Quests.Get("Quest_5").QuestFinished.Value = true;
                });
                Expect("CompleteQuest 1", () => world.PublishNextFrame(new QuestFinishedEvent("Quest_5", null)));
                Expect("Login 1", () => Clock.UtcNow += TimeSpan.FromDays(1));
                world.Execute(new ResetActiveAscendProgressCommand());
                Assert.All(game.Get<AscendsModel>().Open, static task => Assert.Equal(0, task.Progress));

                // Runs one happening and compares the progress of all tasks before and after. An
                // empty text means that none may change, and a task that moves unasked adds an
                // entry and fails. The tasks have a target of 1000, far above what is counted
                // here, so none fills up on the way.
                void Expect(string gains, Action happen)
                {
                    var before = game.Get<AscendsModel>().AllValues.ToDictionary(static task => task, static task => task.Progress);
                    happen();
                    TestInterface.Turn(70);
                    // Rounds the gain down, so 90.4 reads as 90, and sorts the entries so that
                    // their order does not depend on the dictionary.
                    Assert.Equal(gains, string.Join(", ", before.Where(static task => task.Key.Progress != task.Value).Select(static task => $"{task.Key.Def.TaskType} {BigDouble.Floor(task.Key.Progress - task.Value)}").Order()));
                }
            },
        ],
        content: "", beginning: new Beginning().With("upgrades", 3).With("pond", 1),
        prepare: static folder => RemoteTables.Write(folder, ("ascend.yaml", string.Concat(new (string, string)[]
        {
            ("EatUnit", "hopper"), ("GetCurrency", "Money"), ("GetCurrencyFromDrop", "Money"), ("GetCurrencyFarm", "Caviar"), ("UnlockBuilding", "pond"), ("FullyUpgrade", "upgrades"),
            ("LevelUpConstruction", "spring"), ("WatchRv", ""), ("SpendCurrencyOnStore", "Money"), ("CompleteQuest", "Quest_5"), ("CompleteQuest", ""), ("Login", ""),
        }.Select(static task => Row(task.Item1 + task.Item2, task.Item1, task.Item2, 1000, 1))))));

    static BigDouble Gems(WholeGame game) => game.Get<CurrenciesModel>().Get("HardCurrency").Amount;

    /// <summary>
    /// Presses and lets go with turns in between, so that the game sees both as separate events,
    /// and then has time to act on the tap.
    /// </summary>
    static void TapAt(Vector2 place)
    {
        Input.PointerDown(0, place);
        TestInterface.Turn(2);
        Input.PointerUp(0, place);
        TestInterface.Turn(2);
    }

    static void TakeRewards(WholeGame game)
    {
        // Goes back once a second at most while pages lie over the first one. The 60 rounds are
        // not cut short, since the next reward may come up only after a pause.
        for (var i = 0; i < 60; i++)
        {
            TestInterface.Turn(60);
            if (game.App.FlowContext.RootNavigator is { Count: > 1 } navigator) navigator.Back();
        }
    }

    /// <summary>Each rank has one task that pays for all of it, and each reward is twice as many Gems as the one before.</summary>
    static void WriteRanks(string folder, int ranks)
    {
        // The first three tasks all belong to rank 1, so they are open together and can be claimed
        // at once. The fourth waits for its own rank.
        var tasks = Enumerable.Range(1, ranks).Select(static rank => Row($"task_{rank}", "WatchRv", "", 3, rank < 4 ? 1 : rank));
        // Three rewards for each rank, at 20, 45 and 70 points, and 70 more for each rank before:
        // reward 3 needs 90, reward 8 needs 210 and reward 11 needs 280. The last of each rank
        // therefore falls just where its one task of 70 has been paid. The doubled braces are
        // filled in, the single ones belong to the table.
        var rewards = Enumerable.Range(0, 3 * ranks).Select(static reward => $$"""
            ---
            key: "reward_{{reward}}"
            points_required: {{reward / 3 * 70 + 20 + 25 * (reward % 3)}}
            tier: {{reward / 3 + 1}}
            drops: [{ type: "currency", currency: "HardCurrency", amount: {{1 << reward}} }]

            """);
        RemoteTables.Write(folder, ("ascend.yaml", string.Concat(tasks)), ("ascend_tier.yaml", string.Concat(rewards)));
    }

    /// <summary>
    /// One entry of the task table, with a reward of 70 like the sums above expect. The empty line
    /// at the end matters: it leaves a line break after the rank, so that the dashes of the next
    /// entry start on a line of their own when the rows are joined.
    /// </summary>
    static string Row(string key, string type, string of, int target, int rank) => $"""
        ---
        key: "{key}"
        task_type: "{type}"
        task_title: "RANK_TASK_CATCH"
        task_key: "{of}"
        task_target: {target}
        task_image_key: "advert"
        reward: 70
        tier: {rank}

        """;
}
