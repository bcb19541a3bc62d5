using System.Numerics;

namespace Grellix.Game;

/// <summary>Asks a unit to watch a point, and to tell while it sees it from no farther away than this.</summary>
public struct StartVisionRequestComponent
{
    public Vector3 point;
    public float distance;
}

/// <summary>It watches a point. Whoever asked for it may move that.</summary>
public struct VisionInProcessComponent
{
    public Vector3 point;
    public float distance;
    public double lastUpdate;
}

/// <summary>It saw the point when it looked last.</summary>
public struct VisionTargetVisibleMarker;

public struct ResetVisionRequestComponent;

/// <summary>Looks whether watched points are near enough, and not behind something.</summary>
public sealed class RaycastVisionSystem(World world) : GameSystem
{
    const double VISION_CHECK_RATE = 0.2;

    readonly Filter starting = world.Filter.With<StartVisionRequestComponent>().Build();
    readonly Filter watching = world.Filter.With<VisionInProcessComponent>().With<PositionComponent>().Build();
    readonly Filter stopping = world.Filter.With<ResetVisionRequestComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in starting)
        {
            var request = entity.Get<StartVisionRequestComponent>();
            entity.Remove<StartVisionRequestComponent>();
            entity.Set(new VisionInProcessComponent { point = request.point, distance = request.distance });
        }

        world.Commit();
        foreach (var entity in watching)
        {
            ref var vision = ref entity.Get<VisionInProcessComponent>();
            if (Clock.Time - vision.lastUpdate < VISION_CHECK_RATE) continue;
            vision.lastUpdate = Clock.Time;
            if (!Sees(entity.Get<PositionComponent>().position, vision)) entity.Remove<VisionTargetVisibleMarker>();
            else if (!entity.Has<VisionTargetVisibleMarker>()) entity.Set<VisionTargetVisibleMarker>();
        }

        foreach (var entity in stopping)
        {
            entity.Remove<VisionInProcessComponent>();
            entity.Remove<VisionTargetVisibleMarker>();
            entity.Remove<ResetVisionRequestComponent>();
        }
    }

    /// <summary>Height doesn't count for the distance.</summary>
    bool Sees(Vector3 eye, in VisionInProcessComponent vision)
    {
        var way = vision.point - eye;
        return way.X * way.X + way.Z * way.Z < vision.distance * vision.distance && !world.Physics.Ray(eye, way, way.Length(), Layers.Default, out _);
    }
}

/// <summary>Turns units that aim towards what they see.</summary>
public sealed class UnitVisionPointRotationSystem(World world) : GameSystem
{
    readonly Filter aiming = world.Filter.With<VisionTargetVisibleMarker>().With<VisionInProcessComponent>().With<UnitFsmStates.Attacking.Range>()
        .With<RotationComponent>().With<PositionComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in aiming) UnitAttacks.Face(entity, entity.Get<VisionInProcessComponent>().point, dt);
    }
}
