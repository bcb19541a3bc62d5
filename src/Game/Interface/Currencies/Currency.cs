using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>What the player owns of a currency. Gains whose icons still fly aren't counted yet.</summary>
public sealed record CurrencyWidget(string CurrencyKey, IViewPositionRegistry? CurrenciesRegistry) : Widget
{
    public bool WithAddButton { get; set; } = true;

    public string ViewReference { get; set; } = UiConstants.Views.Currencies.CurrencyView;

    /// <summary>Prices stand below it, and what is "to go" there counts his load, too.</summary>
    public bool WithLoad { get; init; }

    /// <summary>In the list of all that he has a tap shows what it is for. Before that the page closes.</summary>
    public Action? OnShowSource { get; init; }
}

public interface ICurrencyState : IViewState
{
    string CurrencyKey { get; }

    BigDouble Amount { get; }

    /// <summary>What so many of it are called.</summary>
    string Name => Amounts.NameOf(Amount.ToString(), CurrencyKey);

    /// <summary>So many a quest wants, of which these are some. 0: none does.</summary>
    int Wanted => 0;

    /// <summary>So much of it comes with what isn't sold yet.</summary>
    BigDouble Carried => BigDouble.Zero;

    IViewPositionRegistry? CurrenciesRegistry { get; }

    bool WithAddButton { get; }

    bool IsFinite { get; }

    string ColorKey { get; }

    /// <summary>In the list of all that he has: they buy something lasting that he hasn't seen.</summary>
    bool CallsToBuy => false;

    /// <summary>Its name stands below the amount, as its picture is new to him.</summary>
    bool IsNamed => false;

    /// <summary>What it is for, in a few words. Empty: for many things.</summary>
    string Use => "";

    void Add();

    void ShowSource();
}

public sealed class CurrencyState : ViewState<CurrencyWidget>, ICurrencyState
{
    /// <summary>With its key: the text that says what it is for, and who brings it.</summary>
    internal const string About = "CURRENCY_ABOUT_";

    [Inject] readonly CurrenciesModel currenciesModel = null!;
    [Inject] readonly GamePropertiesModel gameProperties = null!;
    [Inject] readonly StoreItemsModel storeItems = null!;
    [Inject] readonly GuidanceModel guidance = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly UpgradeConstructionsModel levels = null!;
    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly GameData gameData = null!;
    [Inject] readonly NextPurchase purchase = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly QuestsModel quests = null!;

    /// <summary>So long a counter over the place has its name.</summary>
    const float SecondsNamed = 120;

    /// <summary>So long after a tap the next one asks for more.</summary>
    const double SecondsToAsk = 6;

    readonly Computed<CurrencyModel> model;
    readonly Computed<bool> withAddButton;
    readonly Atom<bool> isNamed = new(false);
    double askedAt = double.NegativeInfinity;
    bool? isOnPage;

    public CurrencyState()
    {
        model = new Computed<CurrencyModel>(Lifetime, () => currenciesModel.Get(Widget.CurrencyKey));
        withAddButton = new Computed<bool>(Lifetime, HasAddButton);
    }

    public override string View => Widget.ViewReference;

    public string CurrencyKey => Widget.CurrencyKey;

    /// <summary>Nobody holds half a pearl.</summary>
    public BigDouble Amount => Amounts.RoundDown(model.Value.AmountWithDelayedVisualization);

    public bool IsNamed => isNamed.Value && Carried == BigDouble.Zero;

    public BigDouble Carried => Widget.WithLoad ? Amounts.RoundDown(heroes.CarriedHome(CurrencyKey)) : BigDouble.Zero;

    public IViewPositionRegistry? CurrenciesRegistry => Widget.CurrenciesRegistry;

    public bool WithAddButton => withAddButton.Value;

    public bool IsFinite => !model.Value.IsMaxedOut;

    public string ColorKey => UiConstants.ColorKeys.Default;

    public string Use => model.Value is { IsQuestCategory: true, Quest: { } quest } && quests.TryGet(quest, out var wanted) && wanted is { IsEnabled: false, IsStarted: false } ? LocalizationService.Localize("FOR_LATER_QUEST")
        : model.Value.IsQuestCategory ? model.Value.Building is { } building ? LocalizationService.Localize($"{building}_Title") : "" : RewardUses.OfCurrency(CurrencyKey);

    public bool CallsToBuy => CurrencyKey == CurrencyKeys.HardCurrency && Widget.OnShowSource is not null && purchase.CallsToGems;

    /// <summary>Not over the place, where a page covers it.</summary>
    internal bool IsOnPage => isOnPage ??= Context.Find<IMainMenuContainerState>() is null;

    protected override void InitState()
    {
        if (CurrencyKey is not (CurrencyKeys.Money or CurrencyKeys.HardCurrency)) Name().Forget();

        async Task Name()
        {
            isNamed.Value = true;
            await Wait.UnscaledSeconds(SecondsNamed);
            if (!Lifetime.IsEnded) isNamed.Value = false;
        }
    }

    public void Add() => world.InitiateFlowOfTap(
        new OpenIAPStoreFlow(new ShopAnalyticsData("currency_bar", CurrencyKey, ""), storeItems.StoreGroupToCategory(model.Value.StoreGroup), CurrencyKey)).Forget();

    /// <summary>Over the place it says what that is, and a second tap opens the page of all that he has; of Gems, the first one opens that of what they buy. There a tap leads to where it is spent; of Gems, it shows what they buy. If nothing is for sale, it shows who brings it, if not all do. On other pages it only says what that is. What nobody can be caught for is paid by quests, if it isn't sold.</summary>
    public void ShowSource()
    {
        if (gameData.IsPlayingGalaxySkirmora) return; // all ways begin at home
        if (!IsOnPage)
        {
            if (CurrencyKey == CurrencyKeys.HardCurrency) world.InitiateFlowOfTap(new OpenGemsMenuFlow()).Forget();
            else if (Clock.UnscaledTime < askedAt + SecondsToAsk) world.InitiateFlowOfTap(new OpenPurseFlow()).Forget();
            else world.PublishNextFrame(new UINotificationMessageEventData(About + CurrencyKey));
            askedAt = Clock.UnscaledTime;
            return;
        }

        if (Widget.OnShowSource is null)
        {
            CurrencyFeedbackUI.Tell(CurrencyKey, LocalizationService.Localize(About + CurrencyKey));
            return;
        }

        var seller = FindSeller();
        Widget.OnShowSource();
        if (CurrencyKey == CurrencyKeys.HardCurrency)
        {
            world.InitiateFlowOfTap(new OpenGemsMenuFlow()).Forget();
            return;
        }

        if (seller is not null && seller.Key == locations.Current.HomeConstruction)
        {
            world.OpenUpgrades();
            return;
        }

        world.PublishNextFrame(new UINotificationMessageEventData(About + CurrencyKey));
        if (seller is null && model.Value.Category == CurrencyCategory.Primary) return; // all around bring it
        var step = seller is null ? guidance.StepTo(CurrencyKey) : new NextStep(StepKind.Pay, "", seller.Key) { Place = StepFinder.PlaceOf(seller) };
        if (step.Kind != StepKind.None) QuestGuide.LeadTo(step);
        else if (WithAddButton) Add();
        else QuestPanelWidget.GlobalKey.Current?.Open();
    }

    /// <summary>The building that it is for, or else one where he can buy something for it. The nest takes some of each money, so that of another land is spent there first.</summary>
    ConstructionModel? FindSeller() => model.Value.Amount < 1 ? null : constructions.TryGet(model.Value.Building, out var own) ? own
        : constructions.AllValues.Where(Sells).MinBy(building => building.Key == ConstructionModel.HomeKey && CurrencyKey != CurrencyKeys.Money);

    bool Sells(ConstructionModel building) => (levels.HasLevelNotifier(building.Key) && building.Def.upgradePrice.ContainsKey(CurrencyKey))
        || upgrades.GetUpgradesByConstruction(building.Key).Exists(row => row.IsForSale && row.Price.ContainsKey(CurrencyKey));

    bool HasAddButton()
    {
        if (!gameProperties.Get(GameProperties.Booleans.ShopIapButtonUnlocked) || !Widget.WithAddButton || !Context.HasCome(HudButton.Shop)) return false; // it leads there
        StoreItemModel? item = null;
        return storeItems.HasAvailableGroup(model.Value.StoreGroup, ref item);
    }
}

public sealed class CurrencyView : AutoView<ICurrencyState>
{
    public Element? currencyIcon;

    BigDouble? shownAmount;
    string? counted;

    /// <summary>Where open pages count what the player owns.</summary>
    [field: ThreadStatic]
    public static ViewPositionRegistry Counters => field ??= new ViewPositionRegistry();

    protected override AutoViewVariableBinding[] Variables => [this.Variable("has_add_button", () => State.WithAddButton)];

    protected override AutoViewEventBinding[] Events => [this.Event("add_clicked", () => State.Add()), this.Event("show_source", () => State.ShowSource())];

    protected override void Activate()
    {
        base.Activate();
        shownAmount = null;
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        if (counted is not null) Counters.TryClear(counted); // one on the page below tells its own place in the next frame
        counted = null;
    }

    protected override void Render()
    {
        base.Render();
        if (State.Amount > shownAmount) Element.SetTrigger("gained");
        shownAmount = State.Amount;
    }

    protected override void Update()
    {
        if (!HasState || currencyIcon is null) return;
        State.CurrenciesRegistry?.Set(State.CurrencyKey, currencyIcon.Position);
        if (State is { CurrenciesRegistry: not null, CurrencyKey: CurrencyKeys.HardCurrency }) Element.HopIfNew(nameof(HudButton.Gems));
        if (State is CurrencyState { IsOnPage: true }) Counters.Set(counted = State.CurrencyKey, currencyIcon.Position); // others are prices
    }
}
