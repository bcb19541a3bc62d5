using System.Numerics;

namespace Grellix.Game;

/// <summary>What a unit has just paid, or put into the load.</summary>
public sealed class UnitCurrencyEffectUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<string> currencyKey = new(lifetime, "");
    readonly Atom<BigDouble> amount = new(lifetime, default);
    readonly Atom<bool> isLoad = new(lifetime, false);

    public Lifetime Lifetime => lifetime;

    public string CurrencyKey { get => currencyKey.Value; set => currencyKey.Value = value; }

    public BigDouble Amount { get => amount.Value; set => amount.Value = value; }

    public Vector3 WorldPos { get; set; }

    /// <summary>The player carries it, and has yet to sell it.</summary>
    public bool IsLoad { get => isLoad.Value; set => isLoad.Value = value; }
}
