namespace Grellix.Domain;

/// <summary>A gamble at a construction: it costs, it rolls, and some time later something comes out of it.</summary>
public sealed class ReactorModel : Model<ReactorDef, ReactorData>
{
    readonly AppSharedFormulaContext formulas;
    readonly ITimeService time;
    readonly Computed<bool> canStart;

    public ReactorModel(Lifetime lifetime, ReactorDef def, ReactorData data, AppSharedFormulaContext formulas, CurrenciesModel currencies, ITimeService time)
        : base(lifetime, def, data)
    {
        this.formulas = formulas;
        this.time = time;
        canStart = new Computed<bool>(lifetime, () =>
            IsActive && !NeedStart && TimeLeft == 0 && (Cost is null || currencies.CanPay(Cost)));
        formulas.RegisterVariable($"{Key}_Started", () => WasActivated ? 1 : 0);
    }

    public string Key => Def.key;
    public string ConstructionKey => Def.constructionKey;
    public float Time => Data.Result.Value ? Def.time : Def.timeAfterMiss ?? Def.time;
    public List<string> ProbabilityKeys => Def.probabilityKeys;
    public string SpawnUnitOnFail => Def.spawnUnitOnFail;
    public string SpawnUnitOnSuccess => Def.spawnUnitOnSuccess;
    public Dictionary<string, BigDouble>? Cost => Def.cost;
    public List<DropDef>? DropRewards => Def.rewards;

    /// <summary>It has succeeded once.</summary>
    public bool WasActivated => Data.WasActivated.Value;

    public bool IsActive => Def.conditionExpression?.Calc(formulas) ?? true;

    /// <summary>The rolls are made, and what comes out is still to be shown.</summary>
    public bool NeedStart => Data.NeedStart.Value;

    public double TimeLeft => time.SecondsLeft(Data.LastTryTime.Value, Time);
    public bool CanStart => canStart.Value;

    /// <summary>The start is still to be shown. Not saved.</summary>
    public bool NeedAnimateReactor { get; set; }
}

/// <summary>All reactors.</summary>
public sealed class ReactorsModel(Lifetime lifetime, Func<ReactorDef, ReactorData, ReactorModel> factory, LookupCollection<ReactorDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<ReactorDef, ReactorData, ReactorModel>(lifetime, factory, defs, gameData.Reactors.Lookup)
{
    public List<ReactorModel> AllValues => Values;
    public ReactorModel MainReactor => Get("Reactor_1");
    public bool IsPortalActive => Values is [{ WasActivated: true }, ..];
}

public sealed class ReactorsModule : KeyedModelModule<ReactorDef, ReactorData, ReactorModel, ReactorsModel>;
