/*
 * Plays daily missions through: when days open, what counts for a task, what a claim pays, and how
 * one card ends and the next begins. Tests run as sessions of WholeGame.Play, and where there are
 * two, the second goes on from what the first has saved. Clock.UtcNow is set by hand, and
 * TestInterface.Turn lets frames pass until the game has noticed. Many tests call Begin first,
 * which starts the card, goes through its introduction and leaves only the root page. Events are
 * published for the next frame, so frames must turn before counts are read.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>
/// With these traits a test run can choose or leave out the class by a filter.
/// </summary>
[Trait("Pace", "long"), Trait("Minutes", "30")]
public class DailyMissionsTests
{
    /// <summary>
    /// Key of the currency that claimed tasks pay and that opens the chests of a card. It is back
    /// at 0 when the next card begins.
    /// </summary>
    const string Stamps = "DailyMissionsCurrency";

    /// <summary>
    /// Start of the day on which games begin. Hours and days are added to it, so each test knows
    /// how far the next midnight is.
    /// </summary>
    static readonly DateTime midnight = WholeGame.Noon.Date;

    /// <summary>After each step of the clock, in hours, the last day that is open.</summary>
    [Theory]
    [InlineData(15, new[] { 8, 1, 24, 72 }, new[] { 1, 2, 3, 6 })]
    [InlineData(2, new[] { 21, 1, -1, 1, 24 }, new[] { 1, 2, 2, 2, 3 })]
    [InlineData(2, new[] { 24, -8760, 21, 1 }, new[] { 2, 2, 2, 3 })]
    [InlineData(23, new[] { 48, -48, 1, 24 }, new[] { 3, 3, 4, 5 })]
    public void Days_open_at_midnight_and_never_lock_again(int hour, int[] steps, int[] days) => Play(game =>
    {
        Begin(game, hour);
        var programme = game.Get<DailyMissionsModels>().GetFirstAvailable()!;
        // For example from 2:00: 21 hours later it is 23:00 and still day 1, one more hour opens
        // day 2, an hour back and forth changes nothing, and 24 hours more open day 3. After a
        // clock that was put back by a year (8760 hours), the next midnight there opens the next
        // day.
        foreach (var (step, day) in steps.Zip(days))
        {
            Clock.UtcNow += TimeSpan.FromHours(step);
            TestInterface.Turn();
            var login = game.Get<DailyMissionTasksModels>().GetDailyMissionTasksPerDay(day - 1)[0];
            // Days count from 1 here and from 0 in the models. The first task of a day is its
            // login, which is done as soon as the day opens.
            Assert.Equal((day, true), (programme.CurrentSavedDayIndex + 1, login.IsGoalAchieved));
            // The range leaves room for the hour of the start: on day 1 it is 6 to 9 days, or
            // 518,400 to 777,600 seconds.
            Assert.InRange(programme.RemainingSeconds, (7 - day) * 86_400, (10 - day) * 86_400);
        }
    });

    /// <summary>Two minutes of what he earns then. What the last day will ask for isn't settled yet.</summary>
    [Fact]
    public void A_mission_for_Coins_goes_by_the_income_of_its_own_day() => Play(static game =>
    {
        Begin(game, 12);
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Money").Gps.Value = 1_000_000;
        // Four days after the first noon is day 5, whose goal is now settled.
        Clock.UtcNow += TimeSpan.FromDays(4);
        TestInterface.Turn();
        var tasks = game.Get<DailyMissionTasksModels>();
        // Twice the 1,000,000 that was set as income. Day 7 isn't open, so it keeps its 2000.
        Assert.Equal((2_000_000, 2000), (tasks.Get("first_day_5_extra").Goal, tasks.Get("first_day_7_extra").Goal));
    });

    /// <summary>A clock that was put back makes up for nothing, and costs nothing.</summary>
    [Fact]
    public void Each_new_day_counts_as_one_login() => Play(static game =>
    {
        Clock.UtcNow = midnight + TimeSpan.FromHours(12);
        // The login of the first day happens in these frames, before anyone listens, so the count
        // starts at 0.
        TestInterface.Turn(90);
        var logins = 0;
        World.Default.Events<OnLoginEventData>().Subscribe(game.Lifetime, news => logins += news.Length);
        // From 12:00: at 13:00 nothing, at midnight the first login. Three days at once are one
        // login, not three. A year back and an hour forward add nothing, and 24 hours more bring
        // the third.
        foreach (var (hours, expected) in ((int, int)[])[(1, 0), (11, 1), (72, 2), (-8760, 2), (1, 2), (24, 3)])
        {
            Clock.UtcNow += TimeSpan.FromHours(hours);
            TestInterface.Turn(90);
            // The hours are on both sides only so that a failure tells which step it was.
            Assert.Equal((hours, expected), (hours, logins));
        }
    });

    [Fact]
    public void What_happens_counts_once_for_each_task_that_asks_for_it() => Play(game =>
    {
        Begin(game, 12);
        var tasks = game.Get<DailyMissionTasksModels>();
        var world = World.Default;
        // Catches are credited to an entity, so it has to be the hero of the player.
        Assert.True(world.Filter.With<HeroComponent>().Build().TryFirst(out var hero) && hero.Get<HeroComponent>().model.IsPlayer);

        foreach (var unit in (string[])["hopper", "scamp", "glimmer"]) world.PublishNextFrame(new UnitEatenEvent(unit, hero, hero, true));
        world.PublishNextFrame(new HeroCargoSoldEventData(true, "", "upgrades", true, new() { ["Caviar"] = 40, ["RocketPart_1"] = 3 }));
        world.PublishNextFrame(new HeroCargoSoldEventData(false, "", "upgrades", true, new() { ["Caviar"] = 10 }));
        for (var i = 0; i < 2; i++) world.PublishNextFrame(new ConstructionOpenedEvent("pond"));
        TestInterface.Turn(5);
        // In order: the login; 2 of the three catches; the 40 Caviar of the first sale, without
        // the rocket parts and without the 10 of the sale that begins with false; and a single
        // visit, although the pond was opened twice.
        Assert.Equal([1, 2, 40, 1], tasks.GetDailyMissionTasksPerDay(0).Select(static task => task.CurrentGoalAmount));

        // Far more than the goal asks for. The count stops at the goal of 100, and nothing runs
        // over into the tasks of the next day.
        world.PublishNextFrame(new HeroCargoSoldEventData(true, "", "upgrades", true, new() { ["Caviar"] = BigDouble.Parse("1e40") }));
        TestInterface.Turn(5);
        Assert.Equal([1, 2, 100, 1], tasks.GetDailyMissionTasksPerDay(0).Select(static task => task.CurrentGoalAmount));
        Assert.All(tasks.GetDailyMissionTasksPerDay(1), static task => Assert.Equal(0, task.CurrentGoalAmount));
    });

    /// <summary>One task for each kind, and what happens: who has counted how much.</summary>
    [Fact]
    public void Each_kind_of_task_counts_what_it_is_about_and_nothing_else() => WholeGame.Play(
        [
            game =>
            {
                // The table that is written before the game starts has one task for each TaskGoal,
                // with the goal as its key. Their goals are 1000, or 1 for the two that are about
                // levels, so no gain below is cut off by a goal that was reached.
                var (world, data) = (World.Default, game.App.UserDataService.Root);
                // Gives him one catching crab, which is needed below as a catcher that isn't the
                // player.
                game.Get<BotsModel>().RegisterBoosts(game.Lifetime, new() { catchersCount = new() { additive = new("1") } }, new(), BoostInfos.Initial);
                World.Default.System<CalmSystem>().Answer(); // or it comes in a minute
                // The news about the crab has to be tapped away, or it would lie over the card
                // that Begin opens.
                TestInterface.Await("A catching crab! It hunts for you, day and night.");
                TestInterface.Turn(60);
                TestInterface.Tap("A catching crab! It hunts for you, day and night.");
                TestInterface.Turn(180);
                Begin(game, 12);
                Assert.True(world.Filter.With<BotComponent>().Build().TryFirst(out var helper));
                Assert.True(world.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
                // First without any event: five quiet frames must not count for anything, or the
                // steps below would prove little.
                Expect("", () => { });
                Expect("CONSUME_NORMAL_UNITS 1, CONSUME_SPECIFIC_UNITS 1", () => Catch("hopper", player));
                // The same unit counts for nobody when the crab catches it.
                Expect("", () => Catch("hopper", helper));
                Expect("CONSUME_FLYING_UNITS 1", () => Catch("glimmer", player));
                Expect("CONSUME_GROUND_ATTACKING_UNITS 1", () => Catch("snapper", player));
                Expect("CONSUME_FLYING_ATTACKING_UNITS 1, CONSUME_FLYING_UNITS 1", () => Catch("moth", player));
                // The task names Money and the building "upgrades", so the 5 Money count and the 2
                // Caviar don't. The same sum spent in the bot shop adds nothing to it.
                Expect("SPEND_SPECIFIC_CURRENCY 5", () => Spend("upgrades", "Capacity"));
                Expect("BUY_CARGO_BOT 1", () => Spend("bot_shop", "Bot_Delivers"));
                Expect("BUY_CATCHER_BOT 1", () => Spend("bot_shop", "Bot_Catchers"));
                Expect("UPGRADE_BOT 1", () => Spend("bot_shop", "Bot_Catching_speed"));
                Expect("BUY_SHOP_UPGRADE 1", () => Spend("BonusAttack", null));
                Expect("WATCH_RV 1", () => world.PublishNextFrame(new AdImpressionEvent(AdType.Rewarded, null, "", "", "", 0)));
                Expect("WATCH_RV 1", () => world.PublishNextFrame(new FilmSkippedEvent(CurrencyKeys.GoldenKey))); // paid in its place
                // A rewarded film counts with this flag set as well. It is put back afterwards, so
                // the steps below start as before.
                using (data.BeginTransactionScope()) game.Data.IsPlayingGalaxySkirmora = true;
                Expect("WATCH_RV 1", () => world.PublishNextFrame(new AdImpressionEvent(AdType.Rewarded, null, "", "", "", 0)));
                using (data.BeginTransactionScope()) game.Data.IsPlayingGalaxySkirmora = false;
                Expect("", () => world.PublishNextFrame(new AdImpressionEvent(AdType.Interstitial, null, "", "", "", 0)));
                Expect("EVOLVE_ZENTHAR 1", () =>
                {
                    // Level 2 is the level that this task is waiting for in the table.
                    using (data.BeginTransactionScope()) game.Data.Constructions.Get("spring").Lvl.Value = 2;
                });
                Expect("LEVEL_UP 1", () =>
                {
                    // The table asks for level 4. The index starts at 0, so 3 is that level.
                    using (data.BeginTransactionScope()) game.Data.Locations.Get("Main").LevelIndex.Value = 3;
                });

                // The two level tasks have reached their goal by now, so the reset has something
                // to undo.
                world.Execute(new ResetDailyMissionTasksCommand());
                Assert.All(game.Get<DailyMissionTasksModels>().GetAllDailies(), static task => Assert.False(task.IsGoalAchieved));

                void Catch(string unit, Entity catcher) => world.PublishNextFrame(new UnitEatenEvent(unit, catcher, catcher, true));

                void Spend(string key, string? upgrade) => world.PublishNextFrame(new SpendCurrenciesOnUpgradeEvent(key, upgrade, new Dictionary<string, BigDouble> { ["Money"] = 5, ["Caviar"] = 2 }));

                // Notes the count of each task, lets something happen, and lists what has changed,
                // as in "WATCH_RV 1". The whole list is compared, so a task that counts without
                // being named fails too. Gains are sorted by text, and an empty string means that
                // nothing has counted.
                void Expect(string gains, Action happen)
                {
                    var before = game.Get<DailyMissionTasksModels>().GetAllDailies().ToDictionary(static task => task, static task => task.CurrentGoalAmount);
                    happen();
                    TestInterface.Turn(5);
                    Assert.Equal(gains, string.Join(", ", before.Where(static task => task.Key.CurrentGoalAmount != task.Value).Select(static task => $"{task.Key.TaskGoal} {task.Key.CurrentGoalAmount - task.Value}").Order()));
                }
            },
        ],
        content: "", beginning: new Beginning().With("upgrades", 11),
        prepare: static folder => RemoteTables.Write(folder, ("daily_mission_tasks.yaml", string.Concat(Enum.GetValues<TaskGoal>().Select(static goal => $$"""
            ---
            key: "{{goal}}"
            connector_key: "first_day_1"
            task_type: "CONSUME"
            task_goal: "{{goal}}"
            currency_key: "Money"
            construction_key: "{{(goal == TaskGoal.EVOLVE_ZENTHAR ? "spring" : "upgrades")}}"
            unit_key: "hopper"
            goal_lvl_to_match: {{(goal == TaskGoal.EVOLVE_ZENTHAR ? 2 : 4)}}
            task_goal_value: {{(goal is TaskGoal.EVOLVE_ZENTHAR or TaskGoal.LEVEL_UP ? 1 : 1000)}}
            drops: [{ type: "currency", currency: "DailyMissionsCurrency", amount: 5 }]
            description: "MISSION_LOGIN"
            task_image_key: "hopper"

            """)))));

    /// <summary>Missions and ranks together, with all their tasks open.</summary>
    [Fact]
    public void A_quiet_frame_allocates_nothing_and_a_busy_one_costs_one_transaction_each() => Play(game =>
    {
        Begin(game, 12);
        var world = World.Default;
        // Opens the ranks, so that their system has tasks to look after as well.
        world.Execute(new AscendUnlockCommand(1));
        TestInterface.Turn(60);
        var (missions, ranks, root) = (world.System<DailyMissionsSystem>(), world.System<AscendSystem>(), game.App.UserDataService.Root);
        // Whatever is set up once in the first updates is over before bytes are counted.
        for (var i = 0; i < 10; i++) Update();

        Assert.Equal(0, Allocated.By(() =>
        {
            for (var i = 0; i < 1000; i++) Update();
        }));

        world.Filter.With<HeroComponent>().Build().TryFirst(out var hero);
        // Forty catches in a single frame, for both systems to deal with.
        for (var i = 0; i < 40; i++) world.PublishNextFrame(new UnitEatenEvent("hopper", hero, hero, true));
        var version = root.TransactionVersion;
        TestInterface.Turn(2);
        // One transaction for each of the two systems at most, instead of one for each catch. The
        // progress of 40 shows that none was lost on the way.
        Assert.InRange(root.TransactionVersion - version, 1, 2);
        Assert.Equal(40, game.Get<AscendsModel>().AllValues[0].Progress);

        void Update()
        {
            missions.Update(0);
            ranks.Update(0);
        }
    });

    [Fact]
    public void Claims_pay_once_and_the_next_card_begins_empty() => WholeGame.Play(
        [
            game =>
            {
                Begin(game, 12);
                var (tasks, programme) = (game.Get<DailyMissionTasksModels>(), game.Get<DailyMissionsModels>().GetFirstAvailable()!);
                // Opens the second day, so that tasks of two days can be claimed.
                Clock.UtcNow += TimeSpan.FromDays(1);
                TestInterface.Turn();
                foreach (var task in tasks.GetAllDailies().FindAll(static task => task.DayIndex < 2))
                {
                    World.Default.Execute(new ProgressDailyMissionTaskCommand(task, task.Goal));
                    // Two tasks of the first day are claimed by command. The taps below claim two
                    // more.
                    if (task is { DayIndex: 0, Id: < 2 }) World.Default.Execute(new ClaimDailyMissionTaskCommand(task));
                }

                TestInterface.OpenTab(game, TaskTab.Missions);
                TestInterface.Turn(60);
                Assert.False(tasks.IsReady(programme, 1));
                for (var i = 0; i < 2; i++)
                {
                    TestInterface.Tap("Claim");
                    TestInterface.Turn(2);
                }

                // Four claims at 5 each. A further claim of a task that was already claimed throws
                // and pays nothing.
                Assert.Equal(20, game.Get<CurrenciesModel>().Get(Stamps).Amount);
                Assert.Throws<InvalidOperationException>(() => World.Default.Execute(new ClaimDailyMissionTaskCommand(tasks.GetAllDailies().First(static task => task.IsClaimed))));
                TestInterface.Turn(120);
                Assert.NotNull(ScreenLayers.Find("Claim all")); // the chest alone is enough for it
                // The second tap comes at once, to show that a chest pays only once. The Gems in
                // the next session prove it.
                for (var i = 0; i < 2; i++) TestInterface.Tap("15");
                TestInterface.Turn(2);
                Assert.True(programme.GetIsMilestoneDataRewardedById(1));
            },
            game =>
            {
                var (tasks, programmes, stamps) = (game.Get<DailyMissionTasksModels>(), game.Get<DailyMissionsModels>(), game.Get<CurrenciesModel>().Get(Stamps));
                // Read in a new session, so Stamps, chest and claims have all come back from the
                // save.
                Assert.Equal((20, true, 4), (stamps.Amount, programmes.GetFirstAvailable()!.GetIsMilestoneDataRewardedById(1), tasks.GetAllDailies().Count(static task => task.IsClaimed)));
                CloseAll(game);
                Assert.Equal((15, 50), (game.Get<CurrenciesModel>().Get("HardCurrency").Amount, game.Get<CurrenciesModel>().Get("Caviar").Amount)); // 10 of the Gems were in the chest

                TestInterface.OpenTab(game, TaskTab.Missions);
                TestInterface.Turn(60);
                // The time of the card is over, but its page is open. It therefore stays the
                // current one until "Continue" is tapped.
                Clock.UtcNow = midnight + TimeSpan.FromDays(8);
                TestInterface.Turn(90);
                Assert.Equal("missions", programmes.GetFirstAvailable()!.Key);
                TestInterface.Tap("Continue");
                TestInterface.Turn(120);
                Assert.Equal(("missions_2", true), (programmes.GetFirstAvailable()!.Key, programmes.GetFirstAvailable()!.DidFeatureOpen));
                // Nothing is carried over: the Stamps are gone, and just one task is done, as the
                // login is on a first day.
                Assert.Equal((0, 1), (stamps.Amount, tasks.GetAllDailies().Count(static task => task.IsGoalAchieved)));
            },
        ],
        content: "", beginning: new Beginning().With("upgrades", 11));

    [Fact]
    public void Each_building_that_a_task_names_tells_when_it_is_opened() => Play(game =>
    {
        var opened = new HashSet<string>();
        World.Default.Events<ConstructionOpenedEvent>().Subscribe(game.Lifetime, visits =>
        {
            foreach (var visit in visits) opened.Add(visit.constructionKey);
        });
        TestInterface.Turn(5);
        // Taken from the tasks themselves, so a building that a new task names is checked without
        // a change here.
        var buildings = game.Get<GameDef>().DailyMissionTasksDef.Items.Where(static task => task.taskGoal == TaskGoal.CONSTRUCTION_UNLOCK).Select(static task => task.constructionKey).ToHashSet();
        foreach (var building in buildings)
        {
            // The menus before it aren't closed, so the check for a single flow is turned off.
            World.Default.InitiateFlow(new OpenConstructionFlow(building), checkSingle: false).Forget();
            TestInterface.Turn(5);
        }

        // Other buildings may be reported as well, but none of those that tasks name may be
        // missing.
        Assert.Superset(buildings, opened);
    });

    [Fact]
    public void Whoever_stops_at_a_building_has_visited_it_once() => WholeGame.Play([static game =>
    {
        // A list and not a set, so that a second visit to the same building would show.
        var visits = new List<string>();
        World.Default.Events<ConstructionOpenedEvent>().Subscribe(game.Lifetime, opened =>
        {
            foreach (var visit in opened) visits.Add(visit.constructionKey);
        });
        var pond = game.Get<ConstructionsModel>().Get("pond");
        // At 0.8 of its radius he stands inside the circle of the pond, and he stays there for 240
        // frames.
        RoundWalk.Stand(pond.Pos - pond.Radius * 0.8f * Vector3.UnitZ);
        TestInterface.Turn(240);
        Assert.Equal(["pond"], visits);
    }], content: "", beginning: new Beginning().With("upgrades", 6).With("spring", 4).With("pond", 1));

    [Fact]
    public void A_reward_that_belongs_to_the_card_flies_to_its_counter() => Play(game =>
    {
        Begin(game, 12);
        TestInterface.OpenTab(game, TaskTab.Missions);
        TestInterface.Turn(60);
        var (stamps, pages) = (game.Get<CurrenciesModel>().Get(Stamps), game.App.FlowContext.RootNavigator);
        // A box with 7 Stamps, queued for the screen of the missions, which is open.
        var drop = Drop.LootBox("lootbox", "stamps", [Drop.BigDouble("currency", Stamps, 7)]);
        World.Default.Execute(new QueueDropCommand(drop, DropSourceType.InGame, "", "", true, ScreenType.DailyMissions));
        // Waits up to 60 frames and stops at the first one in which the Stamps are booked, so the
        // ten frames below start from that moment.
        for (var i = 0; i < 60 && stamps.Amount == 0; i++) TestInterface.Turn(1);
        TestInterface.Turn(10);
        // He owns the 7 already, but the counter still shows 0, because it waits for the icons.
        Assert.Equal((7, 0), (stamps.Amount, stamps.AmountWithDelayedVisualization));
        TestInterface.Turn(240);
        // The counter has caught up, and no page for the reward has come over the card.
        Assert.Equal((7, "daily_missions_screen"), (stamps.AmountWithDelayedVisualization, pages.Top.Name));
    });

    [Fact]
    public void The_card_opens_at_the_last_day_that_has_something_to_claim() => Play(game =>
    {
        Begin(game, 12);
        var (programme, tasks) = (game.Get<DailyMissionsModels>().GetFirstAvailable()!, game.Get<DailyMissionTasksModels>());
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            programme.Data.CurrentDayIndex.Value = 2;
            // Each task is done, and only those of the second day are left unclaimed. Three days
            // are open, so the card must go back by one.
            foreach (var task in tasks.GetAllDailies()) (task.Data.IsGoalAchieved.Value, task.Data.IsClaimed.Value) = (true, task.DayIndex != 1);
        }

        TestInterface.OpenTab(game, TaskTab.Missions);
        TestInterface.Turn(60);
        // ShownDay counts from 1, so 2 is the day with index 1.
        Assert.Equal(2, DailyMissionsPopupWidget.GlobalKey.Current!.ShownDay);
    });

    /// <summary>It runs out during a level-up, then in another place, then while the game is closed.</summary>
    [Fact]
    public void Each_card_ends_without_a_page_as_soon_as_nothing_else_is_shown() => WholeGame.Play(
        [
            game =>
            {
                Begin(game, 12);
                // Exactly what the current level asks for, which brings the level-up and its
                // pages.
                game.Get<World>().Execute(new AddExpCommand(game.Get<LocationsModel>().Main.CurrentLevelExp));
                TestInterface.Await("Level up");
                TestInterface.Tap("Level up");
                TestInterface.Await("slot0View");
                var pages = game.App.FlowContext.RootNavigator;
                var page = pages.Top.Name;
                Assert.True(pages.Count > 1);
                // The card runs out while a reward is on top. An hour-long wait isn't needed:
                // after 60 frames the same page must still be there.
                Clock.UtcNow += TimeSpan.FromDays(8);
                TestInterface.Turn(60);
                Assert.Equal(page, pages.Top.Name);
                SeeNext(game, "missions_2");

                game.Get<World>().Execute(new RequestLocationChangeCommand("Lagoon"));
                TestInterface.Turn(200);
                // The second card runs out in another place, where the third has to begin as well.
                Clock.UtcNow += TimeSpan.FromDays(8);
                SeeNext(game, "missions_3");
                // Moves the start to nine days before the first midnight, so that the third card
                // is already over when the next session loads it.
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.DailyMissionsData.Get("missions_3").LocalTimeStart.Value = new GameTime(midnight.AddDays(-9));
            },
            game => SeeNext(game, "missions_4"),
        ],
        content: "", beginning: new Beginning().With("upgrades", 11));

    /// <summary>Or its summary would come again after a crash.</summary>
    [Fact]
    public void After_a_claim_that_brings_Gems_the_next_tap_counts() => Play(game =>
    {
        Begin(game, 12);
        // The first day is done completely, so that claiming can go on to its end.
        foreach (var task in game.Get<DailyMissionTasksModels>().GetDailyMissionTasksPerDay(0)) World.Default.Execute(new ProgressDailyMissionTaskCommand(task, task.Goal));
        TestInterface.OpenTab(game, TaskTab.Missions);
        TestInterface.Turn(60);
        TestInterface.Tap("Claim"); // the last one
        TestInterface.Turn(20);
        TestInterface.Tap("×");
        TestInterface.Turn(20);
        // The 5 Gems are booked, and the tap on "×" has closed the card only 20 frames after the
        // claim: no other page has caught it.
        Assert.Equal((5, 1), (game.Get<CurrenciesModel>().Get("HardCurrency").Amount, game.App.FlowContext.RootNavigator.Count));
    });

    [Fact]
    public void A_claimed_row_keeps_its_place_and_one_tap_takes_the_rest_of_all_days() => Play(game =>
    {
        Begin(game, 12);
        Clock.UtcNow += TimeSpan.FromDays(1);
        TestInterface.Turn();
        var tasks = game.Get<DailyMissionTasksModels>();
        // Includes the third day, which isn't open yet, to see that "Claim all" leaves it alone.
        foreach (var task in tasks.GetAllDailies().FindAll(static task => task.DayIndex < 3)) World.Default.Execute(new ProgressDailyMissionTaskCommand(task, task.Goal));
        TestInterface.OpenTab(game, TaskTab.Missions);
        TestInterface.Turn(60);
        var before = Rows();
        TestInterface.Tap("Claim");
        TestInterface.Turn(60);
        // The claim has counted, and the rows are still in the order they had before.
        Assert.Equal(1, tasks.GetAllDailies().Count(static task => task.IsClaimed));
        Assert.Equal(before, Rows());

        TestInterface.Tap("Claim all");
        TestInterface.Turn(240);
        Assert.All(tasks.GetAllDailies(), static task => Assert.Equal(task.DayIndex < 2, task.IsClaimed)); // the third day is yet to come
        // Two open days with four tasks each, at 5 Stamps a task. The counter shows them too, so
        // the icons have landed.
        Assert.Equal(8 * 5, game.Get<CurrenciesModel>().Get(Stamps).AmountWithDelayedVisualization);
        Assert.Equal((null, before), (ScreenLayers.Find("Claim all"), Rows()));
        Assert.Equal([true, false], new[] { 1, 2 }.Select(game.Get<DailyMissionsModels>().GetFirstAvailable()!.GetIsMilestoneDataRewardedById)); // its Stamps have opened a chest

        // The order of the rows of the second day, read from the screen: descriptions are sorted
        // by the upper edge of their text. One that isn't found goes to the end, so a lost row
        // usually changes the result as well.
        string Rows() => string.Join(", ", tasks.GetDailyMissionTasksPerDay(1).Select(static task => task.Def.description)
            .OrderBy(static text => ScreenLayers.Find(LocalizationService.Localize(text))?.Top ?? float.MaxValue));
    });

    [Fact]
    public void Missions_ask_for_as_many_Coins_as_he_earned_when_they_began() => Play(static game =>
    {
        var money = game.Get<CurrenciesModel>().Get("Money");
        using (game.App.UserDataService.Root.BeginTransactionScope()) money.Gps = 1e6;
        World.Default.Execute(new StartDailyMissionsCommand(game.Get<DailyMissionsModels>().Get("missions_2")));
        // Raised only after the start. The goal stays at twice the 1e6 of that moment instead of
        // growing to 200,000,000.
        using (game.App.UserDataService.Root.BeginTransactionScope()) money.Gps = 1e8;
        Assert.Equal(2_000_000, game.Get<DailyMissionTasksModels>().Get("later_day_2_extra").Goal);
    });

    [Fact]
    public void The_end_of_a_card_is_saved_at_once() => Play(game =>
    {
        Begin(game, 12);
        // Saves first, so that the file holds the present state and the next change of its bytes
        // comes from the end of the card.
        game.App.UserDataService.SaveUserData();
        var before = File.ReadAllBytes(UserDataStatics.UserDataFilePath);
        World.Default.Execute(new FinishDailyMissionsCommand(game.Get<DailyMissionsModels>().GetFirstAvailable()!));
        // The test asks for no save itself. The file may be written a little later, so it gets up
        // to 5000 milliseconds to change.
        Assert.True(SpinWait.SpinUntil(() => !File.ReadAllBytes(UserDataStatics.UserDataFilePath).SequenceEqual(before), 5000));
    });

    /// <summary>Closes whatever comes, until the next card is there, and for half a minute more. It waits until nothing else is new.</summary>
    static void SeeNext(WholeGame game, string next)
    {
        var (summaries, pages, programmes) = (0, game.App.FlowContext.RootNavigator, game.Get<DailyMissionsModels>());
        // At most 400 rounds of 40 frames. Once the next card is there, 45 rounds more are played,
        // which is 1800 frames or 30 seconds at 60 a second, so that a late page would still be
        // seen.
        for (var (i, since) = (0, 0); i < 400 && since < 45; i++) // whoever has come back and sells nothing hears of it after some minutes
        {
            if (programmes.GetFirstAvailable() is { DidFeatureOpen: true } shown && shown.Key == next) since++;
            TestInterface.Turn(40);
            // With only the root page there is nothing to close.
            if (pages.Count == 1) continue;
            // Counted before it is closed. There must be none at the end: a card that runs out
            // goes without a summary.
            if (pages.Top.Name == "daily_missions_end_screen") summaries++;
            pages.Back();
        }

        var programme = programmes.GetFirstAvailable()!;
        Assert.Equal((0, next, true, 0), (summaries, programme.Key, programme.DidFeatureOpen, game.Get<CurrenciesModel>().Get(Stamps).Amount));
    }

    /// <summary>
    /// One session, with the upgrades far enough for the missions. Tests that need a second session
    /// or another beginning call WholeGame.Play themselves.
    /// </summary>
    static void Play(Action<WholeGame> session) => WholeGame.Play([session], content: "", beginning: new Beginning().With("upgrades", 11));

    /// <summary>Takes all rewards that wait.</summary>
    static void CloseAll(WholeGame game)
    {
        TestInterface.Turn(120);
        // Stops after ten pages, so that a page which keeps coming back can't hold up the test
        // forever.
        for (var i = 0; i < 10 && game.App.FlowContext.RootNavigator.Count > 1; i++)
        {
            game.App.FlowContext.RootNavigator.Back();
            TestInterface.Turn(90);
        }
    }

    /// <summary>Goes through the introduction, and closes the card. Its button comes at once, instead of waiting for its moment.</summary>
    static void Begin(WholeGame game, int hour)
    {
        Clock.UtcNow = midnight + TimeSpan.FromHours(hour);
        // Only a card that hasn't begun yet is started. One that is already open is left as it is.
        if (game.Get<DailyMissionsModels>().GetFirstAvailable() is { DidFeatureOpen: false } first) World.Default.Execute(new StartDailyMissionsCommand(first));
        TestInterface.OpenTab(game, TaskTab.Missions);
        // Each button is awaited before it is tapped, since the introduction and the card don't
        // come in the same frame.
        TestInterface.Await("continue");
        TestInterface.Tap("continue");
        TestInterface.Await("×");
        TestInterface.Tap("×");
        TestInterface.Turn(60);
        // Tests count pages from here, so nothing may be left over the root page.
        Assert.Equal(1, game.App.FlowContext.RootNavigator.Count);
    }
}
