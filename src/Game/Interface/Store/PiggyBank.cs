/*
 * Shows the jars on the main menu, sells what is in them and explains them. The widgets carry a
 * jar's key, and the states look its model up in PiggyBanksModel on each read, so the views bind
 * to live numbers. A tap on a button starts the flow for the jar's popup; there Buy runs
 * BuyContents, which hands the purchase flow the contents together with the command that collects
 * them. The popup closes itself only after a purchase that succeeded.
 */
namespace Grellix.Game;

/// <summary>The jars that fill now.</summary>
public sealed record MainMenuPiggyBankButtonWidget : Widget;

public sealed class MainMenuPiggyBankButtonState(PiggyBanksModel banks, LocationsModel locations) : BuildState<MainMenuPiggyBankButtonWidget>
{
    public int AvailableEvents => banks.GetActivesPiggyBankModel().Count;

    /// <summary>
    /// The first condition asks for an active jar, a known button and the main location; the second
    /// only whether the button is known.
    /// </summary>
    protected override void InitState() => Context.Register(nameof(HudButton.Jar), () => AvailableEvents > 0 && IsKnown && locations.Current.IsMain, () => IsKnown, static () => new($"NEW_BUTTON_{HudButton.Jar}"));

    /// <summary>Its page may open before its button's turn.</summary>
    bool IsKnown => Context.HasCome(HudButton.Jar) || banks.GetActivesPiggyBankModel().Exists(static bank => bank.IsExplained);

    /// <summary>
    /// Stricter than IsKnown: a jar that is merely explained doesn't bring the buttons, HasCome
    /// must be true. Each button is keyed by its jar, not by its place in the column.
    /// </summary>
    protected override Widget Build(BuildContext context) => AvailableEvents == 0 || !locations.Current.IsMain || !context.HasCome(nameof(HudButton.Jar)) ? new EmptyWidget() : new ColumnWidget
    {
        Children = [.. banks.GetActivesPiggyBankModel().Select(static bank => new PiggyBankButtonWidget(bank.Key) { Key = bank.Key })],
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
    };
}

/// <summary>Leads to a jar, and shows how full it is.</summary>
public sealed record PiggyBankButtonWidget(string EventKey) : Widget;

public interface IPiggyBankButtonState : IViewState
{
    string EventKey { get; }

    string CurrencyKey { get; }

    int SecondsBeforeEnd { get; }

    bool IsActive { get; }

    BigDouble CurrentCapacity { get; }

    BigDouble TotalCapacity { get; }

    void Open();

    BigDouble Milestone { get; }

    float Progress { get; }
}

public sealed class PiggyBankButtonState(PiggyBanksModel banks, World world) : ViewState<PiggyBankButtonWidget>, IPiggyBankButtonState
{
    public override string View => PiggyBankModel.CustomButtonUi ?? UiConstants.Views.PiggyBank.Button;

    public string EventKey => Widget.EventKey;

    public string CurrencyKey => PiggyBankModel.CurrencyOutputKey;

    public int SecondsBeforeEnd => PiggyBankModel.SecondsBeforeEnd;

    public bool IsActive => PiggyBankModel.IsActive;

    /// <summary>
    /// Despite its name this is what the jar holds now; TotalCapacity is the limit.
    /// </summary>
    public BigDouble CurrentCapacity => PiggyBankModel.WholeCapacity;

    public BigDouble TotalCapacity => PiggyBankModel.Capacity;

    public BigDouble Milestone => PiggyBankModel.Milestone;

    /// <summary>
    /// A share, not per cent: 150 in a jar for 600 gives 0.25. It isn't clamped here.
    /// </summary>
    public float Progress => CurrentCapacity.ToFloatUnsafe() / PiggyBankModel.Capacity;

    PiggyBankModel PiggyBankModel => banks.Get(EventKey);

    public void Open()
    {
        // Asked again at the tap, because the jar may have ended while its button was still shown.
        if (IsActive) world.InitiateFlowOfTap(new OpenPiggyBankPopupFlow(EventKey)).Forget();
    }
}

public sealed class PiggyBankButtonView : AutoView<IPiggyBankButtonState>
{
    /// <summary>
    /// Below zero means not rendered yet, so a jar that is already half or wholly full doesn't hop
    /// when its button first appears.
    /// </summary>
    BigDouble seen = -1;

    /// <summary>
    /// With a milestone of 300 and a limit of 600, 200 is empty and not full, 320 is half and not
    /// full, and 600 is half and full at once. A view must expect two of them together.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("is_empty", () => State.CurrentCapacity < State.Milestone),
        this.Variable("is_half", () => State.CurrentCapacity >= State.Milestone),
        this.Variable("is_full", () => State.CurrentCapacity == State.TotalCapacity),
        this.Variable("is_not_full", () => State.CurrentCapacity < State.TotalCapacity),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];

    protected override void Update() => Element.HopIfNew(nameof(HudButton.Jar));

    /// <summary>It hops once when its contents can be bought, and once when it is full.</summary>
    protected override void Render()
    {
        base.Render();
        // The old amount is taken out before it is overwritten, so each crossing is noticed in one
        // render only.
        var (before, now) = (seen, State.CurrentCapacity);
        seen = now;
        // With a milestone of 300 and a limit of 600: 250 to 320 hops, 320 to 400 doesn't, 590 to
        // 600 hops. A leap from 250 to 600 sets the trigger once. After the jar is emptied both
        // steps can hop again.
        if (before >= BigDouble.Zero && (before < State.Milestone && now >= State.Milestone || before < State.TotalCapacity && now == State.TotalCapacity)) Element.SetTrigger("hop");
    }
}

/// <summary>A jar with what is in it, and the price for that.</summary>
public sealed record PiggyBankPopupWidget(string EventKey) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IPiggyBankPopupState : IViewState
{
    string EventKey { get; }

    string CurrencyKey { get; }

    BigDouble CurrencyAmount { get; }

    /// <summary>What share of all that comes in goes into the jar as well.</summary>
    float Bonus { get; }

    BigDouble TotalCapacity { get; }

    BigDouble CurrentCapacity { get; }

    int SecondsBeforeEnd { get; }

    BigDouble Milestone { get; }

    bool IsAnyAchievementReached { get; }

    float Progress { get; }

    string LocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool IsTooDear { get; }

    /// <summary>Whoever waits until it is full gets something on top.</summary>
    bool HasExtraDropCap { get; }

    BigDouble ExtraDropCapAmount { get; }

    string ExtraDropCapCurrency { get; }

    void Close();

    void Buy();

    void OpenInfo();

    /// <summary>The shop sells something already.</summary>
    bool HasStore { get; }

    void OpenStore();
}

public sealed class PiggyBankPopupState : ViewState<PiggyBankPopupWidget>, IPiggyBankPopupState
{
    const string Location = "piggy_bank";

    [Inject] readonly CurrenciesModel currenciesModel = null!;
    [Inject] readonly PiggyBanksModel piggyBanksModel = null!;
    [Inject] readonly IStore store = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly IAnalytics analytics = null!;
    [Inject] readonly StoreItemsModel items = null!;

    /// <summary>
    /// True while a purchase runs, so a second tap on buy does nothing.
    /// </summary>
    bool isBuying;

    public override string View => PiggyBank.PopupUi ?? UiConstants.Views.PiggyBank.Popup;

    public string EventKey => Widget.EventKey;

    /// <summary>
    /// What goes into the jar. The button, the info popup and the purchase use the output key
    /// instead, and the two may differ.
    /// </summary>
    public string CurrencyKey => PiggyBank.CurrencyInputKey;

    public BigDouble CurrencyAmount => currenciesModel.Get(CurrencyKey).Amount;

    public float Bonus => PiggyBank.CurrencyExchangeRate;

    public BigDouble TotalCapacity => PiggyBank.Capacity;

    public BigDouble CurrentCapacity => PiggyBank.WholeCapacity;

    public int SecondsBeforeEnd => PiggyBank.SecondsBeforeEnd;

    public BigDouble Milestone => PiggyBank.Milestone;

    public bool IsAnyAchievementReached => PiggyBank.IsAnyAchievementReached;

    public float Progress => CurrentCapacity.ToFloatUnsafe() / PiggyBank.Capacity;

    public string LocalizedPrice => store.PriceText(PiggyBank.StoreItemKey);

    public bool IsTooDear => store.IsTooDear(PiggyBank.StoreItemKey);

    public bool HasExtraDropCap => ExtraDropIfCap is not null;

    public BigDouble ExtraDropCapAmount => ExtraDropIfCap is { } drop ? currenciesModel.CalculateAmount(drop) : BigDouble.Zero;

    /// <summary>
    /// Money only fills the gap when there is no currency to show; HasExtraDropCap tells the view
    /// whether the extra counts.
    /// </summary>
    public string ExtraDropCapCurrency => ExtraDropIfCap?.currency ?? CurrencyKeys.Money;

    public bool HasStore => items.AllValues.Exists(static item => item.IsAvailableInCategory);

    /// <summary>
    /// Null for no extra and also for an extra of another kind, as the popup can only show an
    /// amount of currency. BuyContents doesn't go through here and adds whatever kind the jar has.
    /// </summary>
    CurrencyDropDef? ExtraDropIfCap => PiggyBank.ExtraDropsIfCap as CurrencyDropDef;

    PiggyBankModel PiggyBank => piggyBanksModel.Get(EventKey);

    public void Close() => Widget.OnClose?.Invoke();

    /// <summary>
    /// Returns at once; the purchase goes on by itself, and isBuying keeps track of it.
    /// </summary>
    public void Buy() => BuyContents().Forget();

    public void OpenInfo() => world.InitiateFlow(new OpenPiggyBankInfoPopupFlow(EventKey), checkSingle: false).Forget();

    public void OpenStore() => world.InitiateFlowOfTap(new OpenIAPStoreFlow(new ShopAnalyticsData(Location, "main_shop", ""))).Forget();

    protected override void InitState()
    {
        // The back button does the same as the close button. Without a route there is nothing to
        // hook into.
        Context.Route?.OnBack(Lifetime, Close);
        Report(PiggyBank.AutoOpen ? "auto" : "click", CurrentCapacity);
    }

    /// <summary>He gets what he has seen. What falls in while he is asked stays in the jar.</summary>
    async Task BuyContents()
    {
        // This one amount goes into the contents, the collect command and the report. Read again
        // after the wait it could be larger: if he saw 320 and 10 fell in meanwhile, 320 is still
        // what he buys.
        var (bank, amount) = (PiggyBank, CurrentCapacity);
        if (isBuying || !bank.IsAnyAchievementReached) return;

        List<DropDef> contents = [new CurrencyDropDef { type = "currency", currency = bank.CurrencyOutputKey, amount = amount }];
        // Decided before he is asked, like the amount. A jar that fills up only during the
        // purchase brings no extra.
        if (bank is { IsFull: true, ExtraDropsIfCap: { } extra }) contents.Add(extra);
        // Not executed here but handed over as CommitWith, so that collecting from the jar belongs
        // to the purchase and doesn't happen ahead of it.
        var taken = new BatchCommand();
        taken.Add(new CollectPiggyBankCommand(bank, amount));

        // There is no await between the check above and this line, so two taps in a row can't both
        // get through.
        isBuying = true;
        var isBought = false;
        try
        {
            // The callback brings the result; until it reports success isBought stays false.
            await world.InitiateFlow(
                new PurchaseStoreItemByIapFlow(bank.StoreItemKey, Location, waitForCollect: true, success => isBought = success, contents, offerId: bank.Key) { CommitWith = taken }, checkSingle: false);
        }
        finally
        {
            // Also runs when the flow throws. Otherwise the buy button would stay dead for as long
            // as the popup is open.
            isBuying = false;
        }

        // After a refusal the popup stays open and he can try again, and no purchase is reported.
        if (!isBought) return;
        Report("purchase", amount);
        Close();
    }

    void Report(string source, BigDouble amount) => analytics.Send(new PiggyBankAnalyticsEvent(EventKey, source, amount, TotalCapacity));
}

public sealed class PiggyBankPopupView : AutoView<IPiggyBankPopupState>
{
    /// <summary>
    /// remaining_to_open counts to the next goal. With a milestone of 300 and a limit of 600, 200
    /// in the jar leaves 100 until it can be bought, and 320 leaves 280 until it is full.
    /// milestone_x_position is then 300 / 600 = 0.5, the milestone's place along the bar.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("milestone_amount", () => State.Milestone),
        this.Variable("remaining_to_open", () => (State.IsAnyAchievementReached ? State.TotalCapacity : State.Milestone) - State.CurrentCapacity),
        this.Variable("can_purchase", () => State.IsAnyAchievementReached),
        this.Variable("has_bonus_per_cap", () => State.HasExtraDropCap),
        this.Variable("bonus_per_currency_key", () => State.ExtraDropCapCurrency, "GoldenKey"),
        this.Variable("bonus_per_amount", () => State.ExtraDropCapAmount),
        this.Variable("is_empty", () => !State.IsAnyAchievementReached),
        this.Variable("is_half", () => State.IsAnyAchievementReached),
        this.Variable("is_full", () => State.Progress >= 1),
        this.Variable("milestone_x_position", () => (State.Milestone / State.TotalCapacity).ToFloatUnsafe(), 0.5f),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("close", () => State.Close()),
        this.Event("buy", () => State.Buy()),
        this.Event("info", () => State.OpenInfo()),
        this.Event("open_store", () => State.OpenStore()),
    ];
}

/// <summary>Explains a jar.</summary>
public sealed record PiggyBankInfoPopupWidget(string EventKey) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IPiggyBankInfoPopupState : IViewState
{
    string EventKey { get; }

    string CurrencyKey { get; }

    void Close();
}

/// <summary>
/// Reads its jar live like the other states, but names the currency that comes out, where the
/// selling popup names the one that goes in.
/// </summary>
public sealed class PiggyBankInfoPopupState(PiggyBanksModel banks) : ViewState<PiggyBankInfoPopupWidget>, IPiggyBankInfoPopupState
{
    public override string View => PiggyBankModel.CustomInfoPopupUi ?? UiConstants.Views.PiggyBank.InfoPopup;

    public string EventKey => Widget.EventKey;

    public string CurrencyKey => PiggyBankModel.CurrencyOutputKey;

    PiggyBankModel PiggyBankModel => banks.Get(EventKey);

    public void Close() => Widget.OnClose?.Invoke();

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class PiggyBankInfoPopupView : AutoView<IPiggyBankInfoPopupState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];
}
