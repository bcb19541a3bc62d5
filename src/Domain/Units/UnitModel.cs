using System.Globalization;
using System.Numerics;

namespace Grellix.Domain;

/// <summary>One kind of creature or obstacle that roams the zones and can be caught.</summary>
public sealed class UnitModel : Model<UnitDef, UnitData>
{
    const float CatchesToLearn = 20;

    readonly AppSharedFormulaContext formulas;
    readonly CurrenciesModel currencies;
    readonly BiomsModel bioms;
    readonly QuestGoalsModel quests;
    readonly FormulaContext<BigDouble> unitContext = new();
    readonly Atom<float> catchingTime, attackingTime, restedTime;
    readonly Atom<int> hitCount;
    readonly Atom<bool> isCatching;
    readonly Computed<BigDouble> health, additionalSpeedFromFormula;
    readonly Computed<bool> hasDrop, isCurrencyIconVisible, isSpecialPointerAvailable, hasQuestCost, paysQuestCurrency;
    readonly Computed<(Dictionary<string, BigDouble> Cost, int Version)> currentCost;
    readonly Computed<(string Key, BigDouble Amount)> primaryCurrency;
    readonly Computed<double> currentLifetime;
    readonly Dictionary<string, BigDouble> cost = [];
    int costVersion = int.MinValue;
    Vector3? focusScale;

    public UnitModel(
        Lifetime lifetime, UnitDef def, UnitData data, AppSharedFormulaContext formulas, CurrenciesModel currencies, BiomsModel bioms, QuestGoalsModel quests,
        ITimeService time) : base(lifetime, def, data)
    {
        this.formulas = formulas;
        this.currencies = currencies;
        this.bioms = bioms;
        this.quests = quests;
        Boosts = new BoostCollection<UnitParameter>(lifetime);

        catchingTime = new Atom<float>(lifetime, 0);
        attackingTime = new Atom<float>(lifetime, 0);
        restedTime = new Atom<float>(lifetime, 0);
        hitCount = new Atom<int>(lifetime, 0);
        isCatching = new Atom<bool>(lifetime, false);

        health = new Computed<BigDouble>(lifetime, () => Def.health * (Def.healthMultiplierExpression?.Calc(formulas) ?? 1));
        additionalSpeedFromFormula = new Computed<BigDouble>(lifetime, () => Def.additionalSpeedPerSecondFormula?.Calc(unitContext) ?? BigDouble.Zero);
        hasDrop = new Computed<bool>(lifetime, () => Def.dropCondition?.Calc(formulas) ?? true);
        isCurrencyIconVisible = new Computed<bool>(lifetime, () => Def.currencyIcon is not null && (Def.currencyIconCondition?.Calc(formulas) ?? true));
        isSpecialPointerAvailable = new Computed<bool>(lifetime, () => Def.specialPointerCondition?.Calc(formulas) ?? true);
        hasQuestCost = new Computed<bool>(lifetime, () => Def.cost.Keys.Any(key => currencies.Get(key).HasQuest));
        paysQuestCurrency = new Computed<bool>(lifetime, () => Def.cost.Keys.Any(key => currencies.Get(key).HasQuest && IsCostAvailable(key)));
        currentCost = new(lifetime, CalculateCost);
        primaryCurrency = new(lifetime, FindPrimaryCurrency);
        currentLifetime = new Computed<double>(lifetime, () => time.SecondsLeft(Data.SpawnTime.Value.AddSeconds(restedTime.Value), UnitLifeTime));

        unitContext.RegisterVariable("catching_seconds", () => CatchingTime);
        unitContext.RegisterVariable("attacking_seconds", () => AttackingTime);
        unitContext.RegisterVariable("adapt", () => Def.biomAdaptation);
        unitContext.RegisterVariable("player_adapt", () => PlayerAdaptation);
    }

    public BoostCollection<UnitParameter> Boosts { get; }

    /// <summary>How long one is being caught, how long one attacks, and how often it has hit. Not saved.</summary>
    public float CatchingTime { get => catchingTime.Value; set => catchingTime.Value = value; }
    public float AttackingTime { get => attackingTime.Value; set => attackingTime.Value = value; }
    public int HitCount { get => hitCount.Value; set => hitCount.Value = value; }
    public bool IsCatching { get => isCatching.Value; set => isCatching.Value = value; }

    /// <summary>Cleared while the appearance of a boss is staged.</summary>
    public bool CanGoToIdle { get; set; } = true;

    public HashSet<UnitZoneModel> ActiveUnitZones { get; } = [];

    public BigDouble MaxHealth => Boosts.GetValue(UnitParameter.Health);

    /// <summary>Before modifiers.</summary>
    public BigDouble Health => health.Value;

    public BigDouble MaxArmor => Def.armor ?? BigDouble.Zero;
    public BigDouble Damage => Boosts.GetValue(UnitParameter.Damage);
    public BigDouble AdditionalDamagePerHit => Def.additionalDamagePerHit * HitCount;
    public float NormalSpeed => Boosts.GetValue(UnitParameter.NormalSpeed).ToFloatUnsafe();
    public float ActiveSpeed => Boosts.GetValue(UnitParameter.ActiveSpeed).ToFloatUnsafe();
    public float CostMultiplier => Boosts.GetValue(UnitParameter.CostMultiplier).ToFloatUnsafe();
    public float MovementMultiplier => Boosts.GetValue(UnitParameter.MovementMultiplier).ToFloatUnsafe();
    public int VisualLevel => Boosts.GetValue(UnitParameter.VisualLevel).RoundToIntUnsafe();
    public float IdleDurationSeconds => 1;
    public BigDouble MovementSpeed => 5;
    public float PlayerAdaptation => bioms.TryGet(Def.biomKey, out var biom) ? biom.AdaptationRatio : 1;
    public float AdditionalSpeedFromFormula => additionalSpeedFromFormula.Value.ToFloatUnsafe();
    public bool HasAdditionalSpeedPerSecond => Def.additionalSpeedPerSecond != 0 || Def.additionalSpeedPerSecondFormula is not null;

    /// <summary>What one catch pays now. It is always the same dictionary: don't keep it.</summary>
    public Dictionary<string, BigDouble> CurrentCost => CurrentCostInternal.Cost;

    /// <summary>So much of it a catch pays at any time. While Lamplings are lit it is more.</summary>
    public BigDouble UsualPay(string currency) => currencies.Get(currency).IsEvent && Def.cost.TryGetValue(currency, out var amount)
        ? amount * Math.Max(CostMultiplier, 1)
        : CurrentCost.GetValueOrDefault(currency, BigDouble.Zero);

    /// <summary>The version tells readers that the dictionary has changed.</summary>
    public (Dictionary<string, BigDouble> Cost, int Version) CurrentCostInternal => currentCost.Value;

    /// <summary>The one that is shown for the unit.</summary>
    public (string Key, BigDouble Amount) PrimaryCurrency => primaryCurrency.Value;

    public bool HasQuestCost => hasQuestCost.Value;
    public bool IsCurrentCostContainsAnyQuestCurrency => paysQuestCurrency.Value;
    public bool HasDrop => hasDrop.Value;
    public bool IsCurrencyIconVisible => isCurrencyIconVisible.Value;
    public bool IsSpecialPointerAvailable => isSpecialPointerAvailable.Value;
    public bool IsHuntOnlyOnQuest => !string.IsNullOrEmpty(Def.huntOnlyOnQuest);

    /// <summary>Seconds. All units of a kind share one clock.</summary>
    public float UnitLifeTime => Def.lifetime;

    public bool HasLifetime => UnitLifeTime != 0;

    /// <summary>Thieves, prizes, and whoever comes only for a while: the more of its health is gone, the slower it flees.</summary>
    public bool Tires => IsHuntOnlyOnQuest || HasLifetime || IsPrize;

    public double CurrentLifetime => currentLifetime.Value;

    /// <summary>So long its clock has stood still. Not saved: then it moves the hour of its coming.</summary>
    public float RestedTime { get => restedTime.Value; set => restedTime.Value = value; }

    /// <summary>The first of a kind don't know yet how fast and strong they must be. 1: all do.</summary>
    public float Wariness => MathF.Min(CaughtCount / CatchesToLearn, 1);

    public int CaughtCount => Data.CaughtCount.Value;
    public bool WasCaught => Data.CaughtOnce.Value;

    public string Key => Def.key;
    public UnitType Type => Def.type;
    public UnitBehaviourType BehaviourType => Def.unitBehaviourType;
    public bool IsFlying => Type == UnitType.flying;
    public bool FightsBack => BehaviourType == UnitBehaviourType.attacker;

    /// <summary>Only who moves catches one.</summary>
    public bool IsGiant => FightsBack && (Def.isBoss || Def.stepDamage is not null);

    public UnitAttackType AttackType => Def.attackType;
    public UnitAdBlockBehaviour AdBlockBehaviour => Def.adBlockBehaviour;
    public BoostTag BoostTag => Def.boostTag ?? BoostTag.None;
    public BigDouble Size => Def.size;
    public BigDouble Exp => Def.exp;
    public new int Priority => Def.priority;
    public string? BiomKey => Def.biomKey;
    public bool HasBiom => Def.biomKey is not null;
    public float BiomAdaptation => Def.biomAdaptation;

    /// <summary>The player has yet to grow before he can hold it.</summary>
    public bool IsTooLarge => BiomAdaptation > 0 && PlayerAdaptation < BiomAdaptation;

    /// <summary>How large he must be for that, in per cent.</summary>
    public int SizeToHold => (int)MathF.Round(BiomAdaptation * 100);

    public string Template => Def.template;
    public string? AdditionalObjectTemplate => Def.additionalObjectTemplate;
    public string? HealthBarUiTemplateOverride => Def.healthBarUiTemplate;
    public string? ProjectileTemplate => Def.projectileTemplate;
    public string? SpecialWorldPointerTemplate => Def.specialPointerTemplate;
    public string? CurrencyIcon => Def.currencyIcon;
    public float VisualScale => Def.visualScale;
    public bool ScaleByHealth => Def.scaleByHealth;
    public float AnimationSpeed => Def.animationSpeed;
    public bool RandomRotationY => Def.randomRotationY;
    public float SpawnRotationY => Def.spawnRotationY;
    public float SpawningTime => Def.spawningTime;
    public bool HasDamageEffect => Def.hasDamageEffect;
    public bool DisableDeathEffect => Def.disableDeadEffect;
    public bool HasCatchingCamera => Def.hasCatchingCamera;
    public bool HasFocusScale => !string.IsNullOrEmpty(Def.focusScale);
    public Vector3 FocusScale => focusScale ??= ParseFocusScale();
    public float NotifiersScaleFactor => Def.scaleFactor;
    public bool HasWorldPointer => Def.hasWorldPointer;
    public bool VisibleInStats => Def.visibleInStats;
    public List<float>? ComplexityLabels => Def.complexityLabel;
    public bool IsAffectedByVisibilitySystem => Def.isAffectedByVisibilitySystem;
    public bool KeepAlive => Def.keepAlive;

    public float NormalAcceleration => Def.normalAcceleration;
    public float ActiveAcceleration => Def.activeAcceleration;
    public float AdditionalSpeedPerSecond => Def.additionalSpeedPerSecond;
    public bool HasMovementMultiplier => Def.movementMultiplier is not null;
    public bool HasSlowdownResist => Def.slowdownResist;
    public bool IsPrize => Def.isPrize;
    public float DetectionRadius => Def.detectionRadius;
    public float CalmTimeSeconds => Def.calmTimeSeconds;
    public float? ObstacleAvoidRadius => Def.obstacleAvoidRadius;
    public bool IsObstacle => Def.isObstacle;
    public bool IsWinter => Def.isWinter;
    public bool IsMinigameBoss => Def.isMinigameBoss;
    public bool? isScared => Def.isScared;
    public float ScaredDuration => Def.scaredDuration;

    public BigDouble MinCatchTimeSeconds => Def.minCatchTimeSeconds;
    public BigDouble MinTimeAfterDivider => Def.minTimeAfterDivider;
    public bool HasMinCatchTimeDivider => Def.hasCatchTimeDivider;
    public float MaxCatchTimeSeconds => Def.maxCatchTimeSeconds ?? 0;

    /// <summary>How fast it is drained. Who has a stronger grip than it takes still has it sooner, by the root of what is too much, so that each purchase is felt. Giants, prizes, thieves, guests and who breaks free in time hold out, however strong he is: they are a chase or a fight. A giant holds out as much longer as he has more health than the first of his kind, and is caught as much sooner with less.</summary>
    /// <param name="grip">What those who hold it could drain in a second.</param>
    /// <param name="enough">With so much it is caught in its least time.</param>
    public BigDouble YieldTo(BigDouble grip, BigDouble enough)
    {
        if (IsGiant && !IsMinigameBoss) enough *= Health / MaxHealth;
        return grip <= enough ? grip : IsGiant || IsMinigameBoss || HasMaxCatchingTime || Tires ? enough : BigDouble.Pow(grip * enough, 0.5);
    }

    /// <summary>How long a creature needs for it that drains so much in a second.</summary>
    public double SecondsToCatch(BigDouble grip) => (MaxHealth / (Def.minCatchTimeSeconds > 0 ? YieldTo(grip, MaxHealth / MinCatchTimeSeconds) : grip)).ToDoubleUnsafe();

    public bool HasMaxCatchingTime => Def.maxCatchTimeSeconds is not null;

    public bool IgnoreDamageResist => Def.ignoreDamageResist;
    public float MeleeDistance => Def.meleeDistance ?? 5;
    public float RangeDistance => Def.rangeDistance;
    public float RangeFireRate => Def.rangeFireRate;
    public float ProjectileSpeed => Def.projectileSpeed;
    public float ProjectileSize => Def.projectileSize;

    public bool IgnoreInGps => Def.ignoreInGps;
    public bool InstantCost => Def.instantCost;
    public string? HuntOnlyOnQuest => Def.huntOnlyOnQuest;
    public string? SpawnSpecialQuestUnitOnDeath => Def.spawnSpecialQuestUnitOnDeath;

    public override void Initialize()
    {
        base.Initialize();
        formulas.RegisterVariable($"{Key}_Caught", () => WasCaught ? 1 : 0);
        formulas.RegisterVariable($"{Key}_Caught_Again", () => CaughtCount > 1 ? 1 : 0);
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.Damage, Def.damage, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.Health, Health, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.ActiveSpeed, Def.activeSpeed, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.NormalSpeed, Def.normalSpeed, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.CostMultiplier, 1, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, UnitParameter.MovementMultiplier, 1, BoostInfos.Initial);
        Boosts.RegisterBoost(Lifetime, UnitParameter.Damage, BoostType.Additive, () => AdditionalDamagePerHit, BoostInfos.Initial);
        Boosts.RegisterBoost(Lifetime, UnitParameter.MovementMultiplier, Def.movementMultiplier, unitContext, BoostInfos.Initial);
    }

    /// <summary>Whether a catch pays this currency now. Those of quests are paid only until their quest has enough. A prize comes so rarely that it counts also before its quest begins.</summary>
    public bool IsCostAvailable(string currencyKey)
    {
        if (!HasDrop) return false;
        var currency = currencies.Get(currencyKey);
        if (!currency.IsQuestCategory || !currency.HasQuest) return true;
        return quests.TryGet(currency.Quest, out var quest) && (quest.Model.IsInProgress || (IsPrize && !quest.IsFinished)) && quest.Goals.Find(goal => goal.Key == currencyKey) is { HasEnoughWithCargo: false };
    }

    (Dictionary<string, BigDouble> Cost, int Version) CalculateCost()
    {
        cost.Clear();
        BigDouble multiplier = Math.Max(CostMultiplier, 1);
        foreach (var (key, amount) in Def.cost)
            if (IsCostAvailable(key))
                Add(key, key == CurrencyKeys.Money && Def.currencyMoneyExpression is { } money ? amount * money.Calc(formulas) : amount);
        foreach (var (key, formula) in Def.costDynamic)
            if (IsCostAvailable(key) && formula.Calc(formulas) is var amount && amount > BigDouble.Zero)
                Add(key, amount);
        return (cost, ++costVersion);

        void Add(string key, BigDouble amount) => cost[key] = cost.GetValueOrDefault(key, BigDouble.Zero) + (currencies.Get(key) is var currency && (currency.IsQuestCategory || currency.Def.countsCatches) ? amount : amount * multiplier); // the tent of a feast raises what its animals bring
    }

    (string Key, BigDouble Amount) FindPrimaryCurrency()
    {
        var result = (Def.cost.Keys.FirstOrDefault() ?? Def.costDynamic.Keys.FirstOrDefault() ?? CurrencyKeys.Money, BigDouble.Zero);
        foreach (var (key, amount) in CurrentCost) result = (key, amount); // the last
        return result;
    }

    Vector3 ParseFocusScale() => Def.focusScale?.Split(';') is [var x, var y, var z, ..] ? new Vector3(Number(x), Number(y), Number(z)) : Vector3.One;

    static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
