/*
 * Simulates fourteen days of one hour each and checks that offers reach the player one at a time
 * and not too densely. Two hooks fill shared collections while the game runs: a subscription notes
 * each offer line with its day and minute, and the player's watch callback notes coinciding offers
 * and offering pages on top. The assertions come after WholeGame.Play has returned, because the
 * games of all days write into the same collections.
 */
namespace Grellix.Game.Tests;

public class OfferPaceTests
{
    const int Days = 14, MinutesADay = 60;

    /// <summary>Between two lines of news that tell of something to buy.</summary>
    const double LeastBetween = 1.4;

    static readonly string[] ofTheDay = ["AfterQuest4DeathOfferNonPayer", "AfterIceMeatAcquiredOfferNonPayer", "Offer_Level", "Offer_Cold", "Offer_Days"];

    /// <summary>Their pages open by a tap. The player here taps none, and buys nothing in the shop.</summary>
    static readonly string[] offering = ["contextual_offer", "rv_binge", "piggy_bank", "partner_game_popup"];

    /// <summary>Day and minute of each line that tells of an offer are written to the test's output.</summary>
    [Fact, Trait("Pace", "hours")]
    public void Whoever_plays_an_hour_a_day_hears_of_one_offer_at_a_time_and_no_page_opens_by_itself()
    {
        List<Line> lines = [];
        var (crowded, opened) = (new HashSet<string>(), new HashSet<string>());
        WholeGame.Play([.. Enumerable.Range(1, Days).Select(day => (Action<WholeGame>)(game => Play(game, day)))], content: "", apart: TimeSpan.FromDays(1));

        var table = string.Join('\n', lines);
        TestContext.Current.TestOutputHelper?.WriteLine(table);
        Assert.True(crowded.Count == 0, $"At the same time: {string.Join("; ", crowded)}");
        Assert.Empty(opened);
        // Neighbours are compared only within one day, since minutes count from the start of each
        // day. Lines at minutes 3.0 and 4.0 are 1.0 apart and fail, while 3.0 and 4.5 pass.
        foreach (var (before, line) in lines.Zip(lines.Skip(1))) Assert.True(before.Day != line.Day || line.Minute - before.Minute >= LeastBetween, $"{line} comes right after {before}\n{table}");
        // The lower bound keeps the test from passing on silence. The upper one is two lines a
        // day, 28 in all.
        Assert.InRange(lines.Count, 5, 2 * Days);

        void Play(WholeGame game, int day)
        {
            var (start, offers) = (Clock.Time, game.Get<ContextualOffersModel>());
            World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, Hear);
            new SimulatedPlayer(game) { Obeys = true, IsClumsy = true, Rests = true, Stretch = [.. Stretch.All.SelectMany(static stretch => stretch.Buildings), "hero_skins", "boat"], Watch = Watch }.Play(MinutesADay * 60);

            void Watch()
            {
                // Active offers outside the list of the day don't count as crowding.
                var active = offers.ActiveOffers.Select(static offer => offer.Key).Intersect(ofTheDay).ToList();
                if (active.Count > 1) crowded.Add(string.Join(", ", active));
                if (game.App.FlowContext.RootNavigator.Top.Name is var page && offering.Contains(page)) opened.Add($"{page} on day {day}");
            }

            void Hear(ReadOnlySpan<UINotificationMessageEventData> messages)
            {
                foreach (var message in messages)
                    if (message.messageKey is UiConstants.Messages.OFFER or "NEW_BUTTON_Jar") lines.Add(new(day, (Clock.Time - start) / 60, message.messageKey));
            }
        }
    }

    sealed record Line(int Day, double Minute, string Text)
    {
        public override string ToString() => $"day {Day,2}, minute {Minute,4:0.0}: {Text}";
    }
}
