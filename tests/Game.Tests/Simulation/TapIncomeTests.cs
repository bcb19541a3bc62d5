namespace Grellix.Game.Tests;

public class TapIncomeTests
{
    /// <summary>Minutes of hunting.</summary>
    const int Most = 3;

    /// <summary>A good player from the second place on, and one who steers badly.</summary>
    [Theory, Trait("Pace", "hours"), Trait("Minutes", "24")]
    [InlineData("Steps", false), InlineData("Steps", true)]
    public void No_tap_pays_more_than_three_minutes_of_hunting(string place, bool isClumsy) => WholeGame.Play([game =>
    {
        const int Gildfish = 12;
        var (money, units, hero) = (game.Get<CurrenciesModel>().Get("Money"), game.Get<UnitsModel>(), game.Get<HeroesModel>().LocationPlayer);
        var (income, player) = Hunt(game, "Money", isClumsy, "medal_shop");
        var extra = hero.GetExtraCurrencyPercent("Money");
        var stall = game.Get<ExchangersModel>().Get("swap_stall").Def;
        Dictionary<string, BigDouble> taps = new()
        {
            ["a film"] = money.Gps,
            ["a Slick"] = units.Get("slick").CurrentCost["Money"] * extra,
            ["a parcel"] = units.Get("parcel").CurrentCost["Money"] * extra,
            ["a full pond at the swap stall"] = game.Get<MinesModel>().Get("pond").ProductionCapacity * stall.secondAmounts[0] / stall.firstAmounts[0],
            ["the large pack for Gems"] = game.Get<CurrencyPurchasesModel>().Get("coins_large").Reward,
            ["all Gildfish"] = units.Get("gildfish").CurrentCost["Money"] * extra * Gildfish,
        };
        Assert.All(taps, tap => Assert.True(tap.Value <= income * Most, $"{tap.Key} pays {tap.Value}, a minute of hunting {income}; he {player}"));
    }], content: "", beginning: new Beginning(KeptGame.Read(place)));

    /// <summary>What raises the pay of all catches has raised the income by which prizes are paid.</summary>
    [Theory]
    [InlineData("slick", 0.5), InlineData("gildfish", 0.1)]
    public void A_prize_pays_its_part_of_the_income_to_everybody(string kind, double minutes) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Frostcap")).Save());
        var (money, hero, prize) = (place.App.Get<CurrenciesModel>().Get("Money"), place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitsModel>().Get(kind));
        money.Gps = 40_000;
        foreach (var bonus in new[] { 0, 4 })
        {
            hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.BonusMoneyPercent, bonus, BoostInfos.Initial);
            Assert.Equal(minutes, (prize.CurrentCost["Money"] * hero.GetExtraCurrencyPercent("Money") / money.Gps).ToDoubleUnsafe(), 3);
        }
    });

    /// <summary>He is so lucky that each of them pays double.</summary>
    [Fact]
    public void All_Gildfish_bring_what_the_sign_of_their_gate_says() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Frostcap")).Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        place.App.Get<CurrenciesModel>().Get("Money").Gps = 40_000;
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.DoubleResourceChance, 1, BoostInfos.Initial);
        var sign = new TestInterface(place.App.App, place.App.Get).Show<GateTimerWorldState>(new GateTimerWorldWidget(new GateTimerUiDynamicData(place.App.Lifetime) { GateKey = "tide_gate" }));
        var (said, before) = (sign.Pay, hero.Carried("Money"));
        for (var i = 0; i < sign.Prey; i++) place.App.Execute(new PutCargoToHeroCommand(hero.Guid, "gildfish", default, null));
        Assert.Equal(1, ((hero.Carried("Money") - before) / said).ToDoubleUnsafe(), 2);
    });

    /// <summary>Whoever has just come to Frostcap has a purse full of Gems, and all of it to buy.</summary>
    [Fact, Trait("Pace", "hours"), Trait("Minutes", "12")]
    public void No_pack_of_Snowflakes_pays_more_than_three_minutes_of_hunting() => WholeGame.Play([static game =>
    {
        var pack = game.Get<CurrencyPurchasesModel>().Get("snow");
        var early = pack.Reward;
        var (income, player) = Hunt(game, "SnowFlake", isClumsy: true, "winter_base", "campfire_1", "campfire_2");
        Assert.True(BigDouble.Max(early, pack.Reward) <= income * Most, $"It paid {early}, and now {pack.Reward}, a minute of hunting {income}; he {player}");
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>What he catches in a minute.</summary>
    static (BigDouble Income, SimulatedPlayer Player) Hunt(WholeGame game, string currency, bool isClumsy, params string[] buildings)
    {
        const int Minutes = 12;
        var caught = BigDouble.Zero;
        World.Default.Events<HeroCollectCurrencyEventData>().Subscribe(game.Lifetime, catches =>
        {
            foreach (var one in catches)
                if (one.isPlayer && one.key == currency) caught += one.amount;
        });
        var player = new SimulatedPlayer(game) { IsClumsy = isClumsy, Learns = true, Stretch = [.. buildings] };
        var began = Clock.Time;
        player.Play(Minutes * 60);
        return (caught * 60 / (Clock.Time - began), player);
    }
}
