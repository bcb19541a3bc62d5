namespace Grellix.Game;

/// <summary>Notes whether the player's creature is being hurt in this frame, and how badly.</summary>
public sealed class HeroDamageEffectSystem(World world, HeroesModel heroes) : GameSystem
{
    readonly EventStream<HeroDamagedEvent> hits = world.Events<HeroDamagedEvent>();

    public override void Update(float dt)
    {
        if (heroes.LocationPlayerOrNone is not { } player) return;
        var isHit = false;
        var damage = BigDouble.Zero;
        foreach (var hit in hits)
        {
            if (!hit.targetEntityId.IsAlive || !hit.targetEntityId.TryGet<HeroComponent>(out var hero) || hero.model != player) continue;
            isHit = true;
            damage += hit.damage;
        }

        if (isHit) player.LastDamageShare = (damage / BigDouble.Max(player.Health, 1)).ToFloatUnsafe();
        player.IsDamaged = isHit;
    }
}
