/*
 * Drives how heroes look while they walk, eat and hunt. One system turns visual roots towards the
 * velocity of their owner, one blends the attack layer and flags of animators, and one keeps the
 * ring that shows the reach of tentacles. The first two go from a part to its hero through
 * OwnerHeroComponent, so each part of a skin is handled by itself. The ring follows
 * ReachShownMarker: Update sets or removes the marker, and the EntityStates built in Wake open and
 * hide rings by it. Wake has to run before Update in both systems that keep such states.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Turns the looks of heroes to where they go.</summary>
public sealed class HeroVisualRootRotationSystem(World world) : GameSystem
{
    const float TurnSpeed = 10;

    readonly Filter looks = world.Filter.With<VisualRootComponent>().With<OwnerHeroComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var look in looks)
        {
            var hero = look.Get<OwnerHeroComponent>().ownerHeroEntity;
            // The length is squared, so below a speed of 0.1 the look keeps its last direction. A
            // velocity of zero would give none to turn to.
            if (!hero.IsAlive || !hero.TryGet<VelocityComponent>(out var own) || own.velocity.LengthSquared() < 0.01f) continue;
            var root = look.Get<VisualRootComponent>().visualRoot;
            root.Rotation = Maths.Blend(root.Rotation, Maths.LookRotation(own.velocity), dt * TurnSpeed);
        }
    }
}

/// <summary>Tells the animators of heroes whether they eat or sleep, and those of bots whether they walk. Bots out of view stand still.</summary>
public sealed class HeroAnimatorSystem(World world, HeroesModel heroes) : GameSystem
{
    public const string AttackLayerName = "Attack", SleepingFlag = "sleeping";

    const float AttackForwardSpeed = 5, AttackBackwardSpeed = 1, Margin = 8;

    readonly Filter cameras = world.Filter.With<MainCameraComponent>().Build();
    EntityStates<HeroAnimatorState>? animated;

    struct HeroAnimatorState
    {
        public float attackLayerWeight;
        public int attackLayerIndex;
    }

    /// <summary>
    /// The layer's index is looked up once for each entity that comes under the filter, and kept in
    /// its record.
    /// </summary>
    public override void Wake() => animated = EntityStates(
        world.Filter.With<OwnerHeroComponent>().With<AnimatorComponent>().Build(),
        static entity => new HeroAnimatorState { attackLayerIndex = entity.Get<AnimatorComponent>().animator.IndexOfLayer(AttackLayerName) });

    public override void Update(float dt)
    {
        animated!.Process();
        GroundBox? view = cameras.TryFirst(out var camera) ? GroundBox.SeenBy(camera.Get<MainCameraComponent>()) : null;
        foreach (var entry in animated)
        {
            var hero = entry.Entity.Get<OwnerHeroComponent>().ownerHeroEntity;
            if (!hero.IsAlive) continue;
            var animator = entry.Entity.Get<AnimatorComponent>().animator;
            if (hero.Has<BotComponent>())
            {
                // Without a main camera there is no view to test, and all bots count as seen.
                var isSeen = view?.Meets(hero.Get<PositionComponent>().position, default, Margin) ?? true;
                // Acts only when the state changes, so the tentacles aren't switched each frame.
                if (animator.Enabled != isSeen) Show(hero, animator, isSeen);
                // The weight of an unseen bot stays as it is, and the blend goes on from there
                // when it is seen again.
                if (!isSeen) continue;
                animator.SetFlag("IsMoving", BotHunts.IsWalking(hero) || (hero.TryGet<VelocityComponent>(out var own) && own.velocity != default));
                // Bots that deliver get neither the attack layer nor the flags below.
                if (hero.Get<HeroComponent>().model.BotBehaviour == BotBehaviour.Deliver) continue;
            }

            var eats = IsHeroEating(hero);
            ref var weight = ref entry.Record.attackLayerWeight;
            // The speeds are weight per second: the layer comes in within 0.2 seconds and takes a
            // whole second to go.
            weight = Maths.Step(weight, eats ? 1 : 0, dt * (eats ? AttackForwardSpeed : AttackBackwardSpeed));
            animator.SetWeight(entry.Record.attackLayerIndex, weight);
            animator.SetFlag("IsAttacking", eats);
            animator.SetFlag(SleepingFlag, heroes.IsGrellixSleeping && hero.Has<PlayerHeroMarker>());
        }
    }

    static void Show(Entity bot, Animator animator, bool isSeen)
    {
        animator.Enabled = isSeen;
        foreach (var rod in bot.Get<HeroComponent>().currentRods) rod.Get<FishingRodComponent>().sceneObjectInternal.Active = isSeen;
    }

    /// <summary>A caught unit flies to it.</summary>
    public static bool IsHeroEating(Entity hero)
    {
        // The marker alone isn't enough: a hero may be fishing while nothing flies to it yet. One
        // live target in its jump is.
        if (!hero.TryGet<HeroIsFishingMarker>(out var fishing)) return false;
        foreach (var rod in fishing.activeRods)
            if (rod.IsAlive && rod.Get<FishingRodComponent>().fishingTarget is { IsAlive: true } unit && UnitFsm.IsJumpingToHero(unit.Get<UnitComponent>().stateMachine)) return true;
        return false;
    }
}

/// <summary>
/// Shows how far tentacles reach: the player's as soon as prey is near, others while they are out. The player's ring stretches with those that he holds beyond it,
/// so nobody is held outside, and who gets away does so at its line. It is faint while they take nobody who is within.
/// </summary>
public sealed class HeroAttackZoneVisualizationSystem(World world, TemplateCache templates, TimedLimitedBoostersModel boosters, FishingRodsHuntSystem hunt) : GameSystem
{
    /// <summary>Prey is near within so many times the reach, and until it is so much farther away.</summary>
    const float Near = 1.4f, NoLongerNear = 1.55f;

    /// <summary>The ring opens from here, within a moment.</summary>
    const float Closed = 0.8f, StretchPerSecond = 1.5f;

    /// <summary>
    /// A share of each renderer's own alpha. From full to faint takes 0.75 / 2, or 0.375 seconds.
    /// </summary>
    const float Faint = 0.25f, FadePerSecond = 2;

    readonly Filter heroes = world.Filter.With<HeroComponent>().Build();
    /// <summary>
    /// Only units with PlayerNearbyMarker count, so one that PlayerNearbyTrackSystem hasn't marked
    /// can't open the ring, however close it is.
    /// </summary>
    readonly Filter units = world.Filter.With<UnitComponent>().With<PositionComponent>().With<PlayerNearbyMarker>().Without<UnitFsmStates.Spawning>().Build();
    EntityStates<Ring>? zones;
    SceneObject? current;

    struct Ring
    {
        public SceneObject? zone;
        public float stretch, strength;
        /// <summary>
        /// The alphas are those at opening. Fade multiplies them and not the current ones, or each
        /// step would darken the last.
        /// </summary>
        public (Renderer Part, float Alpha)[] look;
    }

    public override void Wake() => zones = EntityStates(world.Filter.With<HeroComponent>().With<ReachShownMarker>().Build(), entity => Open(Show(entity)), (entity, ring) => Hide(ring));

    public override void Update(float dt)
    {
        zones!.Process();
        foreach (var entity in heroes)
        {
            var isShown = entity.Has<ReachShownMarker>();
            var isPlayer = entity.Has<PlayerHeroMarker>();
            // Two limits keep the ring from flickering when prey stays at the edge. With a radius
            // of 10 it opens for prey within 14 and remains until none is within 15.5. A hero that
            // is fishing needs no prey near.
            var shows = !(isPlayer && Showing.IsViewAway) && (entity.Has<HeroIsFishingMarker>() || isPlayer && IsPreyWithin(entity.Get<HeroComponent>(), isShown ? NoLongerNear : Near)); // a film isn't about it
            if (shows && !isShown) entity.Set<ReachShownMarker>();
            else if (!shows && isShown) entity.Remove<ReachShownMarker>();
        }

        foreach (var entry in zones)
        {
            // There is no zone if its template was missing when it was to open.
            if (entry.Record.zone is not { } zone) continue;
            var hero = entry.Entity.Get<HeroComponent>();
            var reach = hero.model.CatchingRadius.ToFloatUnsafe();
            ref var stretch = ref entry.Record.stretch;
            // With a reach of 10 and prey held at 12 the ring heads for 1.2. With nothing held the
            // quotient is 0 and is raised to 1, so a new ring grows from 0.8 to its normal size.
            stretch = Maths.Step(stretch, Math.Clamp(FarthestHeld(hero) / reach, 1, FishingRodsHuntSystem.HoldingReach), dt * StretchPerSecond);
            // Twice the reach is the diameter. The ring hangs below the hero's object, so the
            // hero's scale is divided out: a reach of 10, a stretch of 1.2 and a scale of 2 give
            // 12.
            zone.Transform.LocalScale = new Vector3(2 * reach * stretch / hero.scale);
            // Rings of others stay at the strength of 1 with which they open.
            if (hero.model.IsPlayer) Fade(ref entry.Record, Maths.Step(entry.Record.strength, hunt.AreIdle ? Faint : 1, dt * FadePerSecond));
        }
    }

    static Ring Open(SceneObject? zone) => new() { zone = zone, stretch = Closed, strength = 1, look = [.. zone?.GetAllBelow<Renderer>().Select(static part => (part, part.color.A)) ?? []] };

    static void Fade(ref Ring ring, float strength)
    {
        if (ring.strength == strength) return;
        ring.strength = strength;
        foreach (var (part, alpha) in ring.look) part.color = part.color.WithAlpha(alpha * strength);
    }

    bool IsPreyWithin(in HeroComponent hero, float reaches)
    {
        if (!hero.active) return false;
        var reach = hero.model.CatchingRadius.ToFloatUnsafe() * reaches;
        foreach (var unit in units)
            if (FishingRodsHuntSystem.DistanceTo(hero, unit.Get<PositionComponent>().position) < reach && hunt.IsPrey(unit)) return true;
        return false;
    }

    /// <summary>
    /// Prey that already flies to the hero no longer stretches the ring. The result is 0 if nothing
    /// is held.
    /// </summary>
    static float FarthestHeld(in HeroComponent hero)
    {
        var farthest = 0f;
        foreach (var rod in hero.currentRods)
            if (rod.Get<FishingRodComponent>().fishingTarget is { IsAlive: true } prey && !UnitFsm.IsJumpingToHero(prey.Get<UnitComponent>().stateMachine))
                farthest = MathF.Max(farthest, FishingRodsHuntSystem.DistanceTo(hero, prey.Get<PositionComponent>().position));
        return farthest;
    }

    /// <summary>Shows or hides the player's ring.</summary>
    public void BlinkAttackZone(bool enable)
    {
        // Reaches only the ring that is open now; without one it does nothing, and a ring opened
        // later isn't affected.
        if (current is not null) current.Active = enable;
    }

    SceneObject? Show(Entity hero)
    {
        if (!templates.TryGet("Misc/Attack Zone", out var ring))
        {
            Log.Error("HeroAttackZoneVisualizationSystem::standardAttackZone is NULL!");
            return null;
        }

        // The look is chosen as the ring opens, so a booster that begins or ends meanwhile shows
        // at the next opening. If its template is missing, the usual ring is used.
        if (boosters.IsBoosted(hero.Get<HeroComponent>().model, BoosterEffects.CatchingRadius) && templates.TryGet("Boosters/Booster Attack Zone", out var boosted)) ring = boosted;
        var zone = SceneObjectPool.Instantiate(ring, default, Quaternion.Identity, hero.Get<SceneObjectComponent>().sceneObject.Transform);
        zone.Transform.LocalPosition = default;
        zone.Transform.LocalRotation = Quaternion.Identity;
        if (hero.Has<PlayerHeroMarker>()) current = zone;
        return zone;
    }

    /// <summary>
    /// The alphas must be restored before the ring goes back to the pool, because Open takes those
    /// it finds as full. A ring returned at 0.25 would never get brighter than that.
    /// </summary>
    void Hide(Ring ring)
    {
        if (ring.zone is not { } zone) return;
        // Forgotten first, so that BlinkAttackZone can't switch a ring that lies in the pool.
        if (current == zone) current = null;
        Fade(ref ring, 1); // it is used again
        SceneObjectPool.Destroy(zone);
    }
}
