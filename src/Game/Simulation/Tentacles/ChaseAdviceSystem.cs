using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Tells what would help, once for each kind: as soon as one of a new kind slips away, and whoever holds those that flee, or runs after the next step's prey, for long and catches none.
/// And, while he holds the first one that tires, how one gets them.
/// </summary>
public sealed class ChaseAdviceSystem(World world, UnitsModel kinds, CurrenciesModel currencies, ConstructionsModel constructions, GamePropertiesModel properties, FreezeStatesModel cold, PreyFinder finder, GuidanceModel guidance) : GameSystem
{
    const float SecondsOfPatience = 60;

    /// <summary>So long his tentacles hold some of a kind that flees, without one of them being caught.</summary>
    const float SecondsOfChase = 8;

    /// <summary>After so many of a herd that got away in a row, each so long after the last one and no later than that, he hears how he catches several.</summary>
    const int MissesInRow = 3;

    const double SecondsOfMiss = 1.2, SecondsOfRow = 20;

    /// <summary>Whoever has caught so many kinds that flee knows how.</summary>
    const int KindsToLearn = 6;

    /// <summary>So many are a herd, for so many arms.</summary>
    const int Herd = 3;

    /// <summary>So many times as far as tentacles reach they begin to flee.</summary>
    const float AtHerd = 1.5f;

    /// <summary>So many times as far as tentacles reach he still runs after it.</summary>
    const float Sight = 3;

    /// <summary>So long somebody who fights back is within his reach, and he catches none: then he hears what to do, and later he is led to others.</summary>
    const float SecondsAtEdge = 8, SecondsToGiveUp = 45;

    /// <summary>After a longer pause it is another try.</summary>
    const double SecondsBetweenTries = 20;

    /// <summary>So often he has been driven off, or has tried for so long, before they are too much for him.</summary>
    const int FailuresToGiveUp = 2;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter near = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Build();
    readonly Filter free = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Without<UnitCatchingMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter held = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().With<UnitCatchingMarker>().Build();
    readonly HashSet<string> explained = [];
    (string Prey, int Caught) last, chased;
    float seconds, secondsHeld;
    (string Prey, int Caught) missed;
    int misses;
    double missedAt;
    (string Prey, int Caught) tried;
    float secondsTried;
    int timesDrivenOff;
    bool wasHurt;
    double triedAt = double.NegativeInfinity;
    string toldAtEdge = "";
    bool wasFull;

    /// <summary>Who fights back and is too much for his hands. Empty: nobody, or he may be about to catch one.</summary>
    public string Unreachable => secondsTried >= SecondsToGiveUp && timesDrivenOff + (int)(secondsTried / SecondsToGiveUp) >= FailuresToGiveUp && held.IsEmpty && Clock.Time < triedAt + SecondsBetweenTries && kinds.TryGet(tried.Prey, out var kind) && kind.CaughtCount == tried.Caught ? tried.Prey : "";

    bool HasColdArms => cold.TryGet(FreezeStateKeys.Grellix, out var state) && state.CurrentFreezeLevel.level > 0;

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player) || player.Get<HeroComponent>() is not { active: true } hero) return;
        if (!properties.Get(GameProperties.Booleans.ThievesExplained) && FindHeldThief() is { } thief) // it gets away at once, so this waits for nothing
        {
            world.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.ThievesExplained, true));
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.TIRES, thief.Key));
        }

        CountTry(hero, dt);
        if (hero.velocity == default) return;
        CountChase(dt);
        if (guidance.IsSendingHome || !world.System<RightMomentSystem>().MayAnswer || world.System<ConstructionUiDynamicDataSystem>() is { IsFightingGiant: true }) return; // it would be left out, or he has other worries
        if (secondsTried >= SecondsAtEdge && triedAt == Clock.Time && held.IsEmpty && !player.Has<BlockFishingForHeroMarker>() && toldAtEdge != tried.Prey && world.System<RightMomentSystem>().MayAdvise)
        {
            toldAtEdge = tried.Prey;
            if (!world.System<BlockFishingSystem>().WarnOfStronger(kinds.Get(tried.Prey))) world.PublishNextFrame(new UINotificationMessageEventData(HasColdArms ? UiConstants.Messages.COLD_ARMS : UiConstants.Messages.RUN_IN));
        }

        var isFirst = !properties.Get(GameProperties.Booleans.HerdsExplained) && kinds.AllValues.Count(static kind => kind is { BehaviourType: UnitBehaviourType.escaper, WasCaught: true }) < KindsToLearn;
        if (Clock.Time > triedAt + SecondsBetweenTries && (misses >= MissesInRow && (isFirst || IsOfFeast(missed.Prey)) && IsBesideHerd(hero) || isFirst && IsAtFirstHerd(hero)))
        {
            if (isFirst) world.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.HerdsExplained, true));
            explained.Add(missed.Prey);
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.UNITS_RUN_AWAY));
            return;
        }

        if (FindSlippedAway(static kind => kind is { Tires: false, HasMaxCatchingTime: false, WasCaught: false }) is { } newcomer && explained.Add(newcomer.Key)) Advise(hero.model, isOutrun: false);

        if (secondsHeld >= SecondsOfChase && kinds.TryGet(chased.Prey, out var runner) && explained.Add(runner.Key)) Advise(hero.model, IsOutrun(runner, hero.model), hasFailed: true);
        if (!kinds.TryGet(hero.model.WantedUnit, out var prey) || explained.Contains(prey.Key)) return;
        if (last != (prey.Key, prey.CaughtCount)) (last, seconds) = ((prey.Key, prey.CaughtCount), 0);
        if (!IsAnyNear(near, prey, hero.position, hero.model.CatchingRadius.ToFloatUnsafe() * Sight) || (seconds += dt) < SecondsOfPatience) return;
        explained.Add(prey.Key);
        Advise(hero.model, IsOutrun(prey, hero.model));
    }

    /// <summary>The player's tentacles have lost one that was too far away or too fast.</summary>
    public void Miss(UnitModel kind)
    {
        if (kind is not { BehaviourType: UnitBehaviourType.escaper, IsHuntOnlyOnQuest: false, IsPrize: false } || Clock.Time < missedAt + SecondsOfMiss) return;
        if (missed != (kind.Key, kind.CaughtCount) || Clock.Time > missedAt + SecondsOfRow) (missed, misses) = ((kind.Key, kind.CaughtCount), 0);
        misses++;
        missedAt = Clock.Time;
    }

    /// <summary>They come for a few days, long after he has learnt it, and fly off in a swarm: that looks like something new.</summary>
    bool IsOfFeast(string prey) => !explained.Contains(prey) && kinds.TryGet(prey, out var kind) && kind.CurrentCost.Keys.Any(key => currencies.Get(key).Def.isEvent);

    /// <summary>He comes to the first ones that flee, and has only hunted those that stand.</summary>
    bool IsAtFirstHerd(in HeroComponent hero)
    {
        if (kinds.AllValues.Any(static kind => kind is { BehaviourType: UnitBehaviourType.escaper, WasCaught: true })) return false;
        foreach (var entity in free)
            if (entity.Get<UnitComponent>() is { model: { BehaviourType: UnitBehaviourType.escaper, IsHuntOnlyOnQuest: false, IsPrize: false } } unit && IsWithin(unit, hero.position, hero.model.CatchingRadius.ToFloatUnsafe() * AtHerd)) return true;
        return false;
    }

    bool IsBesideHerd(in HeroComponent hero)
    {
        if (hero.model.RodsCount < Herd || Clock.Time > missedAt + SecondsOfRow || !kinds.TryGet(missed.Prey, out var kind) || kind.CaughtCount != missed.Caught) return false;
        var (count, within) = (0, hero.model.CatchingRadius.ToFloatUnsafe() * AtHerd);
        foreach (var entity in free)
            if (entity.Get<UnitComponent>() is var unit && unit.model == kind && IsWithin(unit, hero.position, within)) count++;
        return count >= Herd;
    }

    static bool IsAnyNear(Filter units, UnitModel kind, Vector3 place, float within)
    {
        foreach (var entity in units)
            if (entity.Get<UnitComponent>() is var unit && unit.model == kind && IsWithin(unit, place, within)) return true;
        return false;
    }

    static bool IsWithin(in UnitComponent unit, Vector3 place, float distance) => Vector3.DistanceSquared(unit.position with { Y = place.Y }, place) < distance * distance;

    /// <summary>Of those that he is out for, or has held: whoever passes by, or rests beside their ground, tries nothing.</summary>
    void CountTry(in HeroComponent hero, float dt)
    {
        wasFull |= hero.model.IsFull;
        if (hero.model.IsHurt && !wasHurt && Clock.Time <= triedAt + SecondsBetweenTries) timesDrivenOff++;
        wasHurt = hero.model.IsHurt;
        if (hero.model.IsHurt || hero.model.IsFull) return;
        foreach (var entity in near)
        {
            if (entity.Get<UnitComponent>() is not { model: { FightsBack: true, IsGiant: false, IsHuntOnlyOnQuest: false } kind } unit || !IsWithin(unit, hero.position, hero.model.CatchingRadius.ToFloatUnsafe())) continue;
            if (kind.Key != hero.model.WantedUnit && unit.targetedRods.Count == 0 && kind.Key != tried.Prey) continue;
            if (tried.Prey == kind.Key && Clock.Time <= triedAt + SecondsBetweenTries && !wasFull) finder.Judge(kind, Clock.Time - triedAt, kind.CaughtCount - tried.Caught); // also while he rested, or had run past them
            wasFull = false;
            if (tried != (kind.Key, kind.CaughtCount)) timesDrivenOff = 0;
            if (tried != (kind.Key, kind.CaughtCount) || Clock.Time > triedAt + SecondsBetweenTries) (tried, secondsTried) = ((kind.Key, kind.CaughtCount), 0);
            (secondsTried, triedAt) = (secondsTried + dt, Clock.Time);
            return;
        }
    }

    void CountChase(float dt)
    {
        foreach (var entity in held)
        {
            if (entity.Get<UnitComponent>().model is not { BehaviourType: UnitBehaviourType.escaper, IsHuntOnlyOnQuest: false } kind) continue;
            if (chased != (kind.Key, kind.CaughtCount)) (chased, secondsHeld) = ((kind.Key, kind.CaughtCount), 0);
            secondsHeld += dt;
            return;
        }
    }

    internal static bool IsOutrun(UnitModel prey, HeroModel hero) => prey.ActiveSpeed > hero.MovementSpeed.ToFloatUnsafe();

    UnitModel? FindHeldThief()
    {
        foreach (var entity in held)
            if (entity.Get<UnitComponent>().model is { Tires: true } thief) return thief;
        return null;
    }

    UnitModel? FindSlippedAway(Predicate<UnitModel> isMeant)
    {
        foreach (var entity in free)
            if (entity.Get<UnitComponent>() is var unit && isMeant(unit.model) && HasSlippedAway(unit)) return unit.model;
        return null;
    }

    static bool HasSlippedAway(in UnitComponent unit) => unit.currentHealth > BigDouble.Zero && unit.currentHealth < unit.model.MaxHealth;

    /// <param name="hero">Who runs.</param>
    /// <param name="isOutrun">They are faster than he is.</param>
    /// <param name="hasFailed">If nothing can be built for it, he hears how one holds them.</param>
    void Advise(HeroModel hero, bool isOutrun, bool hasFailed = false)
    {
        if (HasColdArms) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.COLD_ARMS));
        else if (constructions.LocationValues.Find(building => Helps(building, hero.Key, isOutrun)) is { } helper)
            world.PublishNextFrame(new UINotificationMessageEventData(isOutrun ? UiConstants.Messages.OUTRUN : UiConstants.Messages.TOO_WEAK, LocalizationService.Localize(helper.Key)));
        else if (hasFailed) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.RUN_ALONG));
    }

    static bool Helps(ConstructionModel building, string hero, bool isOutrun) => building is { IsActive: true, CanBuild: true } && building.Lvl < building.MaxLvl - 1 // else it is all but finished
        && building.Def.heroUpgrades.TryGetValue(hero, out var boosts) && (isOutrun ? boosts.moveSpeed : boosts.catchingSpeed) is not null;
}
