namespace Grellix.Domain;

/// <summary>Creates the records of new chests, which begin empty. So does one that was opened while the clock was ahead: it would stay so until that day.</summary>
public readonly record struct InitialConfigureTimedChestsCommand : ICommand;

public sealed class InitialConfigureTimedChestsCommandHandler(GameData gameData, LookupCollection<TimedChestDef> defs, ITimeService time)
    : ICommandHandler<InitialConfigureTimedChestsCommand>
{
    public void Execute(CommandContext context, InitialConfigureTimedChestsCommand command)
    {
        foreach (var (key, _) in defs)
        {
            var chest = gameData.TimedChests.Lookup.GetOrCreate(key, out var isNew);
            if (isNew) chest.LastCollectTime.Value = time.Now;
            else time.MendBegin(chest.LastCollectTime);
        }
    }
}

/// <summary>Queues all that has gathered in the chest as one reward, and starts to fill it again.</summary>
public readonly record struct OpenTimedChestCommand(string ChestKey) : ICommand;

public sealed class OpenTimedChestCommandHandler(
    TimedChestsModel chests, CardsModel cards, CurrenciesModel currencies, LocationsModel locations, ITimeService time, IAnalytics analytics)
    : ICommandHandler<OpenTimedChestCommand>
{
    public void Execute(CommandContext context, OpenTimedChestCommand command)
    {
        if (!chests.TryGet(command.ChestKey, out var chest))
        {
            Log.Error($"Chest {command.ChestKey} not found!");
            return;
        }

        if (!chest.HasRewards) return;
        if (chest.Def.drops.Exists(HoldsCards) && !cards.AllValues.Exists(static card => card.IsAvailable))
        {
            Log.Error($"No available cards for level {locations.Current.Level}");
            return;
        }

        var rewards = Enumerable.Range(0, chest.StackCount).Select(_ => chest.Def.drops[Chance.Whole(0, chest.Def.drops.Count)]).ToList();
        context.QueueRewards([rewards is [var only] ? only : InOneBox(rewards)], currencies, analytics, chest.Key, "OpenTimedChest", "Chest");
        chest.Data.LastCollectTime.Value = time.Now;
    }

    /// <summary>They are seen on one page, which opens like that of the first.</summary>
    static LootboxDropDef InOneBox(List<DropDef> rewards) => new() { key = rewards.OfType<LootboxDropDef>().FirstOrDefault()?.key ?? "lootbox", drops = rewards };

    static bool HoldsCards(DropDef def) => def is CardDropDef or CardPackDropDef || def is LootboxDropDef box && box.drops.Exists(HoldsCards);
}
