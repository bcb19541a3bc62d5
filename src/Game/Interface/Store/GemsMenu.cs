using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows what Gems buy.</summary>
public readonly record struct OpenGemsMenuFlow : IFlow;

public sealed class OpenGemsMenuFlowRunner : IFlowRunner<OpenGemsMenuFlow>
{
    public Task Execute(FlowContext context, OpenGemsMenuFlow flow) => NavigatorRoutes.PushGemsMenu(context.RootNavigator);
}

/// <summary>All that is sold for Gems, on one page: what lasts first. What other places sell for them is named below.</summary>
public sealed record GemsMenuWidget : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class GemsMenuState(StoreItemsModel items, UpgradesModel upgrades, CurrencyPurchasesModel packs, PurchasesForCurrencyModel purchases, NextPurchase purchase) : BuildState<GemsMenuWidget>
{
    const int PerLine = 2;

    /// <summary>Stays while the page is open, or the next tap would hit another card.</summary>
    List<StoreItemModel> sold = [];

    protected override void InitState()
    {
        Lifetime.Register(purchase.SeeGems);
        using (Reactive.Untracked()) sold = [.. items.AllValues.Where(IsForGems).OrderByDescending(static item => item.ItemType == StoreItemType.PowerUp)];
    }

    protected override Widget Build(BuildContext context) => new PopupWidget("POPUP_GEMS_MENU")
    {
        OnClose = Widget.OnClose,
        Content = new ColumnWidget
        {
            Children =
            [
                new CurrencyWidget(CurrencyKeys.HardCurrency, null) { WithAddButton = false },
                new ScrollGridWidget
                {
                    Children = [.. sold.Select(BuildCard)],
                    MostPerLine = PerLine,
                    CrossAlignment = Alignment.Center,
                    Gap = new Vector2(24, 26),
                },
                new VisualGroupWidget("GEMS_ABOUT") { View = UiConstants.Views.Purchases.GemsAbout },
            ],
            Gap = 24,
        },
    };

    static Widget BuildCard(StoreItemModel item)
    {
        var card = PurchasesStoreWidget.BuildPurchaseItem(item, item.Category);
        card.Key = item.Key;
        return card;
    }

    /// <summary>What strengthens the creature for good can be had here before the shop has a page for it.</summary>
    bool IsForGems(StoreItemModel item) => item.ItemType switch
    {
        StoreItemType.PowerUp => upgrades.Get(item.UpgradeKey!) is { IsHardUpgrade: true } upgrade && (item.IsAvailableInCategory || upgrade.HeroGroup is not null),
        StoreItemType.CurrencyPurchase => item.IsAvailableInCategory && packs.Get(item.CurrencyPurchaseKey!).PriceCurrency == CurrencyKeys.HardCurrency,
        StoreItemType.PurchaseForCurrency => item.IsAvailableInCategory && purchases.Get(item.PurchaseForCurrencyKey!).PriceCurrency == CurrencyKeys.HardCurrency,
        _ => false,
    };
}
