using System.Numerics;

namespace Grellix.Game;

/// <summary>The marks over buildings at which something can be done. Who taps one is led there, or sees the building's sign at once if it is near.</summary>
public sealed class BuildingMarks(World world, ConstructionUiDynamicDataSystem signs, PlayerNavAidSystem arrows, BasePointSystem homes)
{
    /// <summary>Around the middle of a mark, in units of the canvas.</summary>
    const float Reach = 90;

    /// <summary>From so near arrows on the ground would lie below the creature.</summary>
    const float Near = 40;

    readonly Filter buildings = world.Filter.With<ConstructionComponent>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();

    /// <param name="place">On the canvas.</param>
    public void Tap(Vector2 place)
    {
        if (Camera.Main is not { } camera || !players.TryFirst(out var player)) return;
        var (tapped, nearest) = (default(Entity), Reach);
        foreach (var building in buildings)
        {
            if (FindMark(building) is not { } mark || camera.ToViewport(mark) is not { Z: > 0 } seen) continue;
            var away = Vector2.Distance(place, new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size);
            if (away < nearest) (tapped, nearest) = (building, away);
        }

        if (!tapped.IsAlive) return;
        var (target, own) = (tapped.Get<ConstructionComponent>().position, player.Get<PositionComponent>().position);
        if (Vector3.Distance(target, own) < Near) signs.Call(tapped, own);
        else if (homes.Call != HomeCall.None) arrows.LeadHome();
        else arrows.LeadTo(target);
    }

    static Vector3? FindMark(Entity building)
    {
        if (building.TryGet<QuestNotifierComponent>(out var quest) && quest.markerRoot is { Active: true } root && (quest.canStartRoot.Active || quest.canFinishRoot.Active)) return root.Transform.Position;
        return building.TryGet<ConstructionNotifierComponent>(out var notifier) && notifier.notifierObject.Active ? notifier.notifierObject.Transform.Position : null;
    }
}
