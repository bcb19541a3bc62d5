/*
 * Plays the first place and checks what its buildings, and the pointers that lead to them, show as
 * money, levels and load change. Tests with a PlayedPlace prepare the save or the hero's position,
 * enter the scene, change data through App and then turn some frames before they look, because the
 * systems answer only while frames run. The last test plays the whole game instead, where a page
 * can lie over the place, and turns its frames with the Turn at the end.
 */
using System.Globalization;
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game.Tests;

/// <summary>What buildings of the first place show.</summary>
public class BuildingTests
{
    [Fact]
    public void A_building_calls_from_afar_as_long_as_its_next_level_can_be_paid() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().Doing("Quest_0_1").Doing("Quest_1").Save()); // else the mark of a quest would stand there
        place.Enter("scenes/Main");
        place.Turn(3);
        place.System<ConstructionGeneratorSystem>().TryFind("upgrades", out var nest);
        var notifier = nest.Get<ConstructionNotifierComponent>().notifierObject;
        Assert.False(notifier.Active);

        // Money is the only thing that changes between the two checks, so it alone must bring up
        // the notifier.
        place.App.Write(static data => data.Currencies.Lookup["Money"].Amount.Value = 10);
        place.Turn(2);
        Assert.True(notifier.Active);

        // Walks him towards the nest, which lies near (-22, 26). Normalize gives the stick a
        // length of 1; the default further down lets go of it.
        place.System<JoystickInputSystem>().OnJoystickMove(Vector2.Normalize(new Vector2(-22, 26)));
        place.Wait(2);
        place.System<JoystickInputSystem>().OnJoystickMove(default);
        place.Wait(1);
        Assert.False(notifier.Active); // the sign is there now
    });

    [Fact]
    public void A_site_is_locked_until_its_condition_holds_and_grows_with_each_level() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.Enter("scenes/Main");
        place.Turn(3);
        place.System<ConstructionGeneratorSystem>().TryFind("black_market", out var entity);
        var market = entity.Get<SceneObjectComponent>().sceneObject;
        Assert.Equal("Ground plan, Locked", Shown());

        // The condition of this site is the level of another building: with upgrades at 2 the lock
        // gives way to the free sign, while the ground plan stays.
        place.App.Write(static data => data.Constructions.Lookup["upgrades"].Lvl.Value = 2);
        place.Turn(2);
        Assert.Equal("Ground plan, Free", Shown());

        place.App.Write(static data => data.Constructions.Lookup["black_market"].Lvl.Value = 3);
        place.Turn(2);
        Assert.Equal("Level 3", Shown());

        // Lists what is visible out of eleven names, in this fixed order. The whole text is
        // compared, so "Level 3" also proves that the ground plan, both signs and the lower levels
        // are gone.
        string Shown() => string.Join(", ", new[] { "Ground plan", "Locked", "Free" }.Concat(Enumerable.Range(1, 8).Select(static level => $"Level {level}")).Where(name => market.Find(name, inactive: true)!.IsActiveInScene));
    });

    [Fact]
    public void With_a_full_load_a_pointer_shows_the_way_back() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.Enter("scenes/Main");
        place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.HomePointerUnlocked, true));
        place.App.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.CargoSold, 8)); // the first sales are shown by arrows
        place.Turn(3);
        Assert.True(place.World.Filter.With<PlayerHeroMarker>().With<SceneObjectComponent>().Build().TryFirst(out var player));
        var pointer = player.Get<SceneObjectComponent>().sceneObject.Find("World pointer", inactive: true)!;
        for (var i = 0; i < 20; i++) place.App.Execute(new PutCargoToHeroCommand(CoreConstants.Heroes.PLAYER_GUID, "hopper", default, null));
        place.Turn(2);
        // A full load alone is not enough. Here he still stands where he began, and the pointer
        // comes only after he has walked away.
        Assert.False(pointer.Active);

        place.Hold(KeyCode.S); // no roof lies there, for which the pointer would make way
        place.Wait(4);
        place.Hold();
        place.Wait(2);
        // From the hero to the nest at (-22, 26), the goal of the way back. Both the arrow and the
        // place of the pointer around him are measured against this direction.
        var way = new Vector3(-22, 0, 26) - player.Get<PositionComponent>().position;
        var config = pointer.Get<WorldPointerConfig>()!;
        Assert.True(pointer.Active);
        Assert.InRange(float.Parse(config.distanceTxt.text.TrimEnd('M', 'm', '.', ' '), CultureInfo.InvariantCulture), way.Length() - 1, way.Length() * 1.3f); // it walks round a house
        Assert.True(Maths.Degrees(config.arrow.Forward, way) < 2);
        Assert.True(Maths.Degrees(config.root.LocalPosition, way) < 2);

        // He is still far away with a full load, so only the property can hide the pointer now.
        place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.HomePointerUnlocked, false));
        place.Turn(2);
        Assert.False(pointer.Active);
    });

    [Fact]
    public void One_pointer_leads_to_the_quest_until_a_full_load_has_to_go_home() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        // Set before Enter, so that he begins there. It is about 96 from the nest at (-22, 26),
        // far enough for the way home to be shown once he is loaded.
        place.App.Get<HeroesModel>().LocationPlayer.Position = new Vector3(24, 0, -58);
        place.Enter("scenes/Main");
        place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.HomePointerUnlocked, true));
        place.App.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.CargoSold, 8)); // the first sales are shown by arrows
        place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.QuestPointerUnlocked, true));
        place.Turn(3);
        place.System<ConstructionGeneratorSystem>().TryFind("pond", out var pond);
        Assert.True(place.World.Filter.With<PlayerHeroMarker>().With<SceneObjectComponent>().Build().TryFirst(out var player));
        // The mark is renewed before each frame: whatever the game has marked as its own target in
        // the last one is taken off again, so that the pond stays the only goal.
        for (var i = 0; i < 60; i++)
        {
            foreach (var other in place.World.Filter.With<QuestPointerTargetMarker>().Build()) other.Remove<QuestPointerTargetMarker>();
            pond.Set(new QuestPointerTargetMarker { picture = "pond" });
            place.Turn();
        }

        Assert.Equal("pond", Assert.Single(player.Get<SceneObjectComponent>().sceneObject.GetAllBelow<WorldPointerConfig>()).icon.picture);

        for (var i = 0; i < 20; i++) place.App.Execute(new PutCargoToHeroCommand(CoreConstants.Heroes.PLAYER_GUID, "hopper", default, null));
        place.Turn(2);
        // Single carries the proof here. If the pointer to the quest stood beside the one that
        // leads home, it would fail before the pictures are compared.
        var home = Assert.Single(player.Get<SceneObjectComponent>().sceneObject.GetAllBelow<WorldPointerConfig>());
        Assert.Equal("upgrades", home.icon.picture);
    });

    /// <summary>
    /// Each row gives where he stands, the building he is led to, and whether the arrow points
    /// straight at it. The key serves as the picture too, which shows below that the pointer
    /// belongs to this building.
    /// </summary>
    [Theory]
    [InlineData(0, 45, "spring", true)] // the nest stands in between
    [InlineData(-15, 45, "hero_skins", true)]
    [InlineData(45, 105, "Quester_Main", false)] // beyond the water
    [InlineData(45, 60, "Quester_Rocket_Main", true)] // over a bridge, but he sees it
    [InlineData(167, -77, "swap_stall", true)] // he sees this one, too
    public void A_pointer_leaves_the_straight_line_only_for_a_detour(float x, float z, string key, bool isStraight) => OwnThread.Run(() =>
    {
        // The levels in the save decide which buildings there are to lead to. Only the row of
        // swap_stall gets winter_base at level 2; the others have it at 1.
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", 9).With("black_market", 4).With("winter_base", key == "swap_stall" ? 2 : 1).After("Quest_5").Save());
        place.App.Get<HeroesModel>().LocationPlayer.Position = new Vector3(x, 0, z);
        place.Enter("scenes/Main");
        place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.QuestPointerUnlocked, true));
        place.Turn(3);
        place.System<ConstructionGeneratorSystem>().TryFind(key, out var building);
        Assert.True(place.World.Filter.With<PlayerHeroMarker>().With<SceneObjectComponent>().Build().TryFirst(out var player));
        for (var i = 0; i < 60; i++)
        {
            foreach (var rare in place.World.Filter.With<CanContainSpecialUnitWorldPointMarker>().Build()) rare.Destroy(); // the view would lean to it
            foreach (var other in place.World.Filter.With<QuestPointerTargetMarker>().Build()) other.Remove<QuestPointerTargetMarker>();
            building.Set(new QuestPointerTargetMarker { picture = key });
            place.Turn();
        }

        var pointer = Assert.Single(player.Get<SceneObjectComponent>().sceneObject.GetAllBelow<WorldPointerConfig>());
        Assert.Equal(key, pointer.icon.picture);
        // The angle between the arrow and the straight line to the building. Under 2 degrees
        // counts as straight; a detour has to turn it by more than 10, yet less than 45, so that
        // it still leads roughly there.
        var away = Maths.Degrees(pointer.arrow.Forward, building.Get<ConstructionComponent>().position - player.Get<PositionComponent>().position);
        Assert.True(isStraight ? away < 2 : away is > 10 and < 45, $"{away} degrees");

        // It says how far one walks, so that the number falls on the right way only.
        var direct = Vector3.Distance(building.Get<ConstructionComponent>().position, player.Get<PositionComponent>().position);
        // Takes the unit off the end before parsing, so that "60 m" becomes 60.
        var said = float.Parse(pointer.distanceTxt.text.TrimEnd('M', 'm', '.', ' '), CultureInfo.InvariantCulture);
        // With 60 in a straight line, a straight pointer may say 59 to just under 90, and one with
        // a detour must say more than 63.
        Assert.True(isStraight ? said >= direct - 1 && said < direct * 1.5f : said > direct + 3, $"{said} instead of {direct}");
    });

    [Fact]
    public void A_new_level_is_celebrated_as_soon_as_the_place_is_in_sight() => WholeGame.Play([static game =>
    {
        World.Default.System<ConstructionGeneratorSystem>().TryFind("upgrades", out var nest);
        var sparks = nest.Get<SceneObjectComponent>().sceneObject.Find("Hooray", inactive: true)!.Get<Particles>()!;
        World.Default.System<ConstructionUiDynamicDataSystem>().Dismiss(); // or the key would close the nest's card
        // Runs for the levels 2 and 3 with the same sparks, so the second pass shows that they
        // burst anew for each level and not just once.
        for (var level = 2; level < 4; level++)
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["Money"].Amount.Value = 100;
            // Brings up the question that has to cover the place before the level rises. The key
            // is held for one frame and let go, so that the next pass can press it again.
            Input.KeyDown(KeyCode.Escape);
            Turn(1);
            Input.KeyUp(KeyCode.Escape);
            World.Default.Execute(new UpgradeConstructionCommand("upgrades", 1));
            Turn(10);
            Assert.Equal(0, sparks.Count); // a question covers the place

            // Takes the question away. The burst was held back until now and must be complete two
            // frames later.
            game.App.FlowContext.RootNavigator.Pop();
            Turn(2);
            Assert.Equal(sparks.burst, sparks.Count);
            // Time for the sparks to die down, as the next pass expects to begin with none.
            Turn(120);
        }
    }], content: "");

    static void Turn(int frames)
    {
        for (var i = 0; i < frames; i++) Frame.Turn(PlayedPlace.Step);
    }
}
