namespace Grellix.Domain;

/// <summary>One artefact modifier: a boost that a crafted artefact may roll.</summary>
[DDEObject, DDEFormula("n", "k", "r")]
public sealed class ModifierDef
{
    [DDE("key")] public string key;
    [DDE("min_power")] public BigDouble minPower;
    [DDE("min_rarity", 0)] public int minRarity;
    [DDE("weight")] public float weight;
    [DDE("hero_group", null)] public string? heroGroup;
    [DDE("hero_key", null), DDEExternalKey(typeof(HeroDef))] public string? heroKey;
    [DDE("hero", null)] public HeroBoostsDef? heroUpgrade;
    [DDE("mine_key", null), DDEExternalKey(typeof(MineDef))] public string? mineKey;
    [DDE("mine_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? mineCurrency;
    [DDE("mine", null)] public MineBoostsDef? mineUpgrade;
    [DDE("unit_key", null), DDEExternalKey(typeof(UnitDef))] public string? unitKey;
    [DDE("unit_keys", null), DDEExternalKey(typeof(UnitDef), Separator = ";")] public string? unitKeys;
    [DDE("unit", null)] public UnitBoostsDef? unitUpgrade;
    [DDE("boost_target_tags", null)] public List<BoostTag>? boostTargetTags;

    /// <summary>The modifier that stands for the record in the interface.</summary>
    public BigDoubleBoostDef GetPrimaryBoost() =>
        PrimaryBoost.Of(heroUpgrade) ?? PrimaryBoost.Of(mineUpgrade) ?? PrimaryBoost.Of(unitUpgrade) ?? PrimaryBoost.Missing(key);
}
