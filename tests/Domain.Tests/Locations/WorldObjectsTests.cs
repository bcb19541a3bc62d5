/*
 * Plays the "meadow" game and checks campfires, decorations, zone levels, teleports, camera
 * settings and the helper that tells zones apart. The test framework builds the class anew for
 * each test, so each has a game of its own, and Dispose closes it. A test changes the state with
 * commands through Execute, or puts it straight into the data through Write, and then reads the
 * models. Models are mostly fetched once, before the change, so they have to answer from the
 * present data.
 */
namespace Grellix.Domain.Tests;

/// <summary>The smaller things that stand in the world.</summary>
public sealed class WorldObjectsTests : IDisposable
{
    readonly PlayedGame game = new("meadow");

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_campfire_reaches_farther_with_its_construction()
    {
        var fire = game.Get<CampfiresModel>().Get("cave");
        Assert.Equal((4, 5), (fire.HeatPower.RoundToIntUnsafe(), fire.HeatRadius.RoundToIntUnsafe()));
        // The fire was fetched before this write, so its values must follow the building's level
        // at each reading: power goes from 4 to 8 and radius from 5 to 7.
        game.Write(data => data.Constructions.Get("cave").Lvl.Value = 3);
        Assert.Equal((8, 7), (fire.HeatPower.RoundToIntUnsafe(), fire.HeatRadius.RoundToIntUnsafe()));
        Assert.Equal((6, 8), (fire.CurrentHeatBoostValue.RoundToIntUnsafe(), fire.NextHeatBoostValue.RoundToIntUnsafe()));
    }

    [Fact]
    public void Of_each_type_the_last_won_decoration_is_shown_while_it_may()
    {
        var decorations = game.Get<DecorationsModel>();
        // The order counts: "fir" is won after "oak", both are shown as the tree, and so "fir"
        // takes its place, while "fence" is of the other type.
        foreach (var key in new[] { "fence", "oak", "fir" })
        {
            game.Execute(new QueueDropCommand(Drop.Int("decor", key, 1), DropSourceType.InGame, "test", key, false, ScreenType.General));
            // First is taken for the drop that was just queued, which holds only while no other
            // drop waits before it.
            game.Execute(new OpenDropCommand(game.Data.Drops.First.Guid));
        }

        Assert.Equal("fir fence", Shown());
        game.Execute(new SelectDecorationCommand("oak"));
        Assert.Equal("oak fence", Shown());
        game.Execute(new SelectDecorationCommand("fir"));
        game.Write(data => data.Constructions.Get("upgrades").Lvl.Value = 5);
        // The reset runs for those that may stay as well, and must leave them: after level 5 "fir"
        // gives way to "oak" although it was selected last, but the fence remains.
        foreach (var decoration in decorations.Values) game.Execute(new ResetDecorationCommand(decoration.Key));
        Assert.Equal("oak fence", Shown());

        string Shown() => string.Join(" ", new[] { "tree", "fence" }.Select(type => decorations.TryGetSelected(type, out var shown) ? shown.Key : "none"));
    }

    [Fact]
    public void Zone_levels_open_by_what_was_ever_earned()
    {
        var levels = game.Get<ZoneLevelsModel>();
        Assert.Equal("first", levels.Next?.Key);
        game.Execute(new AddExpCommand(4));
        game.Write(data => data.Currencies.Get("Money").AddAmount(150));
        // The balance is back where it was, so a level that asks for money can open only by the
        // sum that was ever earned.
        game.Write(data => data.Currencies.Get("Money").RemoveAmount(150));
        // ToList fixes the choice before the first unlock, because unlocking changes what
        // CanBeUnlocked answers.
        foreach (var level in levels.LocationValues.Where(level => level.CanBeUnlocked).ToList()) game.Execute(new UnlockZoneLevelCommand(level.Key));

        var location = game.Get<LocationsModel>().Current;
        // One level was opened, and the 4 points of experience were used up by it.
        Assert.Equal(("second", 1, 0), (levels.Next?.Key, location.LevelIndex, location.Exp.RoundToIntUnsafe()));
        game.Execute(new OpenDropCommand(game.Data.Drops.First.Guid));
        Assert.Equal(3, game.Data.Currencies.Get("HardCurrency").Amount.Value.Value);

        using var log = new LogCapture();
        // "first" is open already. A second unlock is refused with a message, not with an
        // exception.
        game.Execute(new UnlockZoneLevelCommand("first"));
        Assert.Equal(["Zone can't be opened."], log.Messages);
    }

    [Fact]
    public void The_planet_is_left_only_by_the_way_home()
    {
        var heroes = game.Get<HeroesModel>();
        // The two keys differ only in the case of "home": after this one the minigame player
        // stands in the location, and only the one in capitals brings back "player".
        game.Execute(new TeleportToOtherPlanetCommand("teleport-to-home"));
        Assert.Equal("playerMinigame", heroes.LocationPlayer.Guid);
        game.Execute(new TeleportToOtherPlanetCommand("teleport-to-HOME"));
        Assert.Equal("player", heroes.LocationPlayer.Guid);

        var (portal, home) = (game.Get<TeleportsModel>().Get("portal"), game.Get<UpgradeConstructionsModel>().Get("upgrades"));
        game.Execute(new IncrementTeleportUseCountCommand("portal"));
        // An unknown key must neither throw nor count for another teleport, so the portal stays at
        // 1.
        game.Execute(new IncrementTeleportUseCountCommand("unknown"));
        Assert.Equal((1, false), (portal.UsedCount, home.HasLevelNotifier)); // the next level comes with its beds
        game.Write(data =>
        {
            foreach (var farm in game.Get<UnitFarmsModel>().Values) farm.Data.IsUnlocked.Value = true;
        });
        Assert.True(home.HasLevelNotifier); // and costs nothing itself
    }

    [Fact]
    public void A_zone_without_camera_settings_gets_plain_ones()
    {
        var settings = game.Get<CameraSettingsModel>();
        Assert.Equal(new CameraSettingsForLocation("Default", 2, 3, 4, 50), settings.GetCameraSettingsForLocation("Default"));
        using var log = new LogCapture();
        // "World3" has no settings here. The substitute has the key "default" in small letters,
        // which tells it from the real "Default", and one message is logged.
        Assert.Equal(new CameraSettingsForLocation("default", 1, 1, 1, 600), settings.GetCameraSettingsForLocation("World3"));
        Assert.Single(log.Messages);
    }

    [Fact]
    public void An_area_of_a_place_counts_at_any_height_and_there_is_one_helper()
    {
        // The box lies around its position: with width 10 and depth 4 at (100, 50) it covers x
        // from 95 to 105 and z from 48 to 52. So z = 51 is inside even at height 900, and z = 53
        // is outside.
        var area = new SceneObject("Third world").Add<BoxCollider>();
        (area.width, area.depth) = (10, 4);
        area.Transform.Position = new(100, 0, 50);
        var helper = new SceneObject("Helper").Add<ZoneInfoHelper>();
        helper.world3Collider = area;

        Assert.True(helper.IsInWorld3(new(104, 900, 51)));
        Assert.False(helper.IsInWorld3(new(104, 0, 53)));
        // Only world3Collider was set. Without a collider for the utility room the answer is
        // false, not an exception.
        Assert.False(helper.IsInUtilityRoom(new(100, 0, 50)));

        _ = new SceneObject("Another").Add<ZoneInfoHelper>();
        Assert.Same(helper, ZoneInfoHelper.Instance);
        helper.Object.Destroy();
        // Some time has to pass before the destroyed helper is gone. The second one doesn't move
        // up into its place, so Instance ends as null.
        PlayedGame.Wait(0.1);
        Assert.Null(ZoneInfoHelper.Instance);
    }
}
