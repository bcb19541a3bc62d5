/*
 * Takes the active marker from units whose armour is used up, then lets worn armour grow and gives
 * the marker back only once it is whole. Between the two a unit stays open, however much has grown
 * back.
 */
namespace Grellix.Game;

/// <summary>Armour that is worn down lets tentacles through until it has grown back whole.</summary>
public sealed class UnitArmorSystem(World world) : GameSystem
{
    const float RestSeconds = 3.5f;

    readonly Filter shielded = world.Filter.With<UnitComponent>().With<UnitHasArmorMarker>().With<UnitArmorActiveMarker>().Build();
    readonly Filter armored = world.Filter.With<UnitComponent>().With<UnitHasArmorMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in shielded)
            if (entity.Get<UnitComponent>().currentArmor <= BigDouble.Zero) entity.Remove<UnitArmorActiveMarker>();

        foreach (var entity in armored)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            var most = unit.model.MaxArmor;
            // Grows by the whole maximum per second: of 200, a frame of 0.02 seconds brings 4.
            if (unit.currentArmor < most && Clock.Time - unit.lastArmorDamageTime > RestSeconds) unit.currentArmor = BigDouble.Min(unit.currentArmor + most * dt, most);
            if (unit.currentArmor >= most && !entity.Has<UnitArmorActiveMarker>()) entity.Set<UnitArmorActiveMarker>();
        }
    }
}
