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
                var isSeen = view?.Meets(hero.Get<PositionComponent>().position, default, Margin) ?? true;
                if (animator.Enabled != isSeen) Show(hero, animator, isSeen);
                if (!isSeen) continue;
                animator.SetFlag("IsMoving", BotHunts.IsWalking(hero) || (hero.TryGet<VelocityComponent>(out var own) && own.velocity != default));
                if (hero.Get<HeroComponent>().model.BotBehaviour == BotBehaviour.Deliver) continue;
            }

            var eats = IsHeroEating(hero);
            ref var weight = ref entry.Record.attackLayerWeight;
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
        if (!hero.TryGet<HeroIsFishingMarker>(out var fishing)) return false;
        foreach (var rod in fishing.activeRods)
            if (rod.IsAlive && rod.Get<FishingRodComponent>().fishingTarget is { IsAlive: true } unit && UnitFsm.IsJumpingToHero(unit.Get<UnitComponent>().stateMachine)) return true;
        return false;
    }
}

/// <summary>Shows how far the tentacles reach while they are out.</summary>
public sealed class HeroAttackZoneVisualizationSystem(World world, TemplateCache templates, TimedLimitedBoostersModel boosters) : GameSystem
{
    EntityStates<SceneObject?>? zones;
    SceneObject? current;

    public override void Wake() => zones = EntityStates(world.Filter.With<HeroComponent>().With<HeroIsFishingMarker>().Build(), Show, Hide);

    public override void Update(float dt)
    {
        zones!.Process();
        foreach (var entry in zones)
        {
            if (entry.Record is not { } zone) continue;
            var hero = entry.Entity.Get<HeroComponent>();
            zone.Transform.LocalScale = new Vector3(2 * hero.model.CatchingRadius.ToFloatUnsafe() / hero.scale);
        }
    }

    /// <summary>Shows or hides the player's ring.</summary>
    public void BlinkAttackZone(bool enable)
    {
        if (current is not null) current.Active = enable;
    }

    SceneObject? Show(Entity hero)
    {
        if (!templates.TryGet("Misc/Attack Zone", out var ring))
        {
            Log.Error("HeroAttackZoneVisualizationSystem::standardAttackZone is NULL!");
            return null;
        }

        if (boosters.IsBoosted(hero.Get<HeroComponent>().model, BoosterEffects.CatchingRadius) && templates.TryGet("Boosters/Booster Attack Zone", out var boosted)) ring = boosted;
        var zone = SceneObjectPool.Instantiate(ring, default, Quaternion.Identity, hero.Get<SceneObjectComponent>().sceneObject.Transform);
        zone.Transform.LocalPosition = default;
        zone.Transform.LocalRotation = Quaternion.Identity;
        if (hero.Has<PlayerHeroMarker>()) current = zone;
        return zone;
    }

    void Hide(Entity hero, SceneObject? zone)
    {
        if (zone is null) return;
        if (current == zone) current = null;
        SceneObjectPool.Destroy(zone);
    }
}
