/*
 * Adds one console button that starts the flow of the planet selection, even while another flow is
 * running.
 */
namespace Grellix.Game;

/// <summary>Leads to any planet.</summary>
sealed class PlanetButtons : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world) =>
        buttons.RegisterAction("All planets", () => world.InitiateFlow(new OpenMinigameGalaxySkirmoraSelectionScreenFlow(), checkSingle: false).Forget());
}
