namespace Grellix.Game;

/// <summary>Takes all heroes along when the place is left.</summary>
public sealed class HeroCleanupSystem(World world) : GameSystem
{
    readonly Filter heroes = world.Filter.With<HeroComponent>().Build();
    readonly Filter parts = world.Filter.With<OwnerHeroComponent>().Without<HeroComponent>().Build();

    public override void Dispose()
    {
        foreach (var hero in heroes) hero.Destroy();
        foreach (var part in parts) part.Remove<OwnerHeroComponent>(); // the rest of them goes with their objects
    }
}
