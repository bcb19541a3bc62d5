namespace Grellix.Domain;

/// <summary>One artefact that can be crafted, with its rarity chances and cost.</summary>
[DDEObject, DDEFormula("k", "r")]
public sealed class ArtefactDef
{
    [DDE("key")] public string key;
    [DDE("base_power", 0f)] public BigDouble basePower;
    [DDE("is_premium", true)] public bool isPremium;
    [DDE("rarity_mult")] public FormulaBigDouble rarityMultiplier;
    [DDE("rarities", DDE.Empty)] public List<ArtefactRarityProbabilityDef> rarities;
    [DDE("cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> cost;
}
