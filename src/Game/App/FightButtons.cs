/*
 * Registers two console actions that look up their system, and the player, only when pressed, so
 * nothing of the fight has to exist at registration.
 */
namespace Grellix.Game;

/// <summary>For trying out what hurts.</summary>
sealed class FightButtons(HeroesModel heroes) : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons.RegisterAction("Die", () => world.System<HeroUnstuckSystem>().UnstuckPlayer(heroes.LocationPlayer.Guid));
        buttons.RegisterAction("Throw System Exception", () => world.System<DebugSystem>().ThrowExceptionOnNextUpdate());
    }
}
