namespace Grellix.Domain;

/// <summary>Lets one construction strengthen its targets. What it registers follows its level and prestige by itself.</summary>
public sealed class BoostConstructionModel : Model<ConstructionDef, ConstructionData>
{
    const int SecondsPerMinute = 60;

    readonly UnitsModel units;
    readonly HeroesModel heroes;
    readonly MinesModel mines;
    readonly CurrenciesModel currencies;
    readonly BiomsModel bioms;
    readonly FormulaContext<BigDouble> lastLvlCtx, currLvlCtx, nextLvlCtx;
    BigDoubleBoostDef? primaryBoost;

    public BoostConstructionModel(
        Lifetime lifetime, ConstructionDef def, ConstructionData data, AppSharedFormulaContext formulas, UnitsModel units, HeroesModel heroes, MinesModel mines,
        CurrenciesModel currencies, BiomsModel bioms) : base(lifetime, def, data)
    {
        this.units = units;
        this.heroes = heroes;
        this.mines = mines;
        this.currencies = currencies;
        this.bioms = bioms;
        lastLvlCtx = CreateContext(() => Lvl - 1, () => PrestigeCount);
        currLvlCtx = CreateContext(() => Lvl, () => PrestigeCount);
        nextLvlCtx = CreateContext(() => NextLvl, () => NextPrestigeCount);

        FormulaContext<BigDouble> CreateContext(Func<BigDouble> level, Func<BigDouble> prestige)
        {
            var context = new FormulaContext<BigDouble>(formulas);
            context.RegisterVariable("n", level);
            context.RegisterVariable("has_any_active_mine_in_construction", () => HasAnyActiveMine ? 1 : 0);
            context.RegisterVariable("prestige", prestige);
            return context;
        }
    }

    public string Key => Def.key;
    public int Lvl => Data.Lvl.Value;
    public int NextLvl => Math.Min(Lvl + 1, Def.maxLvl);
    public int PrestigeCount => Data.PrestigeCount.Value;
    public int NextPrestigeCount => PrestigeCount + 1;

    /// <summary>Keys of the mines that it hosts.</summary>
    public List<string> Mines => [.. mines.GetByConstruction(Key).Select(mine => mine.Key)];

    public bool HasAnyActiveMine => mines.GetByConstruction(Key).Any(mine => mine.IsActive);

    /// <summary>What its mines make in a minute. Before it is built: what they will.</summary>
    public BigDouble MinesPerMinute => mines.GetByConstruction(Key).Aggregate(BigDouble.Zero, (sum, mine) => sum + (mine.ProductionSpeed > BigDouble.Zero ? mine.ProductionSpeed : Lvl > 0 ? mine.ProductionRate : FindNextRate(mine) / mine.TimeDivider) * SecondsPerMinute);

    public BigDouble PrimaryBoostCurrentValue => GetBoostCurrentValue(PrimaryBoost);
    public BigDouble PrimaryBoostNextValue => GetBoostNextValue(PrimaryBoost);
    BigDoubleBoostDef PrimaryBoost => primaryBoost ??= Def.GetPrimaryBoost();

    public override void Initialize()
    {
        base.Initialize();
        var info = BoostInfos.Construction(Key);
        heroes.RegisterBoosts(Lifetime, Def.heroUpgrades, currLvlCtx, info);
        units.RegisterBoosts(Lifetime, Def.unitsUpgrades, currLvlCtx, info);
        currencies.RegisterBoosts(Lifetime, Def.currencyKey, Def.currencyBoostDef, currLvlCtx, info);
        bioms.RegisterBoosts(Lifetime, Def.biomKey, Def.biomUpgrade, currLvlCtx, info);
        mines.RegisterBoostsFiltered(Lifetime, Def.mineUpgrade, currLvlCtx, info, mine => mine.ConstructionKey == Key);
    }

    public BigDouble GetBoostCurrentValue(BigDoubleBoostDef def) => Calc(def, currLvlCtx);

    /// <summary>One level and one prestige later.</summary>
    public BigDouble GetBoostNextValue(BigDoubleBoostDef def) => Calc(def, nextLvlCtx);

    /// <summary>All values of this hero that the next level changes.</summary>
    public IEnumerable<HeroChange> ListChanges(HeroModel hero)
    {
        if (!Def.heroUpgrades.TryGetValue(hero.Key, out var group)) yield break;
        foreach (var (boost, parameter) in group.GetAllBoosts())
        {
            if (boost is null) continue;
            var (now, next) = (GetBoostCurrentValue(boost), GetBoostNextValue(boost));
            if (now == next) continue;
            var value = hero.ShownValue(parameter);
            yield return new HeroChange(parameter, value.Value, value.ValueAfter(boost.BoostType, now, next)) { RestOfPay = hero.RestOfPay(parameter) };
        }
    }

    /// <summary>All values of this hero that the last level has changed.</summary>
    public IEnumerable<HeroChange> ListGains(HeroModel hero)
    {
        if (Lvl == 0 || !Def.heroUpgrades.TryGetValue(hero.Key, out var group)) yield break;
        foreach (var (boost, parameter) in group.GetAllBoosts())
        {
            if (boost is null) continue;
            var (before, now) = (Calc(boost, lastLvlCtx), GetBoostCurrentValue(boost));
            if (before == now) continue;
            var value = hero.ShownValue(parameter);
            yield return new HeroChange(parameter, value.ValueAfter(boost.BoostType, now, before), value.Value) { RestOfPay = hero.RestOfPay(parameter) };
        }
    }

    /// <summary>The first animal that it makes pay more, and so many times as much as now it will pay after the next level.</summary>
    public (UnitModel Prey, BigDouble Times)? FindMorePay()
    {
        if (Def.unitsUpgrades.FirstOrDefault() is not { Key: { } key, Value.costMultiplier: { } boost }) return null;
        var (prey, value) = (units.Get(key), units.Get(key).Boosts.Get(UnitParameter.CostMultiplier).Primary);
        return (prey, value.ValueAfter(boost.BoostType, GetBoostCurrentValue(boost), GetBoostNextValue(boost)) / value.Value);
    }

    BigDouble FindNextRate(MineModel mine)
    {
        var rate = mine.Boosts.Get(MineParameter.Rate).Primary;
        return Def.mineUpgrade?.rate is { } boost ? rate.ValueAfter(boost.BoostType, GetBoostCurrentValue(boost), GetBoostNextValue(boost)) : rate.Value;
    }

    static BigDouble Calc(BigDoubleBoostDef def, FormulaContext<BigDouble> context)
    {
        if (def.Formula is { } formula) return formula.Calc(context);
        Log.Error("Invalid boost formula");
        return BigDouble.Zero;
    }
}

/// <summary>A value of a hero as it is, and as it will be.</summary>
public readonly record struct HeroChange(HeroParameter Parameter, BigDouble Now, BigDouble Next)
{
    /// <summary>Of the pay: all else that raises it brings so many times as much.</summary>
    public BigDouble RestOfPay { get; init; } = 1;

    /// <summary>Of the pay: it counts at home, and he is elsewhere.</summary>
    public bool IsForHome { get; init; }

    public bool IsPay => Parameter is HeroParameter.UnitCostPercent or HeroParameter.BonusMoneyPercent;

    /// <summary>By so much of what it is now, it grows.</summary>
    public BigDouble Share => (Next - Now) / BigDouble.Max(Parameter.GetBoostOutputType() == BoostOutputType.Percent && !Parameter.IsChance() ? 1 + Now : Now, 1);
}

/// <summary>The same constructions as <see cref="ConstructionsModel"/>, as sources of modifiers.</summary>
public sealed class BoostConstructionsModel(
    Lifetime lifetime, Func<ConstructionDef, ConstructionData, BoostConstructionModel> factory, LookupCollection<ConstructionDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<ConstructionDef, ConstructionData, BoostConstructionModel>(lifetime, factory, defs, gameData.Constructions.Lookup);

public sealed class BoostConstructionsModule : KeyedModelModule<ConstructionDef, ConstructionData, BoostConstructionModel, BoostConstructionsModel>;
