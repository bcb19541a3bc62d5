/*
 * Moves the static Clock.UtcNow by hand through days and weeks and checks which timed events run,
 * begin and end. Each test works inside OwnThread.Run with an EventGame, a played place whose
 * events system has been woken. Usually it sets the clock, writes what the player owns, calls Turn
 * so that the system looks at both, and then reads Running or the event models. Turn gives its
 * frame a length of zero, so no time passes but what a test adds to the clock.
 */
namespace Grellix.Game.Tests;

/// <summary>When events begin and end, by the small table of tests/content/feast.</summary>
public class TimedEventsTests
{
    /// <summary>
    /// Day 0 is a Monday at 18:00 UTC, so day % 7 gives the weekday: 4 is Friday and 6 is Sunday.
    /// </summary>
    static readonly DateTime monday = new(2024, 3, 4, 18, 0, 0, DateTimeKind.Utc);

    [Fact]
    public void Ten_weeks_of_visits_bring_a_feast_each_weekend_and_nearly_always_a_sky() => OwnThread.Run(static () =>
    {
        using var game = new EventGame();
        Clock.UtcNow = monday;
        game.Set("Money", 1000);
        var (begins, visits, skies) = (new List<(int Day, string Key)>(), 0, 0);
        for (var day = 0; day < 70; day++)
        {
            if (day % 10 == 9) continue; // he misses one day in ten
            Clock.UtcNow = monday.AddDays(day);
            // Taken before the first turn, so that what begins at once counts too. The difference
            // below knows keys alone: an event that ends and begins again during one visit isn't
            // counted as a begin.
            var before = game.Running;
            game.Turn();
            foreach (var shower in game.Events.Values.Where(static one => one is { IsActive: true, Type: TimedEventType.Multiprogress, Expired: true }).ToList())
                game.App.Execute(new FinishEventCommand(shower.Key)); // he completes it on its page
            for (var second = 1; second <= 60; second++)
            {
                Clock.UtcNow = monday.AddDays(day).AddSeconds(second);
                game.Turn();
            }

            begins.AddRange(game.Running.Except(before).Select(key => (day, key)));
            visits++;
            if (game.Running.Any(static key => key.StartsWith("Sky", StringComparison.Ordinal))) skies++;
            if (game.Running.Contains("Lantern")) game.Set("Light", 5);
        }

        Assert.Equal([(0, "Housewarming")], begins.FindAll(static one => one.Key == "Housewarming"));
        var feasts = begins.FindAll(static one => one.Key is "Lantern" or "Shower");
        // Week 2 covers days 18 to 20 and week 9 days 67 to 69, Friday to Sunday. One feast of
        // either kind must begin in each of them, not one of each.
        for (var week = 2; week < 10; week++) Assert.Single(feasts, one => one.Day >= week * 7 + 4 && one.Day < week * 7 + 7);
        foreach (var key in new[] { "Lantern", "Shower" })
            Assert.All(feasts.FindAll(one => one.Key == key) is var runs ? runs.Zip(runs.Skip(1)) : [], static pair => Assert.InRange(pair.Second.Day - pair.First.Day, 8, 21));
        // Days 9, 19 and so on to 69 are missed, which leaves 63 visits. 0.94 of them is 59.2, so
        // at least 60 must end with a sky running.
        Assert.InRange(skies / (double)visits, 0.94, 1);
        Assert.InRange(begins.Count(static one => one.Key == "Sky_2"), 14, 18); // the first row of the table goes before the one that stands in for it
    });

    // The clock moves by so many hours while a feast runs, and comes home after a while.
    [Theory]
    [InlineData(-2 / 3600d), InlineData(-1), InlineData(-30 * 24), InlineData(24), InlineData(365 * 24)]
    public void A_clock_that_was_wrong_neither_prolongs_a_feast_nor_keeps_the_next_one_away(double hours) => OwnThread.Run(() =>
    {
        using var game = new EventGame();
        Clock.UtcNow = monday;
        game.Set("Money", 10);
        game.App.Write(static data => data.ContextualEventsCompletedCount.Value = 1);
        game.App.Execute(new StartEventCommand("Lantern"));
        game.Turn();

        // The clock jumps, runs for an hour while it is wrong and jumps back by the same amount,
        // so only that hour has really passed. With the sixty that follow, 61 hours have gone by
        // since the begin and the feast must be over. The smallest jump, -2 / 3600, is two
        // seconds.
        Clock.UtcNow = Clock.UtcNow.AddHours(hours);
        PassHours(1);
        Clock.UtcNow = Clock.UtcNow.AddHours(-hours);
        game.Turn();
        PassHours(60);
        Assert.DoesNotContain("Lantern", game.Running);
        for (var left = 21 * 24; !game.Running.Contains("Lantern"); left--)
        {
            Assert.True(left > 0, "No feast within three weeks");
            PassHours(1);
        }

        void PassHours(int count)
        {
            for (var i = 0; i < count; i++)
            {
                Clock.UtcNow = Clock.UtcNow.AddHours(1);
                game.Turn();
            }
        }
    });

    // So many hours after the begin of the second feast: while it is announced, in its first second, in the middle, in its last second, before the letter.
    [Theory]
    [InlineData(-2), InlineData(0.0003), InlineData(30), InlineData(59.9997), InlineData(60.01)]
    public void A_game_that_is_killed_goes_on_where_it_was(double hours) => OwnThread.Run(() =>
    {
        // The Friday noon from which the given hours count: 0.0003 hours are about one second, and
        // 59.9997 are about one second short of sixty.
        var noon = new DateTime(2024, 3, 15, 12, 0, 0, DateTimeKind.Utc);
        byte[] save;
        using (var game = new EventGame())
        {
            Clock.UtcNow = monday;
            game.App.Write(static data => data.ContextualEventsCompletedCount.Value = 1);
            game.Turn();
            Assert.Contains("Lantern", game.Running);
            Pass(game, noon.AddHours(hours));
            // Besides the clock, which stays where it is, these bytes are all that passes from the
            // first game to the second.
            save = game.Save();
        }

        using (var game = new EventGame(save))
        {
            Pass(game, noon.AddHours(62));
            var feast = game.Events.Get("Lantern");
            // One finished date belongs to the feast that began on Monday, the other to this one.
            // Noon plus 62 hours is later than each of the moments of the kill, so all rows must
            // come to the same result.
            Assert.Equal((false, 2, 1), (feast.IsActive, feast.Data.FinishedDates.Count, game.App.Data.Drops.Dict.Count()));
            Assert.True(game.App.Get<TimedEventLeaderboardsModel>().Get("Lantern").RewardCanBeCollected);
            Assert.Equal(2, DropUtils.GetAllDrops(game.App.Data.Drops.First.Drop).Count);
        }

        static void Pass(EventGame game, DateTime until)
        {
            while (Clock.UtcNow < until)
            {
                Clock.UtcNow = Clock.UtcNow.AddHours(1) < until ? Clock.UtcNow.AddHours(1) : until;
                game.Turn();
                if (game.Running.Contains("Lantern") && Clock.UtcNow > monday.AddDays(8)) game.Set("Light", 60);
            }
        }
    });

    /// <summary>
    /// The date lies 3.75 days after monday. The shower runs on day 0 without it, is finished, and
    /// rests at 0.5. At 3.9 the date brings it back; finished again, it must stay away on days 4
    /// and 5 although the date is still provided.
    /// </summary>
    [Fact]
    public void A_remote_date_brings_one_run_though_the_player_completes_it_early() => OwnThread.Run(static () =>
    {
        using var game = new EventGame(null, new DummyEventsModule.EventData("TIMED_EVENT_Shower", "2024-03-08 12:00"));
        var shower = game.Events.Get("Shower");
        Clock.UtcNow = monday;
        game.Set("Light", 5);
        foreach (var (day, runs) in new[] { (0, true), (0.5, false), (3.9, true), (4, false), (5, false) })
        {
            Clock.UtcNow = monday.AddDays(day);
            game.Turn();
            Assert.Equal((day, runs), (day, shower.IsActive));
            if (runs) game.System.Finish(shower);
        }
    });

    [Fact]
    public void A_sky_ends_only_at_home_and_a_shower_only_on_its_page() => OwnThread.Run(static () =>
    {
        using var game = new EventGame();
        Clock.UtcNow = monday;
        game.Turn();
        game.App.Execute(new StartEventCommand("Shower"));
        game.App.Execute(new TeleportToOtherPlanetCommand("any"));
        // After 61 hours away both still run, and the shower asks to be shown. Once he is home the
        // sky asks as well, but the shower goes on running, as nobody has finished it on its page.
        Clock.UtcNow = monday.AddHours(61);
        game.Turn();
        Assert.Equal(["Shower", "Sky_1"], game.Running);
        Assert.True(game.Events.Get("Shower").ShouldPopUp);

        game.App.Execute(new TeleportToOtherPlanetCommand(TeleportToOtherPlanetCommand.Home));
        game.Turn();
        Assert.True(game.Events.Get("Sky_1").ShouldPopUp);
        Assert.Contains("Shower", game.Running);
    });

    [Fact]
    public void Looking_after_all_events_allocates_nothing_and_saves_nothing() => OwnThread.Run(static () =>
    {
        using var game = new EventGame();
        Clock.UtcNow = monday;
        game.Set("Money", 10);
        game.Turn();
        game.Turn();
        var saves = game.App.Saves;
        // Update is called without Frame.Turn, so that the frame's own work isn't measured. The
        // two turns before have let events begin and save.
        var bytes = Allocated.By(() =>
        {
            for (var i = 0; i < 1000; i++) game.System.Update(0);
        });
        Assert.Equal((0, 0), (bytes, game.App.Saves - saves));
    });

    [Fact]
    public void Skies_come_in_the_order_and_at_the_time_that_was_foreseen() => OwnThread.Run(static () =>
    {
        using var game = new EventGame();
        Clock.UtcNow = monday;
        game.Set("Money", 1000);
        game.Turn();
        var foreseen = game.App.Get<EventsCalendar>().ForeseeSkies(game.Events).Take(8).Select(static one => $"{one.Sky.Key} {one.Begin.ToDateTime():dd HH}:00").ToList();
        var begins = new List<string>();
        // Nine begins are gathered for eight foreseen ones, because the first is the sky that runs
        // already and is skipped in the comparison.
        for (var hour = 1; begins.Count < 9; hour++)
        {
            Clock.UtcNow = monday.AddHours(hour).AddSeconds(hour); // each time a little after what has ended
            game.Turn();
            game.Turn();
            var sky = game.Events.Values.Find(static one => one is { IsActive: true, Type: TimedEventType.GalaxySkirmora });
            if (sky is not null && $"{sky.Key} {sky.StartDate.ToDateTime():dd HH}:00" is var begin && begins.LastOrDefault() != begin) begins.Add(begin);
        }

        Assert.Equal(foreseen, begins.Skip(1));
    });

    [Fact]
    public void When_a_sky_ends_the_first_of_the_table_that_may_begin_does() => OwnThread.Run(static () =>
    {
        using var game = new EventGame();
        Clock.UtcNow = monday;
        game.Set("Money", 1000);
        game.Turn();
        Assert.Equal(["Housewarming", "Sky_2"], game.Running);
        game.Set("Money", 5000);
        Clock.UtcNow = monday.AddHours(45);
        game.Turn();
        Assert.Contains("Sky_3", game.Running);
    });

    /// <summary>A game in which only the events live on.</summary>
    sealed class EventGame : IDisposable
    {
        readonly PlayedPlace place;

        /// <summary>
        /// System is the property below and not the namespace, so Wake reaches the events system.
        /// The remote dates are provided through setUp, before that.
        /// </summary>
        public EventGame(byte[]? savedGame = null, params DummyEventsModule.EventData[] remoteDates)
        {
            place = new PlayedPlace("feast", setUp: app => app.Provide<IEventsProvider>(new DummyEventsProvider(remoteDates)), savedGame: savedGame);
            System.Wake();
        }

        public TestApp<GameData> App => place.App;

        public TimedEventsSystem System => place.System<TimedEventsSystem>();

        public TimedEventsModel Events => App.Get<TimedEventsModel>();

        public List<string> Running => [.. Events.Values.Where(static one => one.IsActive).Select(static one => one.Key)];

        /// <summary>
        /// The second update sees what the first has changed, so an event that follows on another
        /// needn't wait for the next turn.
        /// </summary>
        public void Turn()
        {
            Frame.Turn(0);
            System.Update(0);
            System.Update(0);
        }

        /// <summary>
        /// Replaces both the amount and the total collected: setting Light to 5 twice leaves 5, not
        /// 10.
        /// </summary>
        public void Set(string currency, int amount) => App.Write(data => (data.Currencies.Get(currency).Amount.Value, data.Currencies.Get(currency).TotalCollected.Value) = (amount, amount));

        public byte[] Save() => place.Save();

        public void Dispose() => place.Dispose();
    }
}
