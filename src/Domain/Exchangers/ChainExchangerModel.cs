namespace Grellix.Domain;

/// <summary>A row of exchanges that are made one after the other. It begins anew at fixed times of the day.</summary>
public sealed class ChainExchangerModel : Model<ChainExchangerDef, ChainExchangerData>
{
    readonly GamePropertiesModel properties;
    readonly ITimeService time;
    readonly CurrenciesModel currencies;
    readonly AppSharedFormulaContext formulas;
    readonly FormulaContext<BigDouble> skipContext;

    public ChainExchangerModel(
        Lifetime lifetime, ChainExchangerDef def, ChainExchangerData data, AppSharedFormulaContext formulas, GamePropertiesModel properties, ITimeService time,
        CurrenciesModel currencies) : base(lifetime, def, data)
    {
        this.properties = properties;
        this.time = time;
        this.currencies = currencies;
        this.formulas = formulas;
        skipContext = new FormulaContext<BigDouble>(formulas);
        skipContext.RegisterVariable("n", () => SkipResetCount);
    }

    public string Key => Def.key;
    public string ConstructionKey => Def.constructionKey;
    public BoostTag BoostTag => Def.boostTag ?? BoostTag.None;

    /// <summary>The next exchange. Behind the last one the chain waits for its reset.</summary>
    public int CurrentExchangeIndex => Data.ExchangeIndex.Value;

    public int SkipResetCount => Data.SkipResetsCount.Value;
    public GameTime ResetTime => Data.NextReset.Value;
    public TimeSpan TimeUntilReset => ResetTime - time.Now;

    /// <summary>Negative once the reset is due.</summary>
    public int SecondsUntilReset => (int)time.SecondsUntil(ResetTime, Period);

    public bool CanBeReset => time.SecondsUntil(ResetTime, Period) <= 0;
    public bool CanExchangeFurther => CurrentExchangeIndex < Def.exchanges.Count;
    public ExchangeDef? ExchangeDef => CanExchangeFurther ? Def.exchanges[Math.Max(0, CurrentExchangeIndex)] : null;
    public bool EnoughToExchange => ExchangeDef is { } next && currencies.CanPay(GetCost(next));
    public bool CanExchange => EnoughToExchange;

    /// <summary>What it costs to go on by one exchange without making it.</summary>
    public Dictionary<string, BigDouble> SkipCost
    {
        get
        {
            var cost = new Dictionary<string, BigDouble>(Def.skipCost.Count);
            foreach (var (currency, formula) in Def.skipCost)
                if (formula.Calc(skipContext) is var amount && amount != BigDouble.Zero)
                    cost[currency] = amount;
            return cost;
        }
    }

    public bool EnoughToSkip => SkipCost.All(cost => currencies.TryGet(cost.Key, out var currency) && currency.IsEnough(cost.Value));

    /// <summary>The last exchange leads to nothing that could be had sooner.</summary>
    public bool HasFurther => CurrentExchangeIndex < Def.exchanges.Count - 1;

    public bool CanBeSkipped => EnoughToSkip && CurrentExchangeIndex >= 0 && HasFurther;

    /// <summary>What an exchange costs now.</summary>
    public Dictionary<string, BigDouble> GetCost(ExchangeDef exchange)
    {
        if (exchange.costDynamic.Count == 0) return exchange.cost;
        var cost = new Dictionary<string, BigDouble>(exchange.cost);
        foreach (var (currency, formula) in exchange.costDynamic) cost[currency] = cost.GetValueOrDefault(currency, BigDouble.Zero) + formula.Calc(formulas);
        return cost;
    }

    /// <summary>Since the row has begun anew.</summary>
    public bool WasSkipped(int index) => Data.Skipped.Contains(index);

    double Period => Math.Max(1, Def.resetSeconds / properties.Get(GameProperties.Floats.ExchangerResetTimeDivider));

    /// <summary>The next multiple of the period, so that all chains with the same period begin together.</summary>
    public GameTime GetNextResetTime()
    {
        var now = time.Now;
        return now.Add(TimeSpan.FromSeconds(Math.Ceiling(Period - (now - default(GameTime)).TotalSeconds % Period)));
    }
}

/// <summary>All chains of exchanges.</summary>
public sealed class ChainExchangersModel(
    Lifetime lifetime, Func<ChainExchangerDef, ChainExchangerData, ChainExchangerModel> factory, LookupCollection<ChainExchangerDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<ChainExchangerDef, ChainExchangerData, ChainExchangerModel>(lifetime, factory, defs, gameData.ChainExchangers.Lookup)
{
    public new List<ChainExchangerModel> Values => base.Values;
}

public sealed class ChainExchangersModule : KeyedModelModule<ChainExchangerDef, ChainExchangerData, ChainExchangerModel, ChainExchangersModel>;
