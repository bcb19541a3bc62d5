using System.Numerics;

namespace Grellix.Game;

/// <summary>What a unit has just paid.</summary>
public sealed class UnitCurrencyEffectUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<string> currencyKey = new(lifetime, "");
    readonly Atom<BigDouble> amount = new(lifetime, default);

    public Lifetime Lifetime => lifetime;

    public string CurrencyKey { get => currencyKey.Value; set => currencyKey.Value = value; }

    public BigDouble Amount { get => amount.Value; set => amount.Value = value; }

    public Vector3 WorldPos { get; set; }
}
