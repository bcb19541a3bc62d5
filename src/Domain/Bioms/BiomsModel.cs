/*
 * Keeps the biome models by key and passes modifiers from other sources into the Boosts of the
 * biome they name. BiomsModule binds the definition, data, model and collection types together.
 */
namespace Grellix.Domain;

/// <summary>All biomes.</summary>
public sealed class BiomsModel(Lifetime lifetime, Func<BiomDef, BiomData, BiomModel> factory, LookupCollection<BiomDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<BiomDef, BiomData, BiomModel>(lifetime, factory, defs, gameData.Bioms.Lookup)
{
    /// <summary>
    /// Hides the inherited member to offer the models as a read-only list.
    /// </summary>
    public new IReadOnlyList<BiomModel> Values => base.Values;

    /// <summary>Reaches the biome whenever it comes.</summary>
    public void RegisterBoosts(Lifetime lifetime, string? key, BiomBoostsDef? boostsDef, FormulaContext<BigDouble> currentParams, BoostInfo info) =>
        ProcessEachWithKey(lifetime, key, biom => biom.Boosts.RegisterBoosts(lifetime, boostsDef, currentParams, info));
}

public sealed class BiomsModule : KeyedModelModule<BiomDef, BiomData, BiomModel, BiomsModel>;
