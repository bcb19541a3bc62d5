/*
 * Registers console buttons that give loot boxes, single decorations and a view of the pause
 * screen. Most rewards go through AddDropCheatCommand, while the one with flying icons is queued
 * with a source and a screen type.
 */
namespace Grellix.Game;

sealed class RewardButtons(LookupCollection<DecorationDef> decorations, LookupCollection<CurrencyDef> currencies) : IDeveloperButtons
{
    /// <summary>
    /// Shared by three of the reward buttons: 25 of the hard currency and 250 money.
    /// </summary>
    static readonly Drop[] drops = [Drop.BigDouble("currency", CurrencyKeys.HardCurrency, 25), Drop.BigDouble("currency", CurrencyKeys.Money, 250)];

    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons = buttons.In(ConsoleGroups.Currencies);
        buttons.RegisterCommand("Reward", () => new AddDropCheatCommand(Drop.LootBox("lootbox", "reward", drops)));
        // Put together at the click: 20 experience, then 3 of each defined currency.
        buttons.RegisterCommand("Reward of all kinds", () => new AddDropCheatCommand(Drop.LootBox("lootbox", "reward",
            [Drop.BigDouble("exp", "main", 20), .. currencies.Items.Select(static currency => Drop.BigDouble("currency", currency.key, 3))])));
        // Holds the same drops as "Reward"; the loot box's key is what differs.
        buttons.RegisterCommand("Reward in a chest", () => new AddDropCheatCommand(Drop.LootBox("lootbox", "first_catch", drops)));
        buttons.RegisterCommand("Reward with flying icons", () => new QueueDropCommand(Drop.LootBox("lootbox", "reward", drops), DropSourceType.InGame, "cheat", "cheat_console", true, ScreenType.General));
        buttons.RegisterAction("Pause screen", () => world.Open(new OpenPauseScreenFlow(5, (int)ExecuteWhilePausedType.BlinkAttackZone)));
        foreach (var decoration in decorations.Items)
            buttons.In(ConsoleGroups.Buildings).RegisterCommand(LocalizationService.Localize(decoration.key, decoration.key), () => new AddDropCheatCommand(Drop.Int("decor", decoration.key, 1)));
    }
}
