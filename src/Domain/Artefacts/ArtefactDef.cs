namespace Grellix.Domain;

/// <summary>One artefact that can be crafted, with its rarity chances and cost.</summary>
[DDEObject, DDEFormula("k", "r")]
public sealed class ArtefactDef
{
    [DDE("key")] public string key;
    /// <summary>Comes on top of what the plan gives.</summary>
    [DDE("base_power", 0f)] public BigDouble basePower;
    /// <summary>The plan gives back its other share of the materials.</summary>
    [DDE("is_premium", true)] public bool isPremium;
    /// <summary>Of the whole power. "r" is the rarity, from 0 on.</summary>
    [DDE("rarity_mult")] public FormulaBigDouble rarityMultiplier;
    /// <summary>The chances in percent.</summary>
    [DDE("rarities", DDE.Empty)] public List<ArtefactRarityProbabilityDef> rarities;
    /// <summary>Besides the materials.</summary>
    [DDE("cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> cost;
}
