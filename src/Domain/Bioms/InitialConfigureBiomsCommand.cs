/*
 * Leaves the work to CreateRecordsHandler, which gets the biome definitions and the saved Bioms
 * collection.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new biomes.</summary>
public readonly record struct InitialConfigureBiomsCommand : ICommand;

public sealed class InitialConfigureBiomsCommandHandler(GameData gameData, LookupCollection<BiomDef> defs)
    : CreateRecordsHandler<InitialConfigureBiomsCommand, BiomDef, BiomData>(defs, gameData.Bioms);
