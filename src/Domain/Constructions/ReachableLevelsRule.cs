namespace Grellix.Domain;

/// <summary>Plays a game in its head that buys everything as soon as somebody can pay it. What is never reached has a price or a condition that nobody can fulfil.</summary>
sealed class ReachableLevelsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var def = tables.Def;
        if (def.UnitZones.Items.Count == 0) return;

        var levels = def.Constructions.Items.Where(static building => building.key is not null).DistinctBy(static building => building.key).ToDictionary(static building => building.key, static building => building.initialLvl);
        var context = new FormulaContext<BigDouble>(unregisteredVariableResolver: name => LevelOf(name, levels));
        var paid = OtherSources(tables).ToHashSet();
        var opened = new HashSet<UnitZoneDef>(); // some close again
        for (var hasChanged = true; hasChanged;)
        {
            hasChanged = false;
            foreach (var zone in def.UnitZones.Items.Where(zone => Holds(zone.activePredicate, context, levels)))
            {
                opened.Add(zone);
                if (!def.Units.TryGet(zone.unitKey, out var unit)) continue;
                foreach (var currency in unit.cost.Keys.Concat(unit.costDynamic.Keys))
                    if (unit.instantCost || IsBought(currency, def, levels)) hasChanged |= paid.Add(currency);
            }

            foreach (var mine in def.Mines.Items)
                if (mine.minesCurrencyKey is { } currency && (mine.constructionKey is null || levels.GetValueOrDefault(mine.constructionKey) > 0)) hasChanged |= paid.Add(currency);

            foreach (var building in def.Constructions.Items)
            {
                if (building.key is null || levels[building.key] >= building.maxLvl || !building.upgradePrice.Keys.All(paid.Contains)) continue;
                if (!Holds(building.activePredicate, context, levels) || !Holds(building.buildCondition, context, levels)) continue;
                levels[building.key]++;
                hasChanged = true;
            }
        }

        foreach (var building in def.Constructions.Items)
        {
            if (building.key is null || levels[building.key] >= building.maxLvl) continue;
            if (building.upgradePrice.Keys.FirstOrDefault(currency => !paid.Contains(currency)) is { } missing)
                tables.Report(building, "upgrade_cost", $"{building.key}: Nobody ever pays '{missing}'");
            else
                tables.Report(building, building.buildCondition is null ? "condition_expression" : "build_condition", $"{building.key}: Its condition is never fulfilled");
        }

        foreach (var zone in def.UnitZones.Items)
            if (!opened.Contains(zone)) tables.Report(zone, "condition_expression", $"{zone.key}: Its condition is never fulfilled");
    }

    /// <summary>What is caught counts only once a building takes it.</summary>
    static bool IsBought(string currency, GameDef def, Dictionary<string, int> levels) => def.Currencies.TryGet(currency, out var sold) &&
        def.Constructions.Items.Exists(building => building.key is not null && levels[building.key] > 0 && (building.saleConstructionKey ?? building.key) == sold.saleConstruction);

    /// <summary>Currencies that come from elsewhere than from caught units and mines. Nobody has to buy any for real money, or to hope for a chest or a new level, and quests pay only once.</summary>
    static IEnumerable<string> OtherSources(CheckedTables tables) => tables.Columns
        .Where(static column => column.Row is not (PurchaseDef or TimedChestDef or PerkDef or LevelUpRewardDef or QuestDef) && (column.Record, column.Definition.Name) is (UnitFarmDef, "target_currency_key") or (CurrencyDropDef, "currency") or (ExchangeDef, "reward") or (CurrencyPurchaseDef, "reward_currency"))
        .SelectMany(static column => column.Texts);

    /// <summary>Conditions about other things than levels count as fulfilled: they are matters of time.</summary>
    static bool Holds(FormulaPredicate? condition, FormulaContext<BigDouble> context, Dictionary<string, int> levels)
    {
        try
        {
            return condition is null || !condition.Names.All(name => LevelOf(name, levels) is not null) || condition.Calc(context);
        }
        catch (ExpressionException)
        {
            return true; // another rule reports it
        }
    }

    static Func<BigDouble>? LevelOf(string name, Dictionary<string, int> levels)
    {
        const string Level = "_Level", Built = "_Built";
        if (name.EndsWith(Level) && name[..^Level.Length] is var key && levels.ContainsKey(key)) return () => levels[key];
        if (name.EndsWith(Built) && name[..^Built.Length] is var other && levels.ContainsKey(other)) return () => levels[other] > 0 ? 1 : 0;
        return null;
    }
}
