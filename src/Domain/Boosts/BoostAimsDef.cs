namespace Grellix.Domain;

/// <summary>What something makes better, and at whom: the columns that upgrades, the slots of a computer and the modifiers of artefacts share.</summary>
public abstract class BoostAimsDef
{
    /// <summary>What it makes better at heroes.</summary>
    [DDE("hero", null)] public HeroBoostsDef? heroUpgrade;
    /// <summary>At which of them. Without it and a group: all.</summary>
    [DDE("hero_key", null), DDEExternalKey(typeof(HeroDef))] public string? heroKey;
    /// <summary>At all heroes of this group.</summary>
    [DDE("hero_group", null)] public string? heroGroup;
    /// <summary>What it makes better at mines.</summary>
    [DDE("mine", null)] public MineBoostsDef? mineUpgrade;
    /// <summary>At which of them.</summary>
    [DDE("mine_key", null), DDEExternalKey(typeof(MineDef))] public string? mineKey;
    /// <summary>At several of them.</summary>
    [DDE("mine_keys", null), DDEExternalKey(typeof(MineDef), Separator = ";")] public string? mineKeys;
    /// <summary>At all that make this.</summary>
    [DDE("mine_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? mineCurrency;
    /// <summary>What it makes better at units.</summary>
    [DDE("unit", null)] public UnitBoostsDef? unitUpgrade;
    /// <summary>At which of them.</summary>
    [DDE("unit_key", null), DDEExternalKey(typeof(UnitDef))] public string? unitKey;
    /// <summary>At several of them.</summary>
    [DDE("unit_keys", null), DDEExternalKey(typeof(UnitDef), Separator = ";")] public string? unitKeys;
    /// <summary>What it makes better at rings.</summary>
    [DDE("unit_zone", null)] public UnitZoneBoostsDef? unitZoneUpgrade;
    /// <summary>At which of them.</summary>
    [DDE("unit_zone_key", null), DDEExternalKey(typeof(UnitZoneDef))] public string? unitZoneKey;
    /// <summary>At several of them.</summary>
    [DDE("unit_zone_keys", null), DDEExternalKey(typeof(UnitZoneDef), Separator = ";")] public string? unitZoneKeys;
    /// <summary>What it adds to whatever pays a currency.</summary>
    [DDE("currency", null)] public CurrencyBoostDef? currencyUpgrade;
    /// <summary>To which of them.</summary>
    [DDE("currency_key", null), DDEExternalKey(typeof(CurrencyDef))] public string? currencyKey;
    /// <summary>What it makes better at a building.</summary>
    [DDE("construction_boost", null)] public ConstructionBoostsDef? constructionUpgrade;
    /// <summary>At which of them.</summary>
    [DDE("construction_key", null), DDEExternalKey(typeof(ConstructionDef))] public string? constructionKey;
    /// <summary>Its formulas know how far one has adapted to this biome, as "{biom_key}_adapt".</summary>
    [DDE("biom_key", null), DDEExternalKey(typeof(BiomDef))] public string? biomKey;
    /// <summary>At heroes it holds only for these kinds of prey. Without any: for all.</summary>
    [DDE("boost_target_tags", null)] public List<BoostTag>? boostTargetTags;
    /// <summary>At heroes it holds only in this biome.</summary>
    [DDE("boost_zone", null)] public string? boostZone;
    /// <summary>Quests, medals and statistics count those of a category together.</summary>
    [DDE("sub_category", null)] public string? subCategory;
}

/// <summary>All that such a record can strengthen.</summary>
public sealed class BoostAims(HeroesModel heroes, MinesModel mines, UnitsModel units, UnitZonesModel zones, CurrenciesModel currencies, ConstructionsModel constructions)
{
    /// <summary>What is registered follows its formulas by itself, and counts while "enabled" holds.</summary>
    public void Register(Lifetime lifetime, BoostAimsDef def, FormulaContext<BigDouble> context, BoostInfo info, Func<bool>? enabled = null)
    {
        heroes.RegisterBoosts(lifetime, def.heroKey, def.heroUpgrade, context, info, def.heroGroup, For<HeroModel>());
        mines.RegisterBoosts(lifetime, def.mineKey, def.mineKeys, def.mineCurrency, def.mineUpgrade, context, info, For<MineModel>());
        units.RegisterBoosts(lifetime, def.unitKey, def.unitUpgrade, context, info, For<UnitModel>());
        foreach (var key in MinesModel.SplitKeys(def.unitKeys)) units.RegisterBoosts(lifetime, key, def.unitUpgrade, context, info, For<UnitModel>());
        zones.RegisterBoosts(lifetime, def.unitZoneKey, def.unitZoneUpgrade, context, info, For<UnitZoneModel>());
        foreach (var key in MinesModel.SplitKeys(def.unitZoneKeys)) zones.RegisterBoosts(lifetime, key, def.unitZoneUpgrade, context, info, For<UnitZoneModel>());
        currencies.RegisterBoosts(lifetime, def.currencyKey, def.currencyUpgrade, context, info, enabled);
        constructions.RegisterBoosts(lifetime, def.constructionKey, def.constructionUpgrade, context, info, enabled);

        Func<TModel, bool>? For<TModel>() => enabled is null ? null : _ => enabled();
    }
}

public sealed class BoostAimsModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<BoostAims>();

    public override Task Install(Resolver resolver) => resolver.Register<BoostAims>().ToAsync<BoostAims>();
}
