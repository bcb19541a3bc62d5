/*
 * Sets levels at home in a GuidedGame and checks what they give the minigame player on a planet.
 * The first test covers the head start, which has to be taken before it shows in a parameter, and
 * the second the health that comes from the carousel.
 */
namespace Grellix.Domain.Tests;

public class HeadStartTests
{
    [Theory]
    [InlineData("Catching_Tentacles", 0, HeroParameter.RodsCount, 0, 2)]
    [InlineData("Catching_Tentacles", 1, HeroParameter.RodsCount, 1, 4)] // 4 instead of 2
    [InlineData("Catching_Tentacles", 3, HeroParameter.RodsCount, 1, 4)]
    [InlineData("HP", 3, HeroParameter.Health, 0, 100)]
    [InlineData("HP", 4, HeroParameter.Health, 1, 130)]
    [InlineData("HP", 60, HeroParameter.Health, 1, 130)]
    public void Whatever_has_doubled_at_home_is_ahead_on_a_planet(string upgrade, int level, HeroParameter parameter, int ahead, int value)
    {
        using var game = new GuidedGame();
        // The level has to be in the data before ResetState, so that the planet begins its run
        // with it.
        game.Write(data => data.Upgrades.Lookup[upgrade].Lvl.Value = level);
        var planet = game.Get<MinigamesModel>().Get("Planet_Lamp");
        planet.ResetState();
        // The order matters: the head start is read first and then taken, and only after that is
        // the player's value read. HP at level 3 gives none and 100 health, level 4 gives one and
        // 130, and level 60 still only one.
        Assert.Equal((ahead, ahead > 0), (planet.GetHeadStart(parameter), planet.TakeHeadStart()));
        Assert.Equal(value, game.Get<HeroesModel>().MinigamePlayer.GetParameterValue(parameter).RoundToIntUnsafe());
    }

    [Theory]
    [InlineData(5, 100), InlineData(6, 130), InlineData(10, 250)]
    public void Who_has_friends_from_the_stars_on_his_carousel_has_more_health_there(int level, int health)
    {
        using var game = new GuidedGame();
        game.Write(data => data.Constructions.Lookup["carousel"].Lvl.Value = level);
        // The rows fit 30 health for each level above 5: level 6 gives 130, and level 10 gives 100
        // + 5 * 30 = 250.
        Assert.Equal(health, game.Get<HeroesModel>().MinigamePlayer.GetParameterValue(HeroParameter.Health).RoundToIntUnsafe());
    }
}
