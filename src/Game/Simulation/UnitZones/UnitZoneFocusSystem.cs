/*
 * Sets and removes UnitZoneKeepVisibleFocusedMarker, by the kind of unit, by the key of a zone or
 * on a zone at hand. The marker isn't counted: one call to unfocus ends the focus of a zone,
 * however many calls asked for it.
 */
namespace Grellix.Game;

/// <summary>Keeps units in the world while the view goes to their zone.</summary>
public sealed class UnitZoneFocusSystem(World world) : GameSystem
{
    readonly Filter zones = world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>().Build();

    /// <summary>All zones here where such units live.</summary>
    public void FocusUnitZones(string unitKey)
    {
        foreach (var zone in zones)
            if (zone.Get<UnitZoneComponent>().model.UnitKey == unitKey) zone.Set<UnitZoneKeepVisibleFocusedMarker>();
    }

    public void UnfocusUnitZones(string unitKey)
    {
        foreach (var zone in zones)
            if (zone.Get<UnitZoneComponent>().model.UnitKey == unitKey) zone.Remove<UnitZoneKeepVisibleFocusedMarker>();
    }

    /// <returns>The zone, or none.</returns>
    public Entity FocusUnitZoneByUnitZoneKey(string unitZoneKey)
    {
        foreach (var zone in zones)
        {
            if (zone.Get<UnitZoneComponent>().key != unitZoneKey) continue;
            zone.Set<UnitZoneKeepVisibleFocusedMarker>();
            return zone;
        }

        // No zone here has that key. The result isn't alive, so the overloads that take an entity
        // pass over it.
        return default;
    }

    public void FocusUnitZones(Entity zone)
    {
        if (zone.IsAlive) zone.Set<UnitZoneKeepVisibleFocusedMarker>();
    }

    public void UnfocusUnitZones(Entity zone)
    {
        if (zone.IsAlive) zone.Remove<UnitZoneKeepVisibleFocusedMarker>();
    }
}
