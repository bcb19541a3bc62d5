using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>What a player looks for in the place: its buildings, the bubbles that are for sale, and where the line at the top leads. No button that he doesn't need there may cover it.</summary>
public sealed class SoughtPlaces(World world, GuidanceModel guidance)
{
    /// <summary>Of a building, without its outermost parts.</summary>
    const float HalfWidth = 6, Height = 12;

    /// <summary>Its place is its middle, as that of its price.</summary>
    const float HalfOfBubble = 4;

    readonly Filter buildings = world.Filter.With<ConstructionComponent>().With<InLocationZoneMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter boards = world.Filter.With<GateDescriptionComponent>().Without<OpenedMarker>().Build();

    readonly Filter bubbles = world.Filter.With<BoosterSpawnerItemComponent>().Build();

    /// <param name="part">Of the canvas.</param>
    public bool IsAnyIn(SKRect part)
    {
        if (Camera.Main is not { } camera) return false;
        foreach (var building in buildings)
            if (building.TryGet<ConstructionComponent>(out var own) && own.model.WorldUIKey is { Length: > 0 } && IsIn(own.position)) return true;
        foreach (var board in boards)
            if (board.TryGet<GateDescriptionComponent>(out var words) && IsIn(words.position)) return true; // while a place goes, some have lost it already
        foreach (var bubble in bubbles)
            if (bubble.TryGet<BoosterSpawnerItemComponent>(out var item) && item.spawnItem.Active && (IsIn(item.bubble.Transform.Position - HalfOfBubble * Vector3.UnitY) || IsIn(item.price.Transform.Position - HalfOfBubble * Vector3.UnitY))) return true;
        return guidance.Target is { } goal && IsIn(goal.Position);

        bool IsIn(Vector3 place)
        {
            if (camera.ToViewport(place) is not { Z: > 0, X: > -1 and < 2, Y: > -1 and < 2 }) return false;
            var (left, right, top) = (ToCanvas(place - HalfWidth * Vector3.UnitX), ToCanvas(place + HalfWidth * Vector3.UnitX), ToCanvas(place + Height * Vector3.UnitY));
            return left.X < part.Right && right.X > part.Left && top.Y < part.Bottom && left.Y > part.Top;
        }

        Vector2 ToCanvas(Vector3 place) => camera.ToViewport(place) is var seen ? new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size : default;
    }
}
