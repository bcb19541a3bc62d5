namespace Grellix.Game;

/// <summary>What boosters change about the looks of a hero.</summary>
static class BoosterEffects
{
    public const string CatchingSpeed = "Boost_Catching_Speed", CatchingRadius = "Boost_Catching_Radius";

    /// <summary>Some booster with this effect works for the hero now.</summary>
    public static bool IsBoosted(this TimedLimitedBoostersModel boosters, HeroModel hero, string effect)
    {
        foreach (var booster in boosters.Values)
            if (booster.IsActivated && booster.Effect == effect && booster.Def.heroKey == hero.Key) return true;
        return false;
    }
}
