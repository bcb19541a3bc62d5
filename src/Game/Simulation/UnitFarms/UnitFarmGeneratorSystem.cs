/*
 * Makes one entity on waking for each farm that belongs to the current location, carrying both the
 * farm's model and the spawner data for its units. Update then adds the unlocked marker as soon as
 * the model reports the farm as unlocked, which takes the entity out of the locked filter. Dispose
 * destroys the entities with a farm component.
 */
namespace Grellix.Game;

public struct UnitFarmUnlockedMarker;

/// <summary>Gives each farm of the place its entity, and marks those that the player has bought.</summary>
public sealed class UnitFarmGeneratorSystem(World world, UnitFarmsModel farms, ConstructionsModel constructions, LocationsModel locations) : GameSystem
{
    readonly Filter all = world.Filter.With<UnitFarmComponent>().Build();
    readonly Filter locked = world.Filter.With<UnitFarmComponent>().Without<UnitFarmUnlockedMarker>().Build();

    public override void Wake()
    {
        // A farm whose construction isn't found gets its entity in whatever location is current.
        foreach (var farm in farms.Values)
            if (!constructions.TryGet(farm.ConstructionKey, out var building) || building.Location == locations.Current.Key) Generate(farm);
    }

    public override void Update(float dt)
    {
        foreach (var entity in locked)
            if (entity.Get<UnitFarmComponent>().model.IsUnlocked) entity.Set<UnitFarmUnlockedMarker>();
    }

    public override void Dispose()
    {
        foreach (var farm in all) farm.Destroy();
    }

    void Generate(UnitFarmModel farm)
    {
        var entity = world.CreateEntity();
        entity.Set(new UnitFarmComponent { key = farm.Key, position = farm.Pos, model = farm });
        entity.Set(new UnitSpawnerBaseComponent
        {
            selfEntity = entity,
            position = farm.Pos,
            spawnBox = farm.SpawnBox,
            patrolBox = farm.SpawnBox,
            type = SpawnerType.UnitFarm,
            key = farm.Key,
            spawnRadius = farm.Def.spawnRadius,
            units = [],
        });
        // Farms unlocked earlier needn't wait for the first Update.
        if (farm.IsUnlocked) entity.Set<UnitFarmUnlockedMarker>();
    }
}
