namespace Grellix.Game;

/// <summary>Finds heroes for those who want to show them.</summary>
public sealed class HeroFocusSystem(World world) : GameSystem
{
    readonly Filter heroes = world.Filter.With<HeroComponent>().Build();

    /// <summary>The hero's entity, or none.</summary>
    public Entity GetFocusHero(string heroGuid)
    {
        foreach (var hero in heroes)
            if (hero.Get<HeroComponent>().model.Guid == heroGuid) return hero;
        return default;
    }
}
