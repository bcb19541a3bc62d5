namespace Grellix.Game.Tests;

public class OfferPaceTests
{
    const int Days = 14, MinutesADay = 60, LeastBetween = 10;

    /// <summary>Three minutes, less the moment between the game's start and the player's.</summary>
    const double LeastAfterStart = 2.9;

    static readonly string[] ofTheDay = ["AfterQuest4DeathOfferNonPayer", "AfterIceMeatAcquiredOfferNonPayer", "Offer_Level", "Offer_Cold", "Offer_Days"];

    /// <summary>They open by themselves. The player here opens none.</summary>
    static readonly string[] offering = ["contextual_offer", "rv_binge", "piggy_bank", "partner_game_popup"];

    /// <summary>Day and minute of each page that comes unasked are written to the test's output.</summary>
    [Fact, Trait("Pace", "hours")]
    public void Whoever_plays_an_hour_a_day_is_offered_one_thing_at_a_time()
    {
        List<Opening> pages = [];
        var crowded = new HashSet<string>();
        WholeGame.Play([.. Enumerable.Range(1, Days).Select(day => (Action<WholeGame>)(game => Play(game, day)))], content: "", apart: TimeSpan.FromDays(1));

        var table = string.Join('\n', pages);
        TestContext.Current.TestOutputHelper?.WriteLine(table);
        Assert.True(crowded.Count == 0, $"At the same time: {string.Join("; ", crowded)}");
        foreach (var (before, page) in pages.Zip(pages.Skip(1)).Where(static pair => pair.Second.IsOffer))
        {
            var isPair = before.Name == "event_info_view_Event_Housewarming" && page.Name == "Offer_Wheel";
            Assert.True(isPair || page.Minute >= LeastAfterStart && (before.Day != page.Day || page.Minute - before.Minute >= LeastBetween), $"{page} comes right after {before}\n{table}");
        }

        Assert.InRange(pages.Count(static page => page.IsOffer), 8, 2 * Days);

        void Play(WholeGame game, int day)
        {
            var (start, last, offers) = (Clock.Time, "", game.Get<ContextualOffersModel>());
            var player = new SimulatedPlayer(game) { Obeys = true, IsClumsy = true, Rests = true, Stretch = [.. Stretch.All.SelectMany(static stretch => stretch.Buildings), "hero_skins", "boat"], Watch = Watch };
            player.Play(MinutesADay * 60);

            void Watch()
            {
                var active = offers.ActiveOffers.Select(static offer => offer.Key).Intersect(ofTheDay).ToList();
                if (active.Count > 1) crowded.Add(string.Join(", ", active));
                var page = game.App.FlowContext.RootNavigator.Top.Name;
                if (page == last) return;
                last = page;
                if (offering.Contains(page)) pages.Add(new(day, (Clock.Time - start) / 60, offers.Values.Find(static offer => offer.IsPageOpen)?.Key ?? page, IsOffer: true));
                else if (page.StartsWith("event_", StringComparison.Ordinal)) pages.Add(new(day, (Clock.Time - start) / 60, page, IsOffer: false));
            }
        }
    }

    sealed record Opening(int Day, double Minute, string Name, bool IsOffer)
    {
        public override string ToString() => $"day {Day,2}, minute {Minute,4:0.0}: {Name}";
    }
}
