/*
 * Builds a popup that shows a zone's timer, a list of boosters and, while the zone is globally
 * cleared, a button that ends the wait for a price. A purchase runs Skip, which closes the popup
 * and then hands the rest to SkipUnitZoneGlobalTimerFlow. The zone is looked up by its key at each
 * use, so no copy of it is kept between builds.
 */
namespace Grellix.Game;

/// <summary>Asks whether the wait for a zone is worth its price.</summary>
public sealed record UnitZoneGlobalTimerMenuWidget(string UnitZoneKey) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class UnitZoneGlobalTimerMenuState(UnitZonesModel zones, CurrenciesModel currencies, World world) : BuildState<UnitZoneGlobalTimerMenuWidget>
{
    const float TopPadding = 20;
    const string CONTEXT_CATEGORY_KEY = "unit_zone_timer_skip";

    static readonly string[] boosters = ["TimedSilverBooster", "TimedGoldBooster"];

    UnitZoneModel UnitZone => zones.Get(Widget.UnitZoneKey);

    protected override Widget Build(BuildContext context)
    {
        return new PopupWidget("UNIT_ZONE_TIMER_TITLE")
        {
            OnClose = Widget.OnClose,
            Content = new ColumnWidget
            {
                CrossAlignment = Alignment.Center,
                Children = [new SpacerWidget(0, TopPadding), new UnitZoneTimerInfoWidget(Widget.UnitZoneKey), new PurchasesListWidget(boosters, CONTEXT_CATEGORY_KEY), UnitZone.IsGlobalCleared ? BuildPrice() : new EmptyWidget()],
            },
        };
    }

    /// <summary>Who can't pay stays here, and is offered what he lacks.</summary>
    CostButtonWidget BuildPrice()
    {
        var price = new Dictionary<string, BigDouble> { [UnitZone.GlobalTimerSkipCurrency] = UnitZone.GlobalTimerSkipCost };
        return new CostButtonWidget(price, UnitZone.Key) { Interactable = currencies.CanPay(price), IsOnOwnPage = true, OnBuy = Skip };
    }

    void Skip()
    {
        // Closing goes before the flow, which isn't awaited. Paying here already was the answer,
        // so the flow is told not to ask again.
        Widget.OnClose?.Invoke();
        world.InitiateFlowOfTap(new SkipUnitZoneGlobalTimerFlow(Widget.UnitZoneKey, WithConfirmation: false)).Forget();
    }
}
