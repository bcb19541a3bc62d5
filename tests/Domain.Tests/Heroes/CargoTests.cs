/*
 * Checks what becomes of a hero's load, health and earnings when commands run against a played
 * game in the meadow. xUnit makes a new instance for each test, so each has its own game, which
 * Dispose ends. Load writes a known load straight into the data, Hunt catches prey at a steady
 * pace, and LoadOf turns what a hero carries into one line to compare.
 */
namespace Grellix.Domain.Tests;

public sealed class CargoTests : IDisposable
{
    readonly PlayedGame game = new("meadow");

    HeroModel Player => game.Get<HeroesModel>().LocationPlayer;

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_bot_takes_its_share_of_what_is_sold_at_home()
    {
        game.Execute(new CreateConfiguredBotCommand("bot", "bot_deliver"));
        var bot = game.Get<HeroesModel>().GetByGuid("bot");
        Load(10, ("Money", 7), ("SnowFlake", 4));
        game.Execute(new TakeDeliveryCargoFromHeroCommand(5, "bot", "player"));
        // Half of the cargo is asked for, and half of 7 Money is 3.5: the bot gets 4 and 3 stay,
        // so none is lost. The SnowFlake stays with the player.
        Assert.Equal("Money 3, SnowFlake 4 in 5", LoadOf(Player));
        Assert.Equal("Money 4 in 5", LoadOf(bot));

        game.Execute(new SaleCargoHeroCommand("bot", "upgrades"));
        Assert.Equal(" in 0", LoadOf(bot));
        Assert.Equal(4, game.Data.Currencies.Get("Money").Amount.Value.Value);
        Assert.Equal("Cannot take zero cargo!", Assert.Throws<InvalidOperationException>(() => game.Execute(new TakeDeliveryCargoFromHeroCommand(0, "bot", "player"))).Message);
    }

    [Fact]
    public void A_sale_fills_a_currency_to_its_maximum_and_death_takes_what_can_be_lost()
    {
        Load(10, ("Money", 7), ("SnowFlake", 40));
        game.Execute(new SaleCargoHeroCommand("player", "cave"));
        // All 40 leave the load and are reported as collected, yet only 10 are credited, the most
        // this currency holds. Money isn't sold at the cave and keeps the cargo at 10.
        Assert.Equal(10, game.Data.Currencies.Get("SnowFlake").Amount.Value.Value);
        Assert.Equal("Money 7 in 10", LoadOf(Player));
        Assert.Equal([new CargoInfo("SnowFlake", 40)], game.Get<CargoCollectModel>().CollectedCargo);

        Load(10, ("Money", 7), ("SnowFlake", 4));
        game.Execute(new EmptyCargoHeroCommand("player"));
        Assert.Equal("SnowFlake 4 in 0", LoadOf(Player));
    }

    [Fact]
    public void Each_currency_of_a_load_has_its_place_whatever_was_caught_first()
    {
        Load(10, ("Feather", 2));
        game.Execute(new PutCargoToHeroCommand("player", "hopper", default, new() { ["SnowFlake"] = 4 }));
        // Feather was loaded first and Money came only with the hopper, so the order can't be that
        // of insertion.
        Assert.Equal(["Money", "SnowFlake", "Feather"], Player.CurrentCurrencies.Keys);
        game.Write(_ => Player.Data.Currencies.Remove("Money")); // a helper took it home
        game.Execute(new PutCargoToHeroCommand("player", "hopper", default, null));
        Assert.Equal(["Money", "SnowFlake", "Feather"], Player.CurrentCurrencies.Keys);
    }

    [Fact]
    public void The_load_keeps_its_share_of_a_new_capacity()
    {
        Load(10, ("Money", 7));
        game.Execute(new RescaleHeroCargoCommand("player"));
        Assert.Equal("Money 7 in 10", LoadOf(Player));
        game.Execute(new HeroSkinActivationCommand("Fancy_Body", "player"));
        // The capacity has grown by half, so 10 becomes 15. The 7 Money stay as they are, since
        // only the room they fill is scaled.
        game.Execute(new RescaleHeroCargoCommand("player"));
        Assert.Equal("Money 7 in 15", LoadOf(Player));
    }

    [Fact]
    public void Health_ends_at_nothing_and_comes_back_in_parts()
    {
        // 70 is more than the full health of 50, so the result must stop at 0 and not at -20.
        game.Execute(new ApplyDamageHeroCommand(Player, 70));
        Assert.Equal((0, true), (Player.CurrentHealth.RoundToIntUnsafe(), Player.IsDead));
        game.Execute(new SetHeroHealthCommand("player", 0.5f));
        Assert.Equal(25, Player.CurrentHealth);
        game.Execute(new RespawnHeroCommand("player"));
        Assert.Equal(50, Player.CurrentHealth);
    }

    [Fact]
    public void The_income_follows_what_the_player_catches_and_no_rest_raises_it()
    {
        const int Best = 6000, Cautious = 1200;
        var coins = game.Get<CurrenciesModel>().Get("Money");
        Assert.Equal(Cautious, coins.GetOwnIncome(Best)); // a new game, or one of an earlier version

        Hunt(catches: 600, seconds: 2);
        var income = coins.GetOwnIncome(Best).ToDoubleUnsafe();
        // The income is per minute: 7 Money thirty times a minute make 210.
        Assert.InRange(income, 200, 230); // 7 each, every two seconds

        Hunt(catches: 1, seconds: 3600);
        Assert.InRange(coins.GetOwnIncome(Best).ToDoubleUnsafe(), income * 0.75, income);

        Hunt(catches: 600, seconds: 1);
        // The new pace is 420 a minute, but the figure gets there gradually from about 210, hence
        // the wide range.
        Assert.InRange(coins.GetOwnIncome(Best).ToDoubleUnsafe(), income * 1.3, income * 2);
        Assert.Equal(10, coins.GetOwnIncome(10)); // nobody is taken to earn more than he could
    }

    /// <summary>New tentacles or richer prey: a flight of minutes isn't paid by what he earned before.</summary>
    [Fact]
    public void Who_has_just_begun_to_earn_more_is_soon_paid_by_that_for_a_planet()
    {
        var coins = game.Get<CurrenciesModel>().Get("Money");
        Hunt(catches: 200, seconds: 4);
        var before = coins.EarnedNow.ToDoubleUnsafe();
        Assert.InRange(before, 95, 115); // 7 each, every four seconds
        Hunt(catches: 150, seconds: 1);
        // The pace goes from 105 to 420 a minute. EarnedNow comes close to four times the old
        // value within 150 seconds, while GetOwnIncome follows more slowly and must stay under 2.5
        // times.
        Assert.InRange(coins.EarnedNow.ToDoubleUnsafe(), before * 3, before * 4);
        Assert.True(coins.GetOwnIncome(600).ToDoubleUnsafe() < before * 2.5);
    }

    /// <summary>It was what one could earn at best, and prizes dwarfed all hunting.</summary>
    [Theory]
    [InlineData(1, 0, 2500)]
    [InlineData(1, 20, 25000)]
    [InlineData(2, 0, 25000)]
    public void The_income_of_an_earlier_version_becomes_a_careful_guess(int version, float huntSeconds, int expected)
    {
        game.Write(data => (data.Currencies.Get("Money").Gps.Value, data.Currencies.Get("Money").HuntSeconds.Value) = (25000, huntSeconds));
        // The figure is cut to a tenth, 25000 to 2500, for version 1 without hunting time. With 20
        // seconds of hunting, or from version 2, it is kept.
        game.Execute(new MigrateUserAccountCommand(version));
        Assert.Equal(expected, game.Get<CurrenciesModel>().Get("Money").Gps);
    }

    [Fact]
    public void Catchers_bring_as_much_while_the_player_is_in_another_place()
    {
        const int Load = 5, Seconds = 10;
        game.Execute(new CreateConfiguredBotCommand("bot", "bot_catcher"));
        var (bot, coins) = (game.Get<HeroesModel>().GetByGuid("bot"), game.Get<CurrenciesModel>().Get("Money"));
        for (var i = 0; i < 200; i++)
        {
            game.Write(_ => bot.Data.Currencies["Money"] = Load);
            game.Execute(new SaleCargoHeroCommand("bot", "upgrades"));
            game.Execute(new LetCatchersWorkCommand(Seconds));
        }

        Assert.Equal(200 * Load, coins.Amount); // seen at work, they bring no more than they catch
        // From here on no load is sold, so the gain comes from LetCatchersWorkCommand: 100 rounds
        // at about one load per ten seconds lift the 1000 Money to between 1450 and 1505.
        game.Write(static data => data.CurrentLocation.Value = "Minigame");
        for (var i = 0; i < 100; i++) game.Execute(new LetCatchersWorkCommand(Seconds));
        Assert.InRange(coins.Amount.ToDoubleUnsafe(), 290 * Load, 301 * Load);
    }

    void Hunt(int catches, int seconds)
    {
        for (var i = 0; i < catches; i++)
        {
            // The time passes in quarters of a second before the catch, so a hunt lasts catches
            // times seconds. Nothing is sold here: the earnings are counted when the prey is
            // caught.
            for (var quarter = 0; quarter < 4 * seconds; quarter++) PlayedGame.Wait(0.25);
            game.Execute(new PutCargoToHeroCommand("player", "hopper", default, null));
        }
    }

    /// <summary>
    /// Cargo and currencies are set independently, so a test must choose numbers that go together.
    /// Whatever was carried before is gone.
    /// </summary>
    void Load(BigDouble cargo, params (string Key, BigDouble Amount)[] currencies) => game.Write(_ =>
    {
        Player.Data.Cargo.Value = cargo;
        Player.Data.Currencies.Clear();
        foreach (var (key, amount) in currencies) Player.Data.Currencies[key] = amount;
    });

    static string LoadOf(HeroModel hero) => $"{string.Join(", ", hero.CurrentCurrencies.Select(currency => $"{currency.Key} {currency.Value}"))} in {hero.CurrentCargo}";
}
