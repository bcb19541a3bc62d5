/*
 * Clears fog cells in the saved areas, at setup and when the player buys one. Setup can run again
 * on an existing record, as it only ever frees cells. A purchase checks availability, spends the
 * price, marks the cell, publishes the event and then asks for a save. Both ways clear the whole
 * grid once the cell at soldCellIdx is unlocked.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new areas, and clears the cells that are free from the start, or because of one that the player has bought.</summary>
public readonly record struct InitialConfigureFogAreasCommand : ICommand;

public sealed class InitialConfigureFogAreasCommandHandler(GameData gameData, LookupCollection<FogAreaDef> defs) : ICommandHandler<InitialConfigureFogAreasCommand>
{
    public void Execute(CommandContext context, InitialConfigureFogAreasCommand command)
    {
        foreach (var def in defs.Items)
        {
            var area = gameData.FogAreas.Lookup.GetOrCreate(def.key, out _);
            foreach (var idx in def.initialUnlockedCellIdx)
                if (!area.IsCellUnlocked(idx))
                    area.SetCellUnlocked(idx, true);
            // A soldCellIdx of -1 means that each cell is sold for itself, so it must not reach
            // the bit lookup. For a sold area this also frees cells by which its grid has grown.
            if (def.soldCellIdx >= 0 && area.IsCellUnlocked(def.soldCellIdx)) area.ClearAll(def);
        }
    }
}

/// <summary>Buys the fog of one cell away.</summary>
public readonly record struct FogAreaUnlockCellCommand(string FogAreaKey, int CellIdx) : ICommand;

public readonly record struct FogAreaCellUnlockedEvent(string fogAreaKey, int cellIdx);

public sealed class FogAreaUnlockCellCommandHandler(FogAreasModel areas) : ICommandHandler<FogAreaUnlockCellCommand>
{
    public void Execute(CommandContext context, FogAreaUnlockCellCommand command)
    {
        var area = areas.Get(command.FogAreaKey);
        if (area.GetCellUnlockAvailability(command.CellIdx) != FogAreaCellUnlockAvailabilityType.Available)
        {
            Log.Error("FogArea cell cannot be unlocked");
            return;
        }

        context.Execute(new SpendCurrenciesCommand(area.GetCellUnlockCost(command.CellIdx), area.Key, "FogAreaUnlock", area.Key));
        area.Data.SetCellUnlocked(command.CellIdx, true);
        if (command.CellIdx == area.Def.soldCellIdx) area.Data.ClearAll(area.Def);
        // Names just the bought cell, even when ClearAll has freed the whole grid.
        context.PublishEvent(new FogAreaCellUnlockedEvent(area.Key, command.CellIdx));
        context.RequestUserDataSave();
    }
}
