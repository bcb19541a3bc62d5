namespace Grellix.Game;

/// <summary>What boosters change about the looks of a hero.</summary>
static class BoosterEffects
{
    public const string Cargo = "Boost_Cargo", CatchingSpeed = "Boost_Catching_Speed", CatchingRadius = "Boost_Catching_Radius", MoveSpeed = "Boost_Move_Speed";

    /// <summary>Some booster with this effect works for the hero now. They come along to other places, so it is any creature that the player steers.</summary>
    public static bool IsBoosted(this TimedLimitedBoostersModel boosters, HeroModel hero, string effect)
    {
        if (!hero.IsPlayer) return false;
        foreach (var booster in boosters.Values)
            if (booster.IsActivated && booster.Effect == effect) return true;
        return false;
    }
}
