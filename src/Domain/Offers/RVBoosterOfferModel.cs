namespace Grellix.Domain;

/// <param name="OfferKey">Its row. Nothing while none is there.</param>
/// <param name="BoosterKey">What a short film gives.</param>
/// <param name="BoosterName">The key of its name.</param>
public readonly record struct AdBoosterOfferData(string? OfferKey, string? BoosterKey, string? BoosterName);

/// <summary>The offered booster, as its button sees it.</summary>
public interface IAdBoosterOfferModel
{
    /// <summary>Seconds that are left of it.</summary>
    float ShowTime { get; }

    /// <summary>Seconds that it is there in all.</summary>
    float ActiveTime { get; }

    bool IsAvailable { get; }

    bool IsActive { get; }

    AdBoosterOfferData GetOffer();
}

/// <summary>A booster for a short film, in the other offer's rest. Its times can be changed remotely.</summary>
public sealed class RVBoosterOfferModel(Lifetime lifetime, TimedLimitedBoostersModel boosters, IAnalytics analytics) : Model(lifetime), IAdBoosterOfferModel
{
    readonly Atom<AdBoosterOfferData> offer = new(lifetime, default);
    readonly Atom<float> showTime = new(lifetime, 0), activeTime = new(lifetime, 0);
    FirebaseVariable<float>? secondsShown, secondsAfter;

    public string? OfferKey => offer.Value.OfferKey;
    public string? BoosterKey => offer.Value.BoosterKey;
    public string? BoosterName => offer.Value.BoosterName;

    public float ShowTime { get => showTime.Value; set => showTime.Value = value; }

    /// <summary>Seconds until the next one.</summary>
    public float HideTime { get; set; }

    public float ActiveTime => activeTime.Value;

    /// <summary>The pause behind this one.</summary>
    public float DelayAfter { get; private set; }

    public bool IsActive => OfferKey is not null;

    public bool IsAvailable => IsActive;

    public AdBoosterOfferData GetOffer() => offer.Value;

    public void SetOffer(RVBoosterOfferDef drawn)
    {
        ShowTime = activeTime.Value = secondsShown ??= new("rv_booster_offer_active_time_sec", 10);
        HideTime = DelayAfter = secondsAfter ??= new("rv_booster_offer_delay_after_sec", 20);
        offer.Value = new AdBoosterOfferData(drawn.key, drawn.booster, drawn.boosterName);
        if (boosters.TryGet(drawn.booster, out var booster)) analytics.Send(new AdChestAppearAnalyticsEvent(booster.Effect, AnalyticsNumbers.Text(booster.Duration)));
    }

    /// <summary>Ends it. Its pause begins.</summary>
    public void Hide()
    {
        offer.Value = default;
        HideTime = DelayAfter;
    }
}

public sealed class AdOffersModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
        module.Provides<RVOfferModel>();
        module.Provides<RVBoosterOfferModel>();
    }

    public override async Task Install(Resolver resolver)
    {
        await resolver.Register<RVOfferModel>().ToAsync<RVOfferModel>();
        await resolver.Register<RVBoosterOfferModel>().ToAsync<RVBoosterOfferModel>();
    }
}
