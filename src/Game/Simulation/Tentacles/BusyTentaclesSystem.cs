namespace Grellix.Game;

/// <summary>Says over somebody within reach why nobody reaches out for him: all tentacles hold others, which he knows once he has read it a few times, a quest has enough of its kind, or he rests outside red ground. In a fight he has enough to look at.</summary>
public sealed class BusyTentaclesSystem(World world, GamePropertiesModel properties, FishingRodsHuntSystem tentacles, HeroRestSystem rest, LoiteringSystem loitering) : GameSystem
{
    const int Times = 3;

    /// <summary>Before that the next tentacle is mostly free.</summary>
    const float SecondsOfWait = 0.8f;

    const double SecondsToRead = 2, Pause = 30;

    /// <summary>Whoever rests there looks around.</summary>
    const double SecondsToSee = 4;

    /// <summary>Whoever still runs after such thieves should soon read it.</summary>
    const double PauseOfEnough = 8;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly EventStream<UnitCatchEvent> catches = world.Events<UnitCatchEvent>();

    /// <summary>Whoever has caught one of them since the game was started knows where.</summary>
    readonly HashSet<string> known = [];

    float seconds;
    double next;
    Entity told;

    public override void Update(float dt)
    {
        foreach (var caught in catches)
            if (players.TryFirst(out var player) && player.Get<HeroComponent>().model.Guid == caught.heroGuid) known.Add(caught.unitKey);
        TakeBack();
        if (Clock.Time < next || !rest.IsSafe) return;
        var (waiting, reason) = FindWaiting();
        seconds = waiting.IsAlive ? seconds + dt : 0;
        if (seconds < SecondsOfWait) return;
        (seconds, next) = (0, Clock.Time + (reason == SlipReason.Enough ? PauseOfEnough : Pause));
        waiting.Set(new UnitSlippedMarker { reason = reason, until = Clock.Time + (reason == SlipReason.OutsideRed ? SecondsToSee : SecondsToRead) });
        if (reason == SlipReason.Enough) return;
        told = waiting;
        if (reason == SlipReason.BusyArms) world.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.BusyTentaclesExplained, TimesRead + 1));
    }

    int TimesRead => properties.Get(GameProperties.Ints.BusyTentaclesExplained);

    /// <summary>Nobody reads that all are busy while one of them hangs down, nor to go in once he does.</summary>
    void TakeBack()
    {
        if (!told.IsAlive) return;
        var isSaid = told.TryGet<UnitSlippedMarker>(out var slipped) && slipped.reason is SlipReason.BusyArms or SlipReason.OutsideRed;
        if (isSaid && (slipped.reason == SlipReason.OutsideRed ? loitering.IsResting && rest.IsSafe : players.TryFirst(out var player) && AreAllBusy(player))) return;
        if (isSaid) told.Remove<UnitSlippedMarker>();
        told = default;
    }

    /// <summary>Whoever is caught flies to the mouth by himself.</summary>
    static bool AreAllBusy(Entity player)
    {
        foreach (var arm in player.Get<HeroComponent>().currentRods)
            if (arm.Get<FishingRodComponent>().fishingTarget is not { IsAlive: true } target || target.Get<UnitComponent>().currentHealth <= BigDouble.Zero) return false;
        return true;
    }

    (Entity Unit, SlipReason Reason) FindWaiting()
    {
        if (!players.TryFirst(out var player)) return default;
        var hero = player.Get<HeroComponent>();
        if (tentacles.FindUnneeded(hero) is { IsAlive: true } thief) return (thief, SlipReason.Enough);
        if (hero.currentRods.Count > 0 && AreAllBusy(player)) return TimesRead < Times ? (tentacles.FindWaiting(hero), SlipReason.BusyArms) : default;
        return loitering.IsResting && !world.System<BlockFishingSystem>().IsOutmatched && tentacles.FindOutsideRed(hero) is { IsAlive: true } far && !known.Contains(far.Get<UnitComponent>().model.Key) ? (far, SlipReason.OutsideRed) : default;
    }
}
