/*
 * Moves the units of a farm between two counts: those that wait (RespawnUnitCount) and those that
 * grow, by crop (CropUnitsCount). Once the records exist, elapsed time adds waiting units, a spawn
 * draws a crop and turns one waiting unit into a growing one, and a unit that leaves lowers its
 * crop's count, which makes room for the timer again. LastSpawnTime is the start from which that
 * time is counted. Unlocking stands apart: it takes the price and sets a flag.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new farms. Their first units wait to be spawned.</summary>
public readonly record struct InitialConfigureUnitFarmsCommand : ICommand;

public sealed class InitialConfigureUnitFarmsCommandHandler(GameData gameData, LookupCollection<UnitFarmDef> defs, ITimeService time)
    : ICommandHandler<InitialConfigureUnitFarmsCommand>
{
    public void Execute(CommandContext context, InitialConfigureUnitFarmsCommand command)
    {
        foreach (var def in defs.Items)
        {
            var farm = gameData.UnitFarms.Lookup.GetOrCreate(def.key, out var created);
            // An existing record keeps its counts and its time, so a later run fills in only farms
            // that are new by then.
            if (!created) continue;
            // Taken from the table, without boosts. With a base of 4, the farm starts with 4
            // waiting and 0 growing, so at a maximum of 4 the timer adds nothing until a unit
            // leaves.
            farm.RespawnUnitCount.Value = def.baseUnitCount.RoundToIntUnsafe();
            farm.LastSpawnTime.Value = time.Now;
            foreach (var unit in def.units) farm.CropUnitsCount[unit] = 0;
        }
    }
}

/// <summary>Turns the intervals that have passed into units that wait to be spawned.</summary>
public readonly record struct UpdateUnitFarmRespawnCountCommand(string UnitFarmKey) : ICommand;

public sealed class UpdateUnitFarmRespawnCountCommandHandler(UnitFarmsModel farms, ITimeService time)
    : ICommandHandler<UpdateUnitFarmRespawnCountCommand>, INonLoggedCommandHandler
{
    public void Execute(CommandContext context, UpdateUnitFarmRespawnCountCommand command)
    {
        var farm = farms.Get(command.UnitFarmKey);
        // Past this line the growing and waiting units together are below the maximum, so
        // freePlaces is at least 1 and above the waiting count.
        if (!farm.CanRespawn) return;

        // Waiting units are not taken off here, because the sum passed to Limit contains them.
        // With a maximum of 5, 2 growing and 1 waiting, Limit gets 1 + count against 3 places.
        var freePlaces = farm.MaxUnitCount - farm.UnitCount;
        var count = SpawnTimer.Elapse(farm.Key, farm.Data.LastSpawnTime, time.Now, farm.SpawnTimeSeconds, freePlaces);
        farm.RespawnUnitCount = SpawnTimer.Limit(farm.RespawnUnitCount + count, freePlaces);
    }
}

/// <summary>Lets a unit appear on a farm, and says of which kind.</summary>
public readonly record struct SpawnFarmUnitCommand(string UnitFarmKey) : ICommand<string>;

public sealed class SpawnFarmUnitCommandHandler(UnitFarmsModel farms) : ICommandHandler<SpawnFarmUnitCommand, string>, INonLoggedCommandHandler
{
    /// <summary>
    /// Throws when no unit waits or the farm is full, so callers ask CheckShouldSpawnUnit first.
    /// </summary>
    public string Execute(CommandContext context, SpawnFarmUnitCommand command) => farms.Get(command.UnitFarmKey).CheckShouldSpawnUnit()
        ? context.Execute(new ConvertTimerToUnitUnitFarmCommand(command.UnitFarmKey), "")
        : throw new InvalidOperationException("CheckShouldSpawnUnit is false");
}

/// <summary>Draws the crop that a waiting unit becomes.</summary>
public readonly record struct ConvertTimerToUnitUnitFarmCommand(string UnitFarmKey) : ICommand<string>;

public sealed class ConvertTimerToUnitUnitFarmCommandHandler(UnitFarmsModel farms) : ICommandHandler<ConvertTimerToUnitUnitFarmCommand, string>, INonLoggedCommandHandler
{
    public string Execute(CommandContext context, ConvertTimerToUnitUnitFarmCommand command)
    {
        var farm = farms.Get(command.UnitFarmKey);
        // Looks only at the waiting count; whether there is room was checked by
        // SpawnFarmUnitCommand.
        if (farm.RespawnUnitCount < 1) throw new InvalidOperationException("No farm units to respawn");

        // Each better crop takes one more stroke of luck.
        var i = 0;
        while (i < farm.Crops.Count - 1 && RandomUtils.Roll(farm.Crops[i + 1].Probability)) i++;
        // The index is where the chain of rolls broke off. With chances of 0.5 and 0.2 for the
        // second and third crop, the three come up at 0.5, 0.4 and 0.1. The first crop's own
        // chance isn't rolled, so some crop always results.
        var crop = farm.Crops[i];
        // UnitCount reads 0 for a missing entry, so the first unit of a crop added later stores 1.
        // This and the next line belong together: they keep the sum of growing and waiting units
        // the same.
        farm.Data.CropUnitsCount[crop.UnitKey] = crop.UnitCount + 1;
        farm.RespawnUnitCount--;
        return crop.UnitKey;
    }
}

/// <summary>A unit of a farm has left the world, and its place is free.</summary>
public readonly record struct ConvertUnitToTimerUnitFarmCommand(string UnitFarmKey, string UnitKey) : ICommand;

public sealed class ConvertUnitToTimerUnitFarmCommandHandler(UnitFarmsModel farms, ITimeService time)
    : ICommandHandler<ConvertUnitToTimerUnitFarmCommand>, INonLoggedCommandHandler
{
    public void Execute(CommandContext context, ConvertUnitToTimerUnitFarmCommand command)
    {
        var farm = farms.Get(command.UnitFarmKey);
        var crop = farm.Crops.FirstOrDefault(crop => crop.UnitKey == command.UnitKey) ?? throw new InvalidOperationException("No crop in farm");
        // Must come before the count is lowered, since afterwards a full farm no longer looks
        // full. It starts a fresh interval, or the time spent full would count towards the next
        // unit. A farm that already had a gap keeps its running interval.
        if (farm.UnitCount == farm.MaxUnitCount) farm.Data.LastSpawnTime.Value = time.Now;
        // Stays at 0 if a unit is removed that was never counted.
        farm.Data.CropUnitsCount[crop.UnitKey] = Math.Max(0, crop.UnitCount - 1);
    }
}

/// <summary>Buys a farm.</summary>
public readonly record struct UnlockUnitFarmCommand(string UnitFarmKey) : ICommand;

public sealed class UnlockUnitFarmCommandHandler(UnitFarmsModel farms, CurrenciesModel currencies, IAnalytics analytics) : ICommandHandler<UnlockUnitFarmCommand>
{
    public void Execute(CommandContext context, UnlockUnitFarmCommand command)
    {
        if (!farms.TryGet(command.UnitFarmKey, out var farm) || farm.IsUnlocked) return;
        if (!farm.CanUnlock)
        {
            Log.Error("No enough currency to unlock unit farm");
            return;
        }

        // The price can't be null here: a farm without one counts as unlocked and has returned
        // above.
        foreach (var (key, amount) in farm.UnlockPrice!) currencies.Get(key).Data.RemoveAmount(amount);
        farm.Data.IsUnlocked.Value = true;
        analytics.Send(new AnalyticsUntypedEvent("Unlock_Unit_Farm", new AnalyticsArgCollection().Add("farm", farm.Key)));
    }
}

/// <summary>Buys all farms of a construction that are still locked, or none.</summary>
public readonly record struct UnlockUnitFarmsCommand(string ConstructionKey) : ICommand;

public sealed class UnlockUnitFarmsCommandHandler(UnitFarmsModel farms, CurrenciesModel currencies) : ICommandHandler<UnlockUnitFarmsCommand>
{
    public void Execute(CommandContext context, UnlockUnitFarmsCommand command)
    {
        // Asked for the construction as a whole before the first payment. With 100 in the purse
        // and two farms at 60 each, the loop alone would open one and fail on the other.
        if (!currencies.CanPay(farms.GetUnlockPrice(command.ConstructionKey))) return;
        // Farms that are open already are passed on too; the handler returns for them without
        // taking anything.
        foreach (var farm in farms.Values)
            if (farm.ConstructionKey == command.ConstructionKey) context.Execute(new UnlockUnitFarmCommand(farm.Key));
    }
}
