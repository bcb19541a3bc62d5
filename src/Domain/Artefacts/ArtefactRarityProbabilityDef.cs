namespace Grellix.Domain;

/// <summary>One weighted rarity of an artefact.</summary>
[DDEObject]
public sealed class ArtefactRarityProbabilityDef
{
    /// <summary>In percent.</summary>
    [DDE("weight")] public float weight;
    [DDE("rarity")] public ArtefactRarity rarity;
}

public enum ArtefactRarity
{
    Common = 0,
    Uncommon = 1,
    Rare = 2,
    Epic = 3,
    Legendary = 4,
    Mythical = 5,
}
