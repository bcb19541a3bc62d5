/*
 * Leaves the work to CreateRecordsHandler, which gets the blaster definitions and the saved
 * Blasters collection.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new blasters.</summary>
public readonly record struct InitialConfigureBlastersCommand : ICommand;

public sealed class InitialConfigureBlastersCommandHandler(GameData gameData, LookupCollection<BlasterDef> defs)
    : CreateRecordsHandler<InitialConfigureBlastersCommand, BlasterDef, BlasterData>(defs, gameData.Blasters);
