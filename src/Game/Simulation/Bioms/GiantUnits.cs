/*
 * Lets units that are much better adapted to a biome than the player shake the view and hurt him
 * with their steps. The systems don't call one another but leave markers on the unit. One marks a
 * giant by its relative adaptation, another marks a step when the animation reports it, and a unit
 * with both raises dust and may deal damage. Apart from the steps, a third marker holds a giant's
 * squared distance to the player, and the smallest of these sets the power of the camera shake.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>So much better adapted than the player that the ground trembles below it.</summary>
public struct BiomUnitGiantMarker;

/// <summary>A giant near the player.</summary>
public struct BiomUnitGiantNearMarker
{
    /// <summary>Squared.</summary>
    public float distance;
}

/// <summary>Where its feet come down.</summary>
public struct UnitStepPositionsComponent
{
    public Transform stepRootRight, stepRootLeft;

    /// <summary>
    /// Any key but the left one gives the right foot, so the caller has to sort out other animation
    /// events first, as BiomUnitStepCheckSystem does.
    /// </summary>
    public readonly Vector3 PositionOf(string animationKey) => (animationKey == GiantSteps.Left ? stepRootLeft : stepRootRight).Position;
}

public sealed class UnitStepPositionsProvider : EntityProvider<UnitStepPositionsComponent>;

/// <summary>A foot has just come down.</summary>
public struct UnitStepActiveMarker
{
    public float startTime;
    public Vector3 position;
}

static class GiantSteps
{
    public const string Left = "step_left", Right = "step_right";
}

/// <summary>Notices the steps of units. Each takes a while.</summary>
public sealed class BiomUnitStepCheckSystem(World world) : GameSystem
{
    const float STEP_DURATION = 2;

    readonly EventStream<AnimationEventData> calls = world.Events<AnimationEventData>();
    readonly Filter stepping = world.Filter.With<UnitStepActiveMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var call in calls)
        {
            var unit = call.animatorEntity;
            // The unit may have died since the event was sent, or have no feet set up. While its
            // last step still counts, a new one is passed over: if the other foot lands 1 second
            // later, nothing happens.
            if (call.animationKey is not (GiantSteps.Left or GiantSteps.Right) || !unit.IsAlive || unit.Has<UnitStepActiveMarker>() || !unit.TryGet<UnitStepPositionsComponent>(out var feet)) continue;
            unit.Set(new UnitStepActiveMarker { startTime = (float)Clock.Time, position = feet.PositionOf(call.animationKey) });
        }

        // Comes after the events, so a step heard in the very frame in which the old one runs out
        // is dropped too. The marker is then gone until the next Update, and
        // BiomUnitStepDamageSystem can tell the next step from the last.
        foreach (var unit in stepping)
            if (Clock.Time - unit.Get<UnitStepActiveMarker>().startTime > STEP_DURATION) unit.Remove<UnitStepActiveMarker>();
    }
}

/// <summary>Knows who is a giant to the player now: those with heavy steps, until he is big enough to hold them.</summary>
public sealed class BiomUnitGiantCheckSystem(World world) : GameSystem
{
    const float GIANT_RELATIVE_SCALE = 0.1f;

    readonly Filter units = world.Filter.With<BiomUnitComponent>().With<UnitStepPositionsComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var unit in units)
        {
            // A unit at 0.5 leads a player at 0.35 by 0.15 and is a giant. Once he reaches 0.45
            // the lead is 0.05, and the marker goes.
            var isGiant = unit.Get<BiomUnitComponent>().RelativeAdaptation > GIANT_RELATIVE_SCALE;
            if (isGiant == unit.Has<BiomUnitGiantMarker>()) continue;
            if (isGiant) unit.Set<BiomUnitGiantMarker>();
            else unit.Remove<BiomUnitGiantMarker>();
        }
    }
}

/// <summary>Where a giant's foot comes down, dust rises, and whoever stands there is hurt.</summary>
public sealed class BiomUnitStepDamageSystem(World world, TemplateCache templates) : GameSystem
{
    const string Effect = "FX/Giant step";

    /// <summary>Each step takes at least that from whoever stands there, however much health he has.</summary>
    const double LeastShare = 0.04;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().With<ScaleComponent>().Build();
    EntityStates<SceneObject?>? steps;

    /// <summary>
    /// Land runs when a unit comes to match the filter, not in each frame of its step, so one step
    /// hurts at most once. The dust it returns is kept as the unit's record and given up when the
    /// step ends or the unit is no giant any more. It is null if there was no player.
    /// </summary>
    public override void Wake() => steps = EntityStates(
        world.Filter.With<UnitComponent>().With<BiomUnitGiantMarker>().With<ScaleComponent>().With<UnitStepActiveMarker>().Build(),
        Land,
        static (_, dust) =>
        {
            if (dust is { IsAlive: true }) SceneObjectPool.Destroy(dust);
        });

    public override void Update(float dt) => steps!.Process();

    SceneObject? Land(Entity unit)
    {
        if (!players.TryFirst(out var player)) return null;
        var (step, scale) = (unit.Get<UnitStepActiveMarker>().position, player.Get<ScaleComponent>().scale);
        var away = (player.Get<PositionComponent>().position - step) with { Y = 0 };
        // Measured on the ground, so height doesn't protect. The reach grows with the player: a
        // radius of 2 is 3 at a scale of 1.5. A giant without the dealer component only raises
        // dust.
        if (unit.TryGet<UnitStepDamageDealerMarker>(out var dealer) && away.Length() < dealer.radius * scale)
        {
            var hero = player.Get<HeroComponent>().model;
            // With a Health of 500 the floor is 20: a felt damage of 5 becomes 20, one of 50
            // stays.
            world.PublishNextFrame(new HeroDamageRequestedEvent(player, default, BigDouble.Max(hero.Feel(dealer.damage, false), hero.Health * LeastShare), true, false));
        }

        var dust = SceneObjectPool.Instantiate(templates.Get(Effect), step, unit.TryGet<RotationComponent>(out var turned) ? turned.rotation : Quaternion.Identity);
        dust.Transform.LocalScale = new Vector3(scale);
        return dust;
    }
}

/// <summary>The view trembles as long as a giant is near.</summary>
public sealed class BiomUnitGiantCameraShakeSystem(World world) : GameSystem
{
    const float MAX_SHAKE_DISTANCE = 10;

    readonly Filter near = world.Filter.With<BiomUnitGiantNearMarker>().Build();
    readonly Filter shakes = world.Filter.With<CameraShakeComponent>().Build();

    public override void Update(float dt)
    {
        if (!shakes.TryFirst(out var shake)) return;
        // If no giant is near, this stays so large that the power below falls under 0 and is
        // raised to 0, which ends the shaking.
        var nearest = float.MaxValue;
        foreach (var giant in near) nearest = MathF.Min(nearest, giant.Get<BiomUnitGiantNearMarker>().distance);
        shake.Get<CameraShakeComponent>().currentPower = MathF.Max(1 - nearest / MAX_SHAKE_DISTANCE, 0);
    }
}

/// <summary>Knows which giants are near the player.</summary>
public sealed class BiomUnitGiantNearestTrackSystem(World world) : GameSystem
{
    const float TRACK_DISTANCE = 20;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly Filter giants = world.Filter.With<BiomUnitGiantMarker>().With<PositionComponent>().Build();
    readonly Filter small = world.Filter.With<BiomUnitGiantNearMarker>().Without<BiomUnitGiantMarker>().Build();

    public override void Update(float dt)
    {
        // Has to come before the return: when the last giant has lost its rank, the giants are
        // empty, and its old distance would go on shaking the view.
        foreach (var unit in small) unit.Remove<BiomUnitGiantNearMarker>();
        if (giants.IsEmpty || !players.TryFirst(out var player)) return;
        var place = player.Get<PositionComponent>().position;
        foreach (var giant in giants)
        {
            var distance = Vector3.DistanceSquared(giant.Get<PositionComponent>().position, place);
            if (distance < TRACK_DISTANCE * TRACK_DISTANCE) giant.Set(new BiomUnitGiantNearMarker { distance = distance });
            else giant.Remove<BiomUnitGiantNearMarker>();
        }
    }
}
