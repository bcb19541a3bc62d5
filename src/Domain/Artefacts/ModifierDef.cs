namespace Grellix.Domain;

/// <summary>One artefact modifier: a boost that a crafted artefact may roll.</summary>
[DDEObject, DDEFormula("n", "k", "r")]
public sealed class ModifierDef
{
    [DDE("key")] public string key;
    /// <summary>Of the plan. With less it isn't drawn.</summary>
    [DDE("min_power")] public BigDouble minPower;
    /// <summary>Of the artefact, from 0 on.</summary>
    [DDE("min_rarity", 0)] public int minRarity;
    /// <summary>How often it is drawn, beside the others.</summary>
    [DDE("weight")] public float weight;
    /// <summary>At all heroes of this group.</summary>
    [DDE("hero_group", null)] public string? heroGroup;
    /// <summary>At this hero.</summary>
    [DDE("hero_key", null), DDEExternalKey(typeof(HeroDef))] public string? heroKey;
    /// <summary>What it makes better at heroes. "n" is the artefact's power, "k" is 1 for its first modifier and less for the second.</summary>
    [DDE("hero", null)] public HeroBoostsDef? heroUpgrade;
    [DDE("mine_key", null), DDEExternalKey(typeof(MineDef))] public string? mineKey;
    [DDE("mine_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? mineCurrency;
    /// <summary>The same at mines.</summary>
    [DDE("mine", null)] public MineBoostsDef? mineUpgrade;
    [DDE("unit_key", null), DDEExternalKey(typeof(UnitDef))] public string? unitKey;
    [DDE("unit_keys", null), DDEExternalKey(typeof(UnitDef), Separator = ";")] public string? unitKeys;
    /// <summary>The same at units.</summary>
    [DDE("unit", null)] public UnitBoostsDef? unitUpgrade;
    [DDE("boost_target_tags", null)] public List<BoostTag>? boostTargetTags;

    public bool CanBeDrawn(BigDouble power, ArtefactRarity rarity) => minPower <= power && minRarity <= (int)rarity;

    /// <summary>The modifier that stands for the record in the interface.</summary>
    public BigDoubleBoostDef GetPrimaryBoost() =>
        PrimaryBoost.Of(heroUpgrade) ?? PrimaryBoost.Of(mineUpgrade) ?? PrimaryBoost.Of(unitUpgrade) ?? PrimaryBoost.Missing(key);
}
