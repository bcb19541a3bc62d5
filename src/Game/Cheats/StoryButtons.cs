/*
 * Registers one console button that flips IgnoreCameras: the property is read at the click and its
 * opposite is written.
 */
namespace Grellix.Game;

sealed class StoryButtons(GamePropertiesModel properties) : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world) => buttons.In(ConsoleGroups.Places).RegisterCommand(
        "Camera flights on or off", () => new SetBoolGamePropertyCommand(GameProperties.Booleans.IgnoreCameras, !properties.Get(GameProperties.Booleans.IgnoreCameras)));
}
