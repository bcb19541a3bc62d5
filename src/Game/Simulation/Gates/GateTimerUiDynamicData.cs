using System.Numerics;

namespace Grellix.Game;

/// <summary>The time until a gate opens or closes.</summary>
public sealed class GateTimerUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<string> gateKey = new(lifetime, "");

    public Lifetime Lifetime => lifetime;

    public string GateKey { get => gateKey.Value; set => gateKey.Value = value; }

    public Vector3 WorldPos { get; set; }
}
