namespace Grellix.Domain;

/// <summary>Names a booster by what it boosts.</summary>
public enum LimitedTimedBoosterParameter
{
    CatchingSpeed = 1,
    Cargo = 2,
    MoveSpeed = 3,
    CatchingRadius = 4,
}

/// <summary>A booster of the player's creature. It works for some seconds, those while the game is closed included.</summary>
public sealed class TimedLimitedBoosterModel : Model<TimedLimitedBoosterDef, TimedLimitedBoosterData>
{
    readonly FormulaContext<BigDouble> plainNumbers = new();
    readonly AppSharedFormulaContext formulas;
    readonly HeroesModel heroes;
    readonly ITimeService time;
    readonly Atom<float> activeTime;
    readonly Atom<bool> isResting;
    LifetimeController? boosts;

    public TimedLimitedBoosterModel(Lifetime lifetime, TimedLimitedBoosterDef def, TimedLimitedBoosterData data, AppSharedFormulaContext formulas, HeroesModel heroes, ITimeService time)
        : base(lifetime, def, data)
    {
        this.formulas = formulas;
        this.heroes = heroes;
        this.time = time;
        activeTime = new Atom<float>(lifetime, 0);
        isResting = new Atom<bool>(lifetime, false);
    }

    public string Key => Def.key;
    public bool IsDynamic => Def.isDynamic;
    public int Duration => Def.duration;
    public Dictionary<string, FormulaBigDouble>? Price => Def.price;
    public string? Template => Def.template;
    public string? TemplateUI => Def.templateUI;
    public string Icon => string.IsNullOrEmpty(Def.icon) ? Key : Def.icon;
    public string Effect => string.IsNullOrEmpty(Def.effect) ? Key : Def.effect;
    public float ActivationRadius => Def.activationRadius;

    public bool IsActivated => Data.IsActive.Value;

    /// <summary>Seconds that it has worked. The world counts them and saves them from time to time. Below nothing it has more than its own time.</summary>
    public float ActiveTime => activeTime.Value;

    /// <summary>Its time only passes while he catches somebody.</summary>
    public bool WaitsForCatch => Def.waitsForCatch;

    /// <summary>It works, and its time stands still just now.</summary>
    public bool IsResting { get => isResting.Value; set => isResting.Value = value; }

    /// <summary>It works already, but its time hasn't begun.</summary>
    public bool IsWaitingForCatch => WaitsForCatch && ActiveTime <= 0;

    public int RemainingTimeInSeconds => Duration - (int)ActiveTime;
    public float RemainingTimeFactor => (float)RemainingTimeInSeconds / Duration;
    public bool IsExpiredByTime => ActiveTime > Duration;

    public int CatchingSpeed => Calc(Def.heroBoosterDef?.catchingSpeed);
    public int CargoCapacity => Calc(Def.heroBoosterDef?.cargoCapacity);
    public int MoveSpeed => Calc(Def.heroBoosterDef?.moveSpeed);
    public int CatchingRadius => Calc(Def.heroBoosterDef?.catchingRadius);
    public float HardCurrencyPrice => Price?.GetValueOrDefault(CurrencyKeys.HardCurrency)?.Calc(formulas).ToFloatUnsafe() ?? 0;

    public override void Initialize()
    {
        base.Initialize();
        formulas.RegisterVariable($"BoosterActive_{Key}", () => IsActivated ? 1 : 0);
    }

    /// <param name="commandFromTheBeginning">Otherwise it goes on where it was, and the time since then counts.</param>
    public void Activate(bool commandFromTheBeginning)
    {
        if (commandFromTheBeginning) Data.TimeActive.Value = 0;
        activeTime.Value = Data.TimeActive.Value;
        if (IsActivated && !commandFromTheBeginning && !IsWaitingForCatch) AddTime((float)time.SecondsSince(Data.LastTimeActive.Value));
        Data.IsActive.Value = true;

        boosts?.End();
        boosts = Lifetime.CreateNested();
        heroes.RegisterBoosts(
            boosts.Lifetime, key: null, Def.heroBoosterDef, plainNumbers, BoostInfos.TimedLimitedBooster(Effect),
            stateEnabled: hero => IsActivated && hero == heroes.LocationPlayerOrNone); // it comes along to other places
        SaveLastTimeActive();
    }

    /// <summary>Gives its full time, beside what it still has.</summary>
    public void Prolong()
    {
        var left = IsActivated ? MathF.Max(0, Duration - ActiveTime) : 0;
        Activate(commandFromTheBeginning: true);
        AddTime(-left);
        SaveTime();
    }

    public void DeActivate()
    {
        boosts?.End();
        Data.IsActive.Value = false;
        Data.TimeActive.Value = 0;
    }

    public void AddTime(float deltaTime) => activeTime.Value += deltaTime;

    /// <summary>With the moment, because the time from then on is added when the booster goes on.</summary>
    public void SaveTime()
    {
        Data.TimeActive.Value = ActiveTime;
        SaveLastTimeActive();
    }

    public void SaveLastTimeActive() => Data.LastTimeActive.Value = time.Now;

    int Calc(BigDoubleBoostDef? boost) => boost?.Formula?.Calc(formulas).RoundToIntUnsafe() ?? 0;
}

/// <summary>All boosters that work for a while.</summary>
public sealed class TimedLimitedBoostersModel(
    Lifetime lifetime, Func<TimedLimitedBoosterDef, TimedLimitedBoosterData, TimedLimitedBoosterModel> factory, LookupCollection<TimedLimitedBoosterDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<TimedLimitedBoosterDef, TimedLimitedBoosterData, TimedLimitedBoosterModel>(lifetime, factory, defs, gameData.TimedLimitedBoosters.Lookup)
{
    public new List<TimedLimitedBoosterModel> Values => base.Values;

    /// <summary>The one that ends next comes first.</summary>
    public IEnumerable<TimedLimitedBoosterModel> GetActiveBoosters() => Values.Where(booster => booster.IsActivated).OrderBy(booster => booster.RemainingTimeInSeconds);

    public static string GetBoosterKeyByParam(LimitedTimedBoosterParameter parameter) => parameter switch
    {
        LimitedTimedBoosterParameter.CatchingSpeed => "Boost_Catching_Speed",
        LimitedTimedBoosterParameter.Cargo => "Boost_Cargo",
        LimitedTimedBoosterParameter.MoveSpeed => "Boost_Move_Speed",
        LimitedTimedBoosterParameter.CatchingRadius => "Boost_Catching_Radius",
        _ => "",
    };

    public void ActivateBooster(LimitedTimedBoosterParameter boosterParameter)
    {
        if (TryGet(GetBoosterKeyByParam(boosterParameter), out var booster)) booster.Activate(commandFromTheBeginning: true);
    }

    public bool HasActiveBoosterByKey(LimitedTimedBoosterParameter boosterParameter) =>
        TryGet(GetBoosterKeyByParam(boosterParameter), out var booster) && booster.IsActivated;
}

public sealed class TimedLimitedBoostersModule : KeyedModelModule<TimedLimitedBoosterDef, TimedLimitedBoosterData, TimedLimitedBoosterModel, TimedLimitedBoostersModel>;
