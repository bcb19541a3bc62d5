namespace Grellix.Domain;

/// <summary>Puts a newly rolled item beside the one in its slot.</summary>
/// <param name="ItemKey">The slot.</param>
/// <param name="Rarity">As it was drawn.</param>
/// <param name="Level">That of the construction.</param>
/// <param name="IncreaseRollCount">Only this slot was rolled, which makes the next such roll dearer.</param>
public readonly record struct SetNewComputerItemCommand(string ItemKey, int Rarity, int Level, bool IncreaseRollCount) : ICommand;

/// <summary>After a roll of one slot: all slots of the computer count the same number of such rolls.</summary>
public readonly record struct SetRollCountToComputerItemsCommand(string ConstructionKey) : ICommand;

/// <summary>Takes the newly rolled items. Prices begin anew.</summary>
public readonly record struct TakeNewComputerCommand(string ConstructionKey) : ICommand;

/// <summary>Throws the newly rolled items away. Prices begin anew.</summary>
public readonly record struct ResetNewComputerCommand(string ConstructionKey) : ICommand;

/// <summary>Creates the saved slots.</summary>
public readonly record struct InitialConfigureComputerItemsCommand : ICommand;

public sealed class SetNewComputerItemCommandHandler(GameData gameData) : ICommandHandler<SetNewComputerItemCommand>
{
    public void Execute(CommandContext context, SetNewComputerItemCommand command)
    {
        var item = gameData.ComputerItems.Get(command.ItemKey);
        item.HasNew.Value = true;
        item.NewRarity.Value = command.Rarity;
        item.NewLvl.Value = command.Level;
        item.RollCount.Value += 1;
        if (command.IncreaseRollCount) item.RollCountAll.Value += 1;
    }
}

public sealed class SetRollCountToComputerItemsCommandHandler(ComputerItemsModel items) : ICommandHandler<SetRollCountToComputerItemsCommand>
{
    public void Execute(CommandContext context, SetRollCountToComputerItemsCommand command)
    {
        var slots = items.GetByConstruction(command.ConstructionKey);
        var most = slots.Count == 0 ? 0 : slots.Max(slot => slot.Data.RollCountAll.Value.Value);
        foreach (var slot in slots) slot.Data.RollCountAll.Value = most;
    }
}

public sealed class ReplaceComputerCommandHandler(ComputerItemsModel items, ConstructionsModel constructions, ITimeService time)
    : ICommandHandler<TakeNewComputerCommand>, ICommandHandler<ResetNewComputerCommand>
{
    public void Execute(CommandContext context, TakeNewComputerCommand command) => Replace(command.ConstructionKey, take: true);

    public void Execute(CommandContext context, ResetNewComputerCommand command) => Replace(command.ConstructionKey, take: false);

    void Replace(string constructionKey, bool take)
    {
        var slots = items.GetByConstruction(constructionKey);
        if (slots.Count == 0) return;
        constructions.Get(constructionKey).Data.RollCount.Value = 0;
        foreach (var slot in slots)
        {
            if (take && slot.HasNew)
            {
                slot.Data.Rarity.Value = slot.NewRarity;
                slot.Data.Lvl.Value = slot.NewLvl;
            }

            slot.Data.RollCountAll.Value = 0;
            slot.Data.RollCount.Value = 0;
            slot.Data.TimePCSelected.Value = time.Now;
            slot.Data.NewRarity.Value = 0;
            slot.Data.NewLvl.Value = 0;
            slot.Data.HasNew.Value = false;
        }
    }
}

public sealed class InitialConfigureComputerItemsCommandHandler(LookupCollection<ComputerItemDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureComputerItemsCommand, ComputerItemDef, ComputerItemData>(defs, gameData.ComputerItems);
