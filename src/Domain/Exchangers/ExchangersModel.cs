namespace Grellix.Domain;

/// <summary>One place where currencies are exchanged for each other.</summary>
public sealed class ExchangerModel(Lifetime lifetime, ExchangerDef def, ExchangerData data, CurrenciesModel currencies) : Model<ExchangerDef, ExchangerData>(lifetime, def, data)
{
    public string Key => Def.key;

    /// <summary>What it offers him. Nobody is asked for what he has never seen, nor given it, but Coins. Nor does he give or get Coins that one second of hunting brings.</summary>
    public IEnumerable<ExchangeInfo> Swaps => Def.GetExchanges().Where(swap => currencies.Get(swap.firstCurrencyKey).IsKnown && (swap.secondCurrencyKey == CurrencyKeys.Money || currencies.Get(swap.secondCurrencyKey).IsKnown)
        && !IsTrifle(swap.firstCurrencyKey, swap.firstCurrencyAmount) && !IsTrifle(swap.secondCurrencyKey, swap.secondCurrencyAmount));

    bool IsTrifle(string currency, BigDouble amount) => currency == CurrencyKeys.Money && currencies.Get(currency).IsTrifle(amount);
}

/// <summary>All places where currencies are exchanged.</summary>
public sealed class ExchangersModel(Lifetime lifetime, Func<ExchangerDef, ExchangerData, ExchangerModel> factory, LookupCollection<ExchangerDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<ExchangerDef, ExchangerData, ExchangerModel>(lifetime, factory, defs, gameData.Exchangers.Lookup)
{
    public new List<ExchangerModel> Values => base.Values;
}

public sealed class ExchangersModule : KeyedModelModule<ExchangerDef, ExchangerData, ExchangerModel, ExchangersModel>;
