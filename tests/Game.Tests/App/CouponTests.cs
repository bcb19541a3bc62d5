namespace Grellix.Game.Tests;

public class CouponTests
{
    const string Secret = "secret", Welcome = MailModel.CouponGuid + "WELCOME";

    /// <summary>Whatever dies on the way, the coupon comes as one letter and pays once.</summary>
    [Theory]
    [InlineData("nothing")]
    [InlineData("list lost")]
    [InlineData("claim refused")]
    [InlineData("claim's answer lost")]
    [InlineData("service forgets")]
    public void A_coupon_comes_once(string fault)
    {
        var day = WholeGame.Noon;
        Play(fault, game => Assert.False(Has(game)), game => NextDay(game, fault is "nothing" or "service forgets"), game =>
        {
            Clock.UtcNow = day.AddDays(1);
            Await(game, true);
            Assert.Equal("PEN_FRIEND_WELCOME", game.Get<MailsModel>().GetByGuid(Welcome).TextLocalizationKey);
            game.Get<World>().Execute(new MailBoxClaimMailCommand(Welcome));
            if (fault == "service forgets") File.Delete(PlayerData.PathOf("post.json"));
        }, game =>
        {
            NextDay(game, true);
            game.Get<World>().Execute(new MailBoxClaimMailCommand(Welcome));
            var gems = game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount;
            var queued = game.Data.Drops.Dict.Sum(static drop => drop.Drop.LootBoxDrops.Sum(static part => part.ReportedAmount()));
            Assert.Equal(20, gems + queued);
        });

        void NextDay(WholeGame game, bool comes)
        {
            Clock.UtcNow = day.AddDays(1);
            game.Get<World>().RequestAppUpdateFlow();
            Await(game, comes);
        }
    }

    static bool Has(WholeGame game) => game.Get<MailsModel>().TryGetByGuid(Welcome, out _);

    static void Await(WholeGame game, bool comes)
    {
        for (var i = 0; i < 400 && Has(game) != comes; i++)
        {
            Thread.Sleep(5);
            TestInterface.Turn(1);
        }

        if (!comes) TestInterface.Turn(30);
        Assert.Equal(comes, Has(game));
    }

    /// <summary>The fault happens in the second session only.</summary>
    static void Play(string fault, params Action<WholeGame>[] sessions)
    {
        var session = 0;
        WholeGame.Play(sessions, changeModules: modules =>
        {
            var carrier = new Faulty(new LocalPost(Secret), ++session == 2 ? fault : "");
            return modules.Select(module => module is CouponSystemModule
                ? new CouponSystemModule(new ApiConfiguration { BaseUrl = LocalPost.CouponsAddress, ApiSecret = Secret }, carrier) : module);
        });
    }

    sealed class Faulty(LocalPost post, string fault) : IWebCarrier
    {
        public async Task<WebAnswer> Send(WebRequest request)
        {
            var lost = new WebAnswer(0, "", "No answer");
            if (fault == "list lost" || fault == "claim refused" && request.Method == "POST") return lost;
            var answer = await post.Send(request);
            return fault == "claim's answer lost" && request.Method == "POST" ? lost : answer;
        }
    }
}
