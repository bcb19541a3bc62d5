/*
 * Registers console buttons that raise the current location's level by one through
 * SetPlayerLevelCheatFlow, and that apply a perk by its key.
 */
namespace Grellix.Game;

/// <summary>A new level at once, and each perk without its card.</summary>
sealed class LevelButtons(LocationsModel locations, PerksModel perks) : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons = buttons.In(ConsoleGroups.Levels);
        // The target is worked out at the click, not here: at level 4 it is 5, on the next press
        // 6.
        buttons.Known("level up, next level").RegisterAction("+1 level", () => world.OpenInTurn(new SetPlayerLevelCheatFlow(locations.Current.CurrentLevel + 1, OpenGatesSilently: false)).Forget());
        foreach (var perk in perks.Values)
            buttons.RegisterCommand($"+1 {DeveloperButtonsModule.Title(perk.LocalizeTitleKey ?? perk.Key)} ({perk.Rarity})", () => new ApplyLevelUpPerkDropsCommand(perk.Key));
    }
}
