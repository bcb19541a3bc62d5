namespace Grellix.Domain;

/// <summary>Creates the records of new blasters.</summary>
public readonly record struct InitialConfigureBlastersCommand : ICommand;

public sealed class InitialConfigureBlastersCommandHandler(GameData gameData, LookupCollection<BlasterDef> defs) : ICommandHandler<InitialConfigureBlastersCommand>
{
    public void Execute(CommandContext context, InitialConfigureBlastersCommand command)
    {
        foreach (var def in defs.Items) gameData.Blasters.Lookup.GetOrCreate(def.key, out _);
    }
}
