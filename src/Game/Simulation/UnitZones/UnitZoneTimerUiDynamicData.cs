using System.Numerics;

namespace Grellix.Game;

/// <summary>The time until a zone has units again.</summary>
public sealed class UnitZoneTimerUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<string> unitZoneKey = new(lifetime, "");

    public Lifetime Lifetime => lifetime;

    public string UnitZoneKey { get => unitZoneKey.Value; set => unitZoneKey.Value = value; }

    public Vector3 WorldPos { get; set; }
}
