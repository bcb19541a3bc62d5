/*
 * Makes a button in the Creature group for each card, which adds ten parts of it, and for each
 * timed card, which adds one. The drop is built inside the lambda, so each press gets a new
 * command.
 */
namespace Grellix.Game;

/// <summary>Parts of each card, and the timed ones.</summary>
sealed class CardButtons(LookupCollection<CardDef> cards, LookupCollection<TimedCardDef> timedCards) : IDeveloperButtons
{
    const int Parts = 10;

    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons = buttons.In(ConsoleGroups.Creature);
        foreach (var card in cards.Items) buttons.RegisterCommand($"+{Parts} {DeveloperButtonsModule.Title(card.key)}", () => new AddDropCheatCommand(Drop.Int("card", card.key, Parts)));
        foreach (var card in timedCards.Items) buttons.RegisterCommand(DeveloperButtonsModule.Title(card.key), () => new AddDropCheatCommand(Drop.Int("timed_card", card.key, 1)));
    }
}
