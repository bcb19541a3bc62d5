/*
 * Starts a new "meadow" game and checks the number of units in its zone and the player's health.
 */
namespace Grellix.Domain.Tests;

public sealed class LoopTests
{
    [Fact]
    public void A_new_game_begins()
    {
        using var game = new PlayedGame("meadow");
        Assert.Equal(3, game.Get<UnitZonesModel>().Get("meadow").UnitCount);
        Assert.Equal(50, game.Get<HeroesModel>().LocationPlayer.CurrentHealth);
    }
}
