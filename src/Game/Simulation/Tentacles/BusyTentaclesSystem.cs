namespace Grellix.Game;

/// <summary>Says over somebody within reach why nobody reaches out for him: all tentacles hold others. Who has read it a few times knows, and in a fight he has enough to look at.</summary>
public sealed class BusyTentaclesSystem(World world, GamePropertiesModel properties, FishingRodsHuntSystem tentacles, HeroRestSystem rest) : GameSystem
{
    const int Times = 3;

    /// <summary>Before that the next tentacle is mostly free.</summary>
    const float SecondsOfWait = 0.8f;

    const double SecondsToRead = 2, Pause = 30;

    readonly Filter hunters = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<HeroIsFishingMarker>().Build();
    float seconds;
    double next;

    public override void Update(float dt)
    {
        if (Clock.Time < next || !rest.IsSafe || properties.Get(GameProperties.Ints.BusyTentaclesExplained) is var times && times >= Times) return;
        var waiting = FindWaiting();
        seconds = waiting.IsAlive ? seconds + dt : 0;
        if (seconds < SecondsOfWait) return;
        (seconds, next) = (0, Clock.Time + Pause);
        waiting.Set(new UnitSlippedMarker { reason = SlipReason.BusyArms, until = Clock.Time + SecondsToRead });
        world.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.BusyTentaclesExplained, times + 1));
    }

    Entity FindWaiting() => hunters.TryFirst(out var player) && player.Get<HeroComponent>() is var hero && player.Get<HeroIsFishingMarker>().activeRods.Count == hero.currentRods.Count
        ? tentacles.FindWaiting(hero) : default;
}
