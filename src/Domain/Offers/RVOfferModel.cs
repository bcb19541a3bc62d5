namespace Grellix.Domain;

/// <summary>What is offered for a short film.</summary>
/// <param name="Type">Whether it gives an amount or a booster.</param>
/// <param name="CurrencyKey">What it gives.</param>
/// <param name="Amount">So much of it.</param>
/// <param name="SkipCurrencyKey">The Keys that can pay in place of the film.</param>
/// <param name="OfferKey">Its row. Nothing while none is there.</param>
/// <param name="BoosterKey">What it gives in place of a currency.</param>
public readonly record struct AdOfferData(RVOfferType Type, string? CurrencyKey, BigDouble Amount, string? SkipCurrencyKey, string? OfferKey, string? BoosterKey);

/// <summary>The offer at the edge of the screen, as pages and buttons see it.</summary>
public interface IAdOfferModel
{
    /// <summary>Seconds that are left of it.</summary>
    float ShowTime { get; }

    /// <summary>Seconds that it is there in all.</summary>
    float ActiveTime { get; }

    bool IsAvailable { get; }

    /// <summary>The player is at it: nothing ends or replaces it meanwhile.</summary>
    bool IsWaitingReward { get; set; }

    bool IsActive { get; }

    AdOfferData GetOffer();
}

/// <summary>An offer for a short film that comes now and then. Each start begins with a pause.</summary>
public sealed class RVOfferModel(
    Lifetime lifetime, AppSharedFormulaContext formulas, UdPlaytimeRepo playtime, LocationsModel locations, CurrenciesModel currencies, TimedLimitedBoostersModel boosters, IAnalytics analytics)
    : Model(lifetime), IAdOfferModel
{
    readonly Atom<AdOfferData> offer = new(lifetime, default);
    readonly Atom<float> showTime = new(lifetime, 0), activeTime = new(lifetime, 0);
    readonly Atom<bool> isWaitingReward = new(lifetime, false);

    public string? OfferKey => offer.Value.OfferKey;
    public string? CurrencyKey => offer.Value.CurrencyKey;
    public string? SkipCurrencyKey => offer.Value.SkipCurrencyKey;
    public BigDouble OfferAmount => offer.Value.Amount;
    public RVOfferType Type => offer.Value.Type;
    public string? BoosterKey => offer.Value.BoosterKey;

    public float ShowTime { get => showTime.Value; set => showTime.Value = value; }

    /// <summary>Seconds until the next one.</summary>
    public float HideTime { get; set; }

    public float ActiveTime => activeTime.Value;

    /// <summary>The pause behind this one.</summary>
    public float DelayAfter { get; private set; }

    public bool IsWaitingReward { get => isWaitingReward.Value; set => isWaitingReward.Value = value; }

    public bool IsActive => OfferKey is not null;

    public bool IsAvailable => IsActive && !IsWaitingReward;

    public AdOfferData GetOffer() => offer.Value;

    public override void Initialize()
    {
        base.Initialize();
        formulas.RegisterVariable("time", () => playtime.Seconds.Value);
        formulas.RegisterVariable("lvl", () => locations.Main.Level);
        formulas.RegisterVariable("newLvl", () => locations.Main.NewLevel);
        formulas.RegisterVariable("gps_needed", () => currencies.TryGet(CurrencyKey ?? CurrencyKeys.Money, out var currency) ? currency.Gps : BigDouble.Zero);
    }

    public void SetOffer(RVOfferPoolDef pool, RVOfferDef drawn)
    {
        var (seconds, pause, amount) = (pool.activeTime.Calc(formulas).ToFloatUnsafe(), pool.delayAfter.Calc(formulas).ToFloatUnsafe(), drawn.amount?.Calc(formulas) ?? BigDouble.Zero);
        ShowTime = activeTime.Value = seconds;
        HideTime = DelayAfter = pause;
        var skipCurrency = currencies.TryGet(drawn.currency, out var currency) ? currency.SkipRewardCurrency : null;
        offer.Value = new AdOfferData(drawn.type, drawn.currency, amount, skipCurrency, drawn.key, drawn.booster);
        analytics.Send(drawn.type == RVOfferType.Booster
            ? new AdChestAppearAnalyticsEvent(drawn.booster, AnalyticsNumbers.Text(boosters.TryGet(drawn.booster, out var booster) ? booster.Duration : 0))
            : new AdChestAppearAnalyticsEvent(drawn.currency, AnalyticsNumbers.Text(AnalyticsNumbers.ToLong(amount))));
    }

    /// <summary>For developers: the offer that is there ends at once, and the next one comes.</summary>
    public void Hurry(float seconds, float pause) => (activeTime.Value, DelayAfter, ShowTime, HideTime) = (seconds, pause, 0, 0);

    /// <summary>Ends it. Its pause begins.</summary>
    public void Hide()
    {
        offer.Value = default;
        HideTime = DelayAfter;
    }
}
