namespace Grellix.Domain;

/// <summary>Creates the records of new kinds of units.</summary>
public readonly record struct InitialConfigureUnitsCommand : ICommand;

public sealed class InitialConfigureUnitsCommandHandler(GameData gameData, LookupCollection<UnitDef> defs)
    : CreateRecordsHandler<InitialConfigureUnitsCommand, UnitDef, UnitData>(defs, gameData.Units);

/// <summary>Starts the lifetime of a kind of unit unless it runs already. Nothing as the time stops it.</summary>
public readonly record struct SetSpawnTimeUnitCommand(string UnitKey, GameTime GameTime) : ICommand;

/// <summary>Adds to a kind's time what it has rested.</summary>
public readonly record struct ProlongUnitCommand(UnitModel Unit) : ICommand;

public sealed class ProlongUnitCommandHandler : ICommandHandler<ProlongUnitCommand>
{
    public void Execute(CommandContext context, ProlongUnitCommand command)
    {
        var came = command.Unit.Data.SpawnTime;
        if (came.Value != default) came.Value = came.Value.AddSeconds(command.Unit.RestedTime);
        command.Unit.RestedTime = 0;
    }
}

public sealed class SetSpawnTimeUnitCommandHandler(GameData gameData) : ICommandHandler<SetSpawnTimeUnitCommand>
{
    public void Execute(CommandContext context, SetSpawnTimeUnitCommand command)
    {
        var unit = gameData.Units.Get(command.UnitKey);
        if (unit.SpawnTime.Value == default || command.GameTime == default) unit.SpawnTime.Value = command.GameTime;
    }
}
