/*
 * Builds the menu that offers a film or a key, and the page on which the reward is collected. The
 * frame of the menu and the window inside it report through the same OnResult, so each way out
 * ends in one AdOfferWindowResult; paying and granting are left to the flow that waits for it. The
 * reward state makes the drop it shows in InitState, and its Collect closes the page, opens the
 * queued drop by its guid and starts the flight of the currency. The views bind events and
 * variables to the state interfaces and hold the panels.
 */
namespace Grellix.Game;

/// <summary>Asks whether the player wants to watch a short film, pay a Key instead, or neither.</summary>
public sealed record AdOfferMenuWidget(AdOfferData AdOfferData) : Widget
{
    public Action<AdOfferWindowResult>? OnResult { get; set; }
}

public sealed class AdOfferMenuState : BuildState<AdOfferMenuWidget>
{
    /// <summary>
    /// The window gets the callback as it is at build time, while the frame looks it up when it is
    /// closed. Closing the frame counts as the answer Close.
    /// </summary>
    protected override Widget Build(BuildContext context) => new PopupWidget("AD_OFFER_HEADER")
    {
        Content = new AdOfferWindowWidget(Widget.AdOfferData) { OnResult = Widget.OnResult },
        OnClose = () => Widget.OnResult?.Invoke(AdOfferWindowResult.Close),
    };
}

/// <summary>What the page around it shows.</summary>
public sealed record AdOfferWindowWidget(AdOfferData AdOfferData) : Widget
{
    public Action<AdOfferWindowResult>? OnResult { get; set; }
}

public interface IAdOfferWindowState : IViewState
{
    void Watch();

    void Skip();

    void Close();

    string CurrencyKey { get; }

    string SkipCurrencyKey { get; }

    BigDouble SkipAmount { get; }

    BigDouble Amount { get; }

    bool CanSkip { get; }

    /// <summary>How many Keys he has.</summary>
    WidgetState KeyCurrenciesState { get; }

    WidgetState ButtonsState { get; }

    bool HasSkipCurrency { get; }
}

public sealed class AdOfferWindowState : ViewState<AdOfferWindowWidget>, IAdOfferWindowState
{
    /// <summary>
    /// SKIP_AMOUNT is only what the button shows and must equal SKIP_PRICE in
    /// OpenAdOfferFlowRunner, which takes the keys.
    /// </summary>
    const int SKIP_AMOUNT = 1, MostTopUps = 3;

    [Inject] readonly CurrenciesModel currencies = null!;

    readonly ChildHolder keyCurrencies, buttons;

    /// <summary>
    /// Both children are passed as functions, so that the currencies and Widget are read when a
    /// child is built, not as arguments here.
    /// </summary>
    public AdOfferWindowState()
    {
        // Shows each currency of the category TreasureKey, not just the one this offer can be
        // skipped with.
        keyCurrencies = Child(() => new RowWidget
        {
            CrossAlignment = Alignment.Center,
            Children = [.. currencies.AllValues.Where(static currency => currency.Category == CurrencyCategory.TreasureKey).Select(static currency => new CurrencyWidget(currency.Key, null))],
        });
        buttons = Child(() => new RowWidget { CrossAlignment = Alignment.Center, Gap = 24, Children = [BuildSkipButton(), BuildWatchButton()] });
    }

    public override string View => UiConstants.Views.AdOffer.AdOfferWindowView;

    public string CurrencyKey => Widget.AdOfferData.CurrencyKey ?? "";

    public string SkipCurrencyKey => Widget.AdOfferData.SkipCurrencyKey ?? "";

    public BigDouble SkipAmount => SKIP_AMOUNT;

    public BigDouble Amount => Widget.AdOfferData.Amount;

    /// <summary>
    /// False if the offer names no currency to skip with; BuildSkipButton then leaves an
    /// EmptyWidget in the row, and the film is the only thing to choose.
    /// </summary>
    public bool HasSkipCurrency => SkipCurrencyKey.Length > 0;

    /// <summary>
    /// A key that the currencies don't know gives false through TryGet, so an offer without a skip
    /// currency needs no check of its own.
    /// </summary>
    public bool CanSkip => currencies.TryGet(SkipCurrencyKey, out var keys) && keys.Amount > BigDouble.Zero;

    public WidgetState KeyCurrenciesState => keyCurrencies.State;

    public WidgetState ButtonsState => buttons.State;

    public void Watch() => Widget.OnResult?.Invoke(AdOfferWindowResult.Watch);

    /// <summary>
    /// Reached from the cost button and from the view's "skip" event, so the check stands here for
    /// both. Without keys a press does nothing and the window stays open.
    /// </summary>
    public void Skip()
    {
        if (CanSkip) Widget.OnResult?.Invoke(AdOfferWindowResult.Skip);
    }

    public void Close() => Widget.OnResult?.Invoke(AdOfferWindowResult.Close);

    /// <summary>
    /// The price is a dictionary with one entry, for example one key of SkipCurrencyKey. OnBuy only
    /// reports the answer Skip; the key is taken in PayWithKey, together with the grant.
    /// </summary>
    Widget BuildSkipButton() => !HasSkipCurrency ? new EmptyWidget() : new CostButtonWidget(new Dictionary<string, BigDouble> { [SkipCurrencyKey] = SkipAmount }, Widget.AdOfferData.OfferKey ?? "")
    {
        ViewReference = UiConstants.Views.AdOffer.AdOfferCostButtonView,
        Interactable = true,
        IsOnOwnPage = true,
        TopUpPurchasesCount = MostTopUps,
        OnBuy = Skip,
    };

    PopupButtonWidget BuildWatchButton() => new("watch_ad") { ViewReference = UiConstants.Views.AdOffer.RewardWatchButtonView, OnClick = Watch };
}

public sealed class AdOfferWindowView : AutoView<IAdOfferWindowState>
{
    public ViewPanel keyCurrenciesPanel = new();
    public ViewPanel buttonsPanel = new();

    protected override AutoViewVariableBinding[] Variables => [this.Variable("offer", () => State.Amount)];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("watch", () => State.Watch()),
        this.Event("skip", () => State.Skip()),
        this.Event("close", () => State.Close()),
    ];
}

/// <summary>The reward of a short film. It is collected here, and below lies what the store sells of the same.</summary>
public sealed record AdOfferRewardWidget(IAdOfferModel AdOfferModel) : Widget
{
    public Action? OnClose { get; set; }

    public IReadOnlyList<string> Purchases { get; set; } = [];

    /// <summary>The reward in the queue.</summary>
    public string DropGuid { get; set; } = "";
}

public interface IAdOfferRewardState : IViewState
{
    void Collect();

    WidgetState RewardState { get; }

    WidgetState StorePurchasesState { get; }
}

public sealed class AdOfferRewardState : ViewState<AdOfferRewardWidget>, IAdOfferRewardState
{
    const string CONTEXT_CATEGORY_KEY = "ad_offer_reward";

    [Inject] readonly World world = null!;
    [Inject] readonly CurrenciesModel currencies = null!;

    readonly ChildHolder reward, storePurchases;
    /// <summary>
    /// Drop.None until InitState has run. It is what the page shows and lets fly, while the queue
    /// is opened by DropGuid.
    /// </summary>
    Drop rewardDrop = Drop.None;
    bool isCollected;

    public AdOfferRewardState()
    {
        reward = Child(() => new DropWidget(rewardDrop));
        storePurchases = Child(() => new PurchasesListWidget(Widget.Purchases, CONTEXT_CATEGORY_KEY) { WaitForCollect = true });
    }

    public override string View => UiConstants.Views.AdOffer.AdOfferRewardView;

    public WidgetState RewardState => reward.State;

    public WidgetState StorePurchasesState => storePurchases.State;

    /// <summary>
    /// Works once: the flag is set before anything else, so a second press, or a call that comes
    /// back through OnClose, ends at the first line. Without it the same guid would be opened twice
    /// and the currency would fly twice.
    /// </summary>
    public void Collect()
    {
        if (isCollected) return;
        isCollected = true;
        Widget.OnClose?.Invoke();
        // Opens the entry of the queue by its guid; rewardDrop is a separate object made from the
        // offer and serves the flight only.
        world.Execute(new OpenDropCommand(Widget.DropGuid));
        FlightHome.Start(world, currencies, [rewardDrop]);
    }

    protected override void InitState()
    {
        var offer = Widget.AdOfferModel.GetOffer();
        // Made once from the offer as it stands when the page begins. OpenAdOfferFlowRunner keeps
        // IsWaitingReward set until this page is done, so amount and queued drop belong to the
        // same offer.
        rewardDrop = Drop.BigDouble("currency", offer.CurrencyKey!, offer.Amount);
    }
}

public sealed class AdOfferRewardView : AutoView<IAdOfferRewardState>
{
    public ViewPanel rewardPanel = new();
    public ViewPanel storePurchasesPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("collect", () => State.Collect())];
}
