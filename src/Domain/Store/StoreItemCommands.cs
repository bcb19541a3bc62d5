namespace Grellix.Domain;

/// <summary>Creates the records of new items.</summary>
public readonly record struct InitialConfigureStoreItemsCommand : ICommand;

public sealed class InitialConfigureStoreItemsCommandHandler(GameData gameData, LookupCollection<StoreItemDef> defs)
    : CreateRecordsHandler<InitialConfigureStoreItemsCommand, StoreItemDef, StoreItemData>(defs, gameData.StoreItems);

/// <summary>Counts a purchase of the item.</summary>
public readonly record struct ChangeStoreItemBuyCountCommand(string StoreItemKey, int Change) : ICommand;

/// <summary>The player has seen the item in the shop.</summary>
public readonly record struct SetStoreItemHasBeenSeenCommand(string StoreItemKey) : ICommand;

/// <summary>From now on the item is sold for its time only.</summary>
public readonly record struct SetStoreItemEndLifeTimeCommand(string StoreItemKey) : ICommand;

public sealed class StoreItemCommandsHandler(StoreItemsModel items, ITimeService time)
    : ICommandHandler<ChangeStoreItemBuyCountCommand>, ICommandHandler<SetStoreItemHasBeenSeenCommand>, ICommandHandler<SetStoreItemEndLifeTimeCommand>
{
    public void Execute(CommandContext context, ChangeStoreItemBuyCountCommand command) => items.Get(command.StoreItemKey).Data.BuyCount.Value += command.Change;

    public void Execute(CommandContext context, SetStoreItemHasBeenSeenCommand command) => items.Get(command.StoreItemKey).Data.HasBeenSeen.Value = true;

    public void Execute(CommandContext context, SetStoreItemEndLifeTimeCommand command)
    {
        var item = items.Get(command.StoreItemKey);
        item.Data.EndLifeTime.Value = time.Now.AddSeconds(item.Def.lifeTime);
    }
}
