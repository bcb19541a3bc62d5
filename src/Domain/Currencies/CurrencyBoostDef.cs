namespace Grellix.Domain;

/// <summary>What can be boosted of a currency: one modifier a parameter.</summary>
[DDEObject]
public sealed class CurrencyBoostDef : BoostsBaseDef<CurrencyParameter>
{
    [DDE("max_amount", null)] public BigDoubleBoostDef? maxAmount;

    protected override Info[] ListBoosts() =>
    [
        (maxAmount, CurrencyParameter.MaxAmount),
    ];
}

public enum CurrencyParameter
{
    MaxAmount = 0,
}
