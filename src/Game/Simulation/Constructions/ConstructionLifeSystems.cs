/*
 * Decides when buildings come and go, and removes them. ConstructionActiveSystem watches the
 * location's list and each model's IsActive, and publishes requests for the next frame instead of
 * acting at once. ConstructionGeneratorSystem answers those to build, ConstructionDestroySystem
 * those to destroy. ConstructionCleanupSystem destroys the remaining entities on Dispose.
 */
namespace Grellix.Game;

/// <summary>Has buildings put up and taken away as their conditions come and go.</summary>
public sealed class ConstructionActiveSystem(World world, ConstructionsModel constructions) : GameSystem
{
    LifetimeController? lifetime;

    public override void Wake()
    {
        lifetime = new LifetimeController();
        Reaction.On(lifetime.Lifetime, () => constructions.LocationValues, values => values.ForEach(GenerateMissing));
        // Skips the state at the start, as active buildings of the location are handled by the
        // reaction above and by the generator's Wake.
        foreach (var construction in constructions.AllValues)
            Reaction.On(lifetime.Lifetime, () => construction.IsActive, isActive => SetActive(construction, isActive), skipFirst: true);
    }

    public override void Dispose() => lifetime?.End();

    public bool IsConstructionExists(string key) => world.System<ConstructionGeneratorSystem>().TryFind(key, out _);

    /// <summary>
    /// Constructions of all locations are watched, so one that becomes active is requested only if
    /// it belongs to the current one.
    /// </summary>
    void SetActive(ConstructionModel construction, bool isActive)
    {
        if (!isActive)
        {
            if (world.System<ConstructionGeneratorSystem>().TryFind(construction.Key, out var entity)) world.PublishNextFrame(new ConstructionDestroyRequestedEvent(entity));
        }
        else if (constructions.LocationValues.Contains(construction)) GenerateMissing(construction);
    }

    void GenerateMissing(ConstructionModel construction)
    {
        if (construction.IsActive && !IsConstructionExists(construction.Key)) world.PublishNextFrame(new ConstructionGenerateRequestedEvent(construction.Key));
    }
}

public sealed class ConstructionDestroySystem(World world) : GameSystem
{
    readonly EventStream<ConstructionDestroyRequestedEvent> requests = world.Events<ConstructionDestroyRequestedEvent>();

    public override void Update(float dt)
    {
        foreach (var request in requests)
        {
            var entity = request.constructionEntity;
            // A building may be requested twice, or be gone before its request is read.
            if (!entity.IsAlive) continue;
            // Fetched first, because the component can't be read once the entity is destroyed.
            var instance = entity.Get<SceneObjectComponent>().sceneObject;
            entity.Destroy();
            instance.Destroy();
            world.PublishNextFrame(new ConstructionDestroyedEvent());
        }
    }
}

/// <summary>Takes all buildings along when the place is left.</summary>
public sealed class ConstructionCleanupSystem(World world) : GameSystem
{
    readonly Filter constructions = world.Filter.With<ConstructionComponent>().Build();

    public override void Dispose()
    {
        foreach (var construction in constructions) construction.Destroy();
    }
}
