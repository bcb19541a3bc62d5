using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Those that keep away from a player who stands there show it, so that nobody takes it for a fault: they start when they notice him, and then look at him. Whoever has come for them also reads what to do,
/// over the nearest one, until he has done it.
/// </summary>
public sealed class WaryHerdSystem(World world, GamePropertiesModel properties, GuidanceModel guidance, LoiteringSystem loitering, ShynessSystem shyness) : GameSystem
{
    /// <summary>So many times as far as tentacles reach one sees that it is about him.</summary>
    const float Sight = 1.7f;

    const double SecondsOfStart = 1, SecondsToRead = 3;

    /// <summary>After the last one has got away, he sees first that he holds none any more.</summary>
    const double SecondsToMiss = 0.4;

    /// <summary>Only who has held one lately wants them, or has yet to catch the first, or is led to them.</summary>
    const double SecondsOfHunt = 20;

    /// <summary>Whoever runs and holds one so soon after he has read it knows. Nobody reads it more often.</summary>
    const double SecondsToLearn = 6, Pause = 30;
    const int Times = 4;

    /// <summary>A single one that keeps away is no herd.</summary>
    const int Herd = 2;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter free = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Without<UnitCatchingMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Without<UnitFsmStates.Spawning>().Build();
    readonly Filter held = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().With<UnitCatchingMarker>().Build();
    readonly Filter wary = world.Filter.With<UnitWaryMarker>().Build();
    double heldAt = double.NegativeInfinity, toldAt = double.NegativeInfinity;

    public override void Update(float dt)
    {
        if (!held.IsEmpty) heldAt = Clock.Time;
        if (!players.TryFirst(out var player)) return;
        var hero = player.Get<HeroComponent>();
        if (!loitering.IsStanding)
        {
            foreach (var entity in wary) entity.Remove<UnitWaryMarker>();
            if (heldAt == Clock.Time && Clock.Time < toldAt + SecondsToLearn && TimesRead < Times) world.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.ShynessExplained, Times));
            return;
        }

        var (nearest, least, count, reach) = (default(Entity), float.PositiveInfinity, 0, hero.model.CatchingRadius.ToFloatUnsafe());
        foreach (var entity in free)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            if (!shyness.IsStandingAmong(unit.model)) continue;
            var distance = Vector3.Distance(unit.position with { Y = 0 }, hero.position with { Y = 0 });
            if (distance > reach * Sight) continue;
            if (!entity.Has<UnitWaryMarker>()) Startle(entity);
            if (entity.Has<UnitFsmStates.Patrol.Idle>()) UnitAttacks.Face(entity, hero.position, dt);
            if (!IsWanted(unit.model, hero.model) || world.System<WorldViewUpdateSystem>()?.IsClearlySeen(unit.position, wasHidden: true) == false) continue;
            count++;
            if (distance < least) (nearest, least) = (entity, distance);
        }

        if (count >= Herd && MayTell(hero)) Tell(nearest);
    }

    int TimesRead => properties.Get(GameProperties.Ints.ShynessExplained);

    bool IsWanted(UnitModel unit, HeroModel hero) => !unit.WasCaught || unit.Key == hero.WantedUnit || Clock.Time < heldAt + SecondsOfHunt;

    /// <summary>Whoever stands at a building waits for nobody.</summary>
    bool MayTell(in HeroComponent hero) =>
        hero.velocity == default && Clock.Time > heldAt + SecondsToMiss && Clock.Time > toldAt + Pause && TimesRead < Times && !hero.model.IsFull && !guidance.IsSendingHome
        && world.System<WorldViewUpdateSystem>() is not { IsCardOpen: true } && world.System<RightMomentSystem>().MayHint;

    static void Startle(Entity entity)
    {
        entity.Set<UnitWaryMarker>();
        if (entity.TryGet<AnimatorComponent>(out var animated)) animated.animator.SetTrigger("startle");
        if (!entity.TryGet<UnitSlippedMarker>(out var slipped) || Clock.Time >= slipped.until) entity.Set(new UnitSlippedMarker { reason = SlipReason.Startled, until = Clock.Time + SecondsOfStart });
    }

    void Tell(Entity entity)
    {
        toldAt = Clock.Time;
        entity.Set(new UnitSlippedMarker { reason = SlipReason.Shy, until = Clock.Time + SecondsToRead });
        world.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.ShynessExplained, TimesRead + 1));
        world.System<RightMomentSystem>().Spoke();
    }
}
