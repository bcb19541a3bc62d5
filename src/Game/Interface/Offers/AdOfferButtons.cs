/*
 * Drives two bubbles that offer a reward for a film, and the short booster texts they share.
 * AdOfferState only opens a further flow, for currency or for a booster, whereas
 * AdBoosterOfferState starts the film itself and gives the booster when it was watched. Both read
 * the current offer from their model at each access and look up its booster through a Computed
 * bound to the state's Lifetime. In both views a tap plays the pop and then calls Open, which
 * checks for itself whether the offer still stands.
 */
namespace Grellix.Game;

/// <summary>A bubble at the left with what a short film gives now.</summary>
public sealed record AdOfferWidget : Widget;

public interface IAdOfferState : IViewState
{
    RVOfferType Type { get; }

    string CurrencyKey { get; }

    BigDouble Amount { get; }

    string BoosterIcon { get; }

    int BoosterDuration { get; }

    string BoosterStrength { get; }

    /// <summary>How much of its time is left.</summary>
    float TimeRatio { get; }

    float ShowTime { get; }

    bool IsAvailable { get; }

    void Open();
}

public sealed class AdOfferState : ViewState<AdOfferWidget>, IAdOfferState
{
    readonly IAdOfferModel model;
    readonly IAdvertising advertising;
    readonly World world;
    readonly Computed<TimedLimitedBoosterModel?> booster;

    public AdOfferState(RVOfferModel offer, IAdvertising advertising, World world, TimedLimitedBoostersModel boosters)
    {
        (model, this.advertising, this.world) = (offer, advertising, world);
        // An offer without a known booster gives null here. The icon and strength then read as
        // empty and the duration as 0.
        booster = new Computed<TimedLimitedBoosterModel?>(Lifetime, () => boosters.TryGet(model.GetOffer().BoosterKey, out var found) ? found : null);
    }

    public override string View => UiConstants.Views.AdOffer.AdOfferView;

    public RVOfferType Type => model.GetOffer().Type;

    /// <summary>
    /// An offer that names no currency is shown as Money.
    /// </summary>
    public string CurrencyKey => model.GetOffer().CurrencyKey ?? CurrencyKeys.Money;

    public BigDouble Amount => model.GetOffer().Amount;

    public string BoosterIcon => booster.Value?.Icon ?? "";

    public int BoosterDuration => booster.Value?.Duration ?? 0;

    public string BoosterStrength => BoosterTexts.StrengthOf(booster.Value);

    /// <summary>
    /// With 15 left of 60 the ratio is 0.25. An ActiveTime of 0 gives 0 instead of a division by
    /// zero.
    /// </summary>
    public float TimeRatio => model.ActiveTime > 0 ? model.ShowTime / model.ActiveTime : 0;

    /// <summary>
    /// Rounded to hundredths, so 12.346 is shown as 12.35.
    /// </summary>
    public float ShowTime => MathF.Round(model.ShowTime, 2);

    /// <summary>
    /// Three things must hold together: a film is ready, and the offer is both active and
    /// available.
    /// </summary>
    public bool IsAvailable => advertising.IsRewardedAvailable && model is { IsActive: true, IsAvailable: true };

    public void Open()
    {
        // Asked again at the tap, because the film or the offer may have gone since the bubble was
        // drawn.
        if (!IsAvailable) return;
        if (Type == RVOfferType.Currency) world.InitiateFlowOfTap(new OpenAdOfferFlow(model)).Forget();
        else if (booster.Value is { } offered) world.InitiateFlowOfTap(new BoosterPopupFlow(offered)).Forget();
    }
}

public sealed class AdOfferView : AutoView<IAdOfferState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("is_booster", () => State.Type == RVOfferType.Booster),
        this.Variable("offer", () => State.Amount),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("open", Pop)];

    void Pop()
    {
        // The animation is triggered before Open decides, so it plays even when Open then does
        // nothing.
        Element.SetTrigger("pop");
        State.Open();
    }
}

/// <summary>A bubble with a booster. A tap starts its short film at once.</summary>
public sealed record AdBoosterOfferWidget : Widget;

public interface IAdBoosterOfferState : IViewState
{
    string BoosterIcon { get; }

    int BoosterDuration { get; }

    string BoosterStrength { get; }

    string BoosterName { get; }

    float TimeRatio { get; }

    float ShowTime { get; }

    bool IsAvailable { get; }

    void Open();
}

public sealed class AdBoosterOfferState : ViewState<AdBoosterOfferWidget>, IAdBoosterOfferState
{
    readonly IAdBoosterOfferModel model;
    readonly IAdvertising advertising;
    readonly IAnalytics analytics;
    readonly World world;
    readonly Computed<TimedLimitedBoosterModel?> booster;
    /// <summary>
    /// True from an accepted tap until the film's flow has ended, and read only by Watch.
    /// </summary>
    bool isBusy;

    public AdBoosterOfferState(RVBoosterOfferModel offer, IAdvertising advertising, IAnalytics analytics, World world, TimedLimitedBoostersModel boosters)
    {
        (model, this.advertising, this.analytics, this.world) = (offer, advertising, analytics, world);
        booster = new Computed<TimedLimitedBoosterModel?>(Lifetime, () => boosters.TryGet(model.GetOffer().BoosterKey, out var found) ? found : null);
    }

    public override string View => UiConstants.Views.AdOffer.AdBoosterOfferView;

    public string BoosterIcon => booster.Value?.Icon ?? "";

    public int BoosterDuration => booster.Value?.Duration ?? 0;

    public string BoosterStrength => BoosterTexts.StrengthOf(booster.Value);

    public string BoosterName => model.GetOffer().BoosterName ?? "";

    public float TimeRatio => model.ActiveTime > 0 ? model.ShowTime / model.ActiveTime : 0;

    public float ShowTime => MathF.Round(model.ShowTime, 2);

    public bool IsAvailable => advertising.IsRewardedAvailable && model is { IsActive: true, IsAvailable: true };

    /// <summary>
    /// Watch runs up to its first await within this call, so isBusy is already set when a next tap
    /// arrives.
    /// </summary>
    public void Open() => Watch().Forget();

    /// <summary>A second press while the film begins shows no second one.</summary>
    async Task Watch()
    {
        // The booster is held in offered from here on. If the model moves to another offer during
        // the film, the player still gets the one he tapped.
        if (isBusy || !IsAvailable || booster.Value is not { } offered) return;
        isBusy = true;
        try
        {
            await world.InitiateFlowOfTap(new ShowBoosterAdFlow(offered.Effect, isWatched =>
            {
                // A film that was not watched to the end gives nothing and leaves the offer in
                // place, so it can be tapped again.
                if (isWatched) Take(offered);
            }));
        }
        finally
        {
            // Stands in finally so that a flow that throws does not leave the bubble deaf to later
            // taps.
            isBusy = false;
        }
    }

    /// <summary>
    /// Called only for a watched film. Granting the booster and hiding the offer go into one batch,
    /// so they are executed together, and the news line follows after that.
    /// </summary>
    void Take(TimedLimitedBoosterModel offered)
    {
        analytics.Send(new ShowRewardedAnalyticsEvent(offered.Effect, AnalyticsNumbers.Text(offered.Duration)));
        var batch = new BatchCommand();
        batch.Add(new TakeBoosterCommand(offered, IsPaid: false));
        batch.Add(new HideRVBoosterOfferCommand());
        world.Execute(batch);
        BoosterTexts.Announce(world, offered);
        analytics.Send(new BoosterAnalyticsEvent("booster_activated", -1, advertising.IsRewardedAvailable, offered.Effect, BoosterAnalyticsEvent.BoosterAnalyticsActivationType.RV));
    }
}

public sealed class AdBoosterOfferView : AutoView<IAdBoosterOfferState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open", Pop)];

    void Pop()
    {
        Element.SetTrigger("pop");
        State.Open();
    }
}

/// <summary>
/// StrengthOf takes the first case that fits: any CargoCapacity other than 0 gives "∞", then comes
/// CatchingRadius, then CatchingSpeed. A booster with radius 25 and speed 10 therefore reads
/// "+25%". With none of the three, or no booster, the text is empty.
/// </summary>
static class BoosterTexts
{
    /// <summary>It works from now on. Beside a sign there is no room for its clock, so a line of news says so.</summary>
    public static void Announce(World world, TimedLimitedBoosterModel booster) => world.PublishNextFrame(new UINotificationMessageEventData(
        UiConstants.Messages.BOOSTER, LocalizationService.Localize(booster.Key), LocalizationService.Localize($"BOOSTER_ABOUT_{booster.Key}")));

    /// <summary>What a booster or a moon does, in the two words that stand at its clock.</summary>
    public static string UseOf(string key) => LocalizationService.Localize($"REWARD_USE_{key}");

    /// <summary>
    /// Takes only the key, unlike Announce, and names the ended booster by its use text: key "X" is
    /// looked up as "REWARD_USE_X".
    /// </summary>
    public static void AnnounceEnd(World world, string key) => world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.BOOSTER_OVER, UseOf(key)));

    /// <summary>What the booster adds, as short as a button needs it.</summary>
    public static string StrengthOf(TimedLimitedBoosterModel? booster) => booster switch
    {
        null => "",
        { CargoCapacity: not 0 } => "∞",
        { CatchingRadius: not 0 and var percent } => $"+{percent}%",
        { CatchingSpeed: not 0 and var percent } => $"+{percent}%",
        _ => "",
    };
}
