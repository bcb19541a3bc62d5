using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows the signs of the building at which the player stands.</summary>
public sealed class ConstructionUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<ConstructionUiDynamicData>(
    context, world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Without<ConstructionInactiveMarker>().Build(), static lifetime => new(lifetime))
{
    /// <summary>Of the player's creature.</summary>
    const float Height = 17;

    /// <summary>What stands one unit farther away is seen as high as what is so many units taller.</summary>
    const float HeightPerDistance = 1.33f;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();

    protected override void Fill(Entity entity, ConstructionUiDynamicData data)
    {
        var construction = entity.Get<ConstructionComponent>();
        var scale = entity.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        data.ConstructionKey = construction.model.Key;
        data.WorldPos = LiftOverPlayer(construction.position + construction.worldUiOffset * scale, scale);
        data.Scale = scale;
    }

    /// <summary>Who stands behind a building is seen below its sign.</summary>
    Vector3 LiftOverPlayer(Vector3 sign, float scale)
    {
        if (!players.TryFirst(out var player)) return sign;
        var height = Height * scale + (player.Get<PositionComponent>().position.Z - sign.Z) * HeightPerDistance;
        return sign with { Y = MathF.Max(sign.Y, height) };
    }
}
