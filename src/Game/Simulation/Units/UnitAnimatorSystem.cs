/*
 * Turns the markers, states and numbers of each visible unit into parameters of its animator, once
 * per update. It only reads the units' components; what it writes goes to the animator. Two of the
 * flags, "catching" and "spawning", also serve as memory of the last update: they are read before
 * they are set, to notice the moment of a change. Units whose model is scared go through ShowFear
 * as well, which blends in a layer of its own.
 */
namespace Grellix.Game;

/// <summary>Tells the animators of the units in view what the units do.</summary>
public sealed class UnitAnimatorSystem(World world) : GameSystem
{
    /// <summary>The layer in which timid units show their fear, whatever else they do.</summary>
    const int SCARED_LAYER_INDEX = 2;
    /// <summary>
    /// Weight per second: the layer goes from nothing to full in half a second.
    /// </summary>
    const float SCARED_LAYER_SPEED = 2;

    readonly Filter visible = world.Filter.With<UnitComponent>().With<AnimatorComponent>().With<UnitVisibleMarker>().Build();
    readonly ComponentStore<UnitComponent> units = world.Store<UnitComponent>();
    readonly ComponentStore<AnimatorComponent> animators = world.Store<AnimatorComponent>();
    readonly ComponentStore<SpeedComponent> speeds = world.Store<SpeedComponent>();
    readonly ComponentStore<NavMeshAgentComponent> agents = world.Store<NavMeshAgentComponent>();

    public override void Update(float dt)
    {
        foreach (var entity in visible)
        {
            ref var unit = ref units.Get(entity);
            var animator = animators.Get(entity).animator;
            var isHitting = entity.TryGet<UnitFsmStates.Attacking.Melee>(out var attack);
            // Who has no SpeedComponent gets 0, or the last speed would stay in the animator.
            animator.SetNumber("move_speed", speeds.TryGet(entity, out var speed) ? speed.value * unit.model.AnimationSpeed : 0);
            // A bite goes before being held: while it is in its melee state, a caught unit isn't
            // shown as caught.
            var isHeld = !isHitting && entity.Has<UnitCatchingMarker>();
            if (isHeld && !animator.GetFlag("catching")) animator.End("appear"); // or the tentacle would hold a dot
            animator.SetFlag("catching", isHeld);
            // Who throws and is still coming nearer runs with the same animation as who flees.
            animator.SetFlag("escaping", entity.Has<UnitFsmStates.Escaping>() || entity.Has<UnitFsmStates.Attacking.Chase>());
            animator.SetFlag("attacking", isHitting && attack.playAttackAnimation);
            animator.SetFlag("wary", entity.Has<UnitWaryMarker>());
            // The agent's velocity counts too, so that units which move in another state than
            // Patrol.Walk don't slide.
            animator.SetFlag("moving", entity.Has<UnitFsmStates.Patrol.Walk>() || (agents.TryGet(entity, out var walker) && walker.agent.Velocity != default));
            var isAppearing = entity.Has<UnitFsmStates.Spawning>();
            // The flag still holds the last update's value, so the trigger fires once, at the
            // start. Set the flag first and it would never fire.
            if (isAppearing && !animator.GetFlag("spawning")) animator.SetTrigger("appear");
            animator.SetFlag("spawning", isAppearing);
            if (entity.Has<UnitHasArmorMarker>())
            {
                animator.SetFlag("armored", entity.Has<UnitArmorActiveMarker>());
                // A share, not an amount: 50 left of 200 gives 0.25.
                animator.SetNumber("armor", (unit.currentArmor / unit.model.MaxArmor).ToFloatUnsafe());
            }

            if (unit.model.AdBlockBehaviour != UnitAdBlockBehaviour.None) animator.SetFlag("locked", entity.Has<UnitAdBlockedMarker>());
            animator.speed = unit.model.MovementMultiplier;
            if (unit.model.isScared == true) ShowFear(entity, unit.spawnerEntity, animator, dt);
        }
    }

    /// <summary>
    /// The flag follows the unit's own state, but the weight of the layer follows whether a hero is
    /// inside the spawner's zone. Without a living spawner the index is 0 and the layer fades out.
    /// </summary>
    static void ShowFear(Entity entity, Entity spawner, Animator animator, float dt)
    {
        var isHeroInside = spawner.IsAlive && spawner.Has<UnitZoneHeroInsideMarker>();
        animator.SetFlag("isScared", entity.Has<UnitFsmStates.Scared>());
        animator.SetNumber("scaredIndex", spawner.IsAlive && spawner.TryGet<UnitZoneComponent>(out var zone) ? zone.scaredAnimIndex : 0);
        animator.SetWeight(SCARED_LAYER_INDEX, Maths.Step(animator.GetWeight(SCARED_LAYER_INDEX), isHeroInside ? 1 : 0, SCARED_LAYER_SPEED * dt));
    }
}
