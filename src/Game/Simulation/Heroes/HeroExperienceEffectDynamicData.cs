/*
 * Holds the experience of one catch for its effect on the screen: IsPlayed and Multiplier are kept
 * in atoms bound to the given lifetime, while Experience, WorldPos and Scale are plain properties
 * outside them.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>The experience that a catch gave.</summary>
public sealed class HeroExperienceEffectDynamicData(Lifetime lifetime) : IPlayedUiDynamicData
{
    readonly Atom<bool> isPlayed = new(lifetime, default);
    readonly Atom<BigDouble> multiplier = new(lifetime, default);

    public Lifetime Lifetime => lifetime;

    public BigDouble Experience { get; set; }

    public Vector3 WorldPos { get; set; }

    public float Scale { get; set; }

    public bool IsPlayed { get => isPlayed.Value; set => isPlayed.Value = value; }

    public BigDouble Multiplier { get => multiplier.Value; set => multiplier.Value = value; }
}
