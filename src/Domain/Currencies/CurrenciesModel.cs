namespace Grellix.Domain;

/// <summary>All currencies of the game.</summary>
public sealed class CurrenciesModel : KeyedSingleInstanceModel<CurrencyDef, CurrencyData, CurrencyModel>
{
    readonly AppSharedFormulaContext formulas;
    readonly Computed<List<CurrencyModel>> locationValues;
    (string Currency, double Time) lastCatch = ("", 0);

    public CurrenciesModel(
        Lifetime lifetime, Func<CurrencyDef, CurrencyData, CurrencyModel> factory, LookupCollection<CurrencyDef> defs, GameData gameData,
        AppSharedFormulaContext formulas) : base(lifetime, factory, defs, gameData.Currencies.Lookup)
    {
        this.formulas = formulas;
        locationValues = new Computed<List<CurrencyModel>>(lifetime, () => Values.FindAll(currency => currency.Location == gameData.CurrentLocation.Value));
    }

    public List<CurrencyModel> AllValues => Values;

    /// <summary>Those of the location where the player is.</summary>
    public List<CurrencyModel> LocationValues => locationValues.Value;

    /// <summary>The tags of all currencies, as the statistics list them.</summary>
    public HashSet<BoostTag> CurrencyBoostTags { get; } = [];

    public override void Initialize()
    {
        ProcessEach(Lifetime, currency => CurrencyBoostTags.Add(currency.Tag));
        base.Initialize();
    }

    /// <summary>What a reward of this definition is worth now.</summary>
    /// <param name="drop">The definition.</param>
    /// <param name="inRange">Whether its range replaces all that was calculated.</param>
    public BigDouble CalculateAmount(CurrencyDropDef drop, bool inRange = false) => drop.GetAmount(formulas, Get(drop.currency).Gps, inRange);

    /// <summary>The same for an income that was fixed before.</summary>
    public BigDouble CalculateAmount(CurrencyDropDef drop, BigDouble income) => drop.GetAmount(formulas, income);

    /// <summary>How long the player has hunted for what he catches now: since his last catch. A long rest, a page or a flight are no hunt, nor is the way from another hunt.</summary>
    /// <param name="currency">What it pays above all.</param>
    internal float TakeHuntSeconds(string currency)
    {
        const float Longest = 60, LongestInPassing = 5;

        var seconds = Math.Clamp(Clock.Time - lastCatch.Time, 0, lastCatch.Currency == currency ? Longest : LongestInPassing);
        lastCatch = (currency, Clock.Time);
        return (float)seconds;
    }

    /// <summary>The first currency of a price that the player is short of.</summary>
    public string? FindMissing(Dictionary<string, BigDouble> price)
    {
        foreach (var (key, amount) in price)
            if (!Get(key).IsEnough(amount))
                return key;
        return null;
    }

    /// <summary>What is earned in that land, if it has a money of its own.</summary>
    public CurrencyModel? MoneyOf(string? biom) => string.IsNullOrEmpty(biom) ? null : AllValues.Find(currency => currency.IsMoney && currency.ShowZone == biom);

    /// <summary>The player has had some of all that it costs, and everybody knows Coins and Gems. What costs money that he has never seen isn't offered yet.</summary>
    public bool Knows(Dictionary<string, BigDouble> price)
    {
        foreach (var key in price.Keys)
            if (key is not (CurrencyKeys.Money or CurrencyKeys.HardCurrency) && !Get(key).IsKnown) return false;
        return true;
    }

    public bool CanPay(Dictionary<string, BigDouble> price) => FindMissing(price) is null;

    /// <summary>For commands that refuse a price with a line in the log.</summary>
    public bool CanPayOrLog(Dictionary<string, BigDouble> price)
    {
        if (FindMissing(price) is not { } missing) return true;
        Log.Error($"Not enough currency {missing}");
        return false;
    }

    /// <summary>Reaches the currency whenever it comes.</summary>
    public void RegisterBoosts(Lifetime lifetime, string? key, CurrencyBoostDef? boosts, FormulaContext<BigDouble>? boostParams, BoostInfo info, Func<bool>? stateEnabled = null) =>
        ProcessEachWithKey(lifetime, key, currency => currency.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info, stateEnabled));
}

public sealed class CurrenciesModule : KeyedModelModule<CurrencyDef, CurrencyData, CurrencyModel, CurrenciesModel>;
