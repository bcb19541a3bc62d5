namespace Grellix.Domain;

/// <summary>One currency exchanger; its exchanges are parallel lists.</summary>
[DDEObject]
public sealed class ExchangerDef
{
    [DDE("key")] public string key;
    [DDE("first_currency", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public List<string> firstCurrencies;
    [DDE("second_currency", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public List<string> secondCurrencies;
    [DDE("first_amount", DDE.Empty)] public List<BigDouble> firstAmounts;
    [DDE("second_amount", DDE.Empty)] public List<BigDouble> secondAmounts;

    /// <summary>Those that have all four parts: tables from outside come without a check.</summary>
    public ExchangeInfo[] GetExchanges() =>
        [.. firstCurrencies.Zip(firstAmounts).Zip(secondCurrencies.Zip(secondAmounts), static (first, second) => new ExchangeInfo(first.First, first.Second, second.First, second.Second))];
}

public readonly record struct ExchangeInfo(
    string firstCurrencyKey, BigDouble firstCurrencyAmount, string secondCurrencyKey, BigDouble secondCurrencyAmount);

/// <summary>The columns of an exchanger are read side by side.</summary>
sealed class ExchangesRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.Exchangers.Items)
            if (def.firstCurrencies.Count < def.firstAmounts.Count || def.secondCurrencies.Count < def.firstAmounts.Count || def.secondAmounts.Count < def.firstAmounts.Count)
                tables.Report(def, "first_amount", $"{def.key}: Some exchange lacks a currency or an amount");
    }
}
