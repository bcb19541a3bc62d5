namespace Grellix.Domain;

/// <summary>All mines of the game.</summary>
public sealed class MinesModel : KeyedSingleInstanceModel<MineDef, MineData, MineModel>
{
    readonly Computed<ILookup<string?, MineModel>> autoCollecting, byConstruction;

    public MinesModel(Lifetime lifetime, Func<MineDef, MineData, MineModel> factory, LookupCollection<MineDef> defs, GameData gameData)
        : base(lifetime, factory, defs, gameData.Mines.Lookup)
    {
        autoCollecting = new Computed<ILookup<string?, MineModel>>(lifetime, () => Values.Where(mine => mine.AutoCollect).ToLookup(mine => mine.MinesCurrencyKey));
        byConstruction = new Computed<ILookup<string?, MineModel>>(lifetime, () => Values.ToLookup(mine => mine.ConstructionKey));
    }

    public new List<MineModel> Values => base.Values;

    /// <summary>The automatic mines that produce a currency.</summary>
    public IEnumerable<MineModel> GetAutoCollecting(string currencyKey) => autoCollecting.Value[currencyKey];

    public IEnumerable<MineModel> GetByConstruction(string constructionKey) => byConstruction.Value[constructionKey];

    /// <summary>Before a purchase that may change rates.</summary>
    public void SettleRates()
    {
        foreach (var mine in Values) mine.SettleRate();
    }

    public override void Initialize()
    {
        ProcessEach(Lifetime, mine => mine.Mines = this);
        base.Initialize();
    }

    /// <summary>Reaches the mine whenever it comes. No key at all means every mine.</summary>
    public void RegisterBoosts(
        Lifetime lifetime, string? key, MineBoostsDef? boosts, FormulaContext<BigDouble>? boostParams, BoostInfo info, Func<MineModel, bool>? stateEnabled = null)
    {
        RegisterBoostsFiltered(lifetime, boosts, boostParams, info, mine => key is null || mine.Key == key, stateEnabled);
    }

    public void RegisterBoosts(Lifetime lifetime, Dictionary<string, MineBoostsDef>? boosts, FormulaContext<BigDouble>? boostParams, BoostInfo info)
    {
        foreach (var (key, mineBoosts) in boosts ?? []) RegisterBoosts(lifetime, key, mineBoosts, boostParams, info);
    }

    /// <summary>Reaches the mine that is named, else all of the currency that is named, else all there are; and each of the further keys once more.</summary>
    public void RegisterBoosts(
        Lifetime lifetime, string? key, string? keys, string? currency, MineBoostsDef? boosts, FormulaContext<BigDouble>? boostParams, BoostInfo info,
        Func<MineModel, bool>? stateEnabled = null)
    {
        RegisterBoostsFiltered(lifetime, boosts, boostParams, info, mine =>
            !string.IsNullOrEmpty(key) ? mine.Key == key
            : !string.IsNullOrEmpty(currency) ? mine.MinesCurrencyKey == currency
            : string.IsNullOrEmpty(keys), stateEnabled);
        foreach (var further in SplitKeys(keys)) RegisterBoosts(lifetime, further, boosts, boostParams, info, stateEnabled);
    }

    public void RegisterBoostsForAll(
        Lifetime lifetime, MineBoostsDef? boosts, FormulaContext<BigDouble>? boostParams, BoostInfo info, Func<MineModel, bool>? stateEnabled = null) =>
        RegisterBoostsFiltered(lifetime, boosts, boostParams, info, static _ => true, stateEnabled);

    /// <summary>Reaches all mines that pass the filter, whenever they come. The modifiers count while the state holds.</summary>
    public void RegisterBoostsFiltered(
        Lifetime lifetime, MineBoostsDef? boosts, FormulaContext<BigDouble>? boostParams, BoostInfo info, Func<MineModel, bool> filter,
        Func<MineModel, bool>? stateEnabled = null)
    {
        if (boosts is null) return;
        ProcessEach(lifetime, mine =>
        {
            if (filter(mine)) mine.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info, stateEnabled is null ? null : () => stateEnabled(mine));
        });
    }

    /// <summary>Columns that name several targets separate them by semicolons.</summary>
    internal static string[] SplitKeys(string? keys) => keys?.Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries) ?? [];
}

public sealed class MinesModule : KeyedModelModule<MineDef, MineData, MineModel, MinesModel>;
