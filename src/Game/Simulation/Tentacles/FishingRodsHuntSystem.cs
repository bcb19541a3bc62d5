using System.Numerics;

namespace Grellix.Game;

/// <summary>Lets tentacles go of what they can't hold any longer, and deals the idle ones over the best units within reach.</summary>
public sealed class FishingRodsHuntSystem(World world, GamePropertiesModel properties, FogAreasModel fogAreas, LoadModel load, GuidanceModel guidance, FreezeStatesModel cold, LoiteringSystem loitering, UnitDangerCheckSystem dangers) : GameSystem
{
    /// <summary>What is held already comes after all that is free, and what grows in a garden after all that can run away.</summary>
    const int HeldPriority = -100_000, CropPriority = -1_000_000;

    /// <summary>
    /// Whom the player expects his tentacles to take, each before all who come after it: who has stolen what a quest asks for, for it is gone soon; who attacks him;
    /// a rare prize; whom he has half caught; whom the next step is about.
    /// </summary>
    const int ThiefPriority = 16_000, AttackerPriority = 8000, PrizePriority = 4000, BegunPriority = 2000, WantedPriority = 1000;

    /// <summary>For somebody whose priority is so much higher, a tentacle lets go of a cheap one that it has only begun to catch.</summary>
    const int ClearlyDearer = 3;

    /// <summary>So many tentacles go to each thief, though one may be enough: they hold him back, and one sees whom they are after. Who has many sends the greater part.</summary>
    public const int FirmHold = 3;

    const double GreaterPart = 0.6;

    /// <summary>So many go to a prize, and all that make it quicker. The others catch on.</summary>
    const int PrizeHold = 2;

    /// <summary>Whoever has lost so much is half caught.</summary>
    const double BegunShare = 0.5;

    /// <summary>Nobody misses whom he has only brushed.</summary>
    const double MissedShare = 0.05;

    /// <summary>So long somebody says why he got away. Meanwhile nobody else does.</summary>
    const double SecondsToRead = 1.2;

    /// <summary>Who has read so often that they were too far away knows, and reads it rarely.</summary>
    const int TimesToLearn = 8;

    const double SecondsBetweenKnown = 60;

    /// <summary>Whoever has had small change within reach for so long doesn't run past it. Who had none for so long meets another herd.</summary>
    const double SecondsToPass = 2.5, SecondsBetweenHerds = 1.5;

    /// <summary>A unit may drift this much farther away than the place where it was caught.</summary>
    public const float HoldingReach = 1.1f;
    const int CameraReach = 20;

    /// <summary>The view comes from the south: so many times as far north as something is high, one sees it over the ground.</summary>
    public const float Slant = 0.75f;

    static readonly Layers sightBlockers = Layers.AllBut("Hero", "CatchThrough");

    readonly Filter heroes = world.Filter.With<HeroComponent>().Build();
    readonly Filter nearUnits = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Without<UnitFsmStates.Spawning>().Build();
    readonly Filter huntedUnits = world.Filter.With<UnitComponent>().With<BotHuntTargetMarker>().Without<UnitFsmStates.Spawning>().Build();
    readonly ComponentStore<UnitComponent> units = world.Store<UnitComponent>();
    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();
    readonly List<Entity> idleRods = [];
    readonly List<TargetUnitData> candidates = [];

    // Those of heroes that caught something before. They are used again.
    [ThreadStatic] static Stack<List<Entity>>? unusedLists;

    bool isCatchingDisabled, leavesAny, leavesStander;
    Entity lastSlipped;
    double slippedAt = double.NegativeInfinity, tooFarAt = double.NegativeInfinity, smallChangeAt = double.NegativeInfinity, smallChangeSince;

    /// <summary>Prey is within the player's reach, and his tentacles take none of it: they are shaken off, or he only stands there, or outside red ground.</summary>
    public bool AreIdle { get; private set; }

    /// <summary>That is so because he has stood too long on red ground.</summary>
    public bool HaveStoodTooLong => AreIdle && leavesStander;

    readonly record struct TargetUnitData(Entity UnitEntity, int Priority, float Distance);

    public override void Update(float dt)
    {
        isCatchingDisabled = properties.Get(GameProperties.Booleans.CheatPlayerDisableCatching);
        AreIdle = false;
        foreach (var entity in heroes) Hunt(entity);
    }

    /// <summary>Takes a tentacle off its unit, if it holds one.</summary>
    public static void CleanupRod(Entity rodEntity)
    {
        ref var rod = ref rodEntity.Get<FishingRodComponent>();
        if (rod.fishingTarget == default) return;
        if (rod.fishingTarget.IsAlive) LetGo(rod.fishingTarget, rodEntity);

        if (rod.heroEntity.IsAlive && rod.heroEntity.TryGet<HeroIsFishingMarker>(out var fishing))
        {
            fishing.activeRods.Remove(rodEntity);
            if (fishing.activeRods.Count == 0)
            {
                rod.heroEntity.Remove<HeroIsFishingMarker>();
                (unusedLists ??= []).Push(fishing.activeRods);
            }
        }

        rod.fishingTarget = default;
    }

    /// <summary>How far away somebody is, over the ground. Who flies is also as near to the player as it looks beside his ring, which lies on the ground.</summary>
    public static float DistanceTo(in HeroComponent hero, Vector3 position)
    {
        var way = position - hero.position;
        var north = hero.model.IsPlayer ? MathF.Min(MathF.Abs(way.Z), MathF.Abs(way.Z + way.Y * Slant)) : way.Z;
        return MathF.Sqrt(way.X * way.X + north * north);
    }

    /// <summary>From farther away no tentacle is seen to hold it.</summary>
    public static float LongestHold(HeroModel hero, UnitModel unit) =>
        (unit.HasCatchingCamera ? hero.CatchingRadiusNoFreeze + CameraReach : hero.CatchingRadius).ToFloatUnsafe() * HoldingReach;

    /// <summary>Whether a tentacle would take this unit now, if it were near enough and there were room for it.</summary>
    public bool CanTake(Entity unitEntity) => !IsThief(unitEntity) && IsPrey(unitEntity) && !IsShielded(unitEntity);

    /// <summary>Somebody within reach whom no tentacle holds, though one would take him. None: there is nobody, or a thief or a prize is near, and he has eyes only for that.</summary>
    public Entity FindWaiting(in HeroComponent hero)
    {
        var waiting = default(Entity);
        foreach (var entity in nearUnits)
        {
            ref var unit = ref units.Get(entity);
            if (IsThief(entity) || unit.model.IsPrize) return default;
            if (!waiting.IsAlive && unit.targetedRods.Count == 0 && DistanceTo(hero, positions.Get(entity).position) < hero.model.CatchingRadius && CanTake(entity) && !IsCrop(unit, hero.model) && load.HasRoomFor(hero.model, unit.model)) waiting = entity;
        }

        return waiting;
    }

    /// <summary>The nearest within reach for whom he would have to step on red ground.</summary>
    public Entity FindOutsideRed(in HeroComponent hero)
    {
        var (nearest, least) = (default(Entity), hero.model.CatchingRadius.ToFloatUnsafe());
        foreach (var entity in nearUnits)
            if (DistanceTo(hero, positions.Get(entity).position) is var distance && distance < least && UnitDangerCheckSystem.IsBeyondRedLine(units.Get(entity), hero.position) && CanTake(entity) && load.HasRoomFor(hero.model, units.Get(entity).model))
                (nearest, least) = (entity, distance);
        return nearest;
    }

    /// <summary>A thief within reach whom no quest needs any more.</summary>
    public Entity FindUnneeded(in HeroComponent hero)
    {
        foreach (var entity in nearUnits)
            if (IsUnneeded(units.Get(entity).model) && DistanceTo(hero, positions.Get(entity).position) < hero.model.CatchingRadius) return entity;
        return default;
    }

    /// <summary>Whether it is there to be caught: no thing, not hidden by fog, and nobody whom only a quest wants that hasn't begun, or has enough.</summary>
    public bool IsPrey(Entity unitEntity)
    {
        ref var unit = ref units.Get(unitEntity);
        var model = unit.model;
        return !model.IsObstacle && unit.currentHealth > BigDouble.Zero && !IsUnneeded(model)
            && !fogAreas.IsCatchingLockedAtPosition(positions.Get(unitEntity).position);
    }

    /// <summary>A thief that has nothing that a quest still asks for.</summary>
    static bool IsUnneeded(UnitModel unit) => unit is { IsHuntOnlyOnQuest: true, IsCurrentCostContainsAnyQuestCurrency: false };

    static bool IsShielded(Entity unit) =>
        unit.Get<UnitComponent>().model.IsTooLarge || unit.Has<UnitArmorActiveMarker>() || unit.Has<UnitDeadMarker>() || unit.Has<BlockFishingTimerMarker>() || unit.Has<UnitAdBlockedMarker>();

    static void LetGo(Entity unitEntity, Entity rodEntity)
    {
        ref var unit = ref unitEntity.Get<UnitComponent>();
        unit.targetedRods.Remove(rodEntity);
        if (unit.targetedRods.Count > 0) return;
        if (unit.model.HasAdditionalSpeedPerSecond && unitEntity.TryGet<UnitCatchingMarker>(out var catching))
            unitEntity.Set(new UnitAfterCatchingMarker { catchingTime = catching.catchingTime });
        unitEntity.Remove<UnitCatchingMarker>();
        unit.hitCount = 0;
        unit.releasedAt = Clock.Time;
        unit.isCatching = false;
    }

    void Hunt(Entity entity)
    {
        var hero = entity.Get<HeroComponent>();
        if (!hero.active || hero.currentRods.Count == 0 || hero.model.Health <= BigDouble.Zero) return;
        if (hero.model.IsPlayer)
        {
            hero.model.WantedUnit = guidance.Own?.Place?.Unit ?? "";
            TakeBack(hero);
        }

        idleRods.Clear();
        var isPicking = false;
        foreach (var rodEntity in hero.currentRods)
        {
            var target = rodEntity.Get<FishingRodComponent>().fishingTarget;
            var reason = SlipReason.None;
            if (target != default && !ShouldDropTarget(hero, target, out reason))
            {
                isPicking |= IsPicking(rodEntity, hero.model);
                continue;
            }

            CleanupRod(rodEntity);
            if (reason != SlipReason.None && hero.model.IsPlayer) TellWhy(target, reason);
            idleRods.Add(rodEntity);
        }

        if (hero.model.CurrentHealth == BigDouble.Zero || (idleRods.Count == 0 && !(hero.model.IsPlayer && (isPicking || IsAnyUrgent(hero))))) return;
        if (hero.model.IsPlayer) FindTargetUnits(hero, nearUnits);
        else if (entity.Has<BotCatcherComponent>() && entity.Has<BotFsmStates.Hunt>() && !entity.Has<BotFsmStates.Hunt.Walk>()) FindTargetUnits(hero, huntedUnits);
        else return;
        if (hero.model.IsPlayer && MainMenuWidget.IsWorldCovered) return; // who reads a page keeps whom he holds, and catches nobody else
        if (hero.model.IsPlayer && loitering.IsStandingInFight) LeaveInPeace();
        if (hero.model.IsPlayer) AreIdle = candidates.Count == 0 && !entity.Has<HeroIsFishingMarker>() && (leavesAny || entity.Has<BlockFishingForHeroMarker>());
        if (candidates.Count == 0) return;
        if (hero.model.IsPlayer && candidates[0].Priority >= PrizePriority) GoForUrgent(hero);
        else if (candidates[0].Priority >= 0) LeaveCrops(hero);
        if (idleRods.Count == 0) LeaveCheaper(hero);
        AddTargetedRodsToUnits(entity, hero.model);
    }

    /// <summary>Who rests beside red ground picks no quarrel, but nobody comes to a giant to rest. Those who only fight back are hunted by all who still take a step.</summary>
    void LeaveInPeace()
    {
        for (var i = candidates.Count - 1; i >= 0; i--)
            if (candidates[i].UnitEntity is var entity && units.Get(entity).model is { BehaviourType: UnitBehaviourType.attacker, IsGiant: false } model
                && (model.Def.visibleAttackZone || loitering.HasStoodLong) && !entity.Has<UnitInDangerMarker>())
            {
                candidates.RemoveAt(i);
                leavesAny = true;
            }
    }

    void TellWhy(Entity unitEntity, SlipReason reason)
    {
        ref var unit = ref units.Get(unitEntity);
        if (unit.targetedRods.Count == 0 && reason is SlipReason.TooFar or SlipReason.TooFast) world.System<ChaseAdviceSystem>().Miss(unit.model);
        if (unit.targetedRods.Count > 0 || Clock.Time < slippedAt + SecondsToRead || unit.currentHealth > unit.model.MaxHealth * (1 - MissedShare)) return;
        if (reason == SlipReason.TooFar)
        {
            var times = properties.Get(GameProperties.Ints.TooFarExplained);
            if (times >= TimesToLearn && Clock.Time < tooFarAt + SecondsBetweenKnown) return;
            tooFarAt = Clock.Time;
            if (times < TimesToLearn) world.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.TooFarExplained, times + 1));
        }

        slippedAt = Clock.Time;
        lastSlipped = unitEntity;
        unitEntity.Set(new UnitSlippedMarker { reason = reason, until = Clock.Time + SecondsToRead });
    }

    /// <summary>Whoever runs back to somebody who was too far away reads that no longer.</summary>
    void TakeBack(in HeroComponent hero)
    {
        if (lastSlipped.IsAlive && lastSlipped.TryGet<UnitSlippedMarker>(out var slipped) && slipped.reason is SlipReason.TooFar or SlipReason.TooFast
            && DistanceTo(hero, positions.Get(lastSlipped).position) <= hero.model.CatchingRadius) lastSlipped.Remove<UnitSlippedMarker>();
    }

    /// <summary>Somebody is there for whom tentacles let go of others.</summary>
    bool IsAnyUrgent(in HeroComponent hero)
    {
        var cheapest = FindCheapest(hero);
        foreach (var unitEntity in nearUnits)
            if (IsThief(unitEntity) || units.Get(unitEntity).model.IsPrize || (IsAttacking(unitEntity, hero) && !IsTaken(units.Get(unitEntity), hero.model, hero.model.RodsGroup))
                || (units.Get(unitEntity).targetedRods.Count == 0 && cheapest.IsAlive && IsDearer(unitEntity, cheapest, hero.model)
                    && DistanceTo(hero, positions.Get(unitEntity).position) <= hero.model.CatchingRadius && CanTake(unitEntity))) return true;
        return false;
    }

    /// <summary>The tentacle that can let go with the least loss.</summary>
    Entity FindCheapest(in HeroComponent hero)
    {
        var (cheapest, least) = (default(Entity), int.MaxValue);
        foreach (var rodEntity in hero.currentRods)
        {
            var target = rodEntity.Get<FishingRodComponent>().fishingTarget;
            if (!target.IsAlive || idleRods.Contains(rodEntity)) continue;
            ref var unit = ref units.Get(target);
            if (unit.currentHealth <= BigDouble.Zero || IsBegun(unit) || unit.model.HasMaxCatchingTime || unit.model.IsPrize || IsThief(target) || IsAttacking(target, hero)) continue;
            if (RankOf(unit, hero.model) is var rank && rank < least) (cheapest, least) = (rodEntity, rank);
        }

        return cheapest;
    }

    bool IsDearer(Entity unitEntity, Entity rodEntity, HeroModel hero) =>
        RankOf(units.Get(unitEntity), hero) >= RankOf(units.Get(rodEntity.Get<FishingRodComponent>().fishingTarget), hero) + ClearlyDearer;

    static int RankOf(in UnitComponent unit, HeroModel hero) => unit.model.Priority + (unit.model.Key == hero.WantedUnit ? WantedPriority : 0);

    /// <summary>All are busy, and somebody better comes into reach.</summary>
    void LeaveCheaper(in HeroComponent hero)
    {
        if (FindCheapest(hero) is not { IsAlive: true } cheapest) return;
        for (var i = candidates.Count - 1; i >= 0; i--) // a closure would take memory in every frame
            if (candidates[i].UnitEntity is var unit && (units.Get(unit).targetedRods.Count > 0 || !IsDearer(unit, cheapest, hero.model))) candidates.RemoveAt(i);
        while (idleRods.Count < candidates.Count && FindCheapest(hero) is { IsAlive: true } next && IsDearer(candidates[idleRods.Count].UnitEntity, next, hero.model)) idleRods.Add(next);
    }

    bool IsThief(Entity unitEntity) => units.Get(unitEntity).model is { IsHuntOnlyOnQuest: true, IsCurrentCostContainsAnyQuestCurrency: true };

    /// <summary>Also between two bites: whoever stands in its ring expects his tentacles to be after it all the time. A giant bites only who holds him, but nobody comes to him for others.</summary>
    bool IsAttacking(Entity unitEntity, in HeroComponent hero) =>
        units.Get(unitEntity).model is { FightsBack: true } kind && (kind.IsGiant || (unitEntity.TryGet<UnitInDangerMarker>(out var danger) && danger.dangerHeroEntityId == hero.selfEntity));

    /// <summary>It grows in a garden and stays there, and the next step isn't about it.</summary>
    static bool IsCrop(in UnitComponent unit, HeroModel hero) => unit.spawnerEntity.IsAlive && unit.spawnerEntity.Has<UnitFarmComponent>() && unit.model.Key != hero.WantedUnit;

    bool IsPicking(Entity rodEntity, HeroModel hero) =>
        rodEntity.Get<FishingRodComponent>().fishingTarget is { IsAlive: true } target && units.Get(target) is var unit && unit.currentHealth > BigDouble.Zero && IsCrop(unit, hero);

    /// <summary>Somebody free can run away: tentacles leave what they have begun to pick. Those that aren't needed go on with it.</summary>
    void LeaveCrops(in HeroComponent hero)
    {
        while (candidates[^1].Priority < CropPriority / 2) candidates.RemoveAt(candidates.Count - 1);
        foreach (var rodEntity in hero.currentRods)
            if (IsPicking(rodEntity, hero.model)) idleRods.Add(rodEntity);
    }

    static bool IsBegun(in UnitComponent unit) => unit.currentHealth <= unit.model.MaxHealth * BegunShare;

    /// <summary>
    /// Somebody attacks, or a thief or a prize comes into reach: idle tentacles go for them first, then those that hold others. Whom they have half caught they leave only for a prize, and for a thief if that makes
    /// it quicker. Those that aren't needed catch others from the next frame on.
    /// </summary>
    void GoForUrgent(in HeroComponent hero)
    {
        var isThief = candidates[0].Priority >= ThiefPriority;
        var isPrize = candidates[0].Priority < AttackerPriority;
        candidates.RemoveAll(isThief ? static candidate => candidate.Priority < ThiefPriority
            : candidates[0].Priority >= AttackerPriority ? static candidate => candidate.Priority < AttackerPriority : static candidate => candidate.Priority < PrizePriority);
        foreach (var rodEntity in hero.currentRods)
        {
            var target = rodEntity.Get<FishingRodComponent>().fishingTarget;
            if (target == default || IsThief(target) || units.Get(target).currentHealth <= BigDouble.Zero) continue;
            if (isThief || !((IsBegun(units.Get(target)) && !isPrize) || units.Get(target).model.IsPrize || IsAttacking(target, hero))) idleRods.Add(rodEntity);
        }
    }

    /// <param name="hero">Whose tentacle it is.</param>
    /// <param name="unitEntity">What it holds.</param>
    /// <param name="reason">Why somebody gets away whom it had nearly caught.</param>
    bool ShouldDropTarget(in HeroComponent hero, Entity unitEntity, out SlipReason reason)
    {
        reason = SlipReason.None;
        if (!unitEntity.IsAlive || hero.model.CurrentHealth == BigDouble.Zero) return true;
        ref var unit = ref units.Get(unitEntity);
        var model = unit.model;
        if (unitEntity.Has<BlockFishingTimerMarker>() || model.IsObstacle) return true;
        if (hero.selfEntity.Has<BlockFishingForHeroMarker>()) return true;
        if (UnitFsm.IsJumpingToHero(unit.stateMachine)) return false; // caught in time, however long it flies

        if (IsUnneeded(model) || IsForgotten(hero.model, model) || UnitDangerCheckSystem.IsOutrun(unit, hero.position) || ((loitering.IsResting || loitering is { IsFidgeting: true, IsCircling: false } || hero.model.IsHurt) && IsBeyondRedLine(hero, unit))) return true;
        if (model.HasMaxCatchingTime)
        {
            // Only the time ends such a fight, not the distance.
            if (!unitEntity.TryGet<UnitCatchingMarker>(out var catching) || catching.catchingTime <= model.MaxCatchTimeSeconds) return false;
            world.PublishNextFrame(new UnitMaxCatchTimeExceededEvent(model.Key, unitEntity, hero.selfEntity));
            reason = SlipReason.TooStrong;
            return true;
        }

        if (unitEntity.Has<UnitDeadMarker>() || unit.currentHealth <= BigDouble.Zero) return true;

        var position = positions.Get(unitEntity).position;
        if (DistanceTo(hero, position) > LongestHold(hero.model, model)) reason = WhyOutOfReach(hero.model, model);
        else if (!load.HasRoomFor(hero.model, model)) reason = SlipReason.NoRoom;
        return reason != SlipReason.None || fogAreas.IsCatchingLockedAtPosition(position);
    }

    /// <summary>Whoever only stands there would have it for nothing: no distance would free it, or strong tentacles hold those that fight until none of them can strike.</summary>
    bool IsForgotten(HeroModel hero, UnitModel unit) =>
        hero.IsPlayer && ((unit.HasMaxCatchingTime && loitering.HasForgotten) || (unit.Def.visibleAttackZone && !hero.IsMinigamePlayer && loitering.HasStoodLong));

    /// <summary>Outside red ground the player's tentacles pick no quarrel, however far they reach, and whoever gets away from there to rest is left in peace.</summary>
    bool IsBeyondRedLine(in HeroComponent hero, in UnitComponent unit) =>
        hero.model.IsPlayer && ((unit.model.Key != hero.model.WantedUnit && UnitDangerCheckSystem.IsBeyondRedLine(unit, hero.position)) || dangers.IsAcrossWater(unit, hero.position));

    /// <summary>Small change stays out of the load of who runs past calm animals. Whoever stops among them, or runs about there, wants them.</summary>
    bool IsPassedBy(HeroModel hero, UnitModel unit)
    {
        if (!hero.IsPlayer || unit.BehaviourType != UnitBehaviourType.normal || !load.IsSmallChange(hero, unit)) return false;
        if (Clock.Time > smallChangeAt + SecondsBetweenHerds) smallChangeSince = Clock.Time;
        smallChangeAt = Clock.Time;
        return !loitering.IsResting && Clock.Time < smallChangeSince + SecondsToPass;
    }

    /// <summary>What he lacks, if he couldn't simply have run along.</summary>
    SlipReason WhyOutOfReach(HeroModel hero, UnitModel unit) =>
        cold.TryGet(FreezeStateKeys.Grellix, out var state) && state.CurrentFreezeLevel.level > 0 ? SlipReason.ColdArms : ChaseAdviceSystem.IsOutrun(unit, hero) ? SlipReason.TooFast : SlipReason.TooFar;

    /// <summary>Fills the candidates, the best ones first.</summary>
    void FindTargetUnits(in HeroComponent hero, Filter unitSet)
    {
        candidates.Clear();
        if (hero.model.IsPlayer) leavesStander = false;
        leavesAny = false;
        if ((isCatchingDisabled && hero.model.IsPlayer) || hero.selfEntity.Has<BlockFishingForHeroMarker>()) return;

        var position = hero.position;
        var reach = hero.model.CatchingRadius;
        var rodsGroup = hero.model.RodsGroup;
        var guid = hero.selfEntity.Has<BotComponent>() ? hero.model.Guid : null;
        var (isCatching, tooLarge) = (false, BigDouble.Zero); // the smallest for which there is no room
        foreach (var unitEntity in unitSet)
        {
            if (guid is not null && !(unitEntity.TryGet<BotHuntTargetMarker>(out var hunted) && hunted.catcherGuid == guid)) continue;
            ref var unit = ref units.Get(unitEntity);
            var model = unit.model;
            var there = positions.Get(unitEntity).position;
            var distance = DistanceTo(hero, there);
            if (distance > reach || !IsPrey(unitEntity)) continue;
            if (!load.HasRoomFor(hero.model, model))
            {
                if (tooLarge == BigDouble.Zero || model.Size < tooLarge) tooLarge = model.Size;
                continue;
            }

            if (IsTaken(unit, hero.model, rodsGroup))
            {
                isCatching = true;
                continue;
            }

            if (IsShielded(unitEntity) || UnitDangerCheckSystem.IsOutrun(unit, hero.position)) continue;
            var isBeyond = IsBeyondRedLine(hero, unit);
            if (isBeyond || IsForgotten(hero.model, model))
            {
                leavesAny = true;
                leavesStander |= !isBeyond && model.Def.visibleAttackZone;
                continue;
            }

            if (IsPassedBy(hero.model, model)) continue;
            if (model.Type == UnitType.ground && !IsInSight(position, there - position)) continue;
            var priority = RankOf(unit, hero.model) + (model.IsHuntOnlyOnQuest ? ThiefPriority : 0) + (IsAttacking(unitEntity, hero) ? AttackerPriority : 0)
                + (model.IsPrize ? PrizePriority : 0) + (IsBegun(unit) ? BegunPriority : 0) + (IsCrop(unit, hero.model) ? CropPriority : 0);
            candidates.Add(new TargetUnitData(unitEntity, unit.targetedRods.Count == 0 || TakesMany(model) ? priority : priority + HeldPriority, distance));
        }

        isCatching |= candidates.Count > 0;
        if (!isCatching && tooLarge > BigDouble.Zero)
        {
            hero.selfEntity.Set<HeroAttackBlockedByCargoMarker>();
            hero.model.WantedRoom = tooLarge;
        }
        else
        {
            hero.selfEntity.Remove<HeroAttackBlockedByCargoMarker>();
            if (isCatching) hero.model.WantedRoom = 1;
        }

        candidates.Sort(static (one, other) =>
            one.Priority != other.Priority ? other.Priority.CompareTo(one.Priority) : one.Distance.CompareTo(other.Distance));
    }

    /// <summary>No further tentacle of the group fits on it. On a thief, a prize or a giant there is room for all that make it quicker, and for a firm hold.</summary>
    static bool IsTaken(in UnitComponent unit, HeroModel hero, BigDouble rodsGroup) =>
        TakesMany(unit.model) ? unit.targetedRods.Count >= (unit.model.IsPrize ? PrizeHold : unit.model.IsHuntOnlyOnQuest ? HoldOnThief(hero) : FirmHold) && FishingRodsAttackSystem.IsAtFullSpeed(hero, unit)
            : unit.targetedRods.Count >= rodsGroup;

    public static int HoldOnThief(HeroModel hero) => Math.Max(FirmHold, (int)(hero.RodsCount.ToDoubleUnsafe() * GreaterPart));

    static bool TakesMany(UnitModel unit) => unit.IsHuntOnlyOnQuest || unit.IsPrize || unit.IsGiant;

    bool IsInSight(Vector3 from, Vector3 way)
    {
        way.Y = 0;
        return !world.Physics.Ray(from, way, way.Length(), sightBlockers, out _);
    }

    /// <summary>One to the best unit, the next to the second best and so on, and then from the first again.</summary>
    void AddTargetedRodsToUnits(Entity hero, HeroModel model)
    {
        var (cursor, rodsGroup) = (0, model.RodsGroup);
        foreach (var rod in idleRods)
        {
            if (!TryAddRodToTargetUnit(rod, ref cursor, model, rodsGroup)) return;
            if (!hero.Has<HeroIsFishingMarker>())
                hero.Set(new HeroIsFishingMarker { activeRods = unusedLists is { Count: > 0 } ? unusedLists.Pop() : [] });
            hero.Get<HeroIsFishingMarker>().activeRods.Add(rod);
        }
    }

    bool TryAddRodToTargetUnit(Entity rod, ref int cursor, HeroModel hero, BigDouble rodsGroup)
    {
        var i = cursor;
        while (IsTaken(units.Get(candidates[i].UnitEntity), hero, rodsGroup))
        {
            i = (i + 1) % candidates.Count;
            if (i == cursor) return false;
        }

        CleanupRod(rod);
        var unitEntity = candidates[i].UnitEntity;
        ref var unit = ref units.Get(unitEntity);
        if (unit.targetedRods.Count == 0)
        {
            unitEntity.Set<UnitCatchingMarker>();
            unitEntity.Remove<UnitSlippedMarker>();
            unit.isCatching = true;
            if (unit.model.HasCatchingCamera) world.RequestAppUpdateFlow();
        }

        rod.Get<FishingRodComponent>().fishingTarget = unitEntity;
        unit.targetedRods.Add(rod);
        cursor = (i + 1) % candidates.Count;
        return true;
    }
}
