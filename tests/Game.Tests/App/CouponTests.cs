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
    [InlineData("killed after taking")]
    [InlineData("older save")]
    public void A_coupon_comes_once(string fault)
    {
        Play(fault, static game =>
        {
            AwaitFirstVisit();
            Assert.False(Has(game));
        }, static game =>
        {
            NextDay(game);
            Turn(100);
        }, game =>
        {
            Await(game);
            Assert.Equal("PEN_FRIEND_WELCOME", game.Get<MailsModel>().GetByGuid(Welcome).TextLocalizationKey);
            game.Get<World>().Execute(new MailBoxClaimMailCommand(Welcome));
            if (fault == "service forgets") File.Delete(PlayerData.PathOf("post.json"));
            if (fault == "killed after taking") KeepSave();
        }, static game =>
        {
            Await(game);
            game.Get<World>().Execute(new MailBoxClaimMailCommand(Welcome));
            Assert.Equal(20, Paid(game));
        });
    }

    /// <summary>Whoever starts once with a clock that is a year ahead loses no present, and gets none twice.</summary>
    [Fact]
    public void A_clock_that_was_ahead_takes_nothing_away() => Play("", static game => Await(game), static game =>
    {
        Clock.UtcNow = WholeGame.Noon.AddYears(1);
        game.Get<World>().RequestAppUpdateFlow();
        for (var i = 0; i < 100 && !game.Get<MailsModel>().GetByGuid(Welcome).IsDeleted; i++) Turn(20);
        Assert.Equal(20, Paid(game));
    }, static game =>
    {
        NextDay(game);
        Turn(100);
        Assert.Equal(20, Paid(game));
        Assert.All(game.Get<MailsModel>().ActiveValuesByReceiveTime, static mail => Assert.False(mail.CameTomorrow));
    });

    /// <summary>What the player has of coupons, in the purse and in rewards that wait to be opened.</summary>
    static BigDouble Paid(WholeGame game) =>
        game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount + game.Data.Drops.Dict.Sum(static drop => drop.Drop.LootBoxDrops.Sum(static part => part.ReportedAmount()));

    /// <summary>The coupon comes on the day after. The service knows the player from his first request on, which leaves beside the game.</summary>
    static void AwaitFirstVisit()
    {
        for (var i = 0; i < 5000 && !File.Exists(PlayerData.PathOf("post.json")); i++) Turn(1);
    }

    static void NextDay(WholeGame game)
    {
        AwaitFirstVisit();
        Clock.UtcNow = WholeGame.Noon.AddDays(1);
        game.Get<World>().RequestAppUpdateFlow();
    }

    static bool Has(WholeGame game) => game.Get<MailsModel>().TryGetByGuid(Welcome, out _);

    static void Await(WholeGame game)
    {
        NextDay(game);
        for (var i = 0; i < 1000 && !Has(game); i++)
        {
            if (i > 50) Thread.Sleep(5); // the request leaves beside the game, which takes longer on a busy machine
            if (i % 20 == 19) game.Get<World>().RequestAppUpdateFlow(); // as play does all the time
            Turn(i > 50 ? 1 : 20);
        }

        Assert.True(Has(game));
    }

    /// <summary>The service answers beside the game.</summary>
    static void Turn(int frames)
    {
        for (var i = 0; i < frames; i++)
        {
            Thread.Sleep(2);
            TestInterface.Turn(1);
        }
    }

    static string Kept => PlayerData.PathOf("kept");

    /// <summary>As it lies on the disk at this moment.</summary>
    static void KeepSave()
    {
        if (Directory.Exists(Kept)) Directory.Delete(Kept, recursive: true);
        Directory.CreateDirectory(Kept);
        try
        {
            foreach (var file in Directory.GetFiles(UserDataStatics.UserDataFolder, "ud_data.*").Append(UserDataStatics.UserDataFilePath).Where(File.Exists).Distinct()) File.Copy(file, Path.Combine(Kept, Path.GetFileName(file)));
        }
        catch (FileNotFoundException)
        {
            KeepSave(); // a save that was under way has just moved it
        }
    }

    /// <summary>The fault happens in the second session only.</summary>
    static void Play(string fault, params Action<WholeGame>[] sessions)
    {
        var session = 0;
        WholeGame.Play(sessions, changeModules: modules =>
        {
            var carrier = new Faulty(new LocalPost(Secret), ++session == 2 ? fault : "");
            if (session == 2 && fault == "older save") KeepSave();
            if (session == 4 && Directory.Exists(Kept)) // the last session goes on with that one
            {
                Directory.Delete(UserDataStatics.UserDataFolder, recursive: true);
                Directory.Move(Kept, UserDataStatics.UserDataFolder);
            }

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
