using System.Numerics;

namespace Grellix.Game;

/// <summary>Makes things that fly, and takes them back with their entities.</summary>
static class Shots
{
    public static Entity Make(World world, Template template, Vector3 position)
    {
        var instance = SceneObjectPool.Instantiate(template, position, Quaternion.Identity);
        var entity = EntityProvider.TryGetEntity(instance, out var own) ? own : world.CreateEntity();
        entity.Set(new SceneObjectComponent { sceneObject = instance });
        entity.Set(new TransformComponent { transform = instance.Transform });
        entity.Set(new PositionComponent { position = position });
        return entity;
    }

    /// <summary>It may have been asked for more than once.</summary>
    public static void Remove(Entity entity)
    {
        if (!entity.IsAlive) return;
        SceneObjectPool.Destroy(entity.Get<SceneObjectComponent>().sceneObject);
        if (entity.IsAlive) entity.Destroy();
    }
}
