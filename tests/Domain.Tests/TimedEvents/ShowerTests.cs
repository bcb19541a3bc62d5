/*
 * Checks an event whose stages are reached with Stars and pay a free and a premium reward each,
 * and the timing of what appears at its spawn points. Tests start the event with Begin, set or
 * collect currencies, claim stages by key and read the result from the drops with OpenRewards. The
 * spawn model is driven directly through its slots instead of by commands. Two tests play a second
 * run after the first, because what a run leaves behind must not reach the next one.
 */
namespace Grellix.Domain.Tests;

/// <summary>The rules of events with stages, with the small table of tests/content/feast: stages at 2, 6 and 10.</summary>
public sealed class ShowerTests : IDisposable
{
    readonly LogCapture log = new();
    readonly PlayedGame game = new("feast");

    List<MultiprogressEventProgressModel> Stages => game.Get<MultiprogressEventProgressesModel>().GetProgressBySegment("Shower_Early");

    MultiprogressEventSpawnModel Spawn => game.Get<MultiprogressEventSpawnsModel>().Get("Shower");

    public void Dispose()
    {
        game.Dispose();
        log.Dispose();
    }

    [Theory]
    [InlineData(0, 0, 0, 0), InlineData(1, 0.5f, 0, 0), InlineData(2, 1, 0, 0), InlineData(4, 1, 0.5f, 0), InlineData(9, 1, 1, 0.75f), InlineData(99, 1, 1, 1)]
    public void Each_stage_counts_from_the_one_before_it(int stars, float first, float second, float third)
    {
        // With 4 Stars the second stage is at (4 - 2) / (6 - 2) = 0.5, and with 9 the third is at
        // (9 - 6) / (10 - 6) = 0.75. The values stay between 0 and 1 however many Stars there are.
        Begin();
        Set("Star", stars);
        Assert.Equal([first, second, third], Stages.Select(static stage => stage.ProgressPercentage));
    }

    [Fact]
    public void What_a_stage_pays_is_fixed_when_it_is_reached_and_comes_once()
    {
        Begin();
        Collect("Light", 100);
        Set("Star", 2);
        // Fixes the free reward at the 100 Lights collected so far. Without it the 900 that follow
        // would count too and the stage would pay 1000. The premium reward isn't fixed by this.
        game.Execute(new PendingToClaimMultiprogressEventRewardCommand("Shower", "Shower_1", true));
        Collect("Light", 900);
        Claim("Shower_1", free: true);
        // The repeated claim must leave no second drop: the queue below holds a single reward.
        Claim("Shower_1", free: true);
        Claim("Shower_1", free: false); // he has no pass
        Claim("Shower_2", free: true); // nor so many Stars
        Assert.Equal([("Money", 100)], OpenRewards());
        Assert.Equal((true, false), (Stages[0].IsFreeClaimed, Stages[0].IsPremiumClaimed));

        game.Write(_ => game.Get<ItemsModel>().Add("pass"));
        Claim("Shower_1", free: false); // nobody has fixed it yet
        Assert.Equal([("HardCurrency", 20)], OpenRewards());
    }

    [Fact]
    public void A_stage_pays_what_its_page_has_shown_although_the_player_earns_less_by_then()
    {
        game.Replace("multiprogress_event_progress", "formula_amount: \"total_collected_Light\"", "gps_coefficient: 2");
        game.Restart();
        Begin();
        // Twice the income of 500 promises 1000, and the promise at 30 must not lower it to 60.
        // Both come before the stage is reached, as the page shows the amount by then.
        foreach (var income in new[] { 500, 30 })
        {
            game.Write(data => data.Currencies.Get("Money").Gps.Value = (BigDouble)income);
            game.Execute(new PromiseEventRewardsCommand("Shower"));
        }

        Set("Star", 2);
        Claim("Shower_1", free: true);
        Assert.Equal([("Money", 1000)], OpenRewards());
    }

    [Fact]
    public void The_end_gives_what_is_left_and_the_next_run_begins_with_nothing()
    {
        for (var run = 1; run <= 2; run++)
        {
            Begin();
            // In the second round this proves the clearing: pass, compass and Stars were all there
            // when the first run ended.
            Assert.Equal((0, false, false, 1), (Amount("Star"), game.Get<ItemsModel>().Has("pass"), Spawn.IsCompassAvailable, Variable("Shower_Early")));
            Assert.All(Stages, static stage => Assert.True(stage is { IsFreeClaimed: false, HasUnclaimedRewards: false }));

            Set("Star", 10);
            game.Write(_ => game.Get<ItemsModel>().Add("pass"));
            game.Write(_ => game.Get<ItemsModel>().Add("compass"));
            Claim("Shower_2", free: true);
            OpenRewards();
            game.Execute(new FinishEventCommand("Shower"));
            // Finishing twice must not pay twice, so the expected rewards are those of one end.
            game.Execute(new FinishEventCommand("Shower"));
            // Money is 0 because that reward follows the Lights collected, and none were. What
            // Shower_2 gave for free was claimed and opened above, so it is missing here. Sorting
            // keeps the order of payment out of the test.
            Assert.Equal([("HardCurrency", 60), ("Money", 0), ("Spirit", 1)], OpenRewards().Order());
            Assert.Equal((run, 0, 0, true), ((int)game.Data.Upgrades.Get("Spirit").Lvl.Value, Amount("Star"), Variable("Shower_Early"), game.Get<TimedEventsModel>().Get("Shower").Data.WasFinishedOnce.Value));
        }
    }

    [Fact]
    public void After_each_catch_the_next_one_takes_its_time_whatever_the_clock_does()
    {
        Begin();
        var (near, far) = (Spawn.SpawnPoints[0], Spawn.SpawnPoints[1]);
        Spawn.AddAssignedSlot(near);
        Assert.True(Spawn.ShouldAssignSlot);
        Spawn.AddAssignedSlot(far);
        // A run begins with 3 to spawn, and the two points together take them all. Catching at
        // both gives the 3 back, but not yet the right to assign them.
        Assert.Equal((0, false), (Spawn.AmountToSpawn, Spawn.ShouldAssignSlot));

        Spawn.ProcessCaughtUnit(near);
        Pass(10);
        Spawn.ProcessCaughtUnit(far);
        Assert.Equal((3, false), (Spawn.AmountToSpawn, Spawn.ShouldAssignSlot));
        // The first catch is now 31 seconds old and the second 21, so one wait is over and the
        // other isn't. The second ends 10 seconds after the first, just as the catches were 10
        // seconds apart.
        Pass(21);
        Assert.True(Spawn.ShouldAssignSlot);
        Spawn.AddAssignedSlot(near);
        Assert.False(Spawn.ShouldAssignSlot);
        Pass(10);
        Assert.True(Spawn.ShouldAssignSlot);

        Spawn.ProcessCaughtUnit(near);
        // A clock put back by a day must not make the wait a day longer; the next slot is open at
        // once.
        Pass(-24 * 3600);
        Assert.True(Spawn.ShouldAssignSlot);

        Spawn.AddAssignedSlot(far);
        Pass(24 * 3600);
        Spawn.ProcessCaughtUnit(far);
        Spawn.AddAssignedSlot(near); // whatever was open
        Spawn.TakeSlotsBack(near); // its ring has closed
        // Slots that are taken back without a catch count as free again and don't have to wait.
        Assert.Equal((3, true), (Spawn.AmountToSpawn, Spawn.ShouldAssignSlot));

        Spawn.AddAssignedSlot(near);
        game.Execute(new FinishEventCommand("Shower"));
        Begin();
        // The run ended with a slot still assigned at near. The new one must forget it, or that
        // place would be lost for the whole run.
        Assert.Equal((3, true, 0), (Spawn.AmountToSpawn, Spawn.ShouldAssignSlot, near.assignedSlots));
    }

    /// <summary>
    /// Moves just the clock, without PlayedGame.Wait: ShouldAssignSlot answers by the time at which
    /// it is asked.
    /// </summary>
    static void Pass(int seconds) => Clock.UtcNow = Clock.UtcNow.AddSeconds(seconds);

    void Begin() => game.Execute(new StartEventCommand("Shower"));

    void Claim(string stage, bool free) => game.Execute(new CollectMultiprogressEventRewardCommand(stage, free));

    void Set(string currency, int amount) => game.Write(data => data.Currencies.Get(currency).Amount.Value = amount);

    /// <summary>
    /// Adds instead of setting, because a reward with the formula total_collected_Light pays by
    /// what was collected.
    /// </summary>
    void Collect(string currency, int amount) => game.Write(data => data.Currencies.Get(currency).AddAmount(amount));

    int Amount(string currency) => ((BigDouble)game.Data.Currencies.Get(currency).Amount.Value).RoundToIntUnsafe();

    int Variable(string name) => new FormulaBigDouble(name).Calc(game.Get<AppSharedFormulaContext>()).RoundToIntUnsafe();

    /// <summary>
    /// Reads each queued drop before opening it, as opening removes it and so brings the loop to
    /// its end. AmountType says which of the two amounts is filled in, so whole numbers are taken
    /// from IntAmount.
    /// </summary>
    List<(string, int)> OpenRewards()
    {
        var rewards = new List<(string, int)>();
        while (!game.Data.Drops.IsEmpty)
        {
            foreach (var drop in DropUtils.GetAllDrops(game.Data.Drops.First.Drop))
                rewards.Add((drop.ItemKey!, drop.AmountType == DropAmountType.Int ? drop.IntAmount : drop.BigDoubleAmount.RoundToIntUnsafe()));
            game.Execute(new OpenDropCommand(game.Data.Drops.First.Guid));
        }

        return rewards;
    }
}
