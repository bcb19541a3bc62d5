namespace Grellix.Game;

/// <summary>Shows the signs of the building at which the player stands.</summary>
public sealed class ConstructionUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<ConstructionUiDynamicData>(
    context, world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Without<ConstructionInactiveMarker>().Build(), static lifetime => new(lifetime))
{
    protected override void Fill(Entity entity, ConstructionUiDynamicData data)
    {
        var construction = entity.Get<ConstructionComponent>();
        var scale = entity.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        data.ConstructionKey = construction.model.Key;
        data.WorldPos = construction.position + construction.worldUiOffset * scale;
        data.Scale = scale;
    }
}
