namespace Grellix.Game.Tests;

public class TapIncomeTests
{
    /// <summary>A good player from the second place on, and one who steers badly.</summary>
    [Theory, Trait("Pace", "slow"), Trait("Minutes", "24")]
    [InlineData("Steps", false), InlineData("Steps", true)]
    public void No_tap_pays_more_than_three_minutes_of_hunting(string place, bool isClumsy) => WholeGame.Play([game =>
    {
        const int Minutes = 12, Most = 3, Gildfish = 12;
        var (money, units, hero) = (game.Get<CurrenciesModel>().Get("Money"), game.Get<UnitsModel>(), game.Get<HeroesModel>().LocationPlayer);
        var caught = BigDouble.Zero;
        World.Default.Events<HeroCollectCurrencyEventData>().Subscribe(game.Lifetime, catches =>
        {
            foreach (var one in catches)
                if (one is { isPlayer: true, key: "Money" }) caught += one.amount;
        });
        var player = new SimulatedPlayer(game) { IsClumsy = isClumsy, Stretch = ["medal_shop"] };
        var began = Clock.Time;
        player.Play(Minutes * 60);
        var income = caught * 60 / (Clock.Time - began);
        var extra = hero.GetExtraCurrencyPercent("Money");
        var stall = game.Get<ExchangersModel>().Get("swap_stall").Def;
        Dictionary<string, BigDouble> taps = new()
        {
            ["a film"] = money.Gps,
            ["a parcel"] = units.Get("parcel").CurrentCost["Money"] * extra,
            ["a full pond at the swap stall"] = game.Get<MinesModel>().Get("pond").ProductionCapacity * stall.secondAmounts[0] / stall.firstAmounts[0],
            ["the large pack for Gems"] = game.Get<CurrencyPurchasesModel>().Get("coins_large").Reward,
            ["all Gildfish"] = units.Get("gildfish").CurrentCost["Money"] * extra * Gildfish,
        };
        Assert.All(taps, tap => Assert.True(tap.Value <= income * Most, $"{tap.Key} pays {tap.Value}, a minute of hunting {income}; he {player}"));
    }], content: "", beginning: new Beginning(KeptGame.Read(place)));
}
