using System.Numerics;

namespace Grellix.Game;

/// <summary>A number that flies off a hero who was hurt.</summary>
public sealed class DamageEffectDynamicData(Lifetime lifetime) : IPlayedUiDynamicData
{
    readonly Atom<bool> isPlayed = new(lifetime, default);
    readonly Atom<BigDouble> damage = new(lifetime, default);

    public Lifetime Lifetime => lifetime;

    public Vector3 WorldPos { get; set; }

    public float Scale { get; set; }

    public bool IsPlayed { get => isPlayed.Value; set => isPlayed.Value = value; }

    public BigDouble Damage { get => damage.Value; set => damage.Value = value; }
}
