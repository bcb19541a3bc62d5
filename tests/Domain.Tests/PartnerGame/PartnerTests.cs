/*
 * Tests the partner game against a small web service in memory, so nothing goes over the network.
 * Login takes the definition and data of the game's own partner and builds a second model on them,
 * whose requests go to Service. Commands given to the game therefore show in that model as well.
 * Answers arrive some frames later, so the tests wait with Answer, which turns frames until a
 * condition holds.
 */
using System.Text.Json;
using System.Web;

namespace Grellix.Domain.Tests;

/// <summary>The partner here counts in steps of 20, gives one code for 100, and refuses what a stranger would refuse.</summary>
public class PartnerTests
{
    [Fact]
    public void Each_fifth_waits_until_it_is_reported_and_the_last_brings_a_code() => OwnThread.Run(() =>
    {
        var service = new Service();
        using var game = Game();
        var partner = Login(game, service);
        partner.IncreaseProgressionByXp(250);
        // 250 of 1000 XP would be 0.25, but progress stops at the first mark, 0.2, until that has
        // been reported.
        Assert.Equal(0.2f, partner.CurrentProgression.ToFloatUnsafe(), 1e-6f);
        partner.IncreaseProgressionByXp(500); // no second report within half a minute
        Assert.Equal((0.2f, 0), (partner.CurrentProgression.ToFloatUnsafe(), service.Events));

        for (var fifth = 1; fifth <= 5; fifth++)
        {
            PlayedGame.Wait(0.2); // a frame passes a quarter of a second at most
            // 0.2 + 130 * 0.25 are 32.7 seconds, just over the half minute between two reports.
            // One long wait would count as a single short frame.
            for (var i = 0; i < 130; i++) PlayedGame.Wait(0.25);
            partner.IncreaseProgressionByXp(250);
            // Waits for both sides: the service has counted the step, and the game has saved the
            // answer.
            Answer(() => service.Events == fifth * 20 && partner.Data.LastSavedEventCount.Value == fifth * 20);
        }

        Answer(() => partner.PromoCode.Length > 0);
        partner.RedeemCode();
        // Redeeming twice in a row, before the first answer is there, must still reach the service
        // as one redemption.
        partner.RedeemCode();
        Answer(() => partner is { HasCode: false, DazuvudOruzerUser.PromoCodesCount: 1 });
        Assert.Equal((1, "", 0, 0), (service.Redeemed, partner.PromoCode, partner.CurrentProgression.ToDoubleUnsafe(), partner.Data.LastSavedEventCount.Value));
        Assert.Equal(1, service.Calls.Count(static call => call == "create-code"));
    });

    /// <summary>The game was torn away after the partner had counted, and before it saved.</summary>
    [Fact]
    public void What_the_partner_has_counted_is_in_the_bottle() => OwnThread.Run(() =>
    {
        // The service is at 40 while the save below knows of 20, as if the last answer had been
        // lost. The login has to bring the higher count over.
        var service = new Service { Events = 40 };
        using var game = Game();
        game.Execute(new SetDazuvudOruzerStartedCommand(1000));
        game.Execute(new SaveLastDazuvudOruzerProgressionCommand(20));
        game.Execute(new DazuvudOruzerAddXpCommand(30));
        var partner = Login(game, service);
        Answer(() => partner.Data.LastSavedEventCount.Value == 40);
        Assert.Equal(0.4f, partner.CurrentProgression.ToFloatUnsafe(), 1e-6f);
    });

    [Fact]
    public void A_refused_token_is_replaced_once() => OwnThread.Run(() =>
    {
        var service = new Service();
        using var game = Game();
        var partner = Login(game, service);
        // The token held by the model is now out of date, so the next call is refused and a login
        // has to fetch the new one.
        service.Token = "another";
        service.Calls.Clear();
        partner.GetClientStatus();
        Answer(() => partner.DazuvudOruzerUser.ClientToken == "another"); // the login has also been answered
        Assert.Equal(["get-client", "login-client"], service.Calls);

        // Now the login fails too. The model must give up then, instead of going round between the
        // two calls.
        service.RefusesLogins = true;
        service.Token = "yet another";
        service.Calls.Clear();
        partner.GetClientStatus();
        Answer(() => service.Calls.Count >= 2);
        for (var i = 0; i < 100; i++) Turn(); // no third one comes
        Assert.Equal(["get-client", "login-client"], service.Calls);
    });

    /// <summary>Marks are compared as 32-bit numbers.</summary>
    [Fact]
    public void No_mark_is_missed() => OwnThread.Run(() =>
    {
        using var game = Game();
        var partner = game.Get<DazuvudOruzersModel>().Current!;
        // The fixed seed gives the same 300 totals in each run, so a failure can be repeated.
        var chance = new Random(1);
        for (var i = 0; i < 300; i++)
        {
            game.Execute(new SetDazuvudOruzerStartedCommand(chance.Next(100, 900_000_000)));
            for (var mark = 20; mark <= 100; mark += 20)
            {
                // Adds the whole total at once, which is far more than a fifth, so progress has to
                // be held exactly at the next mark.
                game.Execute(new DazuvudOruzerAddXpCommand(partner.Data.TotalProgression.Value));
                // The cast cuts off decimals: a progress of 59.99 would read 59 and fail. Saving
                // the mark afterwards opens the way to the next one.
                Assert.Equal(mark, (int)(partner.CurrentProgression.ToFloatUnsafe() * 100));
                game.Execute(new SaveLastDazuvudOruzerProgressionCommand(mark));
            }
        }
    });

    static PlayedGame Game() => new("economy", ("partner_game", "---\nkey: \"friend\"\nxp_per_level: [1000]\n"));

    static DazuvudOruzerModel Login(PlayedGame game, Service service)
    {
        var known = game.Get<DazuvudOruzersModel>().Current!;
        var api = new DazuvudOruzerApi(new PartnerConfiguration { PartnerUrl = "https://friend", AppToken = "app", PromoId = "promo", IsOutside = false }, service);
        var partner = new DazuvudOruzerModel(Lifetime.Eternal, known.Def, known.Data, game.Get<LocationsModel>(), World.Default, api);
        partner.Login();
        Answer(() => partner.HasCodeAvailable);
        return partner;
    }

    /// <summary>
    /// Gives up after 1000 turns. They pass only about one second of game time, so waiting here
    /// does not use up the half minute between reports.
    /// </summary>
    static void Answer(Func<bool> has)
    {
        for (var i = 0; i < 1000 && !has(); i++) Turn();
        Assert.True(has());
    }

    static void Turn()
    {
        // Real time has to pass as well, for work that runs on other threads.
        Thread.Sleep(1);
        PlayedGame.Wait(0.001);
    }

    /// <summary>
    /// Keeps the partner's side of the count. Tests change its properties to bring about a new
    /// token, refused logins or a count that is ahead of the game.
    /// </summary>
    sealed class Service : IWebCarrier
    {
        public List<string> Calls { get; } = [];

        public string Token { get; set; } = "token";

        public bool RefusesLogins { get; set; }

        public int Events { get; set; }

        public int Redeemed { get; private set; }

        public Task<WebAnswer> Send(WebRequest request)
        {
            var address = new Uri(request.Address);
            var call = address.Segments[^1];
            Calls.Add(call);
            // A request without a body gives empty fields; looking one up then yields null, which
            // the checks below refuse.
            var fields = HttpUtility.ParseQueryString(request.Body ?? "");
            if (call == "login-client") return Say(RefusesLogins || fields["appToken"] != "app" ? null : new { clientToken = Token });
            if (call == "apply-promo")
            {
                // The code contains a space, so it matches only if it comes through the address
                // intact. Redeeming sets the count back to 0 for the next round.
                if (HttpUtility.ParseQueryString(address.Query)["promoCode"] != "C 1") return Say(null);
                (Events, Redeemed) = (0, Redeemed + 1);
                return Say(new { });
            }

            // Login and redemption are answered above without a token; the other calls need the
            // current one and the right promo.
            if (!request.Headers.Contains(("Authorization", $"Bearer {Token}")) || fields["promoId"] != "promo") return Say(null);
            // Counted before the answer is built, so the answer already carries the new number.
            if (call == "register-event") Events += 20;
            return Say(new { hasCode = Events == 100, eventsCount = Events, eventsTotal = 100, promoCodesCount = Redeemed, promoCodesTotal = 4, promoCode = call == "create-code" ? "C 1" : "" });
        }

        /// <summary>
        /// Null stands for a refusal and becomes a 401. The task is already finished, so the
        /// service itself adds no delay.
        /// </summary>
        static Task<WebAnswer> Say(object? answer) => Task.FromResult(answer is null
            ? new WebAnswer(401, """{ "error_code": " Unauthorized " }""")
            : new WebAnswer(200, JsonSerializer.Serialize(answer)));
    }
}
