/*
 * Makes an entity of the world out of a scene object and steers it frame by frame. OnStarted gives
 * the entity its components, OnFrame then writes either a velocity from the input or a request to
 * walk to the next goal, and OnDestroyed ends the entity along with the object.
 */
using System.Numerics;

namespace Grellix.Tests;

/// <summary>Gives an object of a test place what a creature of the game has, and steers it: by keys, or from goal to goal.</summary>
public sealed class FieldCreature : Script
{
    /// <summary>
    /// Both are read once in OnStarted to choose the markers, so they have to be set before that;
    /// isPlayer also decides in each frame how it is steered.
    /// </summary>
    public bool isPlayer, flies;
    public float speed = 10;
    public List<Vector3> goals = [];

    /// <summary>
    /// Counts the requests made so far and isn't reset; the remainder wraps it, so three goals are
    /// visited as 0, 1, 2, 0.
    /// </summary>
    int goal;

    public Entity Entity { get; private set; }

    protected override void OnStarted()
    {
        EntityProvider.TryGetEntity(Object, out var entity);
        Entity = entity;
        entity.Set(new PositionComponent { position = Transform.Position });
        entity.Set(new RotationComponent { rotation = Transform.Rotation });
        entity.Set(new RotationSpeedComponent { value = 10 });
        entity.Set(new DesiredSpeedComponent { value = speed });
        entity.Set(new AccelerationComponent { value = 20 });
        entity.Set(new SceneObjectComponent { sceneObject = Object });
        TaggingHelper.TryToTagEntity(entity, Transform.Position, Object.Name);
        if (flies) entity.Set<FlyingAgentComponent>();
        if (!isPlayer) return;
        entity.Set<PlayerHeroMarker>();
        entity.Set<CameraTargetMarker>();
        entity.Set(new InputComponent { active = true });
    }

    protected override void OnDestroyed()
    {
        // The entity may have ended before its object, so only a living one is destroyed.
        if (Entity.IsAlive) Entity.Destroy();
    }

    protected override void OnFrame()
    {
        // The player's velocity is written anew in each frame, so no input stops him. Others get a
        // new goal only once the marker of the last walk is gone, and without goals they get no
        // request.
        if (isPlayer) Entity.Set(new VelocityComponent { velocity = Entity.Get<InputComponent>().input * speed });
        else if (goals.Count > 0 && !Entity.Has<NavigationInProgressMarker>())
            Entity.Set(new StartNavigationRequestComponent { targetPoint = goals[goal++ % goals.Count] });
    }
}
