using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows the sign of the building at which the player stands: of several the nearest one, and none to who hunts in a field beside it.</summary>
public sealed class ConstructionUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<ConstructionUiDynamicData>(
    context, world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().With<PlayerNearbyMarker>().Without<ConstructionInactiveMarker>().Build(), static lifetime => new(lifetime))
{
    /// <summary>So much nearer another building must be, that nothing flickers.</summary>
    const float Nearer = 0.85f;

    readonly Filter near = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter open = world.Filter.With<OpenSignMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly Filter fields = world.Filter.With<UnitZoneComponent>().With<UnitZoneActiveMarker>().With<UnitZoneHeroInsideMarker>().Build();

    struct OpenSignMarker;

    public override void Update(float dt)
    {
        var chosen = Choose();
        foreach (var entity in open)
            if (entity != chosen) entity.Remove<OpenSignMarker>();
        if (chosen.IsAlive && !chosen.Has<OpenSignMarker>()) chosen.Set<OpenSignMarker>();
        base.Update(dt);
    }

    protected override void Fill(Entity entity, ConstructionUiDynamicData data)
    {
        var construction = entity.Get<ConstructionComponent>();
        var scale = entity.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        data.ConstructionKey = construction.model.Key;
        data.WorldPos = construction.position + construction.worldUiOffset * scale;
        data.Scale = scale;
    }

    Entity Choose()
    {
        var (chosen, shortest) = (default(Entity), float.MaxValue);
        if (near.IsEmpty || !players.TryFirst(out var player)) return chosen;
        var place = player.Get<PositionComponent>().position;
        foreach (var field in fields)
            if (field.Get<UnitZoneComponent>() is var zone && new GroundBox(zone.position, zone.model.PatrolBox).Contains(place)) return chosen;

        foreach (var entity in near)
        {
            var way = Vector3.Distance(entity.Get<ConstructionComponent>().position, place) * (entity.Has<OpenSignMarker>() ? Nearer : 1);
            if (way < shortest) (chosen, shortest) = (entity, way);
        }

        return chosen;
    }
}
