/*
 * Carries the area key, cell index and place of one fog cell to its panel; key and index sit in
 * atoms that live forever, the place in a plain property.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>The panel of a patch of fog that can be cleared.</summary>
public sealed class FogAreaCellUiDynamicData : IUiDynamicData
{
    readonly Atom<string> fogAreaKey = new(Lifetime.Eternal, "");
    readonly Atom<int> fogAreaCellIdx = new(Lifetime.Eternal, default);

    public Lifetime Lifetime => Lifetime.Eternal;

    public string FogAreaKey { get => fogAreaKey.Value; set => fogAreaKey.Value = value; }

    public int FogAreaCellIdx { get => fogAreaCellIdx.Value; set => fogAreaCellIdx.Value = value; }

    public Vector3 WorldPos { get; set; }
}
