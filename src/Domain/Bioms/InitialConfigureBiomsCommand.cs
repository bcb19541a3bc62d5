namespace Grellix.Domain;

/// <summary>Creates the records of new biomes.</summary>
public readonly record struct InitialConfigureBiomsCommand : ICommand;

public sealed class InitialConfigureBiomsCommandHandler(GameData gameData, LookupCollection<BiomDef> defs) : ICommandHandler<InitialConfigureBiomsCommand>
{
    public void Execute(CommandContext context, InitialConfigureBiomsCommand command)
    {
        foreach (var def in defs.Items) gameData.Bioms.Lookup.GetOrCreate(def.key, out _);
    }
}
