namespace Grellix.Domain;

/// <summary>Takes away an item whose time has run out.</summary>
public readonly record struct RemoveItemCommand(string ItemKey) : ICommand;

/// <summary>Notes what the clock says, and lets the time of a lent item run. If it has waited or the clock was set back, it keeps the time that it had left.</summary>
public readonly record struct KeepItemTimeCommand(string ItemKey) : ICommand;

/// <summary>Nobody has been able to use a lent item since then: its time stands still.</summary>
public readonly record struct LetItemWaitCommand(string ItemKey, GameTime Since) : ICommand;

/// <summary>Gives an item as a reward. One that runs for a time runs on from where it is.</summary>
public readonly record struct OpenItemDropCommand(Drop Drop) : ICommand;

/// <summary>Creates the saved items.</summary>
public readonly record struct InitialConfigureItemsCommand : ICommand;

public sealed class RemoveItemCommandHandler(ItemsModel items) : ICommandHandler<RemoveItemCommand>
{
    public void Execute(CommandContext context, RemoveItemCommand command) => items.Remove(command.ItemKey);
}

public sealed class KeepItemTimeCommandHandler(ItemsModel items, ITimeService time) : ICommandHandler<KeepItemTimeCommand>, ICommandHandler<LetItemWaitCommand>, INonLoggedCommandHandler
{
    public void Execute(CommandContext context, KeepItemTimeCommand command)
    {
        var item = items.Data.UnlockedItems[command.ItemKey];
        if (item.IsWaiting.Value || time.InFuture(item.SeenAt.Value)) item.EndTime.Value = item.EndTime.Value.Add(time.Now - item.SeenAt.Value);
        item.SeenAt.Value = time.Now;
        item.IsWaiting.Value = false;
    }

    public void Execute(CommandContext context, LetItemWaitCommand command)
    {
        var item = items.Data.UnlockedItems[command.ItemKey];
        if (item.IsWaiting.Value || time.InFuture(item.SeenAt.Value)) context.Execute(new KeepItemTimeCommand(command.ItemKey));
        if (command.Since > item.SeenAt.Value) item.SeenAt.Value = command.Since;
        item.IsWaiting.Value = true;
    }
}

public sealed class OpenItemDropCommandHandler(ItemsModel items, ITimeService time) : ICommandHandler<OpenItemDropCommand>
{
    public void Execute(CommandContext context, OpenItemDropCommand command)
    {
        var (key, seconds) = (command.Drop.ItemKey!, command.Drop.IntAmount);
        if (!items.Data.UnlockedItems.ContainsKey(key)) throw new KeyNotFoundException($"There is no item '{key}'");
        items.Add(key);
        if (seconds == 0) return;

        context.Execute(new KeepItemTimeCommand(key));
        var end = items.GetEndTime(key);
        items.SetEndTime(key, (time.InPast(end) ? time.Now : end).Add(TimeSpan.FromSeconds(seconds)));
    }
}

public sealed class InitialConfigureItemsCommandHandler(LookupCollection<ItemDef> defs, GameData gameData) : ICommandHandler<InitialConfigureItemsCommand>
{
    public void Execute(CommandContext context, InitialConfigureItemsCommand command)
    {
        foreach (var def in defs.Items)
        {
            var item = gameData.Items.UnlockedItems.GetOrCreate(def.key, out var created);
            if (created) item.IsCollected.Value = def.initialValue;
        }
    }
}
