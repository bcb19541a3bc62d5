/*
 * Sells the subscription plans: a button and a sign over a home start OpenSubscriptionFlow, and a
 * screen lets the player choose a plan and buy it. Widgets carry the data, states work out what is
 * shown, and views bind the events of a template to the methods of the state. The chosen key lives
 * in one atom of SubscriptionState: the type buttons write it through their callback, and price,
 * gift and daily amounts are read by it. A purchase goes through PurchaseFlow with the activation
 * attached; then the screen closes and SubscriptionRewardFlow gives what is due.
 */
namespace Grellix.Game;

/// <summary>Leads to the plans.</summary>
public sealed record SubscriptionButtonWidget : Widget;

public interface ISubscriptionButtonState : IViewState
{
    bool IsAvailable { get; }

    void Open();
}

public sealed class SubscriptionButtonState(SubscriptionsModel plans, World world) : ViewState<SubscriptionButtonWidget>, ISubscriptionButtonState
{
    public override string View => UiConstants.Views.Subscription.SubscriptionButtonView;

    public bool IsAvailable => plans.IsOffered;

    /// <summary>
    /// The text names this way in: the flow passes it to the report and to the route that opens the
    /// screen.
    /// </summary>
    public void Open() => world.InitiateFlowOfTap(new OpenSubscriptionFlow("subscription_button")).Forget();
}

public sealed class SubscriptionButtonView : AutoView<ISubscriptionButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];

    /// <summary>
    /// Must name the same HudButton that OpenSubscriptionFlowRunner passes to Meet when the plans
    /// are opened.
    /// </summary>
    protected override void Update() => Element.HopIfNew(nameof(HudButton.Plans));
}

/// <summary>A sign over a home that tells of the plans.</summary>
public sealed record SubscriptionWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface ISubscriptionWorldState : IViewState
{
    void Open();

    BigDouble Reward { get; }

    bool CanRemoveAds { get; }

    string? RewardCurrency { get; }
}

public sealed class SubscriptionWorldState(SubscriptionsModel plans, World world) : ViewState<SubscriptionWorldWidget>, ISubscriptionWorldState
{
    public override string View => UiConstants.Views.World.SubscriptionWorldViewNew;

    /// <summary>
    /// The first plan, in the order of the model, that the player doesn't have. Null once he has
    /// each of them; the sign then shows a reward of zero and no currency.
    /// </summary>
    public SubscriptionModel? SubscriptionModel => plans.Values.Find(static plan => !plan.HasSubscription);

    public BigDouble Reward => CurrencyDrop?.amount ?? BigDouble.Zero;

    public bool CanRemoveAds => true;

    public string? RewardCurrency => CurrencyDrop?.currency;

    /// <summary>
    /// Only a gift in a currency with a set amount counts. Any other drop gives null, so Reward
    /// falls to zero and RewardCurrency to null together.
    /// </summary>
    CurrencyDropDef? CurrencyDrop => SubscriptionModel?.InstantDrop is CurrencyDropDef { amount: not null } drop ? drop : null;

    public void Open() => world.InitiateFlowOfTap(new OpenSubscriptionFlow("subscription_world")).Forget();
}

public sealed class SubscriptionWorldView : AutoView<ISubscriptionWorldState>
{
    /// <summary>
    /// The variable takes a text, so a missing currency becomes an empty one.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables => [this.Variable("reward_currency", () => State.RewardCurrency ?? "", CurrencyKeys.HardCurrency)];

    protected override AutoViewEventBinding[] Events => [this.Event("open_clicked", () => State.Open())];
}

/// <summary>The three plans, and what the chosen one brings.</summary>
public sealed record SubscriptionWidget : Widget
{
    /// <summary>From where it was opened, for reports.</summary>
    public string? Source { get; set; }

    public Action? OnClose { get; set; }
}

public interface ISubscriptionState : IViewState
{
    WidgetState SubscriptionTypeButtons { get; }

    string Platform { get; }

    /// <summary>What comes at once. 0 if this plan has given it before.</summary>
    float InstantReward { get; }

    /// <summary>Days of play that the gift counts.</summary>
    int ActiveDays { get; }

    /// <summary>The plan that is chosen.</summary>
    string PlanKey { get; }

    string LocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool IsTooDear { get; }

    BigDouble DailyGems { get; }

    BigDouble DailyCoins { get; }

    /// <summary>There are such pages.</summary>
    bool HasPages { get; }

    void Subscribe();

    void Close();

    void OpenTermOfUse();

    void OpenPrivacyPolicy();
}

public sealed class SubscriptionState : ViewState<SubscriptionWidget>, ISubscriptionState
{
    /// <summary>
    /// Each key serves both for the plan in SubscriptionsModel and for the item in the store, so it
    /// must be known under the same name to both.
    /// </summary>
    const string Week = "Week_Subscription", Month = "Month_Subscription", Year = "Year_Subscription";

    [Inject] readonly World world = null!;
    [Inject] readonly SubscriptionsModel subscriptionsModel = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly GameData gameData = null!;
    [Inject] readonly IStore store = null!;

    readonly ChildHolder subscriptionTypeButtons;
    /// <summary>
    /// Starts with the week, so there is a plan to show before the player has chosen. It holds only
    /// a key; the model is looked up by it at each read.
    /// </summary>
    readonly Atom<string> currentSubscriptionKey = new(Week);
    /// <summary>
    /// True from the start of a purchase until its flow ends, whatever the outcome. Buy alone reads
    /// and writes it.
    /// </summary>
    bool isBuying;

    public SubscriptionState() => subscriptionTypeButtons = Child(BuildButtons);

    public override string View => UiConstants.Views.Subscription.SubscriptionView;

    public string CurrentSubscriptionKey { get => currentSubscriptionKey.Value; set => currentSubscriptionKey.Value = value; }

    public SubscriptionModel Model => subscriptionsModel.Get(CurrentSubscriptionKey);

    public WidgetState SubscriptionTypeButtons => subscriptionTypeButtons.State;

    public string Platform => "Android";

    /// <summary>
    /// The amount of the gift while it is still owed and is a currency drop with an amount,
    /// otherwise 0. A gift of 500 shows 500 until RewardedInstantly is set, then 0.
    /// </summary>
    public float InstantReward => Model is { RewardedInstantly: false, InstantDrop: CurrencyDropDef { amount: { } amount } } ? amount.ToFloatUnsafe() : 0;

    public int ActiveDays => Model.CountedDays;

    public string PlanKey => CurrentSubscriptionKey;

    public string LocalizedPrice => store.PriceText(CurrentSubscriptionKey);

    public bool IsTooDear => store.IsTooDear(CurrentSubscriptionKey);

    public BigDouble DailyGems => DailyAmountOf(CurrencyKeys.HardCurrency);

    public BigDouble DailyCoins => DailyAmountOf(CurrencyKeys.Money);

    public bool HasPages => CoreConstants.Urls.AreReal;

    /// <summary>
    /// Taps aren't filtered here: Buy itself turns away a second one.
    /// </summary>
    public void Subscribe() => Buy().Forget();

    public void Close() => Widget.OnClose?.Invoke();

    public void OpenTermOfUse() => Host.OpenAddress(CoreConstants.Urls.TermsOfUse).Forget();

    public void OpenPrivacyPolicy() => Host.OpenAddress(CoreConstants.Urls.Policy).Forget();

    /// <summary>
    /// Going back does the same as the close button, for as long as this state lives. Without a
    /// route there is nothing to bind to.
    /// </summary>
    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);

    /// <summary>
    /// Puts the week, the first choice, in the middle. Selected is fixed when a button is built, so
    /// a new choice shows only in a row built anew from the current key.
    /// </summary>
    Widget BuildButtons() => new RowWidget
    {
        CrossAlignment = Alignment.Center,
        Gap = 20,
        Children = [.. new[] { Year, Week, Month }.Select(key => new SubscriptionTypeButtonWidget(key, key == CurrentSubscriptionKey) { Key = key, OnSelected = chosen => CurrentSubscriptionKey = chosen })],
    };

    /// <summary>The plan begins with the purchase. Its gift and first present follow at once.</summary>
    async Task Buy()
    {
        // Nothing is sold while a purchase runs or any plan is active, so a second plan can't be
        // bought on top of the first.
        if (isBuying || subscriptionsModel.AnySubscriptionActive) return;
        isBuying = true;
        // The key is kept before the wait, because the player may choose another plan meanwhile:
        // what is paid for and what is activated stay the same plan.
        var (key, isBought) = (CurrentSubscriptionKey, false);
        var begin = new BatchCommand();
        begin.Add(new ActivateSubscriptionCommand(key));
        try
        {
            // Only the callback can set isBought. A flow that ends without calling it, or calls it
            // with false, counts as not bought. The activation travels along in CommitWith instead
            // of being executed here.
            await world.InitiateFlowOfTap(
                new PurchaseFlow(key, key, "subscription", null, success => isBought = success, false, gameData.GetPlayerLocation(), Widget.Source) { CommitWith = begin });
        }
        finally
        {
            // Also reached when the flow throws; otherwise the button would stay dead until the
            // screen is opened again.
            isBuying = false;
        }

        // After a failed or cancelled purchase the screen stays open for another try. After a good
        // one it closes before the rewards are given.
        if (!isBought) return;
        Close();
        await world.InitiateFlow(new SubscriptionRewardFlow(), checkSingle: false);
    }

    /// <summary>
    /// Adds up the drops of the chosen plan in one currency, each passed through CalculateAmount
    /// first. With drops of 100 gems, 50 gems and 1000 coins, asking for gems sums the results for
    /// 100 and 50 and leaves out the coins.
    /// </summary>
    BigDouble DailyAmountOf(string currency) =>
        Model.Drops.OfType<CurrencyDropDef>().Where(drop => drop.currency == currency).Select(drop => currencies.CalculateAmount(drop)).Sum();
}

public sealed class SubscriptionView : AutoView<ISubscriptionState>
{
    public ViewPanel subscriptionTypePanel = new();

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("on_subscribe", () => State.Subscribe()),
        this.Event("on_term_of_use", () => State.OpenTermOfUse()),
        this.Event("on_privacy_policy", () => State.OpenPrivacyPolicy()),
        this.Event("on_close", () => State.Close()),
    ];

    /// <summary>
    /// The buttons have a state of their own, so they are drawn into their panel in addition to
    /// what the base class renders.
    /// </summary>
    protected override void Render()
    {
        base.Render();
        subscriptionTypePanel.Render(State.SubscriptionTypeButtons);
    }
}

/// <summary>Chooses a plan.</summary>
public sealed record SubscriptionTypeButtonWidget(string SubscriptionKey, bool Selected) : Widget
{
    public Action<string>? OnSelected { get; set; }
}

public interface ISubscriptionTypeButtonState : IViewState
{
    bool Selected { get; }

    string SubscriptionKey { get; }

    string LocalizedPrice { get; }

    void Select();
}

public sealed class SubscriptionTypeButtonState(IStore store) : ViewState<SubscriptionTypeButtonWidget>, ISubscriptionTypeButtonState
{
    public override string View => UiConstants.Views.Subscription.SubscriptionTypeView;

    public bool Selected => Widget.Selected;

    public string SubscriptionKey => Widget.SubscriptionKey;

    /// <summary>
    /// The price of the plan on this button, not of the chosen one.
    /// </summary>
    public string LocalizedPrice => store.PriceText(SubscriptionKey);

    /// <summary>
    /// Changes nothing in the button itself. The callback writes the key in SubscriptionState, and
    /// Selected follows with the next widget.
    /// </summary>
    public void Select() => Widget.OnSelected?.Invoke(SubscriptionKey);
}

public sealed class SubscriptionTypeButtonView : AutoView<ISubscriptionTypeButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("on_select", () => State.Select())];
}
