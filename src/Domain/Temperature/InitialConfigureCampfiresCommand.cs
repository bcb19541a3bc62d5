namespace Grellix.Domain;

/// <summary>Creates the records of new campfires.</summary>
public readonly record struct InitialConfigureCampfiresCommand : ICommand;

public sealed class InitialConfigureCampfiresCommandHandler(GameData gameData, LookupCollection<CampfireDef> defs) : ICommandHandler<InitialConfigureCampfiresCommand>
{
    public void Execute(CommandContext context, InitialConfigureCampfiresCommand command)
    {
        foreach (var def in defs.Items) gameData.Campfires.Lookup.GetOrCreate(def.key, out _);
    }
}
