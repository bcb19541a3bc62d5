namespace Grellix.Game;

/// <summary>Takes all heroes along when the place is left.</summary>
public sealed class HeroCleanupSystem(World world) : GameSystem
{
    readonly Filter heroes = world.Filter.With<HeroComponent>().Build();

    public override void Dispose()
    {
        foreach (var hero in heroes) hero.Destroy();
    }
}
