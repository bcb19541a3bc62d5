/*
 * Compares the active zones of the location with the ground that the main camera sees, and sets or
 * removes the UnitZoneVisibleMarker on which the timer and unlock displays depend.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows the zones near the view, and hides them a little later than they were shown.</summary>
public sealed class UnitZoneVisibilitySystem(World world) : GameSystem
{
    const float ShowMargin = 0.1f, HideMargin = 1;

    readonly Filter zones = world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>().With<UnitZoneActiveMarker>().Build();
    readonly Filter cameras = world.Filter.With<MainCameraComponent>().Build();
    readonly ComponentStore<UnitZoneComponent> components = world.Store<UnitZoneComponent>();

    public override void Update(float dt)
    {
        // Without a camera the zones keep the markers they have.
        if (!cameras.TryFirst(out var camera)) return;
        var view = GroundBox.SeenBy(camera.Get<MainCameraComponent>());
        foreach (var entity in zones)
        {
            ref var zone = ref components.Get(entity);
            var isVisible = entity.Has<UnitZoneVisibleMarker>();
            // A hidden zone is tested by its SpawnBox with margin 0.1, a shown one by its
            // PatrolBox with margin 1, so small camera movements at the edge don't make it
            // flicker.
            var stays = entity.Has<UnitZoneKeepVisibleMarker>() || entity.Has<UnitZoneKeepVisibleFocusedMarker>()
                || (isVisible ? view.Meets(zone.position, zone.model.PatrolBox, HideMargin) : view.Meets(zone.position, zone.model.SpawnBox, ShowMargin));
            if (stays == isVisible) continue;
            if (stays) entity.Set<UnitZoneVisibleMarker>();
            else entity.Remove<UnitZoneVisibleMarker>();
        }
    }
}
