/*
 * Joins campfire definitions with their records in gameData.Campfires and gives the models out as
 * a read-only list; the module names the types involved.
 */
namespace Grellix.Domain;

/// <summary>All campfires.</summary>
public sealed class CampfiresModel(Lifetime lifetime, Func<CampfireDef, CampfireData, CampfireModel> factory, LookupCollection<CampfireDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<CampfireDef, CampfireData, CampfireModel>(lifetime, factory, defs, gameData.Campfires.Lookup)
{
    public new IReadOnlyList<CampfireModel> Values => base.Values;
}

public sealed class CampfiresModule : KeyedModelModule<CampfireDef, CampfireData, CampfireModel, CampfiresModel>;
