/*
 * Raises and lowers the player's level with the debug button and looks at what the game makes of
 * it. The first session goes to 20 by way of the level pages, to 30 without them and back to 5;
 * the second starts from the same data folder, so it sees 5 only if that was saved. Set writes the
 * wishes and presses the button, GoOn clears what covers the screen.
 */
namespace Grellix.Game.Tests;

public sealed class PlayerLevelCheatTests
{
    const string Button = "Set player level (Target Level + Skip LevelUp)";

    /// <summary>Up with each level's page, up without any, and back. What then is due to open does.</summary>
    [Fact, Trait("Pace", "slow")]
    public void The_level_is_set_with_its_pages_without_them_and_back() => WholeGame.Play(
        [
            static game =>
            {
                var location = game.Get<LocationsModel>().Current;
                Set(game, 20, skipsPages: false);
                // Reaching level 20 isn't enough, as the last perk choice may still be pending. A
                // game that gets stuck leaves after 1000 rounds, and the assertion below then
                // names the page on top.
                for (var i = 0; i < 1000 && (location.CurrentLevel < 20 || game.Data.LevelUpPerkSelection.IsPending.Value); i++)
                {
                    if (ScreenLayers.Find("slot0View") is not null) TestInterface.Tap("slot0View");
                    else if (game.App.FlowContext.RootNavigator.Count > 1) GoOn(); // from what the level has brought
                    TestInterface.Turn(20);
                }

                Assert.True(location.CurrentLevel == 20, $"Level {location.CurrentLevel}, {game.App.FlowContext.RootNavigator.Top.Name}");
                Set(game, 30, skipsPages: true);
                Assert.Equal((30, false), (location.CurrentLevel, game.Data.LevelUpPerkSelection.IsPending.Value));
                var gates = World.Default.System<GateSystem>();
                foreach (var gate in gates.GetGateEntities()) Assert.False(gates.IsReadyToOpen(gate));
                Set(game, 5, skipsPages: true);
                Assert.Equal((5, BigDouble.Zero), (location.CurrentLevel, location.Exp));
            },
            static game => Assert.Equal(5, game.Get<LocationsModel>().Current.CurrentLevel),
        ],
        changeModules: static modules =>
        {
            // The modules stay as they are; the callback only serves to switch the console on
            // during the boot, before a session looks for its button.
            DebugConsole.IsEnabled = true;
            return modules;
        },
        content: "");

    /// <summary>Pages are closed, and an opening gate waits for a tap anywhere.</summary>
    static void GoOn()
    {
        if (ScreenLayers.Find("Tap to go on") is not null) TestInterface.Tap("Tap to go on");
        Input.KeyDown(KeyCode.Escape);
        TestInterface.Turn(2);
        Input.KeyUp(KeyCode.Escape);
    }

    static void Set(WholeGame game, int level, bool skipsPages)
    {
        game.Get<World>().Execute(new SetIntGamePropertyCommand(GameProperties.Ints.CheatTargetLevel, level));
        game.Get<World>().Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatSkipLevelUpPresentation, skipsPages));
        // Both properties must be written before the press. Single throws if no button, or more
        // than one, has this name.
        DebugConsole.Entries.OfType<DebugButton>().Single(static button => button.Name == Button).Action();
        TestInterface.Turn(30);
    }
}
