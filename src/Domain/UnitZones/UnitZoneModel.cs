using System.Numerics;

namespace Grellix.Domain;

/// <summary>
/// An area that holds units of one kind. Those that were caught are replaced one after the other, in some zones from a limited
/// pool that is refilled after a longer cooldown.
/// </summary>
public sealed class UnitZoneModel : Model<UnitZoneDef, UnitZoneData>
{
    /// <summary>With no time at all a zone would never be filled.</summary>
    const float LEAST_SPAWN_SECONDS = 0.1f;

    readonly ITimeService time;
    readonly GameData gameData;
    readonly UnitsModel units;
    readonly HeroesModel heroes;
    readonly CurrenciesModel currencies;
    readonly Computed<bool> isActive, isMiniGameActive, isGlobalCooldownActive, canUnlock;
    readonly Computed<int> globalTimerSkipCost;
    readonly Computed<float> globalCooldownSeconds, secondsToGlobalRespawn;

    public UnitZoneModel(
        Lifetime lifetime, UnitZoneDef def, UnitZoneData data, AppSharedFormulaContext formulas, ITimeService time, GameData gameData, UnitsModel units,
        HeroesModel heroes, CurrenciesModel currencies, Features features, MinigamesModel minigames) : base(lifetime, def, data)
    {
        this.time = time;
        this.gameData = gameData;
        this.units = units;
        this.heroes = heroes;
        this.currencies = currencies;
        Boosts = new BoostCollection<UnitZoneParameter>(lifetime, UnitZoneParameterExtensions.GetBoostOutputType);
        isActive = new Computed<bool>(lifetime, () => Def.activePredicate?.Calc(formulas) ?? true);
        isMiniGameActive = new Computed<bool>(lifetime, () =>
            gameData.IsPlayingGalaxySkirmora && minigames is { HasAvailableGames: true, CurrentModel: { IsFinished: false, WaveCanStart: true } planet } && planet.EqualSpawnersCurrent(Key));
        isGlobalCooldownActive = new Computed<bool>(lifetime, () => IsGlobalCooldownActiveNoAtom);
        canUnlock = new Computed<bool>(lifetime, () => UnlockPrice is null || currencies.CanPay(UnlockPrice));
        globalCooldownSeconds = new Computed<float>(lifetime, CalculateGlobalCooldown);
        secondsToGlobalRespawn = new Computed<float>(lifetime, () => IsGlobalCleared ? (float)Math.Max(0, time.SecondsLeft(Data.LastGlobalRespawnTime.Value, GlobalCooldownSeconds)) : 0);
        globalTimerSkipCost = new Computed<int>(lifetime, () =>
            GetSkipCost(SecondsToGlobalRespawn, features.GetValue(FeatureToggles.UnitZoneSkipGemsPerMinute).ToFloatUnsafe()));
    }

    public BoostCollection<UnitZoneParameter> Boosts { get; }

    /// <summary>In the world, while it is there.</summary>
    public Entity Entity { get; set; }

    /// <summary>A zone that spawns on request shall do so now.</summary>
    public bool WaitToSpawn { get; set; }

    public string Key => Def.key;
    public string UnitKey => Def.unitKey;
    public UnitModel Unit => units.Get(UnitKey);
    public UnitZoneRarityType RarityType => Def.rarityType;

    /// <summary>Alive in the world.</summary>
    public int UnitCount => Data.UnitCount.Value;

    /// <summary>Waiting to be put into the world.</summary>
    public int RespawnUnitCount { get => Data.RespawnUnitCount.Value; set => Data.RespawnUnitCount.Value = value; }

    /// <summary>What a giant who lives there has left of his health, in per cent. Of several it is the weakest.</summary>
    public int HealthLeft => Math.Max((int)MathF.Round((1 - Data.Wound.Value) * 100), 1);

    /// <summary>Left in the pool.</summary>
    public int GlobalRespawnUnitCount => Data.GlobalRespawnUnitCount.Value;

    public int MaxUnitCount => Boosts.GetValue(UnitZoneParameter.UnitCount).RoundToIntUnsafe();
    public int ActiveUnitCount => UnitCount + RespawnUnitCount;
    public bool HasActiveUnits => RespawnUnitCount > 0 || UnitCount > 0 || GlobalRespawnUnitCount > 0;

    public float SpawnTimeSeconds => Math.Max(Boosts.GetValue(UnitZoneParameter.SpawnTime).ToFloatUnsafe(), LEAST_SPAWN_SECONDS);

    /// <summary>So often one comes, if all are caught each time.</summary>
    public float SecondsForEach => Def.spawnTogether ? SpawnTimeSeconds / Math.Max(MaxUnitCount, 1) : SpawnTimeSeconds;

    public GameTime NextSpawnDate => Data.LastSpawnTime.Value.AddSeconds(SpawnTimeSeconds);
    public bool IsCooldownActive => time.SecondsLeft(Data.LastSpawnTime.Value, SpawnTimeSeconds) > 0;

    /// <summary>Until somebody is there. 0: he is.</summary>
    public double SecondsToSpawn => ActiveUnitCount > 0 ? 0 : time.SecondsLeft(Data.LastSpawnTime.Value, SpawnTimeSeconds);

    public bool HasGlobalCooldown => MaxGlobalUnitCount != 0;
    public int MaxGlobalUnitCount => Def.globalUnitCount;
    public float GlobalCooldownSeconds => globalCooldownSeconds.Value;
    public GameTime NextGlobalRespawnDate => Data.LastGlobalRespawnTime.Value.AddSeconds(GlobalCooldownSeconds);
    public bool IsGlobalCooldownActive => isGlobalCooldownActive.Value;

    /// <summary>For those who ask once and don't want to be told of changes.</summary>
    public bool IsGlobalCooldownActiveNoAtom =>
        (time.InFuture(NextGlobalRespawnDate) && time.SecondsLeft(Data.LastGlobalRespawnTime.Value, GlobalCooldownSeconds) > 0)
        || (ActivateGlobalTimerOnClear && HasActiveUnits);

    /// <summary>The pool is empty, and its cooldown runs.</summary>
    public bool IsGlobalCleared => GlobalRespawnUnitCount == 0 && IsGlobalCooldownActive;

    public bool IsGlobalClearedNoAtom => GlobalRespawnUnitCount == 0 && IsGlobalCooldownActiveNoAtom;
    public float SecondsToGlobalRespawn => secondsToGlobalRespawn.Value;

    public int GlobalTimerSkipCost => globalTimerSkipCost.Value;
    public string GlobalTimerSkipCurrency => CurrencyKeys.HardCurrency;
    public bool CanSkipGlobalTimer => RarityType == UnitZoneRarityType.Normal || GlobalTimerSkipCost == 0;

    public bool CanSpawn => !ManualSpawn || WaitToSpawn || Unit.Data.SpawnTime.Value != default;
    public bool CanRespawn => CanSpawn && !IsCooldownActive && (!HasGlobalCooldown || GlobalRespawnUnitCount >= 1) && ActiveUnitCount < MaxUnitCount;

    public bool IsActive => isActive.Value;
    public bool IsUnlocked => UnlockPrice is null || Data.IsUnlocked.Value;
    public Dictionary<string, BigDouble>? UnlockPrice => Def.unlockPrice;
    public bool CanUnlock => canUnlock.Value;

    public bool IsMiniGameZone => Def.isMiniGameZone;

    /// <summary>It belongs to the wave that the planet minigame plays now.</summary>
    public bool IsMiniGameActive => isMiniGameActive.Value;

    /// <summary>Zones of the planet minigame go with its hero.</summary>
    public Vector3 Pos => IsMiniGameZone && gameData.IsPlayingGalaxySkirmora ? heroes.MinigamePlayer.Position with { Y = 0 } : new Vector3(Def.posX, 0, Def.posZ);

    /// <summary>Half the size of the area in which units appear.</summary>
    public Vector3 SpawnBox => new(Def.spawnRadius, 0, Def.spawnRadius);

    public Vector3 PatrolBox => new(Def.maxPatrolArea, 0, Def.maxPatrolArea);
    public Vector3 TimerOffset => new(Def.timerOffsetX, 0, Def.timerOffsetZ);
    public Vector3 ExcludeCirclePos => new(Def.excludeCircleX, 0, Def.excludeCircleZ);
    public bool HasExcludeCircle => Def.excludeCircleRadius is not null;
    public float ExcludeCircleRadius => Def.excludeCircleRadius ?? 0;
    public bool HasMinSpawnDistance => Def.minDistanceBetween is not null;
    public float MinDistanceBetween => Def.minDistanceBetween ?? 0;
    public bool NeedToGeneratePosition => HasExcludeCircle || HasMinSpawnDistance;

    public bool ShowTimerUi => Def.showTimerUi;
    public bool ShowGlobalTimerUi => Def.showGlobalTimerUi;
    public bool HasVisualTimer => Def.hasVisualTimer;
    public bool ManualSpawn => Def.manualSpawn;
    public bool IgnoreDistanceToCenter => Def.ignoreDistanceToCenter;
    public bool SpawnOnlyInReachableZone => Def.spawnOnlyInReachable;
    public bool AlwaysVisible => Def.alwaysVisible;
    public bool ActivateGlobalTimerOnClear => Def.activateGlobalTimerOnClear;
    public int BotPriority => Def.botPriority;
    public float MinSpawnSeconds => Def.minSpawnSeconds;
    public float MaxSpawnSeconds => Def.maxSpawnSeconds;
    public bool CircularFormation => Def.circularFormation;

    public override void Initialize()
    {
        base.Initialize();
        Boosts.RegisterAdditiveValue(Lifetime, UnitZoneParameter.UnitCount, Def.unitCount, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitZoneParameter.SpawnTime, Def.spawnTimeSeconds, BoostInfos.Initial);
    }

    public bool CheckShouldSpawnUnit() => UnitCount < MaxUnitCount && RespawnUnitCount > 0 && CanSpawn;

    /// <summary>By this the cooldown of the pool is divided.</summary>
    public float GetReduceCooldown() =>
        RarityType == UnitZoneRarityType.Special ? 1 : 1 + Boosts.GetValue(UnitZoneParameter.NormalGlobalCooldownReductionPercent).ToFloatUnsafe();

    /// <summary>Takes units from the pool, if there is one, and lets them wait to be spawned.</summary>
    internal void AddRespawns(int count, int freePlaces)
    {
        RespawnUnitCount = SpawnTimer.Limit(RespawnUnitCount + count, freePlaces);
        Data.GlobalRespawnUnitCount.Value = SpawnTimer.Limit(GlobalRespawnUnitCount - count, MaxGlobalUnitCount - ActiveUnitCount);
    }

    internal void EndGlobalCooldown()
    {
        if (SecondsToGlobalRespawn > 0) Data.LastGlobalRespawnTime.Value = time.Now.RemoveSeconds(GlobalCooldownSeconds);
    }

    /// <summary>What it costs to end a cooldown now: a gem for each so many minutes. The last minute is free.</summary>
    internal static int GetSkipCost(float seconds, float gemsPerMinute) =>
        (int)(gemsPerMinute <= 1 ? MathF.Floor(seconds / 60) : seconds < 60 ? 0 : MathF.Ceiling(seconds / 60 / gemsPerMinute));

    /// <summary>The lengths of the table take turns.</summary>
    float CalculateGlobalCooldown() =>
        Def.globalCooldownSeconds is { Count: > 0 } lengths ? lengths[Data.GlobalRespawnesCount.Value % lengths.Count] / GetReduceCooldown() : 0;
}
