namespace Grellix.Game;

/// <summary>Notes whether the player's creature is being hurt in this frame.</summary>
public sealed class HeroDamageEffectSystem(World world, HeroesModel heroes) : GameSystem
{
    readonly EventStream<HeroDamagedEvent> hits = world.Events<HeroDamagedEvent>();

    public override void Update(float dt)
    {
        if (heroes.LocationPlayerOrNone is not { } player) return;
        var isHit = false;
        foreach (var hit in hits) isHit |= hit.targetEntityId.IsAlive && hit.targetEntityId.TryGet<HeroComponent>(out var hero) && hero.model == player;
        player.IsDamaged = isHit;
    }
}
