namespace Grellix.Domain;

public enum ProbabilityState
{
    Good = 0,
    Bad = 1,
    ActiveGood = 2,
    ActiveBad = 3,
}

public enum ReactorState
{
    Default = 0,
    Good = 1,
    Bad = 2,
}

/// <summary>One chance that a reactor rolls for, in percent.</summary>
public sealed class ReactorProbabilityModel(Lifetime lifetime, ReactorProbabilityDef def, ReactorProbabilityData data)
    : Model<ReactorProbabilityDef, ReactorProbabilityData>(lifetime, def, data)
{
    const int All = 100, PerMiss = 50;

    /// <summary>So much of the chance is one lamp of the wheel.</summary>
    public const int Lamp = 10;

    readonly Atom<ReactorState> reactorState = new(lifetime, ReactorState.Default);

    public BoostCollection<ProbabilityParameter> Boosts { get; } = new(lifetime);

    public string Key => Def.key;

    public BigDouble Probability => WithMisses(Boosts.GetValue(ProbabilityParameter.StartProbability));

    /// <summary>What the next roll would have if this one missed.</summary>
    public BigDouble AfterMiss => BigDouble.Min(Probability + PerMiss, All);

    /// <summary>The next roll can't miss.</summary>
    public bool IsSure => Probability >= All;

    /// <summary>Nobody is unlucky three times. Each level still adds its lamp after a miss, until the next try is sure.</summary>
    public BigDouble WithMisses(BigDouble chance) => BigDouble.Min(chance + PerMiss * Data.Misses.Value, All);

    /// <summary>How the rolls are shown while a reactor starts.</summary>
    public ReactiveList<ProbabilityState> States { get; } = new();

    public ReactorState ReactorState { get => reactorState.Value; set => reactorState.Value = value; }

    public override void Initialize()
    {
        base.Initialize();
        Boosts.RegisterAdditiveValue(Lifetime, ProbabilityParameter.StartProbability, Def.probability, BoostInfos.Initial);
    }
}

/// <summary>All chances that reactors roll for.</summary>
public sealed class ReactorProbabilitiesModel(
    Lifetime lifetime, Func<ReactorProbabilityDef, ReactorProbabilityData, ReactorProbabilityModel> factory, LookupCollection<ReactorProbabilityDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<ReactorProbabilityDef, ReactorProbabilityData, ReactorProbabilityModel>(lifetime, factory, defs, gameData.ReactorProbabilities.Lookup)
{
    /// <summary>Reaches the chance whenever it comes.</summary>
    public void RegisterBoosts(Lifetime lifetime, string? key, ReactorProbabilityBoostsDef? boosts, FormulaContext<BigDouble>? boostParams, BoostInfo info) =>
        ProcessEachWithKey(lifetime, key, probability => probability.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info));

    public void RegisterBoostsForAll(Lifetime lifetime, ReactorProbabilityBoostsDef? boosts, FormulaContext<BigDouble>? boostParams, BoostInfo info) =>
        ProcessEach(lifetime, probability => probability.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info));
}

public sealed class ReactorProbabilitiesModule : KeyedModelModule<ReactorProbabilityDef, ReactorProbabilityData, ReactorProbabilityModel, ReactorProbabilitiesModel>;
