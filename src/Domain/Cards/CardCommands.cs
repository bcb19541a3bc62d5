/*
 * Changes the saved parts of cards and turns them into levels. A card holds no level of its own:
 * UpgradeCardCommand has UpgradeCommand raise the linked upgrade, and takes the parts only once
 * that level has really changed.
 */
namespace Grellix.Domain;

/// <summary>Adds collected parts of a card.</summary>
public readonly record struct AddCardPartsCommand(string CardKey, int Parts) : ICommand;

/// <summary>Buys a level of the card's upgrade with its price and the parts.</summary>
public readonly record struct UpgradeCardCommand(string CardKey) : ICommand;

/// <summary>Creates the saved cards.</summary>
public readonly record struct InitialConfigureCardsCommand : ICommand;

public sealed class AddCardPartsCommandHandler(CardsModel cards) : ICommandHandler<AddCardPartsCommand>
{
    public void Execute(CommandContext context, AddCardPartsCommand command)
    {
        if (cards.TryGet(command.CardKey, out var card)) card.Data.CurrentPartsCount.Value += command.Parts;
        else Log.Error($"Card {command.CardKey} not found");
    }
}

public sealed class UpgradeCardCommandHandler(CardsModel cards) : ICommandHandler<UpgradeCardCommand>
{
    public void Execute(CommandContext context, UpgradeCardCommand command)
    {
        // CanBeUpgraded also tests the availability, so this order keeps the two messages apart:
        // asked first, it would blame the parts for an upgrade that isn't available.
        if (!cards.TryGet(command.CardKey, out var card)) Log.Error($"Card {command.CardKey} not found");
        else if (card.Upgrade.UpgradeAvailability.Type != UpgradeAvailabilityType.Available) Log.Error("Upgrade is not available");
        else if (!card.CanBeUpgraded) Log.Error($"Not enough {command.CardKey} parts");
        else
        {
            // Both are read before the purchase, because LevelParts follows the level. If level 2
            // asks for 20 parts and level 3 for 30, reading it afterwards would take 30.
            var (level, parts) = (card.Level, card.LevelParts);
            context.Execute(new UpgradeCommand(card.UpgradeKey, "", false));
            // UpgradeCommand returns no result, so an unchanged level is the sign that nothing was
            // bought, and the parts stay.
            if (card.Level == level) return;
            card.Data.CurrentPartsCount.Value -= parts;
            context.RequestUserDataSave();
        }
    }
}

public sealed class InitialConfigureCardsCommandHandler(LookupCollection<CardDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureCardsCommand, CardDef, CardData>(defs, gameData.Cards);
