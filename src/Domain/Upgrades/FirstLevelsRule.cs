namespace Grellix.Domain;

/// <summary>Whoever buys a first level feels it at once: something that he has by then gets clearly better. A page with more to buy isn't enough, nor is what only helpers have of a building.</summary>
sealed class FirstLevelsRule : TablesRule
{
    /// <summary>Nobody feels less than so much of what there is.</summary>
    const double Least = 0.07;

    protected override void Check(CheckedTables tables)
    {
        var def = tables.Def;
        var useful = tables.Columns.Where(column => column.Value is BigDoubleBoostDef boost && IsThere(def, column) && GainOf(def, column, boost) >= Least).Select(static column => column.Row).ToHashSet();

        foreach (var upgrade in def.Upgrades.Items)
            if (upgrade is { initialLvl: 0, hideInConstruction: false, drops.Count: 0 } && (upgrade.price.Count > 0 || def.MedalUpgrades.Items.Exists(medal => medal.key == upgrade.subCategory)) && !useful.Contains(upgrade))
                Report(upgrade, upgrade.key, "price");

        var works = def.Mines.Items.Select(static mine => mine.constructionKey).Concat(def.UnitFarms.Items.Select(static farm => farm.constructionKey))
            .Concat(def.Campfires.Items.Where(useful.Contains).Select(static fire => fire.key)).ToHashSet();
        foreach (var building in def.Constructions.Items)
            if (building.initialLvl < building.maxLvl && building is { spawnUnitZoneKey: null, prestigeCurrency: null, dropRewards.Count: 0, upgradePrice.Count: > 0 } && !works.Contains(building.key) && !useful.Contains(building))
                Report(building, building.key, "upgrade_cost");

        void Report(object row, string key, string column) => tables.Report(row, column, $"{key}.{column}: Nobody feels its first level: it makes nothing {Least:P0} better that he has by then");
    }

    /// <summary>He has whom or what it is about when he can buy it.</summary>
    static bool IsThere(GameDef def, CheckedColumn column) => (column.Row, column.Record) switch
    {
        (_, HeroBoostsDef) => HeroesOf(def, column).Any(hero => hero.heroType == HeroType.Player || column.Row is UpgradeDef upgrade && IsHired(def, upgrade, hero.key)),
        (UpgradeDef upgrade, UnitBoostsDef) => def.Units.Items.Exists(unit => (unit.key == upgrade.unitKey || MinesModel.SplitKeys(upgrade.unitKeys).Contains(unit.key)) &&
            IsHunted(def, unit, def.Constructions.TryGet(upgrade.construction, out var building) ? building : null, upgrade)),
        (ConstructionDef building, UnitBoostsDef) => def.Units.Items.Exists(unit => building.unitsUpgrades.GetValueOrDefault(unit.key) == column.Record && IsHunted(def, unit, building)),
        _ => true,
    };

    static IEnumerable<HeroDef> HeroesOf(GameDef def, CheckedColumn column) => column.Row switch
    {
        ConstructionDef building => def.Heroes.Items.Where(hero => building.heroUpgrades.GetValueOrDefault(hero.key) == column.Record),
        BoostAimsDef aims => def.Heroes.Items.Where(hero => (aims.heroKey ?? hero.key) == hero.key && (aims.heroGroup ?? hero.group) == hero.group),
        _ => [],
    };

    /// <summary>The upgrade asks for a helper of that kind, or one comes with its building.</summary>
    static bool IsHired(GameDef def, UpgradeDef upgrade, string helper) => def.Upgrades.Items.Exists(other =>
        other.botUpgrades?.GetAllBoostsValid().Any(boost => boost.parameter.HeroKey() == helper) == true &&
        (NamesIn(upgrade.activePredicate).Contains($"Upgrade_Purchased_{other.key}") ||
            def.Constructions.TryGet(upgrade.construction, out var building) && building.dropRewards.Exists(drop => drop is UpgradeDropDef present && present.key == other.key)));

    /// <summary>What is sold asks for one that was caught, or its building has grown meanwhile, or anybody can catch one who can buy it.</summary>
    static bool IsHunted(GameDef def, UnitDef unit, ConstructionDef? building, UpgradeDef? upgrade = null)
    {
        var asked = NamesIn(upgrade?.activePredicate).Concat(NamesIn(building?.activePredicate)).Concat(NamesIn(building?.buildCondition)).ToHashSet();
        return upgrade?.requiredConstructionLevel > 1 || asked.Contains($"{unit.key}_Caught") ||
            def.UnitZones.Items.Exists(zone => zone.unitKey == unit.key && NamesIn(zone.activePredicate).All(asked.Contains)) &&
            !def.Constructions.Items.Exists(home => home.biomKey == unit.biomKey && home.SizeAt(home.initialLvl) < 100 * unit.biomAdaptation);
    }

    /// <summary>By how much it makes something better, as a share of what there is. What makes an animal harder to catch is no gain, nor is a longer wait.</summary>
    static BigDouble GainOf(GameDef def, CheckedColumn column, BigDoubleBoostDef boost)
    {
        try
        {
            // What doesn't go by the level holds before the purchase, too.
            var level = column.Row is ConstructionDef building ? building.initialLvl : 0;
            var (before, after) = (boost.Formula!.Calc(ContextOf(level)), boost.Formula.Calc(ContextOf(level + 1)));
            var gain = (after - before) / (boost.IsPercentBoost ? 100 : boost.BoostType == BoostType.Multiplicative ? before : BaseOf(def, column));
            var isLessBetter = column.Definition.Name.EndsWith("_time") || column is { Record: UnitBoostsDef, Definition.Name: not "cost_multiplier" };
            return isLessBetter ? -gain : gain;
        }
        catch (ExpressionException)
        {
            return 1; // another rule reports what can't be parsed
        }
    }

    /// <summary>What one has of it without any upgrade. Shares are added to a whole.</summary>
    static BigDouble BaseOf(GameDef def, CheckedColumn column) =>
        column.Record is HeroBoostsDef && HeroesOf(def, column).FirstOrDefault() is { } hero &&
        DirtyDataTypeModel.GetTypeDefinitionCached(typeof(HeroDef)).Properties.FirstOrDefault(property => property.Name == column.Definition.Name)?.Field.GetValue(hero) is BigDouble amount && amount > BigDouble.Zero ? amount : 1;

    static IEnumerable<string> NamesIn(FormulaPredicate? condition)
    {
        try
        {
            return condition?.Names.ToList() ?? [];
        }
        catch (ExpressionException)
        {
            return []; // the same
        }
    }

    static FormulaContext<BigDouble> ContextOf(int level)
    {
        var context = new FormulaContext<BigDouble>(null, static _ => static () => 1);
        context.RegisterVariable("n", () => level);
        return context;
    }
}
