namespace Grellix.Domain;

/// <summary>Creates the records of new chests. They begin empty.</summary>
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
        }
    }
}

/// <summary>Queues a reward for each that has gathered in the chest, and starts to fill it again.</summary>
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

        List<DropDef> rewards = [];
        for (var i = 0; i < chest.StackCount; i++) rewards.Add(chest.Def.drops[Chance.Whole(0, chest.Def.drops.Count)]);
        context.QueueRewards(rewards, currencies, analytics, chest.Key, "OpenTimedChest", "Chest");
        chest.Data.LastCollectTime.Value = time.Now;
    }

    static bool HoldsCards(DropDef def) => def is CardDropDef or CardPackDropDef || def is LootboxDropDef box && box.drops.Exists(HoldsCards);
}
