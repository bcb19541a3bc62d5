using System.Numerics;

namespace Grellix.Game;

/// <summary>The currency that a unit pays.</summary>
public sealed class UnitCurrencyIconUiDynamicData : IUiDynamicData
{
    readonly Atom<string> unitKey = new(Lifetime.Eternal, "");
    readonly Atom<Vector3> worldPos = new(Lifetime.Eternal, default);
    readonly Atom<float> scale = new(Lifetime.Eternal, default);
    readonly Atom<string> currencyKey = new(Lifetime.Eternal, "");
    readonly Atom<BigDouble> amount = new(Lifetime.Eternal, BigDouble.Zero);
    readonly Atom<BigDouble> coins = new(Lifetime.Eternal, BigDouble.Zero);
    readonly Atom<BigDouble> room = new(Lifetime.Eternal, BigDouble.Zero);
    readonly Atom<bool> isHerd = new(Lifetime.Eternal, false);
    readonly Atom<bool> lacksHorn = new(Lifetime.Eternal, false);

    public Lifetime Lifetime => Lifetime.Eternal;

    public string UnitKey { get => unitKey.Value; set => unitKey.Value = value; }

    public Vector3 WorldPos { get => worldPos.Value; set => worldPos.Value = value; }

    public float Scale { get => scale.Value; set => scale.Value = value; }

    public string CurrencyKey { get => currencyKey.Value; set => currencyKey.Value = value; }

    /// <summary>So much of it. Nothing: that isn't said.</summary>
    public BigDouble Amount { get => amount.Value; set => amount.Value = value; }

    /// <summary>So many Coins come on top.</summary>
    public BigDouble Coins { get => coins.Value; set => coins.Value = value; }

    /// <summary>So much room it takes in the load.</summary>
    public BigDouble Room { get => room.Value; set => room.Value = value; }

    /// <summary>It stands over many, and is said of each.</summary>
    public bool IsHerd { get => isHerd.Value; set => isHerd.Value = value; }

    /// <summary>Nobody catches it without one.</summary>
    public bool LacksHorn { get => lacksHorn.Value; set => lacksHorn.Value = value; }
}
