namespace Grellix.Domain;

/// <summary>A pack of one currency that is paid with another.</summary>
public sealed class CurrencyPurchaseModel : Model<CurrencyPurchaseDef, CurrencyPurchaseData>
{
    readonly CurrenciesModel currencies;
    readonly ITimeService time;
    readonly Computed<BigDouble> reward;
    readonly Computed<bool> isAvailable;
    readonly Atom<BigDouble?> offered;
    int offers;

    public CurrencyPurchaseModel(Lifetime lifetime, CurrencyPurchaseDef def, CurrencyPurchaseData data, CurrenciesModel currencies, AppSharedFormulaContext formulas, ITimeService time)
        : base(lifetime, def, data)
    {
        this.currencies = currencies;
        this.time = time;
        offered = new Atom<BigDouble?>(lifetime, null);
        var context = new FormulaContext<BigDouble>(formulas);
        reward = new Computed<BigDouble>(lifetime, () => Def.reward?.Calc(context) ?? BigDouble.Zero);
        isAvailable = new Computed<bool>(lifetime, () =>
            RewardCurrencyModel.TotalCollected >= Def.minRewardCurrency && RewardCurrencyModel.Gps >= Def.minRewardGps && Reward > BigDouble.Zero
            && (Def.conditionExpression?.Calc(formulas) ?? true));
    }

    public string Key => Def.key;
    public string PriceCurrency => Def.priceCurrency ?? "";
    public BigDouble Price => Def.price;
    public string RewardCurrency => Def.rewardCurrency ?? "";
    public CurrencyModel RewardCurrencyModel => currencies.Get(RewardCurrency);

    /// <summary>Follows the player's income, but not while it is offered.</summary>
    public BigDouble Reward => offered.Value ?? reward.Value;

    /// <summary>He knows the currency and earns it.</summary>
    public bool IsAvailable => isAvailable.Value;

    /// <summary>So long it isn't sold, as he has just bought it: it helps who hunts, and doesn't hunt for him.</summary>
    public double RemainingSeconds => time.SecondsLeft(Data.LastBought.Value, Def.delaySeconds);

    public bool IsReady => RemainingSeconds == 0;

    /// <summary>What the player reads is what he gets: the reward stays as it is while anything offers it.</summary>
    public void Offer(Lifetime lifetime)
    {
        if (offers++ == 0) offered.Value = reward.Value;
        lifetime.Register(() =>
        {
            if (--offers == 0) offered.Value = null;
        });
    }
}

/// <summary>All packs of currency.</summary>
public sealed class CurrencyPurchasesModel(
    Lifetime lifetime, Func<CurrencyPurchaseDef, CurrencyPurchaseData, CurrencyPurchaseModel> factory, LookupCollection<CurrencyPurchaseDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<CurrencyPurchaseDef, CurrencyPurchaseData, CurrencyPurchaseModel>(lifetime, factory, defs, gameData.CurrencyPurchases.Lookup)
{
    public new List<CurrencyPurchaseModel> Values => base.Values;
}

public sealed class CurrencyPurchasesModule : KeyedModelModule<CurrencyPurchaseDef, CurrencyPurchaseData, CurrencyPurchaseModel, CurrencyPurchasesModel>;
