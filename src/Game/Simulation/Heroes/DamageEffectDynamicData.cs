using System.Numerics;

namespace Grellix.Game;

/// <summary>A number that flies off a hero who was hurt.</summary>
public sealed class DamageEffectDynamicData(Lifetime lifetime) : IPlayedUiDynamicData
{
    readonly Atom<bool> isPlayed = new(lifetime, default);
    readonly Atom<BigDouble> damage = new(lifetime, default);

    public Lifetime Lifetime => lifetime;

    public Entity Hurt { get; set; }

    /// <summary>From where he stands. It goes along, or he would run into it with his face.</summary>
    public Vector3 Aside { get; set; }

    public Vector3 WorldPos { get => Hurt.IsAlive && Hurt.TryGet<PositionComponent>(out var place) ? field = place.position + Aside : field; set; }

    public float Scale { get; set; }

    public bool IsPlayed { get => isPlayed.Value; set => isPlayed.Value = value; }

    public BigDouble Damage { get => damage.Value; set => damage.Value = value; }
}
