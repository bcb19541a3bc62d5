/*
 * Runs the attacks of units, from the warning to the bite or the throw. Who bites stays in the
 * melee state until it has bitten or the danger is gone. Who throws changes between chasing, until
 * it sees the target, and aiming, which sends an event that the shoot system turns into a
 * projectile. They share delayToAttack: below zero the unit must still wait, and each state counts
 * it up, so the wait goes on when the state changes. UnitAttacks holds the steps that the states
 * have in common.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>What all attacks have in common: a warning, a target, an end.</summary>
static class UnitAttacks
{
    /// <summary>Who comes too near sees it coming for so long before anything hurts.</summary>
    const float WarningSeconds = 1;

    /// <summary>For so long it ducks. Then it runs.</summary>
    const float DuckSeconds = 0.5f;

    /// <summary>The way to somebody who moves is searched no more often.</summary>
    const float WayRate = 0.25f;

    /// <summary>
    /// Haste multiplies acceleration; TurnSpeed is the share of a turn made per second, so a frame
    /// of 0.02 seconds makes a tenth of what is left.
    /// </summary>
    const float Haste = 4, TurnSpeed = 5;

    /// <summary>Counts how long the attack goes on.</summary>
    public struct Record
    {
        /// <summary>
        /// attackTime makes the unit faster the longer it runs; wayTime is what has passed since it
        /// last asked for a way.
        /// </summary>
        public float attackTime, wayTime;
    }

    /// <summary>The unit ducks, and can't hurt anybody yet.</summary>
    public static void Warn(Entity entity)
    {
        ref var unit = ref entity.Get<UnitComponent>();
        // At a rate of 0.5 the pause is up to 2 seconds, and the delay starts between -1 and -3.
        var pause = unit.model.AttackType == UnitAttackType.range ? Chance.Number(0, 1 / unit.model.RangeFireRate) : 0; // or a whole ring would throw at once
        // The smaller one wins: a wait that is already longer isn't cut short by a new warning.
        unit.delayToAttack = MathF.Min(unit.delayToAttack, -WarningSeconds - pause);
        if (entity.TryGet<AnimatorComponent>(out var animated)) animated.animator.SetTrigger("alarm");
    }

    /// <summary>
    /// Starts wayTime at its limit, so that the first step asks for a way at once.
    /// </summary>
    public static Record Begin(Entity entity)
    {
        entity.Set(new AccelerationMultComponent { value = Haste });
        return new Record { wayTime = WayRate };
    }

    /// <summary>
    /// Takes back a request for a way, too, or it could send the unit off again after the stop.
    /// </summary>
    public static void StopWalking(Entity entity)
    {
        entity.Remove<StartNavigationRequestComponent>();
        entity.Set<ResetNavigationRequestComponent>();
    }

    /// <summary>
    /// Called once per frame, after the caller has counted delayToAttack up. The unit either stands
    /// and turns to the target, or runs there.
    /// </summary>
    public static void Run(Entity entity, ref Record record, float dt, Vector3 target, float speed, float acceleration)
    {
        // The limit is -0.5: after a plain warning it ducks from -1 to -0.5, then runs for half a
        // second before it may hurt. A longer wait makes the ducking longer, not the run.
        var isDucked = entity.Get<UnitComponent>().delayToAttack < DuckSeconds - WarningSeconds;
        entity.Set(new DesiredSpeedComponent { value = isDucked ? 0 : speed });
        entity.Set(new AccelerationComponent { value = acceleration });
        // Counts on while the unit ducks, so it needn't wait for a way when it gets up.
        record.wayTime += dt;
        if (isDucked)
        {
            StopWalking(entity);
            Face(entity, target, dt);
        }
        else if (record.wayTime >= WayRate || !entity.Has<NavigationInProgressMarker>())
        {
            record.wayTime = 0;
            entity.Set(new StartNavigationRequestComponent { targetPoint = target });
        }
    }

    /// <summary>Turns a unit that stands.</summary>
    public static void Face(Entity entity, Vector3 point, float dt)
    {
        if (!entity.Has<RotationComponent>()) return;
        var way = (point - entity.Get<UnitComponent>().position) with { Y = 0 };
        ref var rotation = ref entity.Get<RotationComponent>().rotation;
        // Nearer than 0.1 there is no useful direction, and the unit keeps the one it has.
        if (way.LengthSquared() >= 0.01f) rotation = Maths.Blend(rotation, Maths.LookRotation(way), dt * TurnSpeed);
    }
}

/// <summary>Lets units run at a hero that threatens them, and bite once.</summary>
public sealed class UnitAttackingMeleeStateSystem(World world, ISoundEffectService sounds) : GameSystem
{
    /// <summary>The jaws open so many times farther away than they reach, in squared distances.</summary>
    const float OpenJaws = 10;

    readonly Filter attacking = world.Filter.With<UnitComponent>().With<PositionComponent>().With<UnitFsmStates.Attacking.Melee>().Build();
    EntityStates<UnitAttacks.Record>? attacks;

    /// <summary>
    /// Begin makes the record of each unit that comes into this state. It must have run before
    /// Update, which relies on attacks being there.
    /// </summary>
    public override void Wake() => attacks = EntityStates(attacking, UnitAttacks.Begin);

    public override void Update(float dt)
    {
        attacks!.Process();
        foreach (var entry in attacks) Attack(entry.Entity, ref entry.Record, dt);
    }

    void Attack(Entity entity, ref UnitAttacks.Record record, float dt)
    {
        ref var unit = ref entity.Get<UnitComponent>();
        // Returns before anything is counted: during a blow neither the delay nor the extra speed
        // grows.
        if (entity.Has<BlowComponent>()) return; // he strikes where he has aimed
        if (!entity.TryGet<UnitInDangerMarker>(out var danger))
        {
            UnitAttacks.StopWalking(entity);
            UnitFsm.MeleeAttackOutOfRange(ref unit.stateMachine);
            return;
        }

        var model = unit.model;
        record.attackTime += dt;
        unit.delayToAttack += dt;
        var extra = 0f;
        if (model.HasAdditionalSpeedPerSecond)
        {
            // Must be set before AdditionalSpeedFromFormula is read, so that the formula can count
            // with this unit's time.
            model.AttackingTime = record.attackTime;
            extra = record.attackTime * model.AdditionalSpeedPerSecond + model.AdditionalSpeedFromFormula;
        }

        // Without an agent, walker stays empty and its agent null, which the checks below rely on.
        var position = entity.TryGet<NavMeshAgentComponent>(out var walker) ? walker.agent.NextPosition : entity.Get<PositionComponent>().position;
        // Who stands with its agent off is measured from where it would be drawn if there were no
        // shore.
        if (walker.agent is { Enabled: false } && entity.TryGet<UnitAsideComponent>(out var aside) && aside.offset != aside.free) position = entity.Get<PositionComponent>().position + aside.free;
        var reach = model.MeleeDistance;
        var way = danger.dangerPosition - position;
        // One reach beyond the hero, so that it doesn't slow down in front of him: with a reach of
        // 2 and a hero 10 away, it runs to 12.
        var goal = danger.dangerPosition + Maths.Direction(way) * reach;
        if (walker.agent is not null && world.Ground.Nearest(goal, reach, out var open)) goal = open; // who stands at the shore is run at, too
        // Squared, and without height: a unit that flies bites as far as one on foot.
        var distance = way.X * way.X + way.Z * way.Z;
        var isGiant = entity.Has<GiantMarker>();
        // A giant is never slower than it must be to keep up with its target.
        var speed = MathF.Max(model.ActiveSpeed + extra, isGiant ? GiantBlowSystem.SpeedToFollow(danger.dangerHeroEntityId, MathF.Sqrt(distance)) : 0);
        UnitAttacks.Run(entity, ref record, dt, goal, speed, model.ActiveAcceleration + extra);

        // With a reach of 2 the jaws open at about 6.3, the root of 40. This comes before the
        // check of the delay, so they open during the warning, too.
        entity.Get<UnitFsmStates.Attacking.Melee>().playAttackAnimation = distance <= OpenJaws * reach * reach;
        if (unit.delayToAttack < 0) return;
        if (isGiant) GiantBlowSystem.TryBegin(world, entity, MathF.Sqrt(distance), danger);
        else if (distance <= reach * reach) Bite(entity, ref unit, danger.dangerHeroEntityId);
    }

    /// <summary>
    /// The damage comes with the next frame's events. delayToAttack stays as it is; Warn puts a new
    /// wait before the next bite.
    /// </summary>
    void Bite(Entity entity, ref UnitComponent unit, Entity hero)
    {
        var model = unit.model;
        world.PublishNextFrame(new HeroDamageRequestedEvent(hero, entity, model.Damage, model.IgnoreDamageResist, model.HasDamageEffect));
        if (model.Def.attackSoundKey is { } sound) sounds.PlayOneShot(sound);
        if (unit.targetedRods.Count > 0) unit.hitCount++;
        UnitAttacks.StopWalking(entity);
        UnitFsm.MeleeAttackDone(ref unit.stateMachine);
    }
}

/// <summary>Lets units that throw stand still and aim as long as they see their target.</summary>
public sealed class UnitAttackingRangeStateSystem(World world) : GameSystem
{
    readonly Filter aiming = world.Filter.With<UnitComponent>().With<UnitFsmStates.Attacking.Range>().Build();
    EntityStates<Entity>? states;

    /// <summary>
    /// Undoes what the chase has set: its haste, its speed and its way. Nothing is counted here, so
    /// the entity itself serves as the record.
    /// </summary>
    public override void Wake() => states = EntityStates(aiming, static entity =>
    {
        entity.Set(new AccelerationMultComponent { value = 1 });
        entity.Set(new DesiredSpeedComponent());
        entity.Set<ResetNavigationRequestComponent>();
        return entity;
    });

    public override void Update(float dt)
    {
        states!.Process();
        foreach (var entry in states) Aim(entry.Entity, dt);
    }

    void Aim(Entity entity, float dt)
    {
        if (GiantBlowSystem.IsStriking(world, entity)) return;
        ref var unit = ref entity.Get<UnitComponent>();
        if (!entity.TryGet<UnitInDangerMarker>(out var danger))
        {
            entity.Set<ResetNavigationRequestComponent>();
            entity.Set<ResetVisionRequestComponent>();
            UnitFsm.RangeAttackDone(ref unit.stateMachine);
            return;
        }

        // The vision isn't reset here, as the chase needs it to find the target again.
        if (!entity.Has<VisionTargetVisibleMarker>())
        {
            entity.Set<ResetNavigationRequestComponent>();
            UnitFsm.ContinueChase(ref unit.stateMachine);
            return;
        }

        // Get gives the component itself, so the new point is kept; written to a copy from TryGet
        // it would be lost.
        if (entity.Has<VisionInProcessComponent>()) entity.Get<VisionInProcessComponent>().point = danger.dangerPosition;
        if ((unit.delayToAttack += dt) <= 0) return;
        // At a rate of 2 the next throw comes after half a second. Setting the value drops what
        // was counted beyond zero, so a long frame never leads to two throws in a row.
        unit.delayToAttack = -1 / unit.model.RangeFireRate;
        if (entity.TryGet<AnimatorComponent>(out var animated)) animated.animator.SetTrigger("attack_trigger");
        // Goes the same way as an event from an animation; UnitAttackingRangeShootSystem answers
        // both.
        world.PublishNextFrame(new AnimationEventData { animationKey = UnitAttackingRangeShootSystem.AnimationKey, animatorEntity = entity });
    }
}

/// <summary>Lets units that throw come nearer until they see their target.</summary>
public sealed class UnitAttackingChaseStateSystem(World world) : GameSystem
{
    readonly Filter chasing = world.Filter.With<UnitComponent>().With<UnitFsmStates.Attacking.Chase>().Build();
    EntityStates<UnitAttacks.Record>? chases;

    public override void Wake() => chases = EntityStates(chasing, UnitAttacks.Begin);

    public override void Update(float dt)
    {
        chases!.Process();
        foreach (var entry in chases) Chase(entry.Entity, ref entry.Record, dt);
    }

    void Chase(Entity entity, ref UnitAttacks.Record record, float dt)
    {
        if (GiantBlowSystem.IsStriking(world, entity)) return;
        ref var unit = ref entity.Get<UnitComponent>();
        unit.delayToAttack += dt;
        if (!entity.TryGet<UnitInDangerMarker>(out var danger))
        {
            UnitAttacks.StopWalking(entity);
            entity.Set<ResetVisionRequestComponent>();
            UnitFsm.ChaseOutOfRange(ref unit.stateMachine);
            return;
        }

        var model = unit.model;
        var haste = model.MovementMultiplier;
        record.attackTime += dt;
        // Added to speed and acceleration alike: after 2 seconds, with 0.5 per second and a
        // multiplier of 1.2, it is 1.2.
        var extra = record.attackTime * model.AdditionalSpeedPerSecond * haste;
        UnitAttacks.Run(entity, ref record, dt, danger.dangerPosition, extra + model.ActiveSpeed * haste, extra + model.ActiveAcceleration * haste);

        // The first time it only asks to look, up to the distance it can throw. Later frames move
        // the point along with the target.
        if (!entity.Has<VisionInProcessComponent>())
        {
            entity.Set(new StartVisionRequestComponent { point = danger.dangerPosition, distance = model.RangeDistance });
            return;
        }

        entity.Get<VisionInProcessComponent>().point = danger.dangerPosition;
        if (!entity.Has<VisionTargetVisibleMarker>()) return;
        // The vision goes on: aiming would fall back into the chase without its marker.
        UnitAttacks.StopWalking(entity);
        UnitFsm.ChaseDone(ref unit.stateMachine);
    }
}

/// <summary>Throws at the point of an attack where the animation, or the rate of fire, says so. Whoever stands gets the big ones.</summary>
public sealed class UnitAttackingRangeShootSystem(World world, LoiteringSystem loitering, ISoundEffectService sounds) : GameSystem
{
    /// <summary>
    /// Aim sends this key, too; with another one its throws would never come.
    /// </summary>
    public const string AnimationKey = "attack";

    /// <summary>
    /// In degrees, to either side: at a distance of 10 the worst throw passes about 0.9 beside the
    /// target.
    /// </summary>
    const int WorstAim = 5;

    /// <summary>By so much larger: those hardly miss.</summary>
    const float Growth = 1;

    /// <summary>It flies somewhat farther than they can throw well. On planets nothing falls.</summary>
    const float Overshoot = 1.25f;
    const string UsualProjectile = "Misc/Projectile";

    readonly EventStream<AnimationEventData> calls = world.Events<AnimationEventData>();

    public override void Update(float dt)
    {
        // The event comes a frame after it was sent, so all is checked anew: by then the unit may
        // be dead, in another state or out of danger.
        foreach (var call in calls)
            if (call.animationKey == AnimationKey && call.animatorEntity is { IsAlive: true } entity && entity.Has<UnitFsmStates.Attacking.Range>() && entity.TryGet<UnitInDangerMarker>(out var danger))
                Shoot(entity, danger.dangerPosition);
    }

    void Shoot(Entity entity, Vector3 target)
    {
        ref var unit = ref entity.Get<UnitComponent>();
        var model = unit.model;
        // Growth is 1 or 0, so who stands in a fight gets projectiles of twice the size; in the
        // minigame nobody does.
        var growth = !unit.isMinigame && loitering.IsStandingInFight ? Growth : 0;
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, Chance.Whole(-WorstAim, WorstAim) * MathF.PI / 180);
        // Only the target's height is dropped, so a thrower above the ground throws downwards.
        // Outside the minigame, a RangeDistance of 8 lets the projectile fly 10.
        world.PublishNextFrame(new ProjectileSpawnRequestedEventData
        {
            thrower = entity,
            damage = model.Damage,
            velocity = Maths.Direction(Vector3.Transform(target with { Y = 0 } - unit.position, turn)) * model.ProjectileSpeed,
            position = unit.position,
            size = model.ProjectileSize * (1 + growth),
            growth = growth,
            range = unit.isMinigame ? float.PositiveInfinity : model.RangeDistance * Overshoot,
            template = model.ProjectileTemplate ?? UsualProjectile,
        });
        if (model.Def.attackSoundKey is { } sound) sounds.PlayOneShot(sound);
    }
}
