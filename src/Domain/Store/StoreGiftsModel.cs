/*
 * Tracks the free gifts of the shop, which refill after a delay. Two questions are kept apart:
 * IsReady tells whether the wait is over, IsAvailable whether the player has come far enough.
 * CollectStoreGiftCommandHandler asks the first and writes LastCollect, from which the next wait
 * is counted; StoreItemModel asks the second before it offers the item.
 */
namespace Grellix.Domain;

/// <summary>A free gift of the shop that comes again and again.</summary>
public sealed class StoreGiftModel : Model<StoreGiftDef, StoreGiftData>
{
    readonly CurrenciesModel currencies;
    readonly AppSharedFormulaContext formulas;
    readonly Computed<double> remainingSeconds;
    readonly Computed<bool> isReady, isAvailable;

    public StoreGiftModel(Lifetime lifetime, StoreGiftDef def, StoreGiftData data, CurrenciesModel currencies, ITimeService time, AppSharedFormulaContext formulas)
        : base(lifetime, def, data)
    {
        this.currencies = currencies;
        this.formulas = formulas;
        remainingSeconds = new Computed<double>(lifetime, () => time.SecondsLeft(Data.LastCollect.Value, Def.delaySeconds));
        // The exact comparison relies on the seconds left stopping at 0 and not running below it.
        isReady = new Computed<bool>(lifetime, () => RemainingSeconds == 0);
        // All three must hold, and the limits are inclusive: a minGps of 50 is met by a Gps of 50.
        // Without a condition expression that part counts as met.
        isAvailable = new Computed<bool>(lifetime, () =>
            CurrencyModel.Gps >= Def.minGps && CurrencyModel.TotalCollected >= Def.minCurrency && (Def.conditionExpression?.Calc(formulas) ?? true));
    }

    public string Key => Def.key;
    public string CurrencyKey => Def.currency;
    public CurrencyModel CurrencyModel => currencies.Get(CurrencyKey);
    /// <summary>
    /// Calculated at each read, so the gift is worth what the formula gives when it is taken, not
    /// when it became ready.
    /// </summary>
    public BigDouble Amount => Def.amount.Calc(formulas);
    public GameTime ReadyTime => Data.LastCollect.Value.AddSeconds(Def.delaySeconds);

    public bool IsReady => isReady.Value;

    public double RemainingSeconds => remainingSeconds.Value;

    /// <summary>1 just after he has taken it, 0 when the next one is there.</summary>
    public float TimeProgress => Def.delaySeconds > 0 ? (float)(RemainingSeconds / Def.delaySeconds) : 0;

    /// <summary>He is far enough to get it at all.</summary>
    public bool IsAvailable => isAvailable.Value;
}

/// <summary>All gifts of the shop.</summary>
public sealed class StoreGiftsModel(Lifetime lifetime, Func<StoreGiftDef, StoreGiftData, StoreGiftModel> factory, LookupCollection<StoreGiftDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<StoreGiftDef, StoreGiftData, StoreGiftModel>(lifetime, factory, defs, gameData.Gifts.Lookup)
{
    public new List<StoreGiftModel> Values => base.Values;
}

public sealed class StoreGiftsModule : KeyedModelModule<StoreGiftDef, StoreGiftData, StoreGiftModel, StoreGiftsModel>;
