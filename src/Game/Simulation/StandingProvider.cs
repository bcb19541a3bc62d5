namespace Grellix.Game;

/// <summary>A provider whose entity also says where its object stands, so that something happens as the creature comes near.</summary>
public abstract class StandingProvider<T> : EntityProvider<T> where T : struct
{
    protected void StandHere(float signDistance)
    {
        Entity.Set(new SceneObjectComponent { sceneObject = Object });
        Entity.Set(new PositionComponent { position = Transform.Position });
        Entity.Set(new PlayerNearbyTrackerComponent { position = Transform.Position, activationDistance = signDistance });
    }

    /// <summary>Nothing may keep the entity alive when the place is left.</summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (!Entity.IsAlive) return;
        if (Entity.Has<SceneObjectComponent>()) Entity.Remove<SceneObjectComponent>();
        if (Entity.Has<PositionComponent>()) Entity.Remove<PositionComponent>();
        if (Entity.Has<PlayerNearbyTrackerComponent>()) Entity.Remove<PlayerNearbyTrackerComponent>();
        if (Entity.IsAlive && Entity.Has<PlayerNearbyMarker>()) Entity.Remove<PlayerNearbyMarker>();
    }
}
