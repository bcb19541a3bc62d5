namespace Grellix.Game;

/// <summary>Shows an offer, until its page is closed.</summary>
public readonly record struct OpenContextualOfferFlow(string OfferKey) : IFlow;

/// <summary>Shows an offer that has begun, once: only one in a pass, the others keep their wish.</summary>
public readonly record struct PopupContextualFlow : IFlow;

/// <summary>The same at once for an offer that has waited for exactly this condition. An event begins it right after its own page.</summary>
public readonly record struct PopupContextualWithConditionFlow(string Condition) : IFlow;

public sealed class OpenContextualOfferFlowRunner(ContextualOffersModel offers, World world) : IFlowRunner<OpenContextualOfferFlow>
{
    public async Task Execute(FlowContext context, OpenContextualOfferFlow flow)
    {
        var (offer, moment) = (offers.Get(flow.OfferKey), world.System<RightMomentSystem>());
        if (offer.IsPageOpen) return;

        offer.IsPageOpen = true;
        offer.ShouldPopUp = false; // he has seen it
        moment.Offered();
        try
        {
            if (offer.Type == ContextualOfferType.DiscoOffer)
            {
                await NavigatorRoutes.PushContextualDiscoOfferMenu(context.RootNavigator, offer.Key, context);
                return;
            }

            // What is bought there runs beside this flow.
            using (context.AllowFlowInterruption(this)) await NavigatorRoutes.PushContextualOfferMenu(context.RootNavigator, offer.Key);
        }
        finally
        {
            offer.IsPageOpen = false;
            moment.Offered();
        }
    }
}

public sealed class PopupContextualFlowRunner(ContextualOffersModel offers, World world, GamePropertiesModel properties, IStore store, StoreItemsModel items, GuidanceModel guidance) : IFlowRunner<PopupContextualFlow>
{
    public async Task Execute(FlowContext context, PopupContextualFlow flow)
    {
        if (properties.Get(GameProperties.Booleans.CheatSkipPopups) || guidance.Own is { Kind: StepKind.Pay or StepKind.HandIn }) return; // he is about to do what he has come for
        if (offers.FindNextPopup(store, items) is not { } offer) return;
        if (offer.Def.delayAfterTrigger > 0)
        {
            await Wait.Seconds(offer.Def.delayAfterTrigger);
            if (!world.System<RightMomentSystem>().MayOffer || !offer.IsAvailable) return;
        }

        await offers.PopUp(context, offer);
    }
}

public sealed class PopupContextualWithConditionFlowRunner(ContextualOffersModel offers, TutorialsModel tutorials, IStore store, StoreItemsModel items) : IFlowRunner<PopupContextualWithConditionFlow>
{
    public Task Execute(FlowContext context, PopupContextualWithConditionFlow flow) =>
        !tutorials.IsAnyTutorialActive && offers.FindNextPopup(store, items, flow.Condition) is { } offer ? offers.PopUp(context, offer) : Task.CompletedTask;
}

static class OfferPopups
{
    /// <summary>Of those that want to open by themselves, that the player can nearly pay, and that sell something else than he has just bought, the one with the highest priority.</summary>
    /// <param name="offers">All offers.</param>
    /// <param name="store">It knows what he has.</param>
    /// <param name="items">They know what they bring.</param>
    /// <param name="condition">Only those that have waited for exactly this. Nothing: all.</param>
    public static ContextualOfferModel? FindNextPopup(this ContextualOffersModel offers, IStore store, StoreItemsModel items, string? condition = null)
    {
        ContextualOfferModel? next = null;
        var bought = World.Default.System<RightMomentSystem>().Bought;
        foreach (var offer in offers.Values)
            if (offer is { ShouldPopUp: true, MayShowItself: true } && (condition is null || offer.Def.conditionPredicate?.Expression == condition)
                && (next is null || offer.GetPopupPriority() > next.GetPopupPriority()) && store.IsWithinReach(offer.StoreItemKey) && !items.CurrenciesOf(offer.StoreItemKey).Intersect(items.CurrenciesOf(bought)).Any())
                next = offer;
        return next;
    }

    public static Task PopUp(this ContextualOffersModel offers, FlowContext context, ContextualOfferModel offer)
    {
        offer.ShouldPopUp = false;
        context.Execute(new SavePopupTimeCommand(offer.Key));
        offers.SendEvent(offer, "automatic", "opened");
        return context.InitiateFlow(new OpenContextualOfferFlow(offer.Key));
    }
}
