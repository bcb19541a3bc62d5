/*
 * Frees one blocked unit in return for a rewarded advert. It first drops stale taps and explains
 * refusals, then notes currency, amount, place and spawner, and only then shows the film. If the
 * film doesn't succeed, it ends with nothing changed. Otherwise it opens the unit by command, asks
 * by event for the block to go, and shows the gain and a message.
 */
namespace Grellix.Game;

/// <summary>Shows an advert and frees a unit for it. What that pays flies to its counter.</summary>
public readonly record struct UnitAdUnlockFlow(string UnitKey, Entity UnitEntityId) : IFlow;

public sealed class UnitAdUnlockFlowRunner(World world, UnitsModel units, HeroesModel heroes, CurrenciesModel currencies, IAdvertising advertising, IAnalytics analytics) : IFlowRunner<UnitAdUnlockFlow>
{
    public async Task Execute(FlowContext context, UnitAdUnlockFlow flow)
    {
        if (!flow.UnitEntityId.IsAlive || !flow.UnitEntityId.Has<UnitAdBlockedMarker>()) return; // the tap before has freed it
        var unit = units.Get(flow.UnitKey);
        if (Refuse(unit) is { } dialog)
        {
            await NavigatorRoutes.Alert(context.RootNavigator, dialog);
            return;
        }

        // Amount, place and spawner are read before the film, while the entity is known to be
        // alive. The same amount is then used for the command, the gain and the message, so they
        // can't differ.
        var (currency, amount) = (unit.PrimaryCurrency.Key, UnitAdBlockUiDynamicDataSystem.Promise(flow.UnitEntityId, heroes));
        var (place, spawner) = (flow.UnitEntityId.Get<UnitComponent>().position, flow.UnitEntityId.Get<UnitComponent>().spawnerEntity.Get<UnitSpawnerBaseComponent>());
        if (!await context.ShowFilm(new ShowRewardedAdFlow(new RvAnalyticData("ad_unit", "unit_unlock", flow.UnitKey, false)))) return;
        analytics.Send(new ShowRewardedAnalyticsEvent($"Ad_Unit_{flow.UnitKey}", null));
        context.Execute(new OpenUnitCommand(flow.UnitKey, spawner.key, spawner.type, place, amount));
        context.PublishEvent(new UnitAdUnblockRequestedEventData(flow.UnitEntityId));
        world.System<ConstructionUnitSaleSystem>().ShowGain(currencies.Get(currency), amount);
        context.PublishEvent(new UINotificationMessageEventData(UiConstants.Messages.UNIT_FREE, Amounts.Say(BigString.ToString(amount), currency), LocalizationService.Localize(unit.Key)));
        await Wait.NextFrame();
    }

    /// <summary>
    /// The drop is checked first: a unit without one gives that reason even if no advert is ready
    /// either. Null means that nothing stands in the way.
    /// </summary>
    AlertDialogWidget? Refuse(UnitModel unit) =>
        !unit.HasDrop ? AlertDialogWidget.Ok(UiConstants.Alert.UNIT_NO_DROP)
        : !advertising.IsRewardedAvailable ? AlertDialogWidget.Ok(UiConstants.Alert.ADS_NOT_AVAILABLE)
        : null;
}
