/*
 * Joins teleport definitions with their records in gameData.Teleports, so that the teleport
 * commands can find a model by key; the module names the types involved.
 */
namespace Grellix.Domain;

/// <summary>All teleports.</summary>
public sealed class TeleportsModel(Lifetime lifetime, Func<TeleportDef, TeleportData, TeleportModel> factory, LookupCollection<TeleportDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<TeleportDef, TeleportData, TeleportModel>(lifetime, factory, defs, gameData.Teleports.Lookup)
{
    public new List<TeleportModel> Values => base.Values;
}

public sealed class TeleportsModule : KeyedModelModule<TeleportDef, TeleportData, TeleportModel, TeleportsModel>;
