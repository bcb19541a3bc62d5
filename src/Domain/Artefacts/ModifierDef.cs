namespace Grellix.Domain;

/// <summary>One artefact modifier: a boost that a crafted artefact may roll.</summary>
/// <remarks>In its formulas "n" is the artefact's power, "r" its rarity, and "k" is 1 for its first modifier and less for the second.</remarks>
[DDEObject, DDEFormula("n", "k", "r")]
public sealed class ModifierDef : BoostAimsDef
{
    [DDE("key")] public string key;
    /// <summary>Of the plan. With less it isn't drawn.</summary>
    [DDE("min_power")] public BigDouble minPower;
    /// <summary>Of the artefact, from 0 on.</summary>
    [DDE("min_rarity", 0)] public int minRarity;
    /// <summary>How often it is drawn, beside the others.</summary>
    [DDE("weight")] public float weight;

    public bool CanBeDrawn(BigDouble power, ArtefactRarity rarity) => minPower <= power && minRarity <= (int)rarity;

    /// <summary>The modifier that stands for the record in the interface.</summary>
    public BigDoubleBoostDef GetPrimaryBoost() =>
        PrimaryBoost.Of(heroUpgrade) ?? PrimaryBoost.Of(mineUpgrade) ?? PrimaryBoost.Of(unitUpgrade) ?? PrimaryBoost.Missing(key);
}
