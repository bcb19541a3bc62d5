namespace Grellix.Game;

/// <summary>Opens the shop.</summary>
/// <param name="ShopOpenAnalyticsData">From where, for reports.</param>
/// <param name="FocusedStoreCategory">It opens on its page and scrolls to it.</param>
/// <param name="Currency">The player wants more of it, so it is counted there, too.</param>
public readonly record struct OpenIAPStoreFlow(ShopAnalyticsData ShopOpenAnalyticsData, string? FocusedStoreCategory = null, string? Currency = null) : IFlow;

public sealed class OpenIAPStoreFlowRunner(LookupCollection<StoreCategoryDef> categories, IPylonAnalytics analytics, NewButtons buttons) : IFlowRunner<OpenIAPStoreFlow>
{
    const float SecondsBeforeScroll = 0.1f, ScrollSeconds = 1, RoomAbove = 100;
    const int MostAttempts = 20;

    public async Task Execute(FlowContext context, OpenIAPStoreFlow flow)
    {
        var page = categories.TryGet(flow.FocusedStoreCategory, out var category) ? category.page : 0;
        analytics.ReportShopEntered(flow.ShopOpenAnalyticsData);
        buttons.Meet(context, HudButton.Shop);
        await NavigatorRoutes.PushIAPStore(context.RootNavigator, page, flow.Currency);
        if (string.IsNullOrEmpty(flow.FocusedStoreCategory)) return;

        await Wait.Seconds(SecondsBeforeScroll);
        for (var i = 0; i < MostAttempts; i++)
        {
            await Wait.NextFrame();
            if (PurchasesStoreState.ScrollOf(page).ScrollTo(flow.FocusedStoreCategory, ScrollSeconds, ScreenSafeArea.Insets.Top + RoomAbove)) return;
        }
    }
}
