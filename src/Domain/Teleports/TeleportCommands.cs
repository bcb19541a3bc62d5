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

/// <summary>A hero arrives at the other end: in its biome, its part of the location and its place, all at once. So no save lies between them.</summary>
public readonly record struct UseTeleportCommand(string TeleportKey, string HeroGuid) : ICommand;

public sealed class UseTeleportCommandHandler(TeleportsModel teleports, HeroesModel heroes) : ICommandHandler<UseTeleportCommand>
{
    public void Execute(CommandContext context, UseTeleportCommand command)
    {
        var (teleport, hero) = (teleports.Get(command.TeleportKey), heroes.GetByGuid(command.HeroGuid));
        if (hero.IsDead) throw new InvalidOperationException("The dead don't travel");

        context.Execute(new IncrementTeleportUseCountCommand(teleport.Key));
        context.Execute(new SetBiomKeyCommand(teleport.BiomKey, hero));
        context.Execute(new SwitchLocationZoneCommand(teleport.LocationZone));
        hero.Position = teleport.TargetPosition;
        context.RequestUserDataSave();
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
