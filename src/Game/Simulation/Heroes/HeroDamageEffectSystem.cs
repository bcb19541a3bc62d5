namespace Grellix.Game;

/// <summary>Notes whether the player's creature is being hurt in this frame, and how badly.</summary>
public sealed class HeroDamageEffectSystem(World world, HeroesModel heroes) : GameSystem
{
    /// <summary>Many small bites are felt like one blow: so fast they are forgotten.</summary>
    const float Memory = 2;

    readonly EventStream<HeroDamagedEvent> hits = world.Events<HeroDamagedEvent>();
    BigDouble lately = BigDouble.Zero;

    public override void Update(float dt)
    {
        if (heroes.LocationPlayerOrNone is not { } player) return;
        var isHit = false;
        if (lately > BigDouble.Zero) lately = lately < 0.01 ? BigDouble.Zero : lately * MathF.Exp(-dt / Memory);
        foreach (var hit in hits)
        {
            if (!hit.targetEntityId.IsAlive || !hit.targetEntityId.TryGet<HeroComponent>(out var hero) || hero.model != player) continue;
            isHit = true;
            lately += hit.damage;
        }

        if (isHit) player.LastDamageShare = (lately / BigDouble.Max(player.Health, 1)).ToFloatUnsafe();
        player.IsDamaged = isHit;
    }

    public override void Dispose() => lately = BigDouble.Zero;
}
