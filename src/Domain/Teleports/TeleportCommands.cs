namespace Grellix.Domain;

/// <summary>Creates the records of new teleports.</summary>
public readonly record struct InitialConfigurePortalsCommand : ICommand;

public sealed class InitialConfigurePortalsCommandHandler(GameData gameData, LookupCollection<TeleportDef> defs)
    : CreateRecordsHandler<InitialConfigurePortalsCommand, TeleportDef, TeleportData>(defs, gameData.Teleports);

public readonly record struct IncrementTeleportUseCountCommand(string TeleportKey) : ICommand;

public sealed class IncrementTeleportUseCountCommandHandler(TeleportsModel teleports) : ICommandHandler<IncrementTeleportUseCountCommand>
{
    public void Execute(CommandContext context, IncrementTeleportUseCountCommand command)
    {
        if (teleports.TryGet(command.TeleportKey, out var teleport)) teleport.Data.UsedCount.Value++;
    }
}

/// <summary>The player leaves for the planet minigame or comes home.</summary>
public readonly record struct TeleportToOtherPlanetCommand(string TeleportKey) : ICommand
{
    public const string Home = "teleport-to-HOME";
}

public sealed class TeleportToOtherPlanetCommandHandler(GameData gameData) : ICommandHandler<TeleportToOtherPlanetCommand>
{
    public void Execute(CommandContext context, TeleportToOtherPlanetCommand command) =>
        gameData.IsPlayingGalaxySkirmora = command.TeleportKey != TeleportToOtherPlanetCommand.Home;
}
