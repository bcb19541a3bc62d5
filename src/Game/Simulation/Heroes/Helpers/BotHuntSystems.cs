/*
 * Takes a catcher through a hunt. Walk navigates to where the target stood, Chase steers by hand
 * once it is within CatchingRadius, and Attack holds until the target gets away, which leads back
 * to Chase. BotHuntStateSystem watches over all three steps: it keeps the target marked as taken
 * while the hunt lasts, and sends the bot to its idle wait when the target is gone or patience
 * runs out. The step systems therefore just skip a target that is no longer alive.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Ends the hunts of catchers whose prey is gone, or can't be caught after all.</summary>
public sealed class BotHuntStateSystem(World world) : GameSystem
{
    /// <summary>So long a catcher stands by its prey in vain.</summary>
    const float Patience = 10;

    readonly Filter hunting = world.Filter.With<BotComponent>().With<BotFsmStates.Hunt>().Build();
    EntityStates<HuntRecord>? hunts;

    /// <summary>
    /// Keeps its own copy of guid and target, so that the mark can be taken off even after the
    /// bot's Hunt data has changed or gone.
    /// </summary>
    struct HuntRecord
    {
        public string catcherGuid;
        public Entity target;
        public float secondsInVain;
    }

    public override void Wake() => hunts = EntityStates(hunting, Begin, static (_, hunt) => Release(hunt));

    public override void Update(float dt)
    {
        hunts!.Process();
        foreach (var entry in hunts)
        {
            ref var hunt = ref entry.Record;
            var target = entry.Entity.Get<BotFsmStates.Hunt>().target;
            // The target can change without the bot leaving Hunt; the old one is freed before the
            // new one is marked.
            if (hunt.target != target)
            {
                Release(hunt);
                hunt = Begin(entry.Entity);
            }

            ref var bot = ref entry.Entity.Get<BotComponent>();
            if (!target.IsAlive || target.Has<UnitDeadMarker>()) BotFsm.StartWaitIdle(ref bot.stateMachine);
            else if (entry.Entity.Has<BotFsmStates.Hunt.Walk>() || target.Get<UnitComponent>().targetedRods.Count > 0 || target.Has<UnitIsCatchedMarker>()) hunt.secondsInVain = 0;
            else if ((hunt.secondsInVain += dt) > Patience)
            {
                // BotTargetingSystem passes over this unit for this bot. Only one is remembered,
                // so the next hunt given up replaces it.
                bot.avoided = target;
                BotFsm.StartWaitIdle(ref bot.stateMachine);
            }
        }
    }

    static HuntRecord Begin(Entity bot)
    {
        var (guid, target) = (bot.Get<HeroComponent>().model.Guid, bot.Get<BotFsmStates.Hunt>().target);
        if (target.IsAlive) target.Set(new BotHuntTargetMarker { catcherGuid = guid });
        return new HuntRecord { catcherGuid = guid, target = target };
    }

    static void Release(in HuntRecord hunt) => Release(hunt.target, hunt.catcherGuid);

    /// <summary>Others may hunt it again.</summary>
    public static void Release(Entity target, string catcherGuid)
    {
        // The guid is compared because the mark may by now belong to another catcher, whose claim
        // must stay.
        if (target.IsAlive && target.TryGet<BotHuntTargetMarker>(out var hunted) && hunted.catcherGuid == catcherGuid) target.Remove<BotHuntTargetMarker>();
    }
}

/// <summary>What the steps of a hunt have in common.</summary>
static class BotHunts
{
    /// <summary>On the ground, as for tentacles: some prey flies.</summary>
    public static Vector3 WayToTarget(Entity bot) =>
        (bot.Get<BotFsmStates.Hunt>().target.Get<PositionComponent>().position - bot.Get<PositionComponent>().position) with { Y = 0 };

    public static float CatchingRadius(Entity bot) => bot.Get<HeroComponent>().model.CatchingRadius.ToFloatUnsafe();

    /// <summary>
    /// A request counts as walking too; otherwise a bot whose navigation has not yet begun would
    /// look as if it had stopped.
    /// </summary>
    public static bool IsWalking(Entity bot) => bot.Has<StartNavigationRequestComponent>() || bot.Has<NavigationInProgressMarker>();

    /// <summary>Steers it by hand for one frame, over open ground only.</summary>
    public static void Steer(Entity bot, Vector3 velocity)
    {
        bot.Set(new VelocityComponent { velocity = velocity });
        if (!bot.TryGet<NavMeshAgentComponent>(out var walker)) return;
        walker.agent.Enabled = true;
        walker.agent.Velocity = velocity;
    }
}

public sealed class BotHuntWalkingToTargetStateSystem(World world) : GameSystem
{
    readonly Filter walking = world.Filter.With<BotComponent>().With<BotFsmStates.Hunt.Walk>().Build();
    EntityStates<Entity>? walks;

    public override void Wake() => walks = EntityStates(walking, static bot =>
    {
        // The goal is fixed when the walk begins and doesn't follow the target. Height is dropped
        // because prey may fly.
        if (bot.Get<BotFsmStates.Hunt>().target is { IsAlive: true } target) bot.Set(new StartNavigationRequestComponent { targetPoint = target.Get<PositionComponent>().position with { Y = 0 } });
    });

    public override void Update(float dt)
    {
        walks!.Process();
        foreach (var entry in walks)
        {
            var bot = entry.Entity;
            if (!bot.Get<BotFsmStates.Hunt>().target.IsAlive) continue;
            var isNear = BotHunts.WayToTarget(bot).Length() <= BotHunts.CatchingRadius(bot);
            if (!isNear && BotHunts.IsWalking(bot)) continue;
            ref var machine = ref bot.Get<BotComponent>().stateMachine;
            // The walk has ended but the target has moved out of reach, so the hunt is over and
            // the bot returns to waiting.
            if (!isNear) BotFsm.HuntDone(ref machine);
            else
            {
                // The walk is reset before Chase, which sets the velocity itself and would
                // otherwise compete with the navigation.
                bot.Set<ResetNavigationRequestComponent>();
                BotFsm.Chase(ref machine);
            }
        }
    }
}

public sealed class BotHuntChasingStateSystem(World world) : GameSystem
{
    const float CHASE_EXIT_DISTANCE_PERCENT = 0.25f;

    readonly Filter chasing = world.Filter.With<BotComponent>().With<BotFsmStates.Hunt.Chase>().Build();

    public override void Update(float dt)
    {
        foreach (var bot in chasing)
        {
            var target = bot.Get<BotFsmStates.Hunt>().target;
            if (!target.IsAlive) continue;
            var way = BotHunts.WayToTarget(bot);
            // With a radius of 8 the chase goes on until the target is within 2; a target already
            // caught ends it at any distance.
            if (way.Length() > CHASE_EXIT_DISTANCE_PERCENT * BotHunts.CatchingRadius(bot) && !target.Has<UnitIsCatchedMarker>())
            {
                BotHunts.Steer(bot, Maths.Direction(way) * bot.Get<SpeedComponent>().value);
                continue;
            }

            bot.Set<ResetNavigationRequestComponent>();
            BotFsm.Attack(ref bot.Get<BotComponent>().stateMachine);
        }
    }
}

/// <summary>Its tentacles do the work. It only follows a prey that gets away.</summary>
public sealed class BotHuntAttackStateSystem(World world) : GameSystem
{
    /// <summary>
    /// Attack is left at half the radius but entered at a quarter: with a radius of 8, that is 4
    /// against 2. The gap and the half second keep a bot from flipping between Chase and Attack.
    /// </summary>
    const float ATTACK_EXIT_DISTANCE_PERCENT = 0.5f, ATTACK_EXIT_DELAY = 0.5f;

    readonly Filter attacking = world.Filter.With<BotComponent>().With<BotFsmStates.Hunt.Attack>().Build();
    EntityStates<double>? attacks;

    /// <summary>
    /// The record is the time at which the attack began, from which the exit delay is measured.
    /// </summary>
    public override void Wake() => attacks = EntityStates(attacking, static _ => Clock.Time);

    public override void Update(float dt)
    {
        attacks!.Process();
        foreach (var entry in attacks)
        {
            var bot = entry.Entity;
            if (!bot.Get<BotFsmStates.Hunt>().target.IsAlive || Clock.Time < entry.Record + ATTACK_EXIT_DELAY) continue;
            if (BotHunts.WayToTarget(bot).Length() >= ATTACK_EXIT_DISTANCE_PERCENT * BotHunts.CatchingRadius(bot)) BotFsm.Chase(ref bot.Get<BotComponent>().stateMachine);
        }
    }
}
