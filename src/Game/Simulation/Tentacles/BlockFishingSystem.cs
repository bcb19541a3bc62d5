namespace Grellix.Game;

/// <summary>Keeps tentacles from units that have broken free, and all those of the player's creature while it travels.</summary>
public sealed class BlockFishingSystem(World world) : GameSystem
{
    readonly Filter free = world.Filter.With<BlockFishingTimerMarker>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in free)
            if ((entity.Get<BlockFishingTimerMarker>().time -= dt) <= 0) entity.Remove<BlockFishingTimerMarker>();
    }

    public void BlockFishing()
    {
        foreach (var player in players) player.Set<BlockFishingForHeroMarker>();
    }

    public void UnblockFishing()
    {
        foreach (var player in players) player.Remove<BlockFishingForHeroMarker>();
    }
}
