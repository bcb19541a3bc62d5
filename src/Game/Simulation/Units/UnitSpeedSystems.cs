/*
 * Once per update these systems rewrite how fast units turn, move and accelerate. They share no
 * fields and work together through components: one divides the desired speed of a held unit,
 * another assigns a speed that rises with the time it has been held, and the last turns that time
 * into a trail. The assignment overwrites the desired speed while the division works in place, so
 * for a unit that both touch, the slowdown lasts only if it runs after the assignment. The time
 * travels in catchingTime, on the marker for held units or the one for released units.
 */
namespace Grellix.Game;

public sealed class UnitRotationSpeedSystem(World world) : GameSystem
{
    const float TurnSpeed = 5;

    readonly Filter turning = world.Filter.With<UnitComponent>().With<RotationComponent>().Build();
    readonly ComponentStore<UnitComponent> units = world.Store<UnitComponent>();

    public override void Update(float dt)
    {
        foreach (var entity in turning) entity.Set(new RotationSpeedComponent { value = units.Get(entity).model.MovementMultiplier * TurnSpeed });
    }
}

/// <summary>What is held runs slower, by the skill of the hero whose tentacle took it first, unless he only stands there. Thieves are held back by each further tentacle, too.</summary>
public sealed class UnitSlowdownSpeedOnCatchSystem(World world, ShynessSystem shyness) : GameSystem
{
    /// <summary>With so many it is as slow as it gets.</summary>
    const int MostTentacles = 5;

    /// <summary>
    /// Added to the divisor for each tentacle after the first, so five or more add 2.
    /// </summary>
    const float PerFurtherTentacle = 0.5f;

    readonly Filter held = world.Filter.With<UnitComponent>().With<DesiredSpeedComponent>().With<UnitCatchingMarker>().Without<SlowDownResistMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in held)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            // Only the first rod counts for the hero's skill. A missing or empty list, a dead rod,
            // or a hero standing among them outside a minigame leaves the speed as it is.
            if (unit.targetedRods is not [var rod, ..] || !rod.IsAlive || (shyness.IsStandingAmong(unit.model) && !unit.isMinigame)) continue;
            if (rod.Get<FishingRodComponent>().heroEntity is not { IsAlive: true } hero) continue;
            // The floor of 1 keeps a negative percentage from speeding the unit up. A value of 0.5
            // gives 1.5, which turns a speed of 6 into 4.
            var hold = MathF.Max(1, hero.Get<HeroComponent>().model.UnitSlowdownPercent.ToFloatUnsafe() + 1);
            if (unit.model.IsHuntOnlyOnQuest) hold += (Math.Min(unit.targetedRods.Count, MostTentacles) - 1) * PerFurtherTentacle;
            // Divided in place, so the value must be set anew before each run, or the slowdown
            // would compound.
            entity.Get<DesiredSpeedComponent>().value /= hold;
        }
    }
}

/// <summary>Some units get faster the longer they are held. Released they calm down as slowly.</summary>
public sealed class UnitAdditionalSpeedOnCatchSystem(World world) : GameSystem
{
    readonly Filter released = world.Filter.With<UnitComponent>().With<DesiredSpeedComponent>().With<AccelerationComponent>().With<UnitAfterCatchingMarker>().Build();
    readonly Filter held = world.Filter.With<UnitComponent>().With<DesiredSpeedComponent>().With<AccelerationComponent>().With<UnitCatchingMarker>().Build();

    public override void Update(float dt)
    {
        // A unit with both markers is calmed by one step first, and then Excite takes over the
        // time that is left.
        foreach (var entity in released) CalmDown(entity, dt);
        foreach (var entity in held) Excite(entity);
    }

    static void CalmDown(Entity entity, float dt)
    {
        var unit = entity.Get<UnitComponent>().model;
        if (unit.BehaviourType == UnitBehaviourType.attacker)
        {
            entity.Remove<UnitAfterCatchingMarker>();
            return;
        }

        ref var time = ref entity.Get<UnitAfterCatchingMarker>().catchingTime;
        // Stopping at exactly 0 makes the comparison below reliable: 0.01 left with a step of
        // 0.016 gives 0, not -0.006. The speed is set once more at 0 before the marker goes, and
        // the marker goes last because time refers into it.
        time = MathF.Max(time - dt, 0);
        SetSpeed(entity, unit, time, unit.NormalSpeed, unit.NormalAcceleration);
        if (time == 0) entity.Remove<UnitAfterCatchingMarker>();
    }

    static void Excite(Entity entity)
    {
        // Caught again before it has calmed down, a unit goes on from the time it had left instead
        // of starting over.
        if (entity.TryGet<UnitAfterCatchingMarker>(out var before))
        {
            entity.Get<UnitCatchingMarker>().catchingTime = before.catchingTime;
            entity.Remove<UnitAfterCatchingMarker>();
        }

        ref var unit = ref entity.Get<UnitComponent>();
        var model = unit.model;
        if (model.HasAdditionalSpeedPerSecond && model.BehaviourType != UnitBehaviourType.attacker && unit.targetedRods.Count > 0)
            SetSpeed(entity, model, entity.Get<UnitCatchingMarker>().catchingTime, model.ActiveSpeed, model.ActiveAcceleration);
    }

    /// <summary>
    /// The same extra goes on top of speed and acceleration. With 1 from the formula, 0.5 per
    /// second and 4 seconds held it is 3, so a speed of 6 becomes 9 and an acceleration of 10
    /// becomes 13.
    /// </summary>
    static void SetSpeed(Entity entity, UnitModel unit, float catchingTime, float speed, float acceleration)
    {
        unit.CatchingTime = catchingTime;
        var extra = unit.AdditionalSpeedFromFormula + catchingTime * unit.AdditionalSpeedPerSecond;
        entity.Get<DesiredSpeedComponent>().value = extra + speed;
        entity.Get<AccelerationComponent>().value = extra + acceleration;
    }
}

/// <summary>The trail behind such a unit grows with its haste.</summary>
public sealed class UnitAdditionalSpeedOnCatchVisualSystem(World world) : GameSystem
{
    /// <summary>
    /// The trail reaches its cap after 10 seconds of being held.
    /// </summary>
    const float TrailPerSecond = 0.2f, LongestTrail = 2;

    readonly Filter released = world.Filter.With<UnitComponent>().With<AdditionalSpeedVisualComponent>().With<UnitAfterCatchingMarker>().Build();
    readonly Filter held = world.Filter.With<UnitComponent>().With<AdditionalSpeedVisualComponent>().With<UnitCatchingMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in released) Draw(entity, entity.Get<UnitAfterCatchingMarker>().catchingTime);
        foreach (var entity in held) Draw(entity, entity.Get<UnitCatchingMarker>().catchingTime);
    }

    static void Draw(Entity entity, float catchingTime)
    {
        var unit = entity.Get<UnitComponent>().model;
        if (unit.HasAdditionalSpeedPerSecond && unit.BehaviourType != UnitBehaviourType.attacker)
            entity.Get<AdditionalSpeedVisualComponent>().trailRenderer.seconds = MathF.Min(catchingTime * TrailPerSecond, LongestTrail);
    }
}
