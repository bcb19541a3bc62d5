using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>What the player owns of a currency. Gains whose icons still fly aren't counted yet.</summary>
public sealed record CurrencyWidget(string CurrencyKey, IViewPositionRegistry? CurrenciesRegistry) : Widget
{
    public bool WithAddButton { get; set; } = true;

    public string ViewReference { get; set; } = UiConstants.Views.Currencies.CurrencyView;
}

public interface ICurrencyState : IViewState
{
    string CurrencyKey { get; }

    BigDouble Amount { get; }

    IViewPositionRegistry? CurrenciesRegistry { get; }

    bool WithAddButton { get; }

    bool IsFinite { get; }

    string ColorKey { get; }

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
    [Inject] readonly GameData gameData = null!;
    [Inject] readonly World world = null!;

    readonly Computed<CurrencyModel> model;
    readonly Computed<bool> withAddButton;

    public CurrencyState()
    {
        model = new Computed<CurrencyModel>(Lifetime, () => currenciesModel.Get(Widget.CurrencyKey));
        withAddButton = new Computed<bool>(Lifetime, HasAddButton);
    }

    public override string View => Widget.ViewReference;

    public string CurrencyKey => Widget.CurrencyKey;

    /// <summary>Nobody holds half a pearl.</summary>
    public BigDouble Amount => Amounts.RoundDown(model.Value.AmountWithDelayedVisualization);

    public IViewPositionRegistry? CurrenciesRegistry => Widget.CurrenciesRegistry;

    public bool WithAddButton => withAddButton.Value;

    public bool IsFinite => !model.Value.IsMaxedOut;

    public string ColorKey => UiConstants.ColorKeys.Default;

    public void Add() => world.InitiateFlowOfTap(
        new OpenIAPStoreFlow(new ShopAnalyticsData("currency_bar", CurrencyKey, ""), storeItems.StoreGroupToCategory(model.Value.StoreGroup))).Forget();

    /// <summary>Says what it is for, and shows who brings it, if not all do; of Gems, what they buy. What nobody can be caught for is paid by quests, if it isn't sold.</summary>
    public void ShowSource()
    {
        if (gameData.IsPlayingGalaxySkirmora) return; // all ways begin at home
        if (CurrencyKey == CurrencyKeys.HardCurrency && App.Current.FlowContext.RootNavigator.Count == 1)
        {
            world.InitiateFlowOfTap(new OpenGemsMenuFlow()).Forget();
            return;
        }

        world.PublishNextFrame(new UINotificationMessageEventData(About + CurrencyKey));
        if (model.Value.Category == CurrencyCategory.Primary) return; // all around bring it
        var step = guidance.StepTo(CurrencyKey);
        if (step.Kind != StepKind.None) QuestGuide.LeadTo(step);
        else if (WithAddButton) Add();
        else QuestPanelWidget.GlobalKey.Current?.Open();
    }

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

    protected override AutoViewVariableBinding[] Variables => [this.Variable("has_add_button", () => State.WithAddButton)];

    protected override AutoViewEventBinding[] Events => [this.Event("add_clicked", () => State.Add()), this.Event("show_source", () => State.ShowSource())];

    protected override void Activate()
    {
        base.Activate();
        shownAmount = null;
    }

    protected override void Render()
    {
        base.Render();
        if (State.Amount > shownAmount) Element.SetTrigger("gained");
        shownAmount = State.Amount;
    }

    protected override void Update()
    {
        if (HasState && currencyIcon is not null) State.CurrenciesRegistry?.Set(State.CurrencyKey, currencyIcon.Position);
    }
}
