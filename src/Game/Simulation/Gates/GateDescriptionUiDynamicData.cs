/*
 * Holds the key and place of a sign that describes a gate; the key's atom is bound to the given
 * lifetime.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>What a gate says about itself.</summary>
public sealed class GateDescriptionUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<string> gateKey = new(lifetime, "");

    public Lifetime Lifetime => lifetime;

    public string GateKey { get => gateKey.Value; set => gateKey.Value = value; }

    public Vector3 WorldPos { get; set; }
}
