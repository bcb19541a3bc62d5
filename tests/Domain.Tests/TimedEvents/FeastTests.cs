/*
 * Plays events from StartEventCommand to FinishEventCommand and checks what the track, the
 * leaderboard, the calendar, the formulas and the reminders say on the way. Amounts are set
 * directly with Set, and the clock is moved by hand, so a test can stand at any point of a run.
 * Tests that need other rules change a table with game.Replace and call game.Restart before they
 * go on. OpenRewards empties the queue of drops, so that a later check sees just what came after
 * it.
 */
namespace Grellix.Domain.Tests;

/// <summary>The rules of events with the small table of tests/content/feast: their runs, tracks, leaderboards and dates.</summary>
public sealed class FeastTests : IDisposable
{
    /// <summary>
    /// Fields are set up in this order, so the log already listens while the game is built. Dispose
    /// goes the other way round and keeps it open until the game is gone.
    /// </summary>
    readonly LogCapture log = new();
    readonly PlayedGame game = new("feast");

    /// <summary>
    /// Looked up at each use and not kept, because after game.Restart a model taken earlier would
    /// belong to the game before it.
    /// </summary>
    TimedEventModel Lantern => game.Get<TimedEventsModel>().Get("Lantern");

    TimedEventProgressionModel Track => game.Get<TimedEventProgressionsModel>().Get("Lantern");

    TimedEventLeaderboardModel Board => game.Get<TimedEventLeaderboardsModel>().Get("Lantern");

    public void Dispose()
    {
        game.Dispose();
        log.Dispose();
    }

    [Fact]
    public void A_run_begins_with_nothing_and_gives_at_its_end_what_was_reached()
    {
        Begin();
        // 60 Lights reach two rewards. As long as they are unclaimed, NextReward is the first of
        // them and its progress is full; once they are collected it is the third that counts, at
        // 0.6.
        Set("Light", 60);
        Assert.Equal((2, true, "Lantern_1", 1f), (Track.CurrentStage, Track.HasRewardsToCollect, Track.NextReward!.key, Track.Progress01ToNextReward));
        game.Execute(new CollectAllEventProgressRewardsCommand("Lantern"));
        Assert.Equal((2, "Lantern_3", 0.6f, false), (Track.ClaimedRewardsCount, Track.LastUnclaimedKey, Track.Progress01ToNextReward, Track.AllCollected));
        Assert.Equal([("Money", 100), ("HardCurrency", 5)], OpenRewards());
        // Collecting again finds nothing unclaimed, so no drop is queued a second time.
        game.Execute(new CollectAllEventProgressRewardsCommand("Lantern"));
        Assert.Empty(OpenRewards());

        Set("Light", 100);
        Set("Wax", 8);
        game.Execute(new UpgradeCommand("Tent_Lights", "tent", false));
        // Some Wax is left over on purpose after the upgrade, and the hero carries a lampling. The
        // end of the event has to clear both, the purse and his load.
        Set("Wax", 9);
        var player = game.Get<HeroesModel>().LocationPlayer;
        game.Execute(new PutCargoToHeroCommand(player.Guid, "lampling", default, null));
        game.Execute(new FinishEventCommand("Lantern"));

        // Nobody has collected the reward that raises Spirit; the end itself has paid it. The
        // count of claimed rewards is back at 0 for the next run.
        Assert.Equal((1, 0, true), (Level("Spirit"), Track.ClaimedRewardsCount, Lantern.Data.WasFinishedOnce.Value));
        Assert.Equal(["Money"], player.CurrentCurrencies.Keys);
        Assert.Equal((100, 0), (Amount("Light"), Amount("Wax"))); // the Lights are the rating until the letter is sent
        Assert.False(Lantern.CanBeStarted);

        Begin();
        // The next run clears the Lights and the tent's upgrade, which belong to the event, while
        // the Spirit won in the last run stays.
        Assert.Equal((0, 0, 1), (Amount("Light"), Level("Tent_Lights"), Level("Spirit")));
    }

    [Fact]
    public void A_track_pays_what_it_has_shown_although_the_player_earns_less_by_then()
    {
        game.Replace("timed_event_rewards", "currency: \"Money\", amount: 100", "currency: \"Money\", gps_coefficient: 2");
        game.Restart();
        // The reward is twice the income: 50 promises 100, and the later promise at 30 would be 60
        // but doesn't lower it. The second Collect calls Begin without a finish in between; that
        // alone must drop the old promise, or it would pay 100 again.
        Assert.Equal([("Money", 100)], Collect(50, 30));
        Assert.Equal([("Money", 60)], Collect(30)); // the next run promises anew

        List<(string, int)> Collect(params int[] incomes)
        {
            Begin();
            Set("Light", 10);
            foreach (var income in incomes)
            {
                game.Write(data => data.Currencies.Get("Money").Gps.Value = (BigDouble)income);
                game.Execute(new PromiseEventRewardsCommand("Lantern"));
            }

            game.Execute(new CollectAllEventProgressRewardsCommand("Lantern"));
            return OpenRewards();
        }
    }

    /// <summary>The page names the last of each row, and beside the player whoever is next.</summary>
    [Fact]
    public void Nobody_stands_at_two_places_of_the_page()
    {
        Begin();
        // Takes the last place of each row and the one before it. A row that ends at 1 would give
        // 0 and 1, and the 0 is dropped as no place. The rows have to ascend, since ends[^1] is
        // used as the last place of the page.
        var ends = Board.Positions.SelectMany(static row => new[] { row.to.RoundToIntUnsafe() - 1, row.to.RoundToIntUnsafe() }).Where(static place => place > 0).Distinct().ToList();
        Assert.All(Enumerable.Range(1, ends[^1]), place => Assert.DoesNotContain(Board.GetRival(place), ends.Where(end => end != place).Select(Board.GetRival)));
    }

    // With a rate of 10 minutes: how long ago it began, what was gathered, which place that is.
    [Theory]
    [InlineData(100, 0, 101, "_"), InlineData(100, 1, 100, "100"), InlineData(100, 36, 23, "23"), InlineData(100, 100, 11, "11"), InlineData(100, 112, 10, "10")]
    [InlineData(100, 500, 3, "3"), InlineData(100, 798, 1, "1"), InlineData(9, 1, 1, "1"), InlineData(10000, 3000, 41, "41")]
    public void Who_gathers_more_stands_higher(int minutes, int rating, int place, string shown)
    {
        // The places fit the ratings of the test below. After 100 minutes the rival at 10 has 112,
        // and a player with exactly 112 stands at 10, so a tie goes to the player. With 500 he is
        // between the 584 of the second and the 434 of the third, and gets place 3. Without a
        // Light he stands at 101, shown as "_".
        Begin();
        Clock.UtcNow = Clock.UtcNow.AddMinutes(minutes);
        Set("Light", rating);
        PlayedGame.Wait(0);
        Assert.Equal((place, shown), (Board.PlayerRatingPosition, Board.PlayerPositionFormatted));
    }

    [Fact]
    public void Rivals_gather_by_the_formula_of_their_board()
    {
        Begin();
        Clock.UtcNow = Clock.UtcNow.AddMinutes(100);
        PlayedGame.Wait(0);
        Assert.Equal([798, 584, 434, 263, 112, 27, 20, 20], new[] { 1, 2, 3, 5, 10, 50, 98, 100 }.Select(Board.GetPositionRating));
        // The rows include both of their ends: 2 and 10 are still "good", while 11 begins the
        // others.
        Assert.Equal(["Lantern_first", "Lantern_good", "Lantern_good", "Lantern_others", "Lantern_others"], new[] { 1, 2, 10, 11, 5000 }.Select(place => Board.GetPosition(place)!.key));

        // No new Begin follows the restart: the run goes on, and just the formula of the ratings
        // is another one.
        game.Replace("timed_event_leaderboards", "positions_group", "rating_type: \"Halloween\"\npositions_group");
        game.Restart();
        Assert.Equal((8667, 275203), (MathF.Round(Board.GetPositionRating(50)), MathF.Round(Board.GetPositionRating(10))));
    }

    /// <summary>Of whoever has gathered half as much again, whatever he had, at least four are behind him.</summary>
    [Fact]
    public void In_a_race_somebody_is_always_within_reach()
    {
        BeginRace();
        Clock.UtcNow = Clock.UtcNow.AddHours(30);
        // The amounts run 500, 750, 1125 and so on, the last one below 100000. The start of 101 is
        // the place of whoever has nothing, so the first 500 must already lead to 97 or better.
        for (var (lights, before) = (500, 101); lights < 100000; lights += lights / 2)
        {
            Set("Light", lights);
            Assert.True(Board.CalculatePlayerPosition() <= before - 4, $"{lights} Lights: place {Board.CalculatePlayerPosition()} after {before}");
            before = Board.CalculatePlayerPosition();
        }
    }

    /// <summary>Also of whoever comes late.</summary>
    [Theory, InlineData(0), InlineData(21), InlineData(50)]
    public void In_a_race_the_first_load_passes_somebody_and_the_next_one_is_near(int hours)
    {
        BeginRace();
        Set("Light", 40);
        Clock.UtcNow = Clock.UtcNow.AddHours(hours);
        PlayedGame.Wait(0);
        var place = Board.CalculatePlayerPosition();
        // Two conditions in one: 40 Lights have to lift him above the last place of the page, and
        // the rival just ahead may have at most 25 more. A rival with 65 passes, one with 66
        // fails.
        Assert.True(place < Board.Positions[^1].to.RoundToIntUnsafe() && Board.GetPositionRating(place - 1) - 40 <= 25, $"Place {place}, {Board.GetPositionRating(place - 1) - 40} more to the next one");
    }

    /// <summary>Nor does he lead as soon as he has caught something.</summary>
    [Theory, InlineData(0), InlineData(1), InlineData(24), InlineData(58)]
    public void In_a_race_hardly_anybody_passes_whoever_reads_for_an_hour(int hours)
    {
        BeginRace();
        Set("Light", 300);
        Clock.UtcNow = Clock.UtcNow.AddHours(hours);
        PlayedGame.Wait(0);
        var before = Board.CalculatePlayerPosition();
        Clock.UtcNow = Clock.UtcNow.AddHours(1);
        PlayedGame.Wait(0);
        // The player gathers nothing during this hour, so he can't rise, and he may lose two
        // places at most. The latest row ends at hour 59, still inside the 60 hours of a run.
        Assert.InRange(Board.CalculatePlayerPosition(), before, before + 2);
        // Checked for the place before the hour: 300 Lights must neither lead nor leave him at the
        // very end.
        Assert.InRange(before, 40, 99);
    }

    // Universal time, as the calendar's: Fridays at noon, every second week.
    [Theory]
    [InlineData("2024-02-02 13:00", "2024-02-16 12:00")]
    [InlineData("2024-01-30 13:00", "2024-02-16 12:00")] // the first run was three days before a date, which is too soon
    [InlineData("2024-01-20 13:00", "2024-02-02 12:00")]
    public void The_next_date_lies_half_a_period_after_the_last_begin(string begin, string next)
    {
        // A period is 14 days, so a date has to lie at least 7 days after the begin. From January
        // 30th at 13:00 to February 2nd at noon it is not quite 3 days, so the 16th is taken; from
        // January 20th it is almost 13 days, so the 2nd will do.
        game.Write(static data => data.ContextualEventsCompletedCount.Value = 1);
        Clock.UtcNow = Time(begin);
        Begin();
        Clock.UtcNow = Clock.UtcNow.AddHours(61);
        game.Execute(new FinishEventCommand("Lantern"));
        // The date is worked out by this command, after the run is finished; StartDate is read
        // only then.
        game.Execute(new TimedEventsFetchRemoteStatsDatesCommand());
        Assert.Equal(new GameTime(Time(next)), Lantern.StartDate);

        // When, in hours from that date: announced, may begin.
        foreach (var (hours, isAnnounced, mayBegin) in new[] { (-24.5, false, false), (-23.5, true, false), (0.5, true, true), (59.5, true, true), (60.5, false, false) })
        {
            Clock.UtcNow = Time(next).AddHours(hours);
            PlayedGame.Wait(0);
            // The event is announced from 24 hours before its date and may begin from the date
            // until 60 hours after it. The hours stand on both sides merely so that a failure
            // names its row.
            Assert.Equal((hours, isAnnounced, mayBegin), (hours, Lantern.CanBeAnnounced, Lantern.CanBeStarted));
        }

        // The clock is now 60.5 hours past the date, which has therefore been missed. Fetching
        // again moves on by one whole period.
        game.Execute(new TimedEventsFetchRemoteStatsDatesCommand());
        Assert.Equal(new GameTime(Time(next).AddDays(14)), Lantern.StartDate);
    }

    [Fact]
    public void Formulas_know_what_runs()
    {
        Assert.Equal([0, 0, 0, 0], Read("Sky_1_active", "any_Sky_active", "any_Summer_active", "ContextualEventsCompletedCount"));
        game.Execute(new StartEventCommand("Sky_2"));
        game.Execute(new StartEventCommand("Housewarming"));
        Clock.UtcNow = Clock.UtcNow.AddHours(25);
        PlayedGame.Wait(0);
        // 25 hours after the start it is the second day, so day1 is already back at 0. Sky_2
        // counts for any_Sky_active but not for Sky_1_active.
        Assert.Equal([0, 1, 1, 0, 1], Read("Sky_1_active", "any_Sky_active", "any_Housewarming_active", "Housewarming_day1", "Housewarming_day2"));
        game.Execute(new FinishEventCommand("Housewarming"));
        // The count rises with the finished Housewarming, although Sky_2 is still running.
        Assert.Equal([0, 1], Read("Housewarming_active", "ContextualEventsCompletedCount"));

        int[] Read(params string[] names) => [.. names.Select(name => new FormulaBigDouble(name).Calc(game.Get<AppSharedFormulaContext>()).RoundToIntUnsafe())];
    }

    [Fact]
    public void A_shower_takes_the_players_stages_or_doesnt_begin()
    {
        game.Execute(new StartEventCommand("Shower"));
        var shower = game.Get<TimedEventsModel>().Get("Shower");
        Assert.Equal("Shower_Early", shower.MultiprogressSegment);
        game.Execute(new FinishEventCommand("Shower"));

        game.Replace("multiprogress_event_segments", "condition: \"1\"", "condition: \"0\"");
        game.Restart();
        shower = game.Get<TimedEventsModel>().Get("Shower");
        // The whole state is compared as text, so a start that is refused halfway and leaves a
        // trace in the data would be noticed.
        var before = shower.Data.ToString();
        game.Execute(new StartEventCommand("Shower"));
        game.Execute(new StartEventCommand("Nothing"));
        Assert.Equal(before, shower.Data.ToString());
        // Only the last two messages are compared, because the log has been listening since before
        // the game was built.
        Assert.Equal(["No active segment found for event Shower, not starting it", "Event Nothing can't be found"], log.Messages.TakeLast(2));
    }

    [Fact]
    public void Who_leaves_is_reminded_of_the_last_hours_of_the_prize_and_of_the_next_feast()
    {
        game.Write(static data => data.ContextualEventsCompletedCount.Value = 1);
        Begin();
        // The reminder comes 2 hours before the end of the 60-hour run. The one for the prize
        // comes at the end itself, and only once the player has a rating.
        Assert.Equal([("Currency_Event_Ending_Soon", 58)], Leave());
        Set("Light", 5);
        Assert.Equal([("Currency_Event_Ending_Soon", 58), ("Leaderboard_Reward_Available", 60)], Leave());

        Clock.UtcNow = Clock.UtcNow.AddHours(61);
        PlayedGame.Wait(0);
        game.Execute(new FinishEventCommand("Lantern"));
        game.Execute(new SetStartDayEventCommand("Lantern", new GameTime(Clock.UtcNow.AddDays(8))));
        Assert.Empty(Leave()); // too far away
        game.Execute(new SetStartDayEventCommand("Lantern", new GameTime(Clock.UtcNow.AddDays(4))));
        // Both reminders count from now: the start is 4 days or 96 hours away, and its ending soon
        // follows 58 hours later, at 154.
        Assert.Equal([("Currency_Event_Ending_Soon", 154), ("Currency_Event_Start", 96)], Leave());

        List<(string Key, int Hours)> Leave()
        {
            var reminders = (TestNotifications)game.Get<IGameNotifications>();
            // What an earlier call has scheduled is cleared first, so the list shows this
            // departure alone. The times are compared with local time and rounded to hours, and
            // sorting by key makes the result independent of the order of scheduling.
            reminders.CancelAllNotifications();
            game.Execute(new ScheduleAllActiveNotificationsCommand());
            var now = Clock.UtcNow.ToLocalTime();
            return [.. reminders.Scheduled.Where(static one => !one.Key.StartsWith("Return", StringComparison.Ordinal)).Select(one => (one.Key, (int)Math.Round((one.Value - now).TotalHours))).OrderBy(static one => one.Key)];
        }
    }

    /// <summary>
    /// Text that can't be read stops the case here instead of letting it go on with a default date.
    /// </summary>
    static DateTime Time(string text) => GameTime.TryParse(text, out var time) ? time.ToDateTime() : throw new FormatException(text);

    void Begin() => game.Execute(new StartEventCommand("Lantern"));

    /// <summary>
    /// The rating type has to be in place before the run begins, so the table is changed and the
    /// game restarted first.
    /// </summary>
    void BeginRace()
    {
        game.Replace("timed_event_leaderboards", "positions_group", "rating_type: \"Race\"\npositions_group");
        game.Restart();
        Begin();
    }

    void Set(string currency, int amount) => game.Write(data => data.Currencies.Get(currency).Amount.Value = amount);

    int Amount(string currency) => ((BigDouble)game.Data.Currencies.Get(currency).Amount.Value).RoundToIntUnsafe();

    int Level(string upgrade) => game.Data.Upgrades.Get(upgrade).Lvl.Value;

    /// <summary>
    /// Lists the contents of each queued drop in the order of the queue, then opens it. The reading
    /// comes first because opening takes the drop out of the queue; without that command the loop
    /// would not end. One drop can hold several rewards, hence GetAllDrops.
    /// </summary>
    List<(string, int)> OpenRewards()
    {
        var rewards = new List<(string, int)>();
        while (!game.Data.Drops.IsEmpty)
        {
            foreach (var drop in DropUtils.GetAllDrops(game.Data.Drops.First.Drop)) rewards.Add((drop.ItemKey!, drop.BigDoubleAmount.RoundToIntUnsafe()));
            game.Execute(new OpenDropCommand(game.Data.Drops.First.Guid));
        }

        return rewards;
    }
}
