using System.Numerics;

namespace Grellix.Game;

/// <summary>The button that starts the intro.</summary>
public sealed class IntroCinematicUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    public Lifetime Lifetime => lifetime;

    public Vector3 WorldPos { get; set; }

    public float WorldUiOffsetY { get; set; }
}
