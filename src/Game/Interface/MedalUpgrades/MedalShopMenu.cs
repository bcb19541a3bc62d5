/*
 * Builds the screen of one construction where medals buy upgrade levels: a currency counter, a row
 * of tabs, the shop for the chosen medal and the list of its upgrades. The flow pushes the menu,
 * InitState picks the first tab, and from then on a tab's click sets CurrentCategory, from which
 * Build derives the rest. The menu state owns the atom of drawn but unseen keys and hands it to
 * the shop, which writes it, and to the items, which read it.
 */
namespace Grellix.Game;

/// <summary>Opens the screen of a building that sells levels for medals.</summary>
/// <param name="Tab">The medal whose upgrades are shown first. Without it, the one that a quest asks for.</param>
public readonly record struct OpenMedalShopFlow(string ConstructionKey, string? Tab) : IFlow;

public sealed class OpenMedalShopFlowRunner : IFlowRunner<OpenMedalShopFlow>
{
    public Task Execute(FlowContext context, OpenMedalShopFlow flow) => NavigatorRoutes.PushMedalShopMenu(context.RootNavigator, flow.ConstructionKey, flow.Tab);
}

/// <summary>A tab for each medal, with all that chance may pick.</summary>
public sealed record MedalShopMenuWidget(string ConstructionKey, string? Tab) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class MedalShopMenuState(UpgradesModel upgrades, MedalUpgradesModel shops, CurrenciesModel currencies, QuestsModel quests, QuestGoalsModel goals, FollowedQuest followed, IAdvertising advertising, IAnalytics analytics) : BuildState<MedalShopMenuWidget>
{
    /// <summary>
    /// The order counts: it is that of the tabs and of the search in FindWanted, and the first is
    /// the last resort. The same strings serve as keys of currencies and shops, as goal keys and as
    /// subcategories of upgrades.
    /// </summary>
    static readonly string[] medals = ["Metall1", "Metall2", "Metall3"];

    /// <summary>
    /// Held here and not in the shop, so that the list sees the same keys and a change of tab keeps
    /// them.
    /// </summary>
    readonly Atom<string[]> unseen = new([]);

    public Atom<string> CurrentCategory { get; } = new(medals[0]);

    string UiName => $"CONSTRUCTION_{Widget.ConstructionKey}";

    protected override void InitState() => CurrentCategory.Value = Widget.Tab ?? FindWanted() ?? medals[0];

    /// <summary>Of the quest that he follows, whatever comes first for it. Else of another one, if he can pay for that.</summary>
    string? FindWanted()
    {
        // The followed quest wins even if its medal can't buy anything now.
        if (followed.Quest is { } own && MedalOf(own) is { } medal) return medal;
        var wanted = quests.GetAllAvailableQuests().Select(MedalOf).OfType<string>().ToList();
        // If quests want only Metall3 but just Metall1 can buy, Metall1 is chosen. If none can
        // buy, it is Metall3, and without any wanted medal null, so InitState takes the first tab.
        return wanted.Find(CanBuy) ?? Array.Find(medals, CanBuy) ?? wanted.FirstOrDefault();
    }

    /// <summary>
    /// Looks only at the quest's next goal. Null if there is none, if it is of another type, or if
    /// its key is no medal.
    /// </summary>
    string? MedalOf(QuestModel quest) => goals.Get(quest.QuestKey).NextGoal is { Type: GoalType.UpgradeCategories } next ? Array.Find(medals, medal => medal == next.Key) : null;

    /// <summary>
    /// A medal without a shop counts as not affordable, so the tabs can ask for any medal. A price
    /// equal to the amount is enough.
    /// </summary>
    bool CanBuy(string medal) => shops.TryGet(medal, out var shop) && shop.CanUpgradeCount > 0 && shop.UpgradePrices[medal] <= currencies.Get(medal).Amount;

    protected override Widget Build(BuildContext context) => new PopupWidget(UiName)
    {
        OnClose = Close,
        Content = new ColumnWidget
        {
            Children =
            [
                new CurrencyWidget(CurrentCategory.Value, null) { Key = CurrentCategory.Value },
                BuildConstructionHeader(),
                new ScrollGridWidget { Children = [.. BuildUpgrades()], MostPerLine = 1, CrossAlignment = Alignment.Center, Gap = new(0, 18), Key = CurrentCategory.Value },
            ],
            CrossAlignment = Alignment.Center,
            CrossSize = AxisSize.Greatest,
            Gap = 24,
        },
    };

    ColumnWidget BuildConstructionHeader() => new()
    {
        Children = [new RowWidget { Children = [.. medals.Select(BuildTab)], CrossAlignment = Alignment.Center, Gap = 16 }, new MedalShopWidget(CurrentCategory.Value) { Unseen = unseen }],
        CrossAlignment = Alignment.Center,
        Gap = 22,
    };

    MedalShopTabWidget BuildTab(string medal) => new(medal, medal == CurrentCategory.Value) { OnClick = () => CurrentCategory.Value = medal, CanBuy = CanBuy(medal), Key = medal };

    /// <summary>
    /// The subcategory of an upgrade names its medal. Locked upgrades are left out.
    /// </summary>
    IEnumerable<Widget> BuildUpgrades() => upgrades.AllValues
        .Where(upgrade => upgrade.Construction == Widget.ConstructionKey && upgrade.SubCategory == CurrentCategory.Value && upgrade.IsUnlocked)
        .Select(upgrade => new MedalUpgradeMenuItemWidget(upgrade.Key) { Key = upgrade.Key, Unseen = unseen });

    void Close()
    {
        // Not awaited, so the event is sent and OnClose called without waiting for the
        // advertisement to end.
        advertising.ShowInterstitial(Widget.ConstructionKey).Forget();
        analytics.Send(new DialogueAnalyticsEvent("popUp", UiName, "close_button", "closed"));
        Widget.OnClose?.Invoke();
    }
}

public sealed record MedalShopTabWidget(string CurrencyKey, bool IsSelected) : Widget
{
    /// <summary>The player holds enough of it for a level.</summary>
    public bool CanBuy { get; init; }

    public Action? OnClick { get; set; }
}

public interface IMedalShopTabState : IViewState
{
    string CurrencyKey { get; }

    string Style { get; }

    bool Interactable { get; }

    bool CanBuy { get; }

    void OnClick();
}

public sealed class MedalShopTabState : ViewState<MedalShopTabWidget>, IMedalShopTabState
{
    public override string View => UiConstants.Views.MedalShop.MedalShopTabView;

    public string CurrencyKey => Widget.CurrencyKey;

    public string Style => Widget.IsSelected ? "Selected" : "Default";

    /// <summary>
    /// The selected tab takes no click, as it would only set the same medal again.
    /// </summary>
    public bool Interactable => !Widget.IsSelected;

    public bool CanBuy => Widget.CanBuy;

    public void OnClick() => Widget.OnClick?.Invoke();
}

public sealed class MedalShopTabView : AutoView<IMedalShopTabState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("on_click", () => State.OnClick())];
}
