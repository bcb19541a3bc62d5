/*
 * Registers one console button that opens the galaxy selection screen, passing checkSingle as
 * false.
 */
namespace Grellix.Game;

/// <summary>Flies anywhere.</summary>
sealed class PlanetButtons : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world) =>
        buttons.In(ConsoleGroups.Places).RegisterAction("All planets", () => world.Open(new OpenMinigameGalaxySkirmoraSelectionScreenFlow(), checkSingle: false));
}
