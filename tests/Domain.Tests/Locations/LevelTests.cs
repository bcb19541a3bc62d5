/*
 * Checks the old and the new system of levels, the experience that a level costs, and how zone and
 * location are determined. A plain PlayedGame uses the old levels; WithNewLevels switches the new
 * ones on. The tests change the state through commands or direct writes and then read the location
 * and hero models.
 */
namespace Grellix.Domain.Tests;

public sealed class LevelTests
{
    /// <summary>
    /// The feature is switched on in the table first and the restart makes it count. The caller
    /// owns the returned game and has to dispose of it.
    /// </summary>
    static PlayedGame WithNewLevels()
    {
        var game = new PlayedGame("meadow");
        game.Replace("features", "\"0\"", "\"1\"");
        game.Restart();
        return game;
    }

    // Old levels take 10, 20, 30, 40; new ones 5, 10, 15, 20, 25, 30, 35.
    [Fact]
    public void Levels_of_both_systems_are_converted_by_experience()
    {
        using var game = WithNewLevels();
        var location = game.Get<LocationsModel>().Main;
        // Rounds up to the first new level that starts at no less experience. Old level 2 starts
        // at 10, new level 2 at 5 and new level 3 at 15, so the result is 3. Old level 3 starts at
        // 30, exactly where new level 4 does.
        Assert.Equal([1, 3, 4, 6, 7, 8], Enumerable.Range(1, 6).Select(location.GetNewLevelForOldLevel));

        int[] aligned = [.. Enumerable.Range(0, 8).Select(index =>
        {
            game.Write(_ => location.Data.NewLevelIndex.Value = index);
            return location.ComputeAlignedOldLevelIndex();
        })];
        // The way back rounds down. New index 4 stands for 5 + 10 + 15 + 20 = 50 experience; old
        // index 2 needs 30 and old index 3 needs 60, so the result is 2.
        Assert.Equal([0, 0, 1, 2, 2, 3, 4, 4], aligned);

        game.Write(_ => location.Data.LevelIndex.Value = 3);
        // The first three old levels cost 10 + 20 + 30.
        Assert.Equal(60, location.ComputeSpentOldExp());
        Assert.Equal(7, game.Get<LocationsModel>().Get("Minigame").GetNewLevelForOldLevel(7));
    }

    /// <summary>Gates and quests ask for them, and saved games have them.</summary>
    [Fact]
    public void Old_levels_stand_for_the_same_stars_as_ever()
    {
        using var game = new GuidedGame();
        Assert.Equal([1, 5, 7, 8, 10, 13, 17, 20, 24, 29], Enumerable.Range(1, 10).Select(game.Get<LocationsModel>().Main.GetNewLevelForOldLevel));
    }

    [Fact]
    public void A_level_costs_its_experience_and_the_rest_stays()
    {
        using var game = new PlayedGame("meadow");
        var location = game.Get<LocationsModel>().Current;
        // The first two levels cost 10 + 20, which leaves 1. The next one costs 30 and is refused.
        game.Execute(new AddExpCommand(31));
        game.Execute(new IncrementLevelCommand());
        game.Execute(new IncrementLevelCommand());
        Assert.Equal((3, 1), (location.CurrentLevel, location.Exp.RoundToIntUnsafe()));
        Assert.Equal("No enough exp", Assert.Throws<InvalidOperationException>(() => game.Execute(new IncrementLevelCommand())).Message);

        // This command raises the level although only 1 of 30 is there, and leaves no experience
        // over.
        game.Execute(new IncrementLevelToNextCommand());
        Assert.Equal((4, 0), (location.Level, location.Exp.RoundToIntUnsafe()));
        game.Execute(new IncrementLevelToNextCommand());
        Assert.Equal("At max level", Assert.Throws<InvalidOperationException>(() => game.Execute(new IncrementLevelToNextCommand())).Message);
        // All four level costs are used up, so further experience isn't kept.
        game.Execute(new AddExpCommand(5));
        Assert.Equal(0, location.Exp);
    }

    [Fact]
    public void New_levels_take_the_old_ones_along()
    {
        using var game = WithNewLevels();
        var location = game.Get<LocationsModel>().Current;
        // The new levels cost 5 + 10 and leave 1. The old index stays 0 after the first, as 5 is
        // less than the 10 it needs, and becomes 1 after the second, at 15.
        game.Execute(new AddExpCommand(16));
        game.Execute(new IncrementLevelCommand());
        Assert.Equal((2, 0), (location.CurrentLevel, location.LevelIndex));
        game.Execute(new IncrementLevelCommand());
        Assert.Equal((3, 1, 1), (location.CurrentLevel, location.LevelIndex, location.Exp.RoundToIntUnsafe()));
    }

    [Theory]
    [InlineData(-149.9f, "Default")]
    [InlineData(-150, "World3")]
    public void The_zone_is_found_from_the_creature_s_place(float z, string zone)
    {
        using var game = new PlayedGame("meadow");
        Assert.Equal("Default", game.Data.CurrentLocationZone.Value);
        // The zone is looked up when the game starts, hence the restart. The border itself belongs
        // to World3: −150 is inside, −149.9 is not yet.
        game.Get<HeroesModel>().MainPlayer.Position = new(0, 0, z);
        game.Restart();
        Assert.Equal(zone, game.Data.CurrentLocationZone.Value);
    }

    [Fact]
    public void A_location_changes_in_two_steps_and_unknown_ones_never()
    {
        using var game = new PlayedGame("meadow");
        game.Execute(new RequestLocationChangeCommand("Minigame"));
        // The unknown location must not replace the request for Minigame, which the sync below
        // still carries out.
        game.Execute(new RequestLocationChangeCommand("Atlantis"));
        Assert.Equal("Main", game.Get<LocationsModel>().Current.Key);
        // Lowered so that full health after the change can only come from the change itself.
        game.Write(static data => data.Heroes.HeroByGuid["playerMinigame"].Health.Value = 1);
        game.Execute(new SyncLocationCommand());
        Assert.Equal(game.Get<HeroesModel>().LocationPlayer.Health, game.Get<HeroesModel>().LocationPlayer.CurrentHealth); // the way was a rest
        Assert.Equal("playerMinigame", game.Get<HeroesModel>().LocationPlayer.Guid);
        // Only LocationPlayer follows the location; MainPlayer stays the same hero.
        Assert.Equal("player", game.Get<HeroesModel>().MainPlayer.Guid);
    }
}
