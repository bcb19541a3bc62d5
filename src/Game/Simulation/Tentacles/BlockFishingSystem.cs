namespace Grellix.Game;

/// <summary>
/// Keeps tentacles from units that have broken free, and all those of the player's creature while it travels. Whoever stands where somebody fights back lets go
/// of all that he holds at each blow: only who moves catches them.
/// </summary>
public sealed class BlockFishingSystem(World world, LoiteringSystem loitering, GamePropertiesModel properties, PreyFinder finder, NextPurchase purchase, GameData gameData) : GameSystem
{
    const float SecondsShaken = 1.5f;

    /// <summary>Whoever runs on, and not only to and fro, soon has his arms again.</summary>
    const float SecondsToRecover = 0.2f;

    /// <summary>Whoever still takes no step then holds nobody before the next blow: at the edge of red ground only one at a time comes to him.</summary>
    const float SecondsUntilStep = 8;

    /// <summary>Who throws water. With the first drop the player reads how one catches them.</summary>
    const string Splasher = "croaker";

    /// <summary>And once more when they have emptied his arms so often.</summary>
    const int ShakesToExplain = 2;

    /// <summary>So long he knows who is too strong for him.</summary>
    const double SecondsToRemember = 180;

    readonly Filter free = world.Filter.With<BlockFishingTimerMarker>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter near = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly EventStream<HeroCollectCurrencyEventData> catches = world.Events<HeroCollectCurrencyEventData>();
    int shakes;
    (UnitModel? Who, double SaidAt) tooStrong;

    /// <summary>Whom he has caught last.</summary>
    (string Prey, double At) caught = ("", double.NegativeInfinity);

    /// <summary>Who empties his arms again and again, how many of them he had caught by then, and how often.</summary>
    (string Prey, int Caught, int Times) vain;

    public override void Update(float dt)
    {
        foreach (var one in catches)
            if (one is { isPlayer: true, unit.Length: > 0 }) caught = (one.unit, Clock.Time);
        foreach (var entity in free)
            if ((entity.Get<BlockFishingTimerMarker>().time -= dt) <= 0) entity.Remove<BlockFishingTimerMarker>();
        foreach (var player in players)
            if (player.TryGet<BlockFishingForHeroMarker>(out var block) && block.shakenFor > 0)
                Shake(player, (loitering.IsResting ? block.shakenFor : MathF.Min(block.shakenFor, IsGoingNowhere ? SecondsShaken : SecondsToRecover)) - dt);
    }

    bool IsGoingNowhere => (loitering.IsFidgeting || loitering.IsBack) && !loitering.IsCircling;

    /// <summary>Those of whom he heard that last still are.</summary>
    public bool IsOutmatched => tooStrong.Who is { } who && Clock.Time < tooStrong.SaidAt + SecondsToRemember && finder.IsTooStrong(who);

    /// <summary>Nobody believes that he can't do what he has just done.</summary>
    bool HasJustCaught(UnitModel unit) => caught.Prey == unit.Key && Clock.Time < caught.At + SecondsToRemember;

    /// <summary>And he can do something about it. On a planet nothing can be bought.</summary>
    public bool IsTooStrong(UnitModel unit) => !HasJustCaught(unit) && !gameData.IsPlayingGalaxySkirmora && !unit.IsGiant && finder.IsTooStrong(unit) && purchase.Health is { IsOffered: true };

    /// <summary>Who is too strong for him is named as that, and nothing else is said of them. The upgrades mark what the words name.</summary>
    public bool WarnOfStronger(UnitModel unit)
    {
        if (!IsTooStrong(unit) || purchase.Health is not { } health) return false;
        if (tooStrong.Who == unit && IsOutmatched) return true;
        tooStrong = (unit, Clock.Time);
        purchase.Advise(health, finder.HealthFor(unit));
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.TOO_STRONG, BigString.ToString(Amounts.RoundUp(finder.HealthFor(unit)))));
        return true;
    }

    /// <summary>Somebody has hit the player's creature. Whoever runs, looks for a moment and runs on keeps what he holds. The first who fight back take nothing either from him who only goes to and fro, until he knows them.</summary>
    public void Hit(Entity player, UnitModel attacker)
    {
        if (attacker.Key == Splasher && !properties.Get(GameProperties.Booleans.WetArmsExplained))
        {
            world.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.WetArmsExplained, true));
            Explain();
        }

        if (!(loitering.HasStoodLong || !(attacker.Def.sparesSmallSteps && attacker.Wariness < 1) && IsGoingNowhere) || (player.TryGet<BlockFishingForHeroMarker>(out var block) && block.shakenFor == 0)) return;
        if (attacker.Key == Splasher && !player.Has<BlockFishingForHeroMarker>() && ++shakes == ShakesToExplain) Explain();
        else if (!player.Has<BlockFishingForHeroMarker>()) CountVain(attacker);
        Shake(player, SecondsUntilStep);
    }

    /// <summary>Whoever has caught hardly any of them, and none between two such blows, hears what else he can do.</summary>
    void CountVain(UnitModel attacker)
    {
        if (attacker.Key == Splasher || attacker.IsGiant || world.System<ConstructionUiDynamicDataSystem>() is { IsFightingGiant: true } || WarnOfStronger(attacker) || attacker.Wariness >= 1 || !world.System<RightMomentSystem>().MayAdvise) return;
        var times = vain.Prey == attacker.Key && vain.Caught == attacker.CaughtCount ? vain.Times + 1 : 1;
        vain = (attacker.Key, attacker.CaughtCount, times);
        if (times != ShakesToExplain) return;
        world.PublishNextFrame(new UINotificationMessageEventData(attacker.AttackType == UnitAttackType.melee && HasOthers(attacker) ? UiConstants.Messages.LURE_ONE : UiConstants.Messages.RUN_IN));
    }

    /// <summary>From a single one nobody can be lured away.</summary>
    bool HasOthers(UnitModel attacker)
    {
        var count = 0;
        foreach (var entity in near)
            if (entity.Get<UnitComponent>().model == attacker) count++;
        return count > 1;
    }

    void Explain() => world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.WET_ARMS));

    static void Shake(Entity player, float seconds)
    {
        if (seconds > 0) player.Set(new BlockFishingForHeroMarker { shakenFor = seconds });
        else player.Remove<BlockFishingForHeroMarker>();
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
