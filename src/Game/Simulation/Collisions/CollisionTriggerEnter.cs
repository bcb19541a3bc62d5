namespace Grellix.Game;

/// <summary>Reports who comes into contact with the object's collider.</summary>
public struct CollisionTriggerEnterComponent;

/// <summary>A contact of this frame.</summary>
public struct CollisionEnterComponent
{
    public Entity colliderEntity;
    public Entity otherEntity;
    public Collider other;
}

public sealed class CollisionTriggerEnterProvider : EntityProvider<CollisionTriggerEnterComponent>, IContactListener
{
    public void Entered(Collider other)
    {
        if (!Entity.IsAlive) return;
        Entity.Set(new CollisionEnterComponent { colliderEntity = Entity, otherEntity = other.Object.Get<HitBox>()?.GetEntity() ?? default, other = other });
    }
}

/// <summary>Beside a collider: says whose body it is.</summary>
public sealed class HitBox : Script
{
    public EntityProvider? provider;

    public Entity GetEntity() => provider?.Entity ?? default;
}
