using System.Globalization;
using System.Numerics;

namespace Grellix.Domain;

/// <summary>One planet, and the run that is played on it: waves, levels, what was chosen at each, and the giants.</summary>
/// <remarks>The simulation drives its clocks. What isn't saved is gone with the run.</remarks>
public sealed class MinigameModel : Model<MinigameDef, MinigameData>
{
    public const int MaxUpgradeLevel = 6;

    /// <summary>So long after a catch the time still counts for the level.</summary>
    const float CATCH_TIME_THRESHOLD = 0.5f;

    const int OfferedUpgrades = 3;

    /// <summary>What is caught beyond a full bar counts for the next one, up to that share.</summary>
    const float MostInAdvance = 0.9f;

    /// <summary>One choice is worth a lot.</summary>
    const int MostHeadStart = 1;

    /// <summary>What can be chosen, in this order. Health comes from crates only.</summary>
    static readonly (HeroParameter Parameter, string Key)[] upgradeKeys =
    [
        (HeroParameter.CatchingSpeed, "Catching_Speed_Minigame"),
        (HeroParameter.CatchingRadius, "Catching_Radius_Minigame"),
        (HeroParameter.RodsCount, "Catching_Tentacles_Minigame"),
        (HeroParameter.RodsGroup, "Group_Attack_Minigame"),
        (HeroParameter.MoveSpeed, "Move_Speed_Minigame"),
        (HeroParameter.UnitDamageResist, "HullArmor_Minigame"),
        (HeroParameter.UnitSlowdownPercent, "SlowRods_Minigame"),
        (HeroParameter.HealthRegen, "Hullregen_Minigame"),
        (HeroParameter.Health, "HP_Minigame"),
    ];

    /// <summary>What the creature trains at home, and with how much of it it began.</summary>
    static readonly (HeroParameter Parameter, Func<HeroDef, BigDouble> AtFirst)[] trained =
    [
        (HeroParameter.CatchingSpeed, static hero => hero.baseCatchingSpeed),
        (HeroParameter.CatchingRadius, static hero => hero.baseCatchingRadius),
        (HeroParameter.RodsCount, static hero => hero.baseRodsCount),
        (HeroParameter.MoveSpeed, static hero => hero.baseMoveSpeed),
        (HeroParameter.Health, static hero => hero.baseHealth),
    ];

    static readonly HeroParameter[] choices = [.. upgradeKeys.Select(static upgrade => upgrade.Parameter).Where(static parameter => parameter != HeroParameter.Health)];

    readonly World world;
    readonly HeroesModel heroes;
    readonly CurrenciesModel currencies;
    readonly UpgradesModel upgrades;
    readonly IAdvertising advertising;
    readonly IAnalytics analytics;
    readonly Atom<int> levelIndex;
    readonly Atom<float> levelProgress, totalPlaytime, currentWarmupTime, currentWaveTime;
    readonly Atom<bool> upgradesAvailable, isCrowded, isCelebrating;
    readonly Atom<BigDouble> bossMaxHealth, bossCurrentHealth;
    readonly Atom<HeroParameter[]?> randomUpgradeParameters;
    readonly Computed<List<string>> spawnerKeys;
    readonly Computed<string> debugUpgrades;
    float currentLevelTimeDt, catchTimeDt;
    bool caughtFirstUnit, hasOfferedGroup;
    HeroParameter[] lastOffer = [];

    /// <summary>How far he had grown when he lost to the giant at the end. Not saved.</summary>
    (int LevelIndex, int[] Upgrades)? beforeGiant;

    public MinigameModel(
        Lifetime lifetime, MinigameDef def, MinigameData data, World world, HeroesModel heroes, CurrenciesModel currencies, UpgradesModel upgrades,
        IAdvertising advertising, IAnalytics analytics) : base(lifetime, def, data)
    {
        (this.world, this.heroes, this.currencies, this.upgrades, this.advertising, this.analytics) = (world, heroes, currencies, upgrades, advertising, analytics);
        levelIndex = new(lifetime, 0);
        levelProgress = new(lifetime, 0);
        totalPlaytime = new(lifetime, 0);
        currentWarmupTime = new(lifetime, 0);
        currentWaveTime = new(lifetime, 0);
        upgradesAvailable = new(lifetime, true);
        isCrowded = new(lifetime, false);
        isCelebrating = new(lifetime, false);
        bossMaxHealth = new(lifetime, BigDouble.Zero);
        bossCurrentHealth = new(lifetime, BigDouble.Zero);
        randomUpgradeParameters = new(lifetime, null);
        spawnerKeys = new(lifetime, FindSpawnerKeys);
        debugUpgrades = new(lifetime, DescribeUpgrades);
    }

    /// <summary>What a run reports of itself.</summary>
    public enum AnalyticTriggerType
    {
        Start = 0,
        Complete = 1,
        Fail = 2,
        Revive = 3,
        Quit = 4,
    }

    public string Key => Def.key;
    public int MaximumDeaths => Def.maximumDeaths;
    public List<float> UpgradeTimes => Def.upgradeTimes;
    public int UpgradeTimesLimit => UpgradeTimes.Count - 1;
    public List<DropDef> Drops => Def.drops;

    /// <summary>What a victory pays now.</summary>
    public List<DropDef> Rewards => EventModel?.GetRewards(EventModel.CurrentPlanetIndex, this) ?? Drops;

    /// <summary>What a fall pays: the prize's share for each wave that he held. Gems are for winners. The Tickets of the flight come back, so nobody waits for Comets before his next try.</summary>
    public List<GeneralCurrency> Consolation
    {
        get
        {
            if (EventModel?.Planets[EventModel.CurrentPlanetIndex] is not { } flight) return [];
            List<GeneralCurrency> gifts = [.. Rewards.OfType<CurrencyDropDef>().Where(drop => drop.currency != CurrencyKeys.HardCurrency && drop.currency != flight.costCurrency)
                .Select(drop => new GeneralCurrency(drop.currency, BigDouble.Floor(currencies.CalculateAmount(drop) * (HasMetGiant ? 0 : CurrentPercentageNormalized))))];
            gifts.Add(new(flight.costCurrency, flight.cost));
            return gifts.FindAll(static gift => gift.amount > BigDouble.Zero);
        }
    }

    /// <summary>For nothing, for Tokens or for a film. Who can't have it isn't asked.</summary>
    public bool HasStartStrong => HasFreeStartStrong || (Def.hasStartStrong && ((HasFilmForMore && advertising.IsRewardedAvailable) || HasTokensForStart));

    /// <summary>For whoever has been here before. Had he won, he wouldn't come back.</summary>
    public bool HasFreeStartStrong => Def.hasStartStrong && RanCount > 1;

    /// <summary>Whoever has lost to the giant at the end begins right before him, with all that he had chosen.</summary>
    public bool HasMetGiant => beforeGiant is not null && RanCount > 1;

    bool HasTokensForStart => EventModel is { EnergyNeededStartStrong: > 0 } sky && currencies.Get(CurrencyKeys.MinigameReviveToken).Amount >= sky.EnergyNeededStartStrong;

    /// <summary>Whoever falls here will have that.</summary>
    public bool PromisesStartStrong => Def.hasStartStrong;

    public List<string> StartStrongUpgrades => Def.startStrongUpgrades;
    public string AdUnitId => "";

    /// <summary>Never: screens ask whether there is any scene, not one for their place.</summary>
    public bool HasCustomAdUnit => false;

    public HeroParameter[] UpgradesList => [.. choices];

    /// <summary>The event with which the run began. It keeps it, even if its time is up meanwhile.</summary>
    public MinigameEventModel? EventModel { get; private set; }

    /// <summary>From 0.</summary>
    public int LevelIndex { get => levelIndex.Value; set => levelIndex.Value = value; }

    public int Level => LevelIndex + 1;

    /// <summary>Of the running level, from 0 to 1.</summary>
    public float LevelProgress { get => levelProgress.Value; set => levelProgress.Value = value; }

    /// <summary>Its choice waits for the end of the wave.</summary>
    public bool IsLevelDone => LevelProgress >= 1 && UpgradesAvailable;

    /// <summary>Who goes on catching with a full bar begins the next level with it, if there is time for another one before the giant.</summary>
    public bool IsCatchingAhead => IsLevelDone && LevelIndex < UpgradeTimesLimit && WaveIndex + 2 < MaxWaves;

    /// <summary>There is a further level.</summary>
    public bool UpgradesAvailable { get => upgradesAvailable.Value; set => upgradesAvailable.Value = value; }

    public int WaveCount => Def.waveDurationSeconds.Count;
    public int MaxWaves => Def.spawners.Count;
    public bool WaveCanStart => Data.WaveCanStart.Value;
    public bool IsStarted => Data.IsStarted.Value;
    public bool IsFinished => Data.IsFinished.Value;

    /// <summary>Won, or the creature lies there. Then nothing of the run is shown behind the page that says so.</summary>
    public bool IsOver => IsFinished || heroes.MinigamePlayer.IsDead;

    public int RanCount => Data.RanCount.Value;
    public int DeathCount { get => Data.DeathCount.Value; set => Data.DeathCount.Value = value; }

    /// <summary>From 0, and never behind the last.</summary>
    public int WaveIndex => Math.Min(Data.WaveIndex.Value, WaveCount - 1);

    /// <summary>Only the saved index goes past the last wave.</summary>
    public bool AreWavesOver => Data.WaveIndex.Value >= MaxWaves;

    public float WarmupTime => Def.timeDelayBetweenWavesSeconds[WaveIndex];
    public float TotalWaveTime => Def.waveDurationSeconds[WaveIndex];
    public string FinalBossKey => Def.finalBossKey;

    /// <summary>Who waits at the end. Else the giant that comes on the way.</summary>
    public string GiantKey => HasBossFight ? FinalBossKey : Def.miniBossSpawners.Find(static key => key is { Length: > 0 } and not "null") ?? "";

    public bool HasBossFight => Def.isBossFight;
    public bool IsFinalBossFight => IsFinalWaveAndHasBossFight();
    public string MiniBossSpawnerKey => GetMiniBossKey();
    public bool WaveHasMiniBossFight => GetMiniBossKey().Length > 0;
    public Vector3 PlanetPosition => new(Def.posX, 0, Def.posZ);
    public int CurrentPercentage => (int)MathF.Floor(CurrentPercentageNormalized * 100);
    public float CurrentPercentageNormalized => (float)WaveIndex / WaveCount;

    /// <summary>Seconds of this run, of the rest before a wave, and of the wave. Not saved.</summary>
    public float TotalPlaytime { get => totalPlaytime.Value; set => totalPlaytime.Value = value; }
    public float CurrentWarmupTime { get => currentWarmupTime.Value; set => currentWarmupTime.Value = value; }
    public float CurrentWaveTime { get => currentWaveTime.Value; set => currentWaveTime.Value = value; }

    public bool IsWaveActive => CurrentWaveTime > 0;
    public bool IsWarmupActive => CurrentWarmupTime > 0;

    /// <summary>Of the last giant, while it is there.</summary>
    public BigDouble CurrentBossMaxHealth { get => bossMaxHealth.Value; set => bossMaxHealth.Value = value; }
    public BigDouble CurrentBossCurrentHealth { get => bossCurrentHealth.Value; set => bossCurrentHealth.Value = value; }

    /// <summary>The creature has stood for so long that others gather around it.</summary>
    public bool IsCrowded { get => isCrowded.Value; set => isCrowded.Value = value; }

    /// <summary>A level was done just now. Then comes its choice.</summary>
    public bool IsCelebrating { get => isCelebrating.Value; set => isCelebrating.Value = value; }

    /// <summary>What the open choice offers.</summary>
    public HeroParameter[]? RandomUpgradeParameters { get => randomUpgradeParameters.Value; set => randomUpgradeParameters.Value = value; }

    /// <summary>Another one for each run. Whoever has waited asks by it whether the same one still goes on.</summary>
    public int RunNumber { get; private set; }

    /// <summary>A flight offers one film at most. Where somebody who falls can go on, it is kept for that. Elsewhere it brings more of what one chooses from, once.</summary>
    public bool HasFilmForMore => MaximumDeaths == 0 && !HasWatchedForMore;

    public bool HasWatchedForMore { get; set; }

    /// <summary>The creature lies there, and somebody asks whether it shall go on.</summary>
    public bool IsDead { get; set; }

    /// <summary>Heard at each new level, for this run only.</summary>
    public Action? OnLevelChange { get; set; }

    /// <summary>Heard when a crate heals, for this run only.</summary>
    public Action? OnBoosterHealParticles { get; set; }

    public string GetDebugUpgradesList => debugUpgrades.Value;

    public override void Initialize()
    {
        base.Initialize();
        if (HasBossFight && string.IsNullOrEmpty(FinalBossKey)) Log.Error($"The planet '{Key}' ends with a boss, but names none");
        if (Def.hasStartStrong && StartStrongUpgrades is not { Count: > 0 }) Log.Error($"The planet '{Key}' offers a strong start, but nothing for it");
    }

    public void SetMinigameEventModel(MinigameEventModel? eventModel) => EventModel = eventModel;

    public UpgradeModel? GetUpgradeModel(HeroParameter parameter) => upgrades.TryGet(GetUpgradeKeyByHeroParameter(parameter), out var upgrade) ? upgrade : null;

    public int GetUpgradeLevel(HeroParameter parameter) => GetUpgradeModel(parameter)?.Lvl ?? 0;

    public float GetUpgradeValue(HeroParameter parameter) => GetUpgradeModel(parameter)?.CurrentBoostValue.ToFloatUnsafe() ?? 0;

    /// <summary>The name under which screens find its text and picture.</summary>
    public string GetUpgradeKey(HeroParameter parameter) => GetUpgradeModel(parameter)?.UpgradeDisplayKey ?? "";

    internal static bool IsUpgradeKey(string key) => Array.Exists(upgradeKeys, upgrade => upgrade.Key == key);

    public static string GetUpgradeKeyByHeroParameter(HeroParameter parameter)
    {
        foreach (var upgrade in upgradeKeys)
            if (upgrade.Parameter == parameter) return upgrade.Key;
        Log.Error($"hero parameter={parameter} is currently not supported as a minigame upgrade type.");
        return "";
    }

    public static HeroParameter GetHeroParameterByUpgradeKey(string upgradeKey)
    {
        foreach (var upgrade in upgradeKeys)
            if (upgrade.Key == upgradeKey) return upgrade.Parameter;
        Log.Error($"upgrade={upgradeKey} is currently not supported as a minigame upgrade type.");
        return HeroParameter.CatchingRadius;
    }

    public void ExecuteUpgradeOperation(HeroParameter parameter) => world.Execute(new UpgradeCommand(GetUpgradeKeyByHeroParameter(parameter), "", false));

    /// <summary>So many levels the creature is ahead from the start: one if it has twice as much of it at home as it had at first.</summary>
    public int GetHeadStart(HeroParameter parameter)
    {
        var atFirst = Array.Find(trained, one => one.Parameter == parameter).AtFirst;
        return atFirst is not null && heroes.TryGetByGuid(CoreConstants.Heroes.PLAYER_GUID, out var hero)
            ? (int)Math.Clamp(Math.Log2((hero.GetParameterValue(parameter) / atFirst(hero.Def)).ToDoubleUnsafe()), 0, MostHeadStart) : 0;
    }

    /// <returns>Whether there is any.</returns>
    public bool TakeHeadStart()
    {
        var batch = new BatchCommand();
        var before = HasMetGiant ? beforeGiant : null;
        for (var i = 0; i < upgradeKeys.Length; i++)
        {
            var (parameter, key) = upgradeKeys[i];
            for (var levels = before?.Upgrades[i] - GetUpgradeLevel(parameter) ?? GetHeadStart(parameter); levels > 0; levels--) batch.Add(new UpgradeCommand(key, "", false));
        }

        if (before is var (level, _))
        {
            LevelIndex = level;
            for (var wave = WaveIndex + 1; wave < MaxWaves; wave++) batch.Add(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        }

        if (batch.Empty) return false;
        world.Execute(batch);
        HealHero();
        return true;
    }

    public void ResetAllUpgrades()
    {
        var batch = new BatchCommand();
        foreach (var (_, key) in upgradeKeys) batch.Add(new ResetUpgradeCommand(key, minigame: true));
        world.Execute(batch);
    }

    public bool IsUpgradesMaxedOut() => Array.TrueForAll(choices, parameter => GetUpgradeLevel(parameter) >= MaxUpgradeLevel);

    /// <summary>It helps against the giant at the end, so everybody sees it once before he comes.</summary>
    bool MustOfferGroup => HasBossFight && !hasOfferedGroup && WaveIndex + 2 >= MaxWaves && GetUpgradeLevel(HeroParameter.RodsGroup) < MaxUpgradeLevel;

    /// <summary>Draws what the next level offers, other things than the last one. If too few can grow, one that can't fills the places.</summary>
    public void GenerateRandomUpgradeParameters()
    {
        var open = Array.FindAll(choices, parameter => GetUpgradeLevel(parameter) < MaxUpgradeLevel);
        if (Array.FindAll(open, parameter => !lastOffer.Contains(parameter)) is { Length: >= OfferedUpgrades } others) open = others;
        RandomUpgradeParameters = open.Length > OfferedUpgrades
            ? MustOfferGroup
                ? [.. PickSomeInRandomOrder([HeroParameter.RodsGroup, .. PickSomeInRandomOrder(Array.FindAll(open, static parameter => parameter != HeroParameter.RodsGroup), OfferedUpgrades - 1)], OfferedUpgrades)]
                : [.. PickSomeInRandomOrder(open, OfferedUpgrades)]
            : [.. open, .. Enumerable.Repeat(Array.Find(choices, parameter => GetUpgradeLevel(parameter) >= MaxUpgradeLevel), OfferedUpgrades - open.Length)];
        lastOffer = RandomUpgradeParameters;
        hasOfferedGroup |= lastOffer.Contains(HeroParameter.RodsGroup);
    }

    public void GenerateUpgradesForStartStrongFeature() =>
        RandomUpgradeParameters = [.. StartStrongUpgrades.Take(OfferedUpgrades).Select(GetHeroParameterByUpgradeKey)];

    public static List<T> PickSomeInRandomOrder<T>(IReadOnlyList<T> list, int maxCount)
    {
        var random = new Random(Clock.UtcNow.Millisecond);
        return [.. list.Select(item => (Item: item, Place: random.NextDouble())).OrderBy(static drawn => drawn.Place).Take(maxCount).Select(static drawn => drawn.Item)];
    }

    /// <summary>A level that is done comes in the rest after the wave: in the middle of a fight nobody wants to choose.</summary>
    public void UpdateLevelProgress(float dt, bool unitCatchEvent)
    {
        if (heroes.MinigamePlayer.IsDead || IsFinished) return;
        if (!IsFinalWaveAndHasBossFight() && (IsWaveActive || !IsLevelDone)) CountCatching(dt, unitCatchEvent);
        if (IsLevelDone && !IsWaveActive) ExecuteOnLevelChange();
    }

    /// <summary>Time counts from a level's first catch on, and only while catch follows catch.</summary>
    void CountCatching(float dt, bool unitCatchEvent)
    {
        if (unitCatchEvent) (catchTimeDt, caughtFirstUnit) = (0, true);
        if (catchTimeDt > CATCH_TIME_THRESHOLD || !caughtFirstUnit) return;
        catchTimeDt += dt;
        if (LevelIndex <= UpgradeTimesLimit)
        {
            currentLevelTimeDt += dt;
            LevelIndex = Math.Max(LevelIndex, 0);
            LevelProgress = Math.Clamp(currentLevelTimeDt / UpgradeTimes[LevelIndex], 0, 1);
        }
        else if (UpgradesAvailable) (UpgradesAvailable, LevelProgress, currentLevelTimeDt) = (false, 1, 1);
    }

    public void ExecuteOnLevelChange()
    {
        var more = LevelIndex < UpgradeTimesLimit && LevelIndex >= 0 ? Math.Clamp((currentLevelTimeDt - UpgradeTimes[LevelIndex]) / UpgradeTimes[LevelIndex + 1], 0, MostInAdvance) : 0;
        LevelIndex++;
        BeginLevel();
        if (more > 0) (LevelProgress, currentLevelTimeDt) = (more, more * UpgradeTimes[LevelIndex]);
        OnLevelChange?.Invoke();
    }

    public void Debug_ForceIncreaseLevel() => ExecuteOnLevelChange();

    public void ResetLevelProgress()
    {
        LevelIndex = 0;
        BeginLevel();
        UpgradesAvailable = true;
    }

    public void ResetTimers() => (CurrentWarmupTime, CurrentWaveTime) = (0, 0);

    /// <summary>Nothing of the run is left, nor who listened to it.</summary>
    public void ResetState()
    {
        RunNumber++;
        if (IsFinished) beforeGiant = null;
        else if (IsFinalBossFight) beforeGiant = (LevelIndex, Array.ConvertAll(upgradeKeys, upgrade => GetUpgradeLevel(upgrade.Parameter)));
        (DeathCount, TotalPlaytime, HasWatchedForMore, IsCrowded, IsCelebrating, hasOfferedGroup) = (0, 0, false, false, false, false);
        lastOffer = [];
        ResetLevelProgress();
        ResetAllUpgrades();
        (OnLevelChange, OnBoosterHealParticles) = (null, null);
    }

    /// <summary>The ring of the giant that comes in this wave, or nothing.</summary>
    public string GetMiniBossKey()
    {
        if (WaveIndex < Def.miniBossSpawners.Count) return Def.miniBossSpawners[WaveIndex] is { Length: > 0 } key and not "null" ? key : "";
        Log.Error($"The planet '{Key}' has fewer mini-bosses than waves. Where none comes, the list says \"null\"");
        return "";
    }

    public bool HasMiniBossByKey(string key) => Def.miniBossSpawners.Contains(key);

    /// <summary>The clock doesn't end this wave, and nobody grows in it.</summary>
    public bool IsFinalWaveAndHasBossFight() => HasBossFight && WaveIndex + 1 == MaxWaves;

    /// <summary>The rings of this wave. The list is kept: don't change it.</summary>
    public List<string> GetSpawnerKeys() => spawnerKeys.Value;

    public List<string> GetAllSpawnerKeys() => [.. Def.spawners.OfType<MinigameSpawnerDef>().SelectMany(static spawner => spawner.zones).Concat(Def.miniBossSpawners).Append(Def.crowd ?? "").Distinct()];

    public bool EqualSpawnersCurrent(string? spawner) => !string.IsNullOrEmpty(spawner) && GetSpawnerKeys().Contains(spawner);

    public bool EqualSpawnersAny(string? spawner) => !string.IsNullOrEmpty(spawner) && GetAllSpawnerKeys().Contains(spawner);

    public void HealHero() => world.Execute(new SetHeroHealthCommand(heroes.MinigamePlayer.Guid));

    /// <summary>A larger heart, as full as the old one.</summary>
    public void HealthBoost()
    {
        var hero = heroes.MinigamePlayer;
        var share = (hero.CurrentHealth / hero.Health).ToFloatUnsafe();
        ExecuteUpgradeOperation(HeroParameter.Health);
        world.Execute(new SetHeroHealthCommand(hero.Guid, share));
    }

    /// <summary>What the creature carries home.</summary>
    public List<GeneralCurrency> GetCurrencies()
    {
        if (!heroes.TryGetByGuid(CoreConstants.Heroes.MINIGAME_PLAYER_GUID, out var hero))
        {
            Log.Error("Minigame Hero cannot be found.");
            return [];
        }

        return [.. hero.CurrentCurrencies
            .Where(held => currencies.TryGet(held.Key, out var currency) && !currency.IsQuestCategory && !currency.HasQuest)
            .Select(static held => new GeneralCurrency(held.Key, held.Value))];
    }

    public void SendAnalyticEvent(AnalyticTriggerType type) => analytics.Send(new MiniGameAnalyticsEvent(
        $"mini_game_{Key}", RanCount, Key, WaveIndex, type.ToString().ToLowerInvariant(), Level, advertising.IsRewardedAvailable ? 1 : 0,
        currencies.Get(CurrencyKeys.MinigameReviveToken).Amount.RoundToIntUnsafe()));

    void BeginLevel() => (LevelProgress, caughtFirstUnit, currentLevelTimeDt, catchTimeDt) = (0, false, 0, 0);

    List<string> FindSpawnerKeys()
    {
        var spawner = Def.spawners.OfType<MinigameSpawnerDef>().FirstOrDefault(spawner => spawner.id == WaveIndex);
        if (spawner is null) return [];
        List<string> keys = [.. spawner.zones];
        if (GetMiniBossKey() is { Length: > 0 } miniBoss) keys.Add(miniBoss);
        if (IsCrowded && Def.crowd is { } crowd) keys.Add(crowd);
        return keys;
    }

    string DescribeUpgrades() => string.Concat(choices.Select(parameter => Line(parameter, GetUpgradeValue(parameter).ToString("F", CultureInfo.InvariantCulture)))
        .Append(Line(HeroParameter.Health, ((int)GetUpgradeValue(HeroParameter.Health)).ToString(CultureInfo.InvariantCulture))));

    string Line(HeroParameter parameter, string value) => $"\n{parameter} {GetUpgradeLevel(parameter)} value: {value}\n";
}
