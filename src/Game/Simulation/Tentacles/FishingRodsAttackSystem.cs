using System.Numerics;

namespace Grellix.Game;

/// <summary>Drains what the tentacles hold, and books what they catch.</summary>
public sealed class FishingRodsAttackSystem(World world, LocationsModel locations, LoiteringSystem loitering) : GameSystem
{
    /// <summary>The player's catches of so many seconds are booked together.</summary>
    const float BatchSeconds = 0.1f;

    readonly Filter rods = world.Filter.With<FishingRodComponent>().Build();
    readonly ComponentStore<FishingRodComponent> rodStore = world.Store<FishingRodComponent>();
    readonly ComponentStore<UnitComponent> units = world.Store<UnitComponent>();

    // The batch, in parallel lists.
    readonly List<string> spawnerKeys = [], unitKeys = [];
    readonly List<Vector3> unitPositions = [];
    readonly List<Dictionary<string, BigDouble>?> extraCurrencies = [];
    readonly List<SpawnerType> spawnerTypes = [];
    float batchTimer;

    public override void Update(float dt)
    {
        batchTimer += dt;
        if (batchTimer > BatchSeconds)
        {
            batchTimer = 0;
            BookBatch();
        }

        foreach (var rodEntity in rods) Drain(rodStore.Get(rodEntity), dt);
    }

    /// <summary>What is caught stays caught, also when the place is left at once.</summary>
    public override void Dispose() => BookBatch();

    void Drain(in FishingRodComponent rod, float dt)
    {
        if (!rod.heroEntity.IsAlive || !rod.fishingTarget.IsAlive) return;
        var hero = rod.heroEntity.Get<HeroComponent>();
        if (!hero.active || hero.model.CurrentHealth == BigDouble.Zero || rod.fishingTarget.Has<UnitDeadMarker>()) return;
        ref var unit = ref units.Get(rod.fishingTarget);
        if (unit.currentHealth <= BigDouble.Zero || IsWaitedFor(hero.model, unit.model)) return;

        unit.currentHealth -= GetSpeed(hero.model, unit) * dt;
        rod.fishingTarget.Set(new UnitHealthVisibleMarker { duration = 0.5f });
        if (unit.currentHealth > BigDouble.Zero) return;

        unit.currentHealth = BigDouble.Zero;
        UnitFsm.JumpToHero(ref unit.stateMachine, rod.heroEntity);
        CatchUnit(unit, hero);
    }

    /// <summary>No giant tires while the player only stands there, not even at his last breath.</summary>
    bool IsWaitedFor(HeroModel hero, UnitModel unit) => loitering.HasStopped && (hero.IsPlayer && unit.IsGiant || hero.IsMinigamePlayer && unit.IsMinigameBoss);

    /// <summary>Those that hold it drain it as fast as it allows. Another tentacle on it wouldn't help.</summary>
    public static bool IsAtFullSpeed(HeroModel hero, in UnitComponent unit) => unit.targetedRods.Count > 0 && GetSpeed(hero, unit) < OwnSpeed(hero, unit.model);

    /// <summary>The first of a kind are held so much faster. So whoever has just bought them has some at once, and with what they pay he gets stronger.</summary>
    const double ExtraAtFirst = 1.5;

    /// <summary>A giant who has just struck is held so many times as fast.</summary>
    const double Dazed = 1.8;

    /// <summary>Who comes only for a while would be gone before stiff arms have him.</summary>
    static BigDouble OwnSpeed(HeroModel hero, UnitModel unit) => (1 + (hero.IsPlayer && unit.BehaviourType == UnitBehaviourType.escaper ? ExtraAtFirst * (1 - unit.Wariness) : 0)) * (unit.HasLifetime ? hero.CatchingSpeedNoFreeze : hero.CatchingSpeed) * (1 + hero.GetExtraCatchingSpeedPercent(unit.BoostTag));

    /// <summary>What one tentacle drains in a second. All together are hardly faster than the unit allows.</summary>
    static BigDouble GetSpeed(HeroModel hero, in UnitComponent unit)
    {
        var model = unit.model;
        var speed = OwnSpeed(hero, model);
        var leastTime = model.MinCatchTimeSeconds;
        if (model.HasMinCatchTimeDivider && hero.GetMinCatchTimeDividerByUnitTag(model.BoostTag) is var divider && divider != BigDouble.Zero)
            leastTime = BigDouble.Max(model.MinTimeAfterDivider, leastTime / divider);
        if (leastTime > BigDouble.Zero) speed = model.YieldTo(speed, Warmth(hero, model) * model.MaxHealth / leastTime / unit.targetedRods.Count);
        return unit.selfEntity.TryGet<BlowComponent>(out var blow) && blow.hasLanded ? speed * Dazed : speed;
    }

    /// <summary>What the cold leaves of his speed. It slows him down also where he is stronger than he has to be, or nobody strong would ever feel it.</summary>
    static BigDouble Warmth(HeroModel hero, UnitModel unit) => unit.HasLifetime || hero.CatchingSpeed == hero.CatchingSpeedNoFreeze ? 1 : hero.CatchingSpeed / hero.CatchingSpeedNoFreeze;

    void CatchUnit(in UnitComponent unit, in HeroComponent hero)
    {
        var spawner = unit.spawnerEntity.Get<UnitSpawnerBaseComponent>();
        var extraCurrency = unit.selfEntity.TryGet<UnitExtraCurrencyComponent>(out var extra) ? extra.extraCurrency : null;
        var (unitKey, position) = (unit.model.Key, unit.position);
        if (hero.model.Guid == locations.Current.PlayerGuid)
        {
            spawnerKeys.Add(spawner.key);
            spawnerTypes.Add(spawner.type);
            unitKeys.Add(unitKey);
            unitPositions.Add(position);
            extraCurrencies.Add(extraCurrency);
        }
        else
        {
            world.Execute(new CatchUnitByHeroCommand(hero.model.Guid, spawner.key, position, extraCurrency, spawner.type, unitKey));
        }

        hero.selfEntity.Set<UpdateBotUiMarker>();
        unit.selfEntity.Set(new UnitIsCatchedMarker { catcherHeroEntityId = hero.selfEntity });
        world.PublishNextFrame(new UnitCatchEvent(unit.selfEntity, position, hero.position, spawner.key, unitKey, hero.model.Guid));
    }

    /// <summary>Brings the saved game up to date with the world.</summary>
    public void BookBatch()
    {
        if (spawnerKeys.Count == 0) return;
        try
        {
            world.Execute(new CatchMultipleUnitsByHeroCommand(locations.Current.PlayerGuid!, spawnerKeys, unitPositions, extraCurrencies, spawnerTypes, unitKeys));
        }
        finally
        {
            spawnerKeys.Clear();
            spawnerTypes.Clear();
            unitKeys.Clear();
            unitPositions.Clear();
            extraCurrencies.Clear();
        }
    }
}
