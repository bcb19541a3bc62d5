/*
 * Keeps the blaster models by key and passes modifiers into the Boosts of the blaster they name,
 * where they meet its base values. BlastersModule binds the definition, data, model and collection
 * types together.
 */
namespace Grellix.Domain;

/// <summary>All blasters.</summary>
public sealed class BlastersModel(Lifetime lifetime, Func<BlasterDef, BlasterData, BlasterModel> factory, LookupCollection<BlasterDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<BlasterDef, BlasterData, BlasterModel>(lifetime, factory, defs, gameData.Blasters.Lookup)
{
    /// <summary>
    /// Hides the inherited member to narrow it to a read-only list.
    /// </summary>
    public new IReadOnlyList<BlasterModel> Values => base.Values;

    /// <summary>Reaches the blaster whenever it comes.</summary>
    public void RegisterBoosts(Lifetime lifetime, string? key, BlasterBoostsDef? boostsDef, FormulaContext<BigDouble> currentParams, BoostInfo info) =>
        ProcessEachWithKey(lifetime, key, blaster => blaster.Boosts.RegisterBoosts(lifetime, boostsDef, currentParams, info));
}

public sealed class BlastersModule : KeyedModelModule<BlasterDef, BlasterData, BlasterModel, BlastersModel>;
