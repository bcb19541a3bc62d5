/*
 * Plays what rewarded films bring in an economy game: drawn offers, boosters, keys that replace a
 * film, and binges with milestones. Play builds the game from the shared tables and sets the
 * property for films that are always available. The tests act through commands or a flow, or write
 * amounts straight into the data, and then read the models, the currencies and the queued drops.
 * The binge tests also restart the game or move the clock, because progress and rewards have to
 * come out of the save unchanged.
 */
namespace Grellix.Domain.Tests;

/// <summary>What short films bring: offers that are drawn, and binges.</summary>
public sealed class FilmTests
{
    /// <summary>
    /// The two offers with weight 1000 must never be drawn: one is worth 0, the other sits in a
    /// pool whose condition 1 &gt; 2 cannot hold. If either slipped in, it would crowd out "coins"
    /// and "keys", which share the draws 3 to 1.
    /// </summary>
    static readonly (string, string)[] tables =
    [
        ("rv_offer_pools", """
            ---
            key: "closed"
            condition: "1 > 2"
            active_time: "5"
            delay_after: "5"
            ---
            key: "open"
            active_time: "60"
            delay_after: "1200"
            """),
        ("rv_offers", """
            ---
            key: "coins"
            pool: "open"
            currency: "Money"
            amount: "gps_needed"
            weight: 3
            ---
            key: "keys"
            pool: "open"
            currency: "GoldenKey"
            amount: "2"
            weight: 1
            ---
            key: "worthless"
            pool: "open"
            currency: "Money"
            amount: "0"
            weight: 1000
            ---
            key: "elsewhere"
            pool: "closed"
            currency: "Money"
            amount: "5"
            weight: 1000
            """),
        ("rv_booster_offers", """
            ---
            key: "fast"
            booster: "Boost_Move_Speed"
            condition: "NOT(BoosterActive_Boost_Move_Speed)"
            weight: 1
            ui_name: "Fast"
            """),
        ("rv_binge", string.Concat(Binge("first"), Binge("second"))),
    ];

    [Fact]
    public void Offers_come_as_often_as_their_weights_say_and_rest_afterwards()
    {
        using var game = Play();
        // The amount of "coins" is the formula gps_needed, so Money gets an income before anything
        // is drawn.
        game.Write(static data => data.Currencies.Get("Money").Gps.Value = 12);
        var offer = game.Get<RVOfferModel>();
        Assert.Equal(40, offer.HideTime);

        var drawn = new Dictionary<string, int>();
        // Hiding the offer after each draw lets the next command draw afresh, without waiting for
        // the rest between offers.
        for (var i = 0; i < 400; i++)
        {
            game.Execute(new ShowRVOfferCommand());
            drawn[offer.OfferKey!] = drawn.GetValueOrDefault(offer.OfferKey!) + 1;
            game.Execute(new HideRVOfferCommand());
        }

        Assert.Equal(["coins", "keys"], drawn.Keys.Order());
        // Three quarters of 400 draws are 300. The standard deviation is about 8.7, so a margin of
        // 40 hardly ever fails by chance.
        Assert.InRange(drawn["coins"], 260, 340);
        // 1200 is the delay_after of the open pool; the 40 from the beginning apply only before
        // the first offer.
        Assert.Equal((false, 1200), (offer.IsActive, offer.HideTime));
    }

    [Fact]
    public void A_booster_that_works_is_not_offered()
    {
        using var game = Play();
        // The running booster makes the condition of the only booster offer false. The next
        // command thus finds nothing to show, and the model stays inactive with 30 seconds to
        // wait.
        game.Execute(new TakeBoosterCommand(game.Get<TimedLimitedBoostersModel>().Get("Boost_Move_Speed"), IsPaid: false));
        game.Execute(new ShowRVBoosterOfferCommand());
        Assert.Equal((false, 30), (game.Get<RVBoosterOfferModel>().IsActive, game.Get<RVBoosterOfferModel>().HideTime));
    }

    /// <summary>
    /// A film costs 1 key. Without a key, or with a currency that is not accepted, the amount stays
    /// as it was and one message is logged; nothing is thrown.
    /// </summary>
    [Theory]
    [InlineData("GoldenKey", 1, 0, 0)]
    [InlineData("GoldenKey", 0, 0, 1)]
    [InlineData("HardCurrency", 5, 5, 1)] // no key
    public void A_key_takes_the_place_of_a_film(string currency, int before, int after, int errors)
    {
        using var game = Play();
        game.Write(data => data.Currencies.Get(currency).Amount.Value = before);
        // The capture starts after the setup, so it counts only what the command logs.
        using var log = new LogCapture();
        game.Execute(new SkipAdOfferForCurrencyCommand(currency, 1));
        Assert.Equal((after, errors), (game.Data.Currencies.Get(currency).Amount.Value, log.Messages.Count()));
    }

    /// <summary>
    /// With 2 keys an unchosen film costs one and none is watched. A chosen film is watched and
    /// both keys remain. With 0 keys the film has to be watched.
    /// </summary>
    [Theory]
    [InlineData(2, false, 1, 0)]
    [InlineData(2, true, 2, 1)] // he wants to watch
    [InlineData(0, false, 0, 1)]
    public void Every_film_is_skipped_as_long_as_there_are_keys(int before, bool isChosen, int after, int watched)
    {
        using var game = Play();
        game.Write(data => data.Currencies.Get("GoldenKey").Amount.Value = before);
        var film = App.Current.FlowContext.InitiateFlow(new ShowRewardedAdFlow("chest") { IsChosen = isChosen }, default(bool));
        // The flow advances with the frames, so they have to be turned before its end and its
        // effects can be checked.
        film.TurnFrames();
        Assert.True(film.Done());
        Assert.Equal((after, watched), (game.Data.Currencies.Get("GoldenKey").Amount.Value, game.Get<GamePropertiesModel>().Get(AdGameProperties.RewardedSucceed)));
    }

    /// <summary>
    /// The booster lasts 60 seconds and costs 5 gems. 45 seconds pass after the first taking, which
    /// leaves 15; taking it again adds the full time, 15 + 60 = 75.
    /// </summary>
    [Theory]
    [InlineData(0, false, 0, true)]
    [InlineData(9, true, 4, true)]
    [InlineData(4, true, 4, false)] // not enough
    public void Who_takes_a_booster_pays_once_and_has_its_full_time(int gems, bool isPaid, int left, bool isTaken)
    {
        using var game = Play();
        var booster = game.Get<TimedLimitedBoostersModel>().Get("Boost_Move_Speed");
        game.Execute(new TakeBoosterCommand(booster, IsPaid: false));
        booster.AddTime(45);
        game.Write(data => data.Currencies.Get("HardCurrency").Amount.Value = gems);

        if (isTaken) game.Execute(new TakeBoosterCommand(booster, isPaid));
        else Assert.Throws<InvalidOperationException>(() => game.Execute(new TakeBoosterCommand(booster, isPaid)));
        Assert.Equal((left, isTaken ? 75 : 15), (game.Data.Currencies.Get("HardCurrency").Amount.Value, booster.RemainingTimeInSeconds));
    }

    /// <summary>After 1, 3 and 5 films. What they reach is there at once, and after a restart once.</summary>
    [Fact]
    public void Each_milestone_of_a_binge_pays_once()
    {
        using var game = Play();
        game.Execute(new StartRVBingeCommand("first"));
        // The second start is ignored without an error while the first binge is running.
        game.Execute(new StartRVBingeCommand("second"));
        Assert.Equal([true, false], game.Get<RVBingesModel>().Values.Select(static binge => binge.IsActive)); // one at a time

        // The number of queued drops after each film. milestone_ads [1, 2, 2] are distances, so
        // the sums 1, 3 and 5 are the films that pay.
        int[] paid = [1, 1, 2, 2, 3];
        for (var film = 0; film < paid.Length; film++)
        {
            Assert.True(game.Get<RVBingesModel>().Get("first").IsAvailable);
            game.Execute(new AddRVBingeWatchCommand("first", 1));
            game.Restart();
            // Fetched only to have the models built again after the restart, which must not queue
            // a reward a second time.
            game.Get<RVBingesModel>();
            Assert.Equal((film, paid[film]), (film, game.Data.Drops.Dict.Count));
        }

        Assert.Equal([10, 20, 30], game.Data.Drops.Dict.Select(static queued => (int)queued.Drop.BigDoubleAmount.ToFloatUnsafe()));
        // The fifth film ends the binge, and that frees the place for the second one.
        Assert.False(game.Get<RVBingesModel>().Get("first").IsAvailable);
        game.Execute(new StartRVBingeCommand("second"));
        Assert.True(game.Get<RVBingesModel>().Get("second").IsActive);
    }

    /// <summary>Its page waits for a good moment, and the game may be closed before.</summary>
    [Fact]
    public void A_binge_opens_itself_until_the_player_has_seen_it()
    {
        using var game = Play();
        game.Execute(new StartRVBingeCommand("first"));
        // The first round restarts without the page having been seen. The last one reports it seen
        // again, which must change nothing.
        foreach (var isSeen in new[] { false, true, true })
        {
            if (isSeen) game.Execute(new SeeRVBingeCommand("first"));
            game.Restart();
            game.Execute(default(InitialConfigureRVBingesCommand));
            Assert.Equal(!isSeen, game.Get<RVBingesModel>().Get("first").ShouldPopUp);
        }
    }

    [Theory]
    [InlineData(23, 3600)]
    [InlineData(24, 0)]
    [InlineData(-30 * 24, 24 * 3600)] // put back by a month: the day begins anew
    public void A_binge_lasts_a_day_also_if_the_clock_is_put_back(int hours, int secondsLeft)
    {
        using var game = Play();
        game.Execute(new StartRVBingeCommand("first"));
        Clock.UtcNow = Clock.UtcNow.AddHours(hours);
        game.Execute(new MendRVBingeTimeCommand("first"));

        var binge = game.Get<RVBingesModel>().Get("first");
        Assert.Equal((secondsLeft, secondsLeft == 0), (binge.SecondsBeforeEnd, binge.ShouldExpire));
        // The binge is ended in each case, even with time left, and must not be startable
        // afterwards.
        game.Execute(new ExpireRVBingeCommand("first"));
        Assert.False(binge.CanBeStarted); // once
    }

    /// <summary>
    /// The drops belong to the milestones by position, so both lists need the same length. The
    /// doubled dollar sign lets the single braces of the table stand as text.
    /// </summary>
    static string Binge(string key) =>
        $$"""
        ---
        key: "{{key}}"
        trigger_point: "ResourceCollected"
        start_time: "2020-01-01 00:00"
        duration_hours: 24
        android_ad_unit: "film"
        ios_ad_unit: "film"
        milestone_ads: [1, 2, 2]
        milestone_drops: [[{ type: "currency", currency: "HardCurrency", amount: 10 }], [{ type: "currency", currency: "HardCurrency", amount: 20 }], [{ type: "currency", currency: "HardCurrency", amount: 30 }]]

        """;

    static PlayedGame Play()
    {
        var game = new PlayedGame("economy", tables);
        game.Execute(new SetBoolGamePropertyCommand(MaxSdkGameProperties.RewardedAlwaysAvailable, true));
        return game;
    }
}
