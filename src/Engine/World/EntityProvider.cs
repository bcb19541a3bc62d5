namespace Grellix.Engine;

/// <summary>Gives its object an entity. All providers of an object share one.</summary>
public abstract class EntityProvider : Script
{
    /// <summary>The object's entity. It may have been destroyed since.</summary>
    public Entity Entity { get; private protected set; }

    /// <summary>The entity that an object's providers gave it, if it still lives.</summary>
    public static bool TryGetEntity(SceneObject one, out Entity entity)
    {
        entity = default;
        for (var i = 0; i < one.Scripts.Count && !entity.IsAlive; i++)
            if (one.Scripts[i] is EntityProvider provider) entity = provider.Entity;
        return entity.IsAlive;
    }

    /// <summary>The entity goes with its object, also if systems have given it something since.</summary>
    protected override void OnDestroyed()
    {
        if (!Object.IsAlive && Entity.IsAlive) Entity.Destroy();
    }
}

/// <summary>Carries one component for its object: attached while the object is switched on, with the values that the content file sets.</summary>
public abstract class EntityProvider<T> : EntityProvider where T : struct
{
    /// <summary>As authored. What becomes of it lies on the entity.</summary>
    [PassOn]
    public T component;

    T kept;
    Entity keptFrom;

    public ref T Data => ref Entity.Get<T>();

    /// <summary>An object that comes back finds its former entity as it left it. A new entity starts as authored.</summary>
    protected sealed override void OnEnabled()
    {
        Entity = TryGetEntity(Object, out var shared) ? shared : World.Default.CreateEntity();
        Entity.Set(Entity == keptFrom ? kept : component);
        Initialize();
    }

    protected override void OnDisabled()
    {
        if (!Entity.IsAlive || !Entity.TryGet(out kept)) return;
        keptFrom = Entity;
        Entity.Remove<T>();
    }

    /// <summary>An instance that begins anew has nothing to do with its former entity.</summary>
    protected override void OnRestored()
    {
        if (!IsWorking) Entity = keptFrom = default;
    }

    /// <summary>Fills in what the content file can't say. The component is attached already.</summary>
    protected virtual void Initialize()
    {
    }
}
