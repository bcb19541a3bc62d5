/*
 * Lets a simulated player take part in the lantern feast for an hour on each of three days, and
 * checks his place on the board, his rewards and the levels of the tent. The clock is moved by
 * hand to the start of each day, and the hour is then played in twelve stretches of 300 seconds,
 * after each of which his place is compared with the one before.
 */
namespace Grellix.Game.Tests;

public class FeastPaceTests
{
    /// <summary>The simulated player looks once a second, as a good one does, but never misses a full ring. Whoever changes the rings, the tent or the rivals looks here.</summary>
    [Fact, Trait("Pace", "hours")]
    public void An_hour_a_day_ends_among_the_best_thirty_with_nearly_all_rewards() => WholeGame.Play([static game =>
    {
        var (feast, board) = (game.Get<TimedEventsModel>().Get("Event_Lantern"), game.Get<TimedEventLeaderboardsModel>().Get("lantern_board"));
        var track = game.Get<TimedEventProgressionsModel>().Get("lanterns");
        var tent = game.Get<UpgradesModel>().GetUpgradesByConstruction(feast.Construction!);
        TestInterface.Turn(10);
        World.Default.Execute(new StartEventCommand(feast.Key));
        World.Default.Execute(new EventFinishShowIntroCommand(feast));
        var begin = Clock.UtcNow;
        foreach (var day in new[] { 0, 1, 2 })
        {
            Clock.UtcNow = begin.AddHours(day * 24);
            TestInterface.Turn(2);
            var (player, before) = (new SimulatedPlayer(game) { SecondsPerLook = 1, VisitsFeasts = true, Obeys = true, Rests = true, Stretch = [.. Stretch.All.SelectMany(static stretch => stretch.Buildings), "hero_skins", "boat"] }, board.PlayerRatingPosition);
            for (var (minutes, place) = (0, before); minutes < 60; minutes += 5)
            {
                player.Play(300);
                // A greater number is a worse place: from 20 he may slip to 21 within five
                // minutes, but not to 22.
                Assert.True(board.PlayerRatingPosition <= place + 1, $"Within five minutes of day {day + 1} he has fallen from place {place} to {board.PlayerRatingPosition}");
                place = board.PlayerRatingPosition;
                TestContext.Current.TestOutputHelper?.WriteLine($"Day {day + 1}, {minutes + 5} minutes: {board.PlayerRating} Lights, {track.ClaimedRewardsCount} rewards, place {place}, tent {string.Join(' ', tent.Select(static row => row.Lvl))}");
            }

            Assert.True(board.PlayerRatingPosition <= before - 5, $"In the hour of day {day + 1} he has come from place {before} to {board.PlayerRatingPosition} only");
            // The first evening must bring every row to level 2 at least and yet leave one below
            // its highest level, so something remains to be bought.
            if (day == 0) Assert.True(tent.TrueForAll(static row => row.Lvl >= 2) && tent.Exists(static row => row.Lvl < row.TierMaxLvl), $"The first evening has paid levels {string.Join(", ", tent.Select(static row => row.Lvl))} of the tent");
        }

        // His last hour ends about 49 hours after the beginning, so the final place includes
        // nearly eleven hours without him.
        Clock.UtcNow = begin.AddHours(59.9);
        TestInterface.Turn(2);
        Assert.True(board.PlayerRatingPosition is >= 12 and <= 30 && track.ClaimedRewardsCount >= 7, $"{board.PlayerRating} Lights, place {board.PlayerRatingPosition}, {track.ClaimedRewardsCount} rewards");
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With(static data =>
    {
        data.ContextualEventsCompletedCount.Value = 1;
        data.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).UpdateFinishedDates(default); // or it would begin first
    }));
}
