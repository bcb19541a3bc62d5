namespace Grellix.Domain;

/// <summary>Pays for new items and draws them, for one slot or for all of a computer. A whole computer without a price brings a reward.</summary>
/// <param name="ItemKeys">The slots.</param>
/// <param name="PriceAmount">Nothing: it is free.</param>
/// <param name="PriceCurrency">Of the price, if there is one.</param>
public readonly record struct RollComputerItemsCommand(IReadOnlyList<string> ItemKeys, BigDouble PriceAmount, string PriceCurrency) : ICommand;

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

public sealed class RollComputerItemsCommandHandler(ComputerItemsModel items, ConstructionsModel constructions) : ICommandHandler<RollComputerItemsCommand>
{
    /// <summary>Of each rarity, in percent.</summary>
    public static readonly float[] Probabilities = [60, 25, 10, 4, 1];

    public void Execute(CommandContext context, RollComputerItemsCommand command)
    {
        var slots = command.ItemKeys.Select(items.Get).ToList();
        if (slots.Count == 0) return;
        var construction = constructions.Get(slots[^1].Construction!);
        if (command.PriceAmount > BigDouble.Zero)
            context.Execute(new SubCurrenciesCommand(new Dictionary<string, BigDouble> { [command.PriceCurrency] = command.PriceAmount }));

        var isSingle = slots.Count == 1;
        foreach (var slot in slots) context.Execute(new SetNewComputerItemCommand(slot.Key, isSingle ? Math.Max(Draw(slot.RollProgress), HeldRarity(slot)) : Draw(1), construction.Lvl, isSingle));
        if (isSingle) context.Execute(new SetRollCountToComputerItemsCommand(construction.Key));
        else context.Execute(new SetRollCountConstructionCommand(construction.Key));

        if (command.PriceAmount < 1 && construction.DropOnPCAssemble is { } reward)
            context.Execute(new QueueDropCommand(context.Execute(new BuildDropCommand(reward), default(Drop)), DropSourceType.InGame, DropSources.NewParts, construction.Key, false, ScreenType.General));
        context.RequestUserDataSave();
    }

    /// <summary>Who pays for a single part never gets a worse one than he was about to take.</summary>
    static int HeldRarity(ComputerItemModel slot) => slot.HasNew ? slot.NewRarity : 0;

    /// <summary>The best of so many draws.</summary>
    static int Draw(int draws)
    {
        var best = 0;
        for (var i = 0; i < draws; i++) best = Math.Max(best, RandomUtils.Roll(Probabilities));
        return best;
    }
}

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
    public void Execute(CommandContext context, TakeNewComputerCommand command) => Replace(context, command.ConstructionKey, take: true);

    public void Execute(CommandContext context, ResetNewComputerCommand command) => Replace(context, command.ConstructionKey, take: false);

    void Replace(CommandContext context, string constructionKey, bool take)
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

        context.RequestUserDataSave();
    }
}

public sealed class InitialConfigureComputerItemsCommandHandler(LookupCollection<ComputerItemDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureComputerItemsCommand, ComputerItemDef, ComputerItemData>(defs, gameData.ComputerItems);
