/*
 * Adds two console buttons for the reactor, each of which sends its own command when pressed.
 */
namespace Grellix.Game;

sealed class ReactorButtons : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons.RegisterAction("Reset Reactor", () => world.Execute(new ResetReactorCommand()));
        buttons.RegisterAction("Activate Reactor", () => world.Execute(new ActivateReactorCheatCommand()));
    }
}
