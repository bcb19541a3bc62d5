/*
 * Checks what the game says about the next sky event and which skies come up evening after
 * evening. Each test sets the clock first, builds a game, writes finished quests straight into its
 * data and runs the sync command before it reads a model. Two tests put the end of a running
 * Event_Sky_1 at a chosen distance from tomorrow and read the words; the last plays forty evenings
 * through commands and records the skies that opened.
 */
namespace Grellix.Domain.Tests;

public sealed class TomorrowTests
{
    /// <summary>The row of a quest says when its own sky comes again, though the line speaks of the next one.</summary>
    [Fact]
    public void The_next_sky_has_a_day_and_each_later_one_comes_after_another() => OwnThread.Run(static () =>
    {
        Clock.UtcNow = new DateTime(2027, 1, 5, 6, 0, 0, DateTimeKind.Utc);
        using var game = new GuidedGame();
        game.Write(data =>
        {
            foreach (var quest in (string[])["Quest_13", "Quest_Rocket_1", "Quest_Rocket_2"]) data.Quests.Get(quest).QuestFinished.Value = true;
            var open = data.TimedEvents.Lookup.GetOrCreate("Event_Sky_1", out _);
            open.IsActive.Value = true;
            // The start is counted back from the wanted end: start plus length falls twelve hours
            // after Tomorrow, whatever length the event has.
            open.StartDate.Value = open.LastStartedDate.Value = game.Get<ITimeService>().Tomorrow.Add(TimeSpan.FromHours(12) - game.Get<TimedEventsModel>().Get("Event_Sky_1").Length);
        });
        game.Execute(new SyncGamePropertiesCommand());
        var tomorrow = game.Get<Tomorrow>();
        // The crossed pairs check two things at once: the words are the expected ones, and the row
        // of Event_Sky_2 says the same as the line.
        Assert.Equal((new StepWords(StepTexts.TOMORROW, "Event_Sky_2"), tomorrow.Words), (tomorrow.Words, tomorrow.SkyOf("Event_Sky_2")));
        Assert.Equal((1, null), (tomorrow.DaysTo("Event_Sky_2"), tomorrow.DaysTo("Event_Sky_4")));
        Assert.True(tomorrow.DaysTo("Event_Sky_1") > 1);
        Assert.Equal(new StepWords(StepTexts.AFTER_SKY, "Event_Sky_2"), tomorrow.SkyOf("Event_Sky_1"));
    });

    /// <summary>The line can always say it, also during the long repair.</summary>
    [Theory]
    [InlineData("Quest_Rocket_1, Quest_Rocket_2, Quest_Rocket_3, Quest_Rocket_4", 12, StepTexts.TOMORROW, "Event_Sky_3", 0)]
    [InlineData("Quest_Rocket_1, Quest_Rocket_2", -12, StepTexts.SOON, "Event_Sky_2", 0)]
    [InlineData("Quest_Rocket_1, Quest_Rocket_2", 12, StepTexts.TOMORROW, "Event_Sky_2", 0)]
    [InlineData("Quest_Rocket_1, Quest_Rocket_2", 36, StepTexts.IN_DAYS, "Event_Sky_2", 2)]
    public void It_says_when_the_next_sky_opens(string done, int hoursAfterMidnight, string text, string sky, int days) => OwnThread.Run(() =>
    {
        Clock.UtcNow = new DateTime(2027, 1, 5, 6, 0, 0, DateTimeKind.Utc);
        using var game = new GuidedGame();
        game.Write(data =>
        {
            foreach (var quest in done.Split(", ").Append("Quest_13")) data.Quests.Get(quest).QuestFinished.Value = true;
            var open = data.TimedEvents.Lookup.GetOrCreate("Event_Sky_1", out _);
            open.IsActive.Value = true;
            // With 36 hours the open sky ends during the day after tomorrow, so IN_DAYS carries a
            // 2. With -12 it ends before Tomorrow begins, which gives SOON; that and TOMORROW
            // carry 0.
            open.StartDate.Value = open.LastStartedDate.Value = game.Get<ITimeService>().Tomorrow.Add(TimeSpan.FromHours(hoursAfterMidnight) - game.Get<TimedEventsModel>().Get("Event_Sky_1").Length);
        });
        game.Execute(new SyncGamePropertiesCommand());
        Assert.Equal(new StepWords(text, sky, days), game.Get<Tomorrow>().Words);
    });

    /// <summary>He comes between five and eleven in the evening, and wins all planets at once or needs a second evening.</summary>
    [Theory]
    [InlineData("", "1", 1)]
    [InlineData("Quest_Rocket_2", "12", 1)]
    [InlineData("Quest_Rocket_2, Quest_Rocket_3", "123", 1)]
    [InlineData("Quest_Rocket_2, Quest_Rocket_3, Quest_Rocket_4, Quest_Rocket_Main", "1234", 1)]
    [InlineData("Quest_Rocket_2, Quest_Rocket_3, Quest_Rocket_4, Quest_Rocket_Main", "1234", 2)]
    public void Each_evening_has_planets_that_are_not_won(string done, string skies, int evenings) => OwnThread.Run(() =>
    {
        var monday = new DateTime(2027, 1, 4, 17, 0, 0, DateTimeKind.Utc);
        Clock.UtcNow = monday;
        using var game = new GuidedGame();
        game.Write(data =>
        {
            // When no further quest is done, the text ends in a separator, and without
            // RemoveEmptyEntries a quest with an empty key would be asked for.
            foreach (var quest in $"Quest_13, Quest_Rocket_1, {done}".Split(", ", StringSplitOptions.RemoveEmptyEntries)) data.Quests.Get(quest).QuestFinished.Value = true;
            foreach (var giant in (string[])["old_knocker", "king_pincer", "grand_icicle"]) data.Units.Get(giant).CaughtOnce.Value = true;
        });
        game.Execute(new SyncGamePropertiesCommand());
        var (events, planets, seen) = (game.Get<TimedEventsModel>(), game.Get<MinigameEventsModel>(), new List<string>());
        for (var evening = 0; evening < 40; evening++)
        {
            // Five and seven share no divisor, so the offset runs through 0, 5, 3, 1, 6, 4, 2 and
            // the visits fall on every full hour from 17 to 23.
            Clock.UtcNow = monday.AddDays(evening).AddHours(evening * 5 % 7);
            // A finished event has to be closed first, because a new one is started only when no
            // sky is active.
            if (Open() is { IsFinished: true } over) game.Execute(new FinishEventCommand(over.Key));
            game.Execute(default(TimedEventsFetchRemoteStatsDatesCommand));
            if (Open() is null && events.NextSky is { } next) game.Execute(new StartEventCommand(next.Key));

            var sky = planets.GetByEventKey(Open()?.Key);
            Assert.True(sky is { GalaxyConquered: false }, $"Evening {evening + 1} after {string.Join(' ', seen)}");
            seen.Add(sky.Key[^1..]);
            // Starting at 1 leaves at most two wins for the evening instead of three, so a sky
            // that needs three stays unfinished until a later one.
            for (var won = evenings == 1 ? 0 : 1; won < 3 && !sky.GalaxyConquered; won++) game.Execute(new MinigameEventFinishPlanetCommand());
        }

        Assert.Equal(skies, string.Concat(seen.Distinct().Order()));

        // Searched anew on each call, since the commands in between change which event is active.
        TimedEventModel? Open() => events.Values.Find(static one => one is { IsActive: true, Type: TimedEventType.GalaxySkirmora });
    });
}
