namespace Grellix.Game;

/// <summary>Takes a rewarded video in place of the price of an upgrade.</summary>
/// <param name="Costs">What the video saves.</param>
/// <param name="UpgradeName">Its key.</param>
/// <param name="Drops">Rewards that come with the level.</param>
public sealed record RVOfferUpgradesButtonWidget(IReadOnlyDictionary<string, BigDouble> Costs, string UpgradeName, List<DropDef> Drops) : Widget
{
    public string ViewReference { get; set; } = UiConstants.Views.RVButtonView;

    /// <summary>The currency whose price is shown. Without one, the first.</summary>
    public string? PrimaryCurrency { get; set; }

    public bool Interactable { get; set; }

    public Action? OnBuy { get; set; }
}

public interface IRVButtonState : IPriceButtonState
{
    void ShowRewardedAd();
}

public sealed class RVButtonState : ViewState<RVOfferUpgradesButtonWidget>, IRVButtonState
{
    /// <summary>It stands where the button was that buys: so long a quick finger still means that one.</summary>
    const double SecondsToNotice = 1;

    [Inject] readonly World world = null!;
    [Inject] readonly CurrenciesModel currenciesModel = null!;

    readonly ChildHolder extraPricesState;
    readonly double shownSince = Clock.UnscaledTime;

    public RVButtonState() => extraPricesState = Child(() => CostPrices.Build(CostPrices.OthersThan(Widget.Costs, Widget.PrimaryCurrency), inColumn: false));

    public override string View => Widget.ViewReference;

    public string PriceCurrencyKey => PrimaryPrice.Key;

    public BigDouble PriceAmount => PrimaryPrice.Value;

    public BigDouble CurrentAmount => currenciesModel.Get(PriceCurrencyKey).Amount;

    public bool Interactable => Widget.Interactable;

    public string ColorKey => currenciesModel.Get(PriceCurrencyKey).IsEnough(PriceAmount) ? UiConstants.ColorKeys.Default : UiConstants.ColorKeys.Blocked;

    public WidgetState ExtraPrices => extraPricesState.State;

    KeyValuePair<string, BigDouble> PrimaryPrice => CostPrices.PrimaryOf(Widget.Costs, Widget.PrimaryCurrency);

    public void ShowRewardedAd()
    {
        if (Clock.UnscaledTime < shownSince + SecondsToNotice) return;
        var offer = Widget;
        world.InitiateFlowOfTap(new ShowRewardedAdWithCallbackFlow(new RvAnalyticData(offer.UpgradeName, "upgrade", "", true), isWatched =>
        {
            if (isWatched) Reward(offer).Forget();
        })).Forget();
    }

    /// <summary>It is earned: whatever else runs, and though a menu holds the world still.</summary>
    async Task Reward(RVOfferUpgradesButtonWidget offer)
    {
        offer.OnBuy?.Invoke();
        world.Execute(new RVOfferUpgradesCommand(ByPass: false));
        await world.InitiateFlow(new GeneralDropFlow($"rv-upgrade-drop-{offer.UpgradeName}", "rv_upgrade", offer.Drops, true, ScreenType.General, null), checkSingle: false);
    }
}

public sealed class RVOfferUpgradesButtonView : AutoView<IRVButtonState>
{
    public ViewPanel extraPricesPanel = new();

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("currency_key", () => State.PriceCurrencyKey),
        this.Variable("price", () => Amounts.RoundUp(State.PriceAmount)),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("rv_clicked", () => State.ShowRewardedAd())];
}
