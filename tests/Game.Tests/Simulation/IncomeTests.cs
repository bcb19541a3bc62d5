using System.Numerics;

namespace Grellix.Game.Tests;

public class IncomeTests
{
    /// <summary>Rewards are priced by it. It is an average of some minutes, so it lags behind what he earns at best, and never runs ahead.</summary>
    [Fact, Trait("Pace", "hours"), Trait("Minutes", "24")]
    public void The_estimate_fits_what_a_player_earns() => WholeGame.Play([static game =>
    {
        var (player, coins, snow) = (new SimulatedPlayer(game), game.Get<CurrenciesModel>().Get("Money"), game.Get<CurrenciesModel>().Get("SnowFlake"));
        for (var part = 0; part < 3; part++)
        {
            var (estimated, earned, flakes) = (BigDouble.Zero, BigDouble.Zero, snow.TotalCollected);
            for (var minute = 0; minute < 8; minute += 2)
            {
                var before = coins.TotalCollected;
                player.Play(120);
                estimated += coins.Gps / 4;
                earned = BigDouble.Max(earned, (coins.TotalCollected - before) / 2); // at other times he was after something else. One rare animal can bring most of it
            }

            if (part > 0 && snow.TotalCollected > flakes) break; // he has gone on to the snow
            Assert.True((estimated / earned).ToDoubleUnsafe() is >= 0.15 and <= 1.5, $"Estimated are {estimated}, earned {earned}; he {player}");
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("third/Minute12")));

    [Fact]
    public void A_run_that_fails_is_told_once_and_the_next_one_goes_on() => OwnThread.Run(() =>
    {
        using var log = new LogCapture();
        using var place = new PlayedPlace("hamlet");
        place.Enter("scenes/Hamlet");
        var coins = place.App.Get<CurrenciesModel>().Get("Money");
        place.Wait(3);
        var income = coins.Gps;
        Assert.True(income > 0);

        // A zone whose unit is gone, far from where anybody sees it.
        RoundWalk.Stand(new Vector3(3000, 0, 3000));
        place.Wait(1);
        var zone = place.App.Get<UnitZonesModel>().Get("meadow").Def;
        (zone.unitKey, var unit) = ("nobody", zone.unitKey);
        place.Wait(12);
        Assert.Equal(income, coins.Gps);
        Assert.Single(log.Messages, static message => message.Contains("The income can't be estimated"));

        zone.unitKey = unit;
        coins.Gps = 0;
        place.Wait(12);
        Assert.True(coins.Gps > 0);
    });

    /// <summary>Films and Gems pay by it. It stays between half of what he earns now and all of it.</summary>
    [Theory]
    [InlineData(0.1, 1), InlineData(1.5, 1.5), InlineData(10, 2)]
    public void Whoever_earned_more_before_is_paid_for_no_more_than_he_earns_now(double before, double after) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("hamlet");
        place.Enter("scenes/Hamlet");
        var coins = place.App.Get<CurrenciesModel>().Get("Money");
        place.Wait(3);
        var half = coins.Gps;
        coins.Gps = half * before;
        place.Wait(12);
        Assert.InRange((coins.Gps / half).ToDoubleUnsafe(), after * 0.95, after * 1.05);
    });

    /// <summary>Developers can go back to it.</summary>
    [Fact]
    public void The_older_estimate_comes_to_about_the_same() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("hamlet");
        place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.IsOldGPSSystem, true));
        place.Enter("scenes/Hamlet");
        var coins = place.App.Get<CurrenciesModel>().Get("Money");
        place.Wait(3);
        var older = coins.Gps;
        place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.IsOldGPSSystem, false));
        place.Wait(6);
        Assert.InRange((older / coins.Gps).ToDoubleUnsafe(), 0.5, 2);
    });

    [Fact]
    public void A_run_on_a_planet_leaves_the_income_of_home_as_it_was() => WholeGame.Play([static game =>
    {
        var (player, coins) = (new PlanetPlayer(game), game.Get<CurrenciesModel>().Get("Money"));
        Assert.True(PlanetPlayer.TurnUntil(() => coins.Gps > 0));
        Assert.True(player.Fly(0));
        var promised = coins.Gps;
        for (var i = 0; i < 300; i++) Frame.Turn(PlayedPlace.Step);
        Assert.Equal(promised, coins.Gps);

        World.Default.InitiateFlow(new FlyHomeFlow(EmptyCargo: true), checkSingle: false).Forget();
        Assert.True(PlanetPlayer.TurnUntil(() => !game.Data.IsPlayingGalaxySkirmora));
        for (var i = 0; i < 300; i++) Frame.Turn(PlayedPlace.Step);
        Assert.InRange((coins.Gps / promised).ToDoubleUnsafe(), 0.99, 1.01);
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>Somebody at home is as near to the laboratory, behind its door, as to the cocoon.</summary>
    [Fact]
    public void What_the_caves_pay_is_the_same_wherever_the_player_is() => WholeGame.Play([static game =>
    {
        var dust = game.Get<CurrenciesModel>().Get("CaveMoney");
        var below = IncomeAt(new Vector3(-20, 0, -345));
        Assert.True(below > 0);
        Assert.InRange((IncomeAt(new Vector3(229, 0, 50)) / below).ToDoubleUnsafe(), 0.99, 1.01);

        BigDouble IncomeAt(Vector3 place)
        {
            game.Get<HeroesModel>().LocationPlayer.Data.Position.Value = place;
            for (var i = 0; i < 600; i++) Frame.Turn(PlayedPlace.Step);
            return dust.Gps;
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3));
}
