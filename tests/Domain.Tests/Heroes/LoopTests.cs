/*
 * Plays the basic loop of catching, selling and respawning for three turns, and checks how a
 * nearly full load is shown. The loop runs once straight through and once with a restart before
 * each stage, and both must give the same numbers. Models are therefore fetched again after each
 * Step instead of being kept across it.
 */
using System.Numerics;

namespace Grellix.Domain.Tests;

/// <summary>Fill, catch, carry, sell.</summary>
public sealed class LoopTests
{
    /// <summary>Else he waits for a last one that never comes.</summary>
    [Theory]
    [InlineData(304, 4, 305)]
    [InlineData(304, 1, 304)] // the smallest still fit
    [InlineData(300, 10, 300)]
    [InlineData(307, 4, 307)] // several tentacles have brought one too many
    public void A_load_that_is_full_but_for_a_piece_is_shown_as_full(int cargo, int wanted, int shown)
    {
        using var game = new PlayedGame("meadow");
        var player = game.Get<HeroesModel>().LocationPlayer;
        // The boost adds just what is missing, so the capacity is 305 whatever size the hero
        // starts with.
        player.Boosts.RegisterAdditiveValue(player.Lifetime, HeroParameter.CargoCapacity, 305 - player.CargoSize, BoostInfos.Initial);
        game.Write(_ => player.Data.Cargo.Value = cargo);
        player.WantedRoom = wanted;
        // At 304 a piece of 4 no longer fits, so 305 is shown; a piece of 1 does fit, so 304
        // stays. At 300 a piece of 10 doesn't fit either, but the gap is too wide to be called
        // full. 307 isn't cut down to the capacity.
        Assert.Equal(shown, player.ShownCargo);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Three_turns_pay_what_they_should(bool restartBetweenSteps)
    {
        using var game = new PlayedGame("meadow");
        List<string> zones = ["meadow", "meadow", "meadow"];

        for (var turn = 1; turn <= 3; turn++)
        {
            Step();
            game.Execute(new CatchMultipleUnitsByHeroCommand("player", zones, [default, default, default], [null, new() { ["Money"] = 2 }, null]));

            Step();
            var player = game.Get<HeroesModel>().LocationPlayer;
            // Three hoppers at 7 Money and the extra 2 of the second make 23. The load is emptied
            // in each turn, but the experience adds up, 6 a turn.
            Assert.Equal((9, 23, 6 * turn), ((int)player.CurrentCargo.ToFloatUnsafe(), player.CurrentCurrencies["Money"].RoundToIntUnsafe(), game.Get<LocationsModel>().Main.Exp.RoundToIntUnsafe()));
            Assert.Equal(0, Meadow().UnitCount);
            Assert.False(player.HasEnoughCargoFor(12));
            game.Execute(new SaleCargoHeroCommand("player", "cave"));
            // The cave doesn't buy Money, so this sale must leave the load alone.
            Assert.Equal(9, player.CurrentCargo);
            game.Execute(new SaleCargoHeroCommand("player", "upgrades"));

            Step();
            Assert.Equal((23 * turn, 0), (game.Data.Currencies.Get("Money").Amount.Value.Value.RoundToIntUnsafe(), game.Get<HeroesModel>().LocationPlayer.CurrentCargo.RoundToIntUnsafe()));
            PlayedGame.Wait(29.5);
            game.Execute(new UpdateUnitZoneRespawnCountCommand("meadow"));

            Step();
            // Two of the three are due after 29.5 seconds. After 30.7 in all, three can be spawned
            // and none is left to come.
            Assert.Equal(2, Meadow().RespawnUnitCount);
            PlayedGame.Wait(1.2);
            game.Execute(new UpdateUnitZoneRespawnCountCommand("meadow"));
            game.Execute(new SpawnUnitsCommand(new() { [Meadow()] = 3 }));
            Assert.Equal((3, 0), (Meadow().UnitCount, Meadow().RespawnUnitCount));
        }

        var properties = game.Get<GamePropertiesModel>();
        // Six sale commands ran, but the three at the cave sold nothing and don't count.
        Assert.Equal((9, 3), (properties.Get(GameProperties.Ints.UnitsCatched), properties.Get(GameProperties.Ints.CargoSold)));
        Assert.Equal(9, game.Get<UnitsModel>().Get("hopper").CaughtCount);

        // Only the first hopper brought a reward.
        game.Execute(new OpenDropCommand(game.Data.Drops.First.Guid));
        Assert.True(game.Data.Drops.IsEmpty);
        Assert.Equal(5, game.Data.Currencies.Get("HardCurrency").Amount.Value.Value);

        UnitZoneModel Meadow() => game.Get<UnitZonesModel>().Get("meadow");

        void Step()
        {
            if (restartBetweenSteps) game.Restart();
        }
    }
}
