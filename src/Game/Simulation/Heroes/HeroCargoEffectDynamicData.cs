/*
 * Holds what one effect on the screen needs: IsPlayed and Multiplier are kept in atoms bound to
 * the given lifetime, while WorldPos and Scale are plain properties that pass through no atom.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>The factor by which a hero was given more cargo.</summary>
public sealed class HeroCargoEffectDynamicData(Lifetime lifetime) : IPlayedUiDynamicData
{
    readonly Atom<bool> isPlayed = new(lifetime, default);
    readonly Atom<BigDouble> multiplier = new(lifetime, default);

    public Lifetime Lifetime => lifetime;

    public Vector3 WorldPos { get; set; }

    public bool IsPlayed { get => isPlayed.Value; set => isPlayed.Value = value; }

    public BigDouble Multiplier { get => multiplier.Value; set => multiplier.Value = value; }

    public float Scale { get; set; }
}
