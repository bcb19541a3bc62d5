/*
 * Offers the button for an intro entity only while the player is near and the tap is outstanding:
 * once NotifyStartTapped removes the waiting marker, the entity no longer matches the filter.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows the button over the jar until it is tapped.</summary>
public sealed class IntroCinematicUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<IntroCinematicUiDynamicData>(
    context,
    world.Filter.With<IntroCinematicComponent>().With<IntroCinematicWaitingForStartMarker>().With<IntroCinematicActiveMarker>().With<PlayerNearbyMarker>().Build(),
    static lifetime => new(lifetime))
{
    protected override void Fill(Entity entity, IntroCinematicUiDynamicData data)
    {
        // The place is read from the anchor itself, not from the position stored when the intro
        // began.
        var intro = entity.Get<IntroCinematicComponent>();
        data.WorldPos = intro.uiAnchor.Position + intro.worldUiOffsetY * Vector3.UnitY;
        data.WorldUiOffsetY = intro.worldUiOffsetY;
    }
}
