/*
 * Sends the player to another place with RequestLocationChangeCommand and checks that he can
 * really play where he ends up. GoTo asks and gives the change 240 frames, four seconds, to
 * finish. AssertPlays then looks at the saved place, the open page and whether the player walks.
 */
namespace Grellix.Game.Tests;

/// <summary>To another place and back.</summary>
public class LocationFlowTests
{
    [Fact]
    public void The_player_goes_to_another_place_and_returns() => WholeGame.Play([
        game =>
        {
            GoTo(game, "Orchard");
            AssertPlays(game, "Orchard");
        },
        game =>
        {
            // A new session without any request: the place must have been saved with the game.
            AssertPlays(game, "Orchard");
            GoTo(game, "Main");
            AssertPlays(game, "Main");
            Assert.Empty(game.Warnings);
        },
    ]);

    [Fact]
    public void Who_cannot_enter_a_place_is_back_where_he_was() => WholeGame.Play([game =>
    {
        // The definition now points to a scene that doesn't exist, so the change begins and fails
        // on the way.
        game.Get<LookupCollection<LocationDef>>().Items.First(static place => place.key == "Orchard").locationScene = "scenes/Nowhere";
        GoTo(game, "Orchard");
        AssertPlays(game, "Main");
        // The wish has to be taken back too, or it would still name the Orchard.
        Assert.Equal("Main", game.Data.DesiredLocation.Value);
        Assert.Contains(game.Warnings, static message => message.Contains("can't be entered"));
    }]);

    static void GoTo(WholeGame game, string place)
    {
        game.App.FlowContext.Execute(new RequestLocationChangeCommand(place));
        Turn(240);
    }

    static void AssertPlays(WholeGame game, string place)
    {
        Turn(30);
        Assert.Equal(place, game.Data.CurrentLocation.Value);
        Assert.Equal("main_menu", game.App.Navigator!.Top.Name);
        Assert.NotNull(ScreenLayers.Find("CargoState"));

        var player = game.Get<HeroesModel>().LocationPlayer;
        var before = player.Position;
        Input.KeyDown(KeyCode.S);
        Turn(30);
        Input.KeyUp(KeyCode.S);
        Assert.NotEqual(before, player.Position);
    }

    static void Turn(int frames)
    {
        for (var i = 0; i < frames; i++) Frame.Turn(1 / 60d);
    }
}
