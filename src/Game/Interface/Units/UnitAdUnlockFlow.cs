namespace Grellix.Game;

/// <summary>Shows an advert and frees a unit for it.</summary>
public readonly record struct UnitAdUnlockFlow(string UnitKey, Entity UnitEntityId) : IFlow;

public sealed class UnitAdUnlockFlowRunner(UnitsModel units, IAdvertising advertising, IAnalytics analytics) : IFlowRunner<UnitAdUnlockFlow>
{
    public async Task Execute(FlowContext context, UnitAdUnlockFlow flow)
    {
        if (!flow.UnitEntityId.IsAlive || !flow.UnitEntityId.Has<UnitAdBlockedMarker>()) return; // the tap before has freed it
        if (Refuse(units.Get(flow.UnitKey)) is { } dialog)
        {
            await NavigatorRoutes.Alert(context.RootNavigator, dialog);
            return;
        }

        if (!await context.ShowFilm(new ShowRewardedAdFlow(new RvAnalyticData("ad_unit", "unit_unlock", flow.UnitKey, false)))) return;
        analytics.Send(new ShowRewardedAnalyticsEvent($"Ad_Unit_{flow.UnitKey}", null));
        context.PublishEvent(new UnitAdUnblockRequestedEventData(flow.UnitEntityId));
        context.PublishEvent(new UINotificationMessageEventData(UiConstants.Messages.UNIT_FREE));
        await Wait.NextFrame();
    }

    AlertDialogWidget? Refuse(UnitModel unit) =>
        !unit.HasDrop ? AlertDialogWidget.Ok(UiConstants.Alert.UNIT_NO_DROP)
        : !advertising.IsRewardedAvailable ? AlertDialogWidget.Ok(UiConstants.Alert.ADS_NOT_AVAILABLE)
        : null;
}
