/*
 * Plays an event, the sky, with two planets flown to in order, on top of the "meadow" game. The
 * constants add the rows for its currencies, its event, the sky, the rewards and the planets, and
 * the expected numbers in the tests come from these rows. Open makes the event active, Give sets
 * the tickets and Win finishes the current planet without a purchase. Most tests begin with Open
 * and then send commands, or drive the planet's model directly.
 */
namespace Grellix.Domain.Tests;

public sealed class MinigameTests : IDisposable
{
    const string Currencies = """
        ---
        key: "Event_MinigameTicket"
        category: "Feature"
        is_event: true
        ---
        key: "Event_MinigameReviveToken"
        category: "Feature"
        is_event: true
        """;

    const string Events = """
        ---
        key: "Sky"
        type: "GalaxySkirmora"
        enabled_expression: "1"
        min_player_level_expression: "0"
        hours: 44
        announce_hours: 0
        active_property: "Sky_active"
        """;

    /// <summary>
    /// The place in the list is a planet's index: "pebble" is 0 and free, "drum" is 1 and costs 3
    /// tickets. There are two milestones, counted from 1.
    /// </summary>
    const string Skies = """
        ---
        key: "sky"
        timed_event: "Sky"
        planets: [{ planet: "pebble", cost_currency: "Event_MinigameTicket", cost: 0 }, { planet: "drum", cost_currency: "Event_MinigameTicket", cost: 3 }]
        reward_settings: ["first"]
        milestone_rewards: [{ type: "currency", currency: "HardCurrency", amount: 3 }, { type: "currency", currency: "HardCurrency", amount: 4 }]
        """;

    /// <summary>
    /// Conditions and drops belong together by position, so the "0" in the middle takes out the
    /// drop of 2 Money.
    /// </summary>
    const string Rewards = """
        ---
        key: "first"
        enabled_expression: ["1", "0", "1"]
        drops: [{ type: "currency", currency: "Money", amount: 1 }, { type: "currency", currency: "Money", amount: 2 }, { type: "currency", currency: "Money", amount: 3 }]
        """;

    /// <summary>
    /// The lists go by wave: "pebble" has two waves, and its second adds the zone "cave" and the
    /// mini boss "lair". The text "null" stands for a wave without one. "drum" has a single wave, a
    /// boss, and drops of its own that pay when no reward settings apply.
    /// </summary>
    const string PlanetRows = """
        ---
        key: "pebble"
        durations_in_sec: [30, 40]
        time_delay_between_waves: [3, 5]
        spawners: [{ type: "spawner", id: 0, zones: ["meadow"] }, { type: "spawner", id: 1, zones: ["meadow", "cave"] }]
        mini_bosses: ["null", "lair"]
        upgrade_time: [1, 2]
        ---
        key: "drum"
        durations_in_sec: [30]
        time_delay_between_waves: [3]
        has_boss_fight: true
        final_boss_key: "hopper"
        spawners: [{ type: "spawner", id: 0, zones: ["meadow"] }]
        mini_bosses: ["null"]
        upgrade_time: [1]
        drops: [{ type: "currency", currency: "Money", amount: 9 }]
        """;

    readonly PlayedGame game = new("meadow", ("currencies", Currencies), ("timed_events", Events), ("minigame_event_settings", Skies), ("minigame_reward_settings", Rewards), ("minigame", PlanetRows));

    MinigamesModel Planets => game.Get<MinigamesModel>();
    MinigameEventModel Sky => game.Get<MinigameEventsModel>().Get("sky");

    public void Dispose() => game.Dispose();

    [Fact]
    public void Only_the_next_planet_of_an_open_sky_is_flown_to_and_only_once_it_is_paid()
    {
        Assert.False(Buy(0)); // no sky is open
        Open();
        // The second planet stays closed until the first is finished.
        Assert.False(Buy(1));
        Assert.True(Buy(0));
        Win();

        Assert.False(Buy(0));
        Give(2);
        using var log = new LogCapture();
        Assert.False(Buy(1));
        // A refused purchase must take nothing: the 2 tickets are still there, though 3 were
        // asked.
        Assert.Equal(2, Tickets);
        Give(3);
        Assert.True(Buy(1));
        Assert.Equal(0, Tickets);
        Win();
        Assert.True(Sky.GalaxyConquered);
        // Index 2 is past the last planet. This has to be a plain refusal, not an exception.
        Assert.False(Buy(2));

        bool Buy(int planet) => game.Execute(new BuyMinigameEntranceCommand(Sky, planet), false);
    }

    [Fact]
    public void A_milestone_is_paid_once_and_a_new_run_of_the_sky_begins_anew()
    {
        Open();
        Win();
        Win();
        game.Execute(new MinigameSetMilestoneCommand(Sky, 2));
        // Going back below the last claimed milestone throws, while a number beyond the list is
        // ignored, so the last one claimed stays 2.
        Assert.Throws<InvalidOperationException>(() => game.Execute(new MinigameSetMilestoneCommand(Sky, 1)));
        game.Execute(new MinigameSetMilestoneCommand(Sky, 3)); // there is none
        Assert.Equal(2, Sky.LastMilestoneClaimed);

        Give(5);
        game.Execute(new HandleMinigameStateCommand(0, MinigameState.Start));
        game.Execute(new ForgetEventPlanetsCommand("Sky"));
        game.Execute(new ClearEventPlanetsCommand("Sky"));
        // Planets, milestones and the count of runs go back to 0, but the 5 tickets belong to the
        // player and are kept.
        Assert.Equal((0, 0, 0, 5), (Sky.PlanetsFinished, Sky.LastMilestoneClaimed, Planets.CurrentModel!.RanCount, Tickets));
    }

    [Fact]
    public void Each_wave_has_its_rings_and_the_last_one_ends()
    {
        Open();
        var planet = Planets.CurrentModel!;
        Assert.Equal(["meadow"], planet.GetSpawnerKeys());
        game.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        Assert.Equal(["meadow", "cave", "lair"], planet.GetSpawnerKeys());
        // One of the two waves is behind, which makes 50 percent.
        Assert.Equal(50, planet.CurrentPercentage);
        Assert.False(planet.AreWavesOver);
        for (var i = 0; i < 3; i++) game.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        Assert.True(planet.AreWavesOver);
        // Four steps were made in all, but the saved index stops at 2, the number of waves.
        // WaveIndex stays at 1, the last wave, so that the lists by wave can still be read.
        Assert.Equal((1, 2), (planet.WaveIndex, planet.Data.WaveIndex.Value));
    }

    [Fact]
    public void A_level_grows_only_while_catch_follows_catch()
    {
        Open();
        var (planet, levels) = (Planets.CurrentModel!, 0);
        planet.OnLevelChange += () => levels++;
        Pass(2, false);
        Assert.Equal(0, planet.LevelProgress); // nothing was caught yet

        // The first level takes 1 second, so each quarter of a second adds 0.25.
        planet.UpdateLevelProgress(0.25f, unitCatchEvent: true);
        Pass(1, false);
        // Of the full second only the first half counts: 0.25 from the catch and two steps more
        // make 0.75.
        Assert.Equal(0.75f, planet.LevelProgress); // half a second after the catch it stands still
        planet.UpdateLevelProgress(0.25f, unitCatchEvent: true);
        Assert.Equal((1, 1, 0f), (levels, planet.LevelIndex, planet.LevelProgress));
        Pass(1, false);
        // A new level doesn't live on the catch that ended the last one. It waits for the next.
        Assert.Equal(0, planet.LevelProgress);

        Pass(3, true);
        // The second level takes 2 of these 3 seconds. No upgrade is left after it, so the
        // progress fills up and stays at 1 without another level.
        Assert.Equal((2, 2, false, 1f), (levels, planet.LevelIndex, planet.UpgradesAvailable, planet.LevelProgress));

        void Pass(float seconds, bool catches)
        {
            // 0.25 is exact in binary, so the loop makes just four steps a second and the progress
            // can be compared without a tolerance.
            for (var left = seconds; left > 0; left -= 0.25f) planet.UpdateLevelProgress(0.25f, catches);
        }
    }

    /// <summary>Nobody wants to choose in the middle of a fight. Before the giant nobody grows any more, but what is done isn't lost.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void A_level_that_is_done_in_a_wave_comes_in_the_rest_after_it(int index)
    {
        Open();
        var (planet, levels) = (Planets.Values[index], 0);
        planet.OnLevelChange += () => levels++;
        (planet.CurrentWaveTime, planet.LevelProgress) = (10, index); // the second one has only the giant's wave
        // Four steps are the whole second that the first level of "pebble" takes. "drum" begins
        // with its progress already full.
        for (var i = 0; i < 4; i++) planet.UpdateLevelProgress(0.25f, unitCatchEvent: true);
        // The wave time is still running, so the full level is held back and not announced.
        Assert.Equal((0, 1f), (levels, planet.LevelProgress));
        planet.ResetTimers();
        // With the timers reset the wave is over, and the waiting level comes at the next update
        // even though nothing is caught.
        planet.UpdateLevelProgress(0.25f, unitCatchEvent: false);
        Assert.Equal((1, 0f), (levels, planet.LevelProgress));
    }

    [Fact]
    public void Rewards_hold_their_conditions_and_else_the_planet_pays()
    {
        Assert.Equal([1, 3], Amounts(0));
        // The sky has reward settings only for its first planet, so the second pays the 9 Money
        // from its own row.
        Assert.Equal([9], Amounts(1));

        int[] Amounts(int planet) => [.. Sky.GetRewards(planet, Planets.Values[planet]).Select(static drop => ((CurrencyDropDef)drop).amount!.Value.RoundToIntUnsafe())];
    }

    /// <summary>It can be tried again at once, but nobody brings Tickets from there without winning.</summary>
    [Fact]
    public void A_fall_pays_for_each_wave_that_was_held_also_on_a_free_flight()
    {
        Open();
        var planet = Planets.Values[0];
        // No flight was bought here, so the planet has to be told which sky it belongs to before
        // its consolation is asked for.
        planet.SetMinigameEventModel(Sky);
        // No wave was held yet, so a fall right at the start pays nothing.
        Assert.Empty(planet.Consolation);
        game.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        Assert.Equal(["Money 1"], planet.Consolation.Select(static gift => $"{gift.key} {gift.amount.RoundToIntUnsafe()}")); // half of 3, and of 1
    }

    [Fact]
    public void A_sky_closes_at_midnight_once_it_is_won_also_in_games_of_earlier_versions()
    {
        Open();
        var (run, time) = (game.Get<TimedEventsModel>().Get("Sky"), game.Get<ITimeService>());
        Begin();
        Win();
        // With one of two planets won the run keeps its full length. Only the second win moves its
        // end to midnight.
        Assert.Equal(run.Length, run.FinishDate - run.Data.LastStartedDate.Value);
        Win();
        Assert.Equal(time.Tomorrow, run.FinishDate);

        Begin();
        // The last login is put a day back while the run starts now, as in a saved game whose sky
        // was won before. The command has to end that run at once.
        game.Write(data => data.LastLoginDate.Value = time.Now.Add(-TimeSpan.FromDays(1)));
        game.Execute(default(EndWonSkiesCommand));
        Assert.True(run.IsFinished);

        // Both dates are set to the same moment, since Open only makes the event active and the
        // end of the run is reckoned from its start.
        void Begin() => game.Write(_ => run.Data.StartDate.Value = run.Data.LastStartedDate.Value = time.Now);
    }

    int Tickets => game.Data.Currencies.Get("Event_MinigameTicket").Amount.Value.Value.RoundToIntUnsafe();

    /// <summary>
    /// Sets the balance and doesn't add to it: Give(3) after Give(2) leaves 3.
    /// </summary>
    void Give(int tickets) => game.Write(data => data.Currencies.Get("Event_MinigameTicket").Amount.Value = tickets);

    void Win() => game.Execute(new MinigameEventFinishPlanetCommand());

    /// <summary>
    /// Makes the event active directly in the data, creating its entry if there is none, so a test
    /// needn't meet the conditions of the schedule.
    /// </summary>
    void Open() => game.Write(data => data.TimedEvents.Lookup.GetOrCreate("Sky", out _).IsActive.Value = true);
}
