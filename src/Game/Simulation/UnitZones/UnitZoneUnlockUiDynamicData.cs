using System.Numerics;

namespace Grellix.Game;

/// <summary>What a zone asks for before its units can be caught.</summary>
public sealed class UnitZoneUnlockUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<string> unitZoneKey = new(lifetime, "");

    public Lifetime Lifetime => lifetime;

    public string UnitZoneKey { get => unitZoneKey.Value; set => unitZoneKey.Value = value; }

    public Vector3 WorldPos { get; set; }
}
