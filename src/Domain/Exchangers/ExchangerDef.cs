namespace Grellix.Domain;

/// <summary>One currency exchanger; its exchanges are parallel lists.</summary>
[DDEObject]
public sealed class ExchangerDef
{
    [DDE("key")] public string key;
    /// <summary>Of which currency.</summary>
    [DDE("first_currency", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public List<string> firstCurrencies;
    /// <summary>Of which currency.</summary>
    [DDE("second_currency", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public List<string> secondCurrencies;
    /// <summary>What each swap takes.</summary>
    [DDE("first_amount", DDE.Empty)] public List<BigDouble> firstAmounts;
    /// <summary>What each swap gives.</summary>
    [DDE("second_amount", DDE.Empty)] public List<BigDouble> secondAmounts;

    /// <summary>Those that have all four parts: tables from outside come without a check.</summary>
    public ExchangeInfo[] GetExchanges() =>
        [.. firstCurrencies.Zip(firstAmounts).Zip(secondCurrencies.Zip(secondAmounts), static (first, second) => new ExchangeInfo(first.First, first.Second, second.First, second.Second))];
}

public readonly record struct ExchangeInfo(
    string firstCurrencyKey, BigDouble firstCurrencyAmount, string secondCurrencyKey, BigDouble secondCurrencyAmount);

/// <summary>The columns of an exchanger are read side by side. It has the key of its building, and no swaps lead round to a gain.</summary>
sealed class ExchangesRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.Exchangers.Items)
        {
            if (def.firstCurrencies.Count < def.firstAmounts.Count || def.secondCurrencies.Count < def.firstAmounts.Count || def.secondAmounts.Count < def.firstAmounts.Count)
                tables.Report(def, "first_amount", $"{def.key}: Some exchange lacks a currency or an amount");
            if (!tables.Def.Constructions.Items.Exists(building => building.key == def.key)) tables.Report(def, "key", $"{def.key}: There is no building of this key");
            if (def.firstCurrencies.Find(currency => BestWayRound(def, currency) > 1.0001) is { } currency) tables.Report(def, "second_amount", $"{def.key}: Who swaps {currency} round gets more than there was");
        }
    }

    /// <summary>What one of a currency can become by swaps that lead back to it.</summary>
    static double BestWayRound(ExchangerDef def, string currency)
    {
        var best = new Dictionary<string, double> { [currency] = 1 };
        var swaps = def.GetExchanges();
        var round = 0.0;
        for (var i = 0; i < def.firstCurrencies.Distinct().Count(); i++)
            foreach (var (from, price, to, gain) in swaps)
            {
                if (!best.TryGetValue(from, out var owned)) continue;
                var becomes = owned * (gain / price).ToDoubleUnsafe();
                if (to == currency) round = Math.Max(round, becomes);
                else best[to] = Math.Max(best.GetValueOrDefault(to), becomes);
            }

        return round;
    }
}
