namespace Grellix.Game.Tests;

public class DailyMissionsTests
{
    const string Stamps = "DailyMissionsCurrency";

    /// <summary>Each session begins with the clock of the machine.</summary>
    static readonly DateTime midnight = DateTime.UtcNow.Date;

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
        foreach (var (step, day) in steps.Zip(days))
        {
            Clock.UtcNow += TimeSpan.FromHours(step);
            TestInterface.Turn();
            var login = game.Get<DailyMissionTasksModels>().GetDailyMissionTasksPerDay(day - 1)[0];
            Assert.Equal((day, true), (programme.CurrentSavedDayIndex + 1, login.IsGoalAchieved));
            Assert.InRange(programme.RemainingSeconds, (7 - day) * 86_400, (10 - day) * 86_400);
        }
    });

    [Fact]
    public void What_happens_counts_once_for_each_task_that_asks_for_it() => Play(game =>
    {
        Begin(game, 12);
        var tasks = game.Get<DailyMissionTasksModels>();
        var world = World.Default;
        Assert.True(world.Filter.With<HeroComponent>().Build().TryFirst(out var hero) && hero.Get<HeroComponent>().model.IsPlayer);

        foreach (var unit in (string[])["hopper", "scamp", "glimmer"]) world.PublishNextFrame(new UnitEatenEvent(unit, hero, hero, true));
        world.PublishNextFrame(new HeroCargoSoldEventData(true, "", "upgrades", true, new() { ["Caviar"] = 40, ["RocketPart_1"] = 3 }));
        world.PublishNextFrame(new HeroCargoSoldEventData(false, "", "upgrades", true, new() { ["Caviar"] = 10 }));
        for (var i = 0; i < 2; i++) world.PublishNextFrame(new ConstructionOpenedEvent("pond"));
        TestInterface.Turn(5);
        Assert.Equal([1, 2, 40, 1], tasks.GetDailyMissionTasksPerDay(0).Select(static task => task.CurrentGoalAmount));

        world.PublishNextFrame(new HeroCargoSoldEventData(true, "", "upgrades", true, new() { ["Caviar"] = BigDouble.Parse("1e40") }));
        TestInterface.Turn(5);
        Assert.Equal([1, 2, 100, 1], tasks.GetDailyMissionTasksPerDay(0).Select(static task => task.CurrentGoalAmount));
        Assert.All(tasks.GetDailyMissionTasksPerDay(1), static task => Assert.Equal(0, task.CurrentGoalAmount));
    });

    /// <summary>Missions and ranks together, with all their tasks open.</summary>
    [Fact]
    public void A_quiet_frame_allocates_nothing_and_a_busy_one_costs_one_transaction_each() => Play(game =>
    {
        Begin(game, 12);
        var world = World.Default;
        world.Execute(new AscendUnlockCommand(1));
        TestInterface.Turn(60);
        var (missions, ranks, root) = (world.System<DailyMissionsSystem>(), world.System<AscendSystem>(), game.App.UserDataService.Root);
        for (var i = 0; i < 10; i++) Update();

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 1000; i++) Update();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        world.Filter.With<HeroComponent>().Build().TryFirst(out var hero);
        for (var i = 0; i < 40; i++) world.PublishNextFrame(new UnitEatenEvent("hopper", hero, hero, true));
        var version = root.TransactionVersion;
        TestInterface.Turn(2);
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
                Clock.UtcNow += TimeSpan.FromDays(1);
                TestInterface.Turn();
                foreach (var task in tasks.GetAllDailies().FindAll(static task => task.DayIndex < 2))
                {
                    World.Default.Execute(new ProgressDailyMissionTaskCommand(task, task.Goal));
                    if (task is { DayIndex: 0 } or { Id: 3 }) World.Default.Execute(new ClaimDailyMissionTaskCommand(task));
                }

                TestInterface.Tap("Missions");
                TestInterface.Turn(60);
                Assert.False(tasks.IsReady(programme, 1));
                TestInterface.Tap("Claim");
                TestInterface.Turn(2);
                Assert.Equal(30, game.Get<CurrenciesModel>().Get(Stamps).Amount);
                Assert.Throws<InvalidOperationException>(() => World.Default.Execute(new ClaimDailyMissionTaskCommand(tasks.GetAllDailies().First(static task => task.IsClaimed))));
                TestInterface.Turn(120);
                for (var i = 0; i < 2; i++) TestInterface.Tap("28");
                TestInterface.Turn(2);
                Assert.True(programme.GetIsMilestoneDataRewardedById(1));
            },
            game =>
            {
                var (tasks, programmes, stamps) = (game.Get<DailyMissionTasksModels>(), game.Get<DailyMissionsModels>(), game.Get<CurrenciesModel>().Get(Stamps));
                Assert.Equal((30, true, 6), (stamps.Amount, programmes.GetFirstAvailable()!.GetIsMilestoneDataRewardedById(1), tasks.GetAllDailies().Count(static task => task.IsClaimed)));
                CloseAll(game);
                Assert.Equal((10, 50), (game.Get<CurrenciesModel>().Get("HardCurrency").Amount, game.Get<CurrenciesModel>().Get("Caviar").Amount));

                TestInterface.Tap("Missions");
                TestInterface.Turn(60);
                Clock.UtcNow = midnight + TimeSpan.FromDays(8);
                TestInterface.Turn(90);
                Assert.Equal("missions", programmes.GetFirstAvailable()!.Key);
                TestInterface.Tap("Continue");
                TestInterface.Turn(120);
                Assert.Equal(("missions_2", true), (programmes.GetFirstAvailable()!.Key, programmes.GetFirstAvailable()!.DidFeatureOpen));
                Assert.Equal((0, 1), (stamps.Amount, tasks.GetAllDailies().Count(static task => task.IsGoalAchieved)));
            },
        ],
        content: "", beginning: new Beginning().With("upgrades", 11));

    static void Play(Action<WholeGame> session) => WholeGame.Play([session], content: "", beginning: new Beginning().With("upgrades", 11));

    /// <summary>Takes all rewards that wait.</summary>
    static void CloseAll(WholeGame game)
    {
        TestInterface.Turn(120);
        for (var i = 0; i < 10 && game.App.FlowContext.RootNavigator.Count > 1; i++)
        {
            game.App.FlowContext.RootNavigator.Back();
            TestInterface.Turn(90);
        }
    }

    /// <summary>Goes through the introduction, and closes the card.</summary>
    static void Begin(WholeGame game, int hour)
    {
        Clock.UtcNow = midnight + TimeSpan.FromHours(hour);
        TestInterface.Turn(180);
        TestInterface.Tap("continue");
        TestInterface.Turn(150);
        TestInterface.Tap("closeFeatureIntroGO");
        TestInterface.Turn(60);
        TestInterface.Tap("×");
        TestInterface.Turn(60);
        Assert.Equal(1, game.App.FlowContext.RootNavigator.Count);
    }
}
