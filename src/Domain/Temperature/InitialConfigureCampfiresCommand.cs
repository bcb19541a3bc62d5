/*
 * Adds no logic of its own: the shared CreateRecordsHandler gets the campfire definitions and the
 * saved campfires to work on.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new campfires.</summary>
public readonly record struct InitialConfigureCampfiresCommand : ICommand;

public sealed class InitialConfigureCampfiresCommandHandler(GameData gameData, LookupCollection<CampfireDef> defs)
    : CreateRecordsHandler<InitialConfigureCampfiresCommand, CampfireDef, CampfireData>(defs, gameData.Campfires);
