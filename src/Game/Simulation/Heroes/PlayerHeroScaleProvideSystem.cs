namespace Grellix.Game;

/// <summary>Knows how large the player's creature is. What is shown beside it is as large.</summary>
public sealed class PlayerHeroScaleProvideSystem(World world) : GameSystem
{
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<ScaleComponent>().Build();

    public float GetPlayerScale() => players.TryFirst(out var player) ? player.Get<ScaleComponent>().scale : 1;
}
