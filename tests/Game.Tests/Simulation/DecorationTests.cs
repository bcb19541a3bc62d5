/*
 * Two tests act on the game by a command, a write or a tap, let some turns pass, and look at what
 * is there then: the first for an object in the scene, the second for texts on the screen.
 */
namespace Grellix.Game.Tests;

public class DecorationTests
{
    [Fact]
    public void A_decoration_hangs_where_its_type_belongs_while_it_is_chosen() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        place.Enter("scenes/Main");
        place.Turn(3);
        Assert.Null(Scenes.Find("Weathercock"));

        place.App.Execute(new OpenDecorationDropCommand(Drop.Int("decor", "weathercock", 1)));
        place.Turn(3);
        Assert.Equal("Top", Scenes.Find("Weathercock")?.Transform.Parent?.Object.Name);

        // Only the choice is undone here, so it is the choice that keeps the object in the scene.
        place.App.Write(static data => data.Decorations.Lookup["weathercock"].IsSelected.Value = false);
        place.Turn(3);
        Assert.Null(Scenes.Find("Weathercock"));
    });

    [Fact]
    public void Of_animals_that_a_film_shows_only_the_film_tells() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("campfire_2").Pos - 14 * System.Numerics.Vector3.UnitZ);
        TestInterface.Turn(120);
        TestInterface.Tap("2.40K");
        var (isAnnounced, isShown) = (false, false);
        // Either text may be up for a few turns only, so each turn adds to the flags.
        for (var i = 0; i < 600; i++)
        {
            TestInterface.Turn();
            isAnnounced |= ScreenLayers.Find(LocalizationService.Localize("ZONE_OPENED_twirlers")) is not null;
            isShown |= ScreenLayers.Find(LocalizationService.Localize("FOCUS_twirlers")) is not null;
        }

        // Level 1 proves that the tap has built something; without it a missing announcement would
        // prove nothing.
        Assert.Equal((1, false, true), (game.Get<ConstructionsModel>().Get("campfire_2").Lvl, isAnnounced, isShown));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("winter_base", 3).With("campfire_1", 1).Owning(10000, CurrencyKeys.SnowFlake));
}
