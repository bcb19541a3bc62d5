/*
 * Runs the rewarded film offers from the question to the reward. OpenAdOfferFlowRunner marks the
 * model as waiting, pushes the menu, turns the answer into a watched film or a spent key, and
 * starts OpenAdOfferRewardFlow on the same model only after a grant. That second runner finds the
 * queued drop by its source and offer key, shows it beside a few store items, and then starts the
 * opening of drops. MineAdOfferFlowRunner has no menu of its own and queues its drop itself. Both
 * ways to a film go through Films.ShowFilm, which pauses and resumes around it.
 */
namespace Grellix.Game;

/// <summary>Asks whether the player wants to watch a short film for what is offered, and gives it.</summary>
public readonly record struct OpenAdOfferFlow(IAdOfferModel AdOfferModel) : IFlow;

/// <summary>Shows the reward that was queued, and beside it what the store sells of the same.</summary>
public readonly record struct OpenAdOfferRewardFlow(IAdOfferModel AdOfferModel) : IFlow;

/// <summary>Gives an amount of a currency for a short film, as the sign of a mine offers it.</summary>
public readonly record struct MineAdOfferFlow(string CurrencyKey, BigDouble Amount) : IFlow;

/// <summary>What the player has answered.</summary>
public enum AdOfferWindowResult
{
    Close = 0,
    Watch = 1,
    Skip = 2,
}

public sealed class OpenAdOfferFlowRunner(IAdvertising advertising, IAnalytics analytics, CurrenciesModel currencies) : IFlowRunner<OpenAdOfferFlow>
{
    /// <summary>
    /// Must agree with SKIP_AMOUNT in AdOfferWindowState: that one is shown, this one is charged.
    /// </summary>
    const int SKIP_PRICE = 1;

    public async Task Execute(FlowContext context, OpenAdOfferFlow flow)
    {
        var model = flow.AdOfferModel;
        if (!advertising.IsRewardedAvailable || !model.IsAvailable)
        {
            Log.Error(!advertising.IsRewardedAvailable ? "RV is not available!" : model.IsWaitingReward ? "Ad offer is opened!" : "Ad offer is not available!");
            return;
        }

        model.IsWaitingReward = true; // nothing replaces it meanwhile
        // Read once, so that the menu, the film, the price and the analytics all speak of the same
        // offer.
        var (offer, isTaken) = (model.GetOffer(), false);
        try
        {
            AdOfferWindowResult answer;
            // Interruption is allowed only while the menu waits for an answer. The scope ends
            // before the film or the payment begins.
            using (context.AllowFlowInterruption(this)) answer = await NavigatorRoutes.PushAdOfferMenu(context.RootNavigator, offer);
            isTaken = answer switch
            {
                AdOfferWindowResult.Watch => await Watch(context, model, offer),
                AdOfferWindowResult.Skip => PayWithKey(context, model, offer),
                _ => false,
            };
            if (!isTaken) return;
            using (context.AllowFlowInterruption(this)) await context.InitiateFlow(new OpenAdOfferRewardFlow(model));
        }
        finally
        {
            // Runs after an exception in the reward flow too, because isTaken is already true by
            // then. After Close, a film broken off or too few keys, it is false: nothing is hidden
            // and only the waiting mark is released.
            if (isTaken) context.Execute(new HideRVOfferCommand());
            model.IsWaitingReward = false;
        }
    }

    async Task<bool> Watch(FlowContext context, IAdOfferModel model, AdOfferData offer)
    {
        // Without a finished film there is neither an event nor a grant, and Execute ends as if
        // the menu had been closed.
        if (!await context.ShowFilm(new ShowRewardedAdFlow(new RvAnalyticData("ad_offer", "currency", offer.CurrencyKey ?? "", true)) { IsChosen = true })) return false;
        analytics.Send(new ShowRewardedAnalyticsEvent(offer.CurrencyKey, AnalyticsNumbers.Text(AnalyticsNumbers.ToLong(offer.Amount))));
        context.Execute(new GrantAdOfferRewardCommand(model));
        return true;
    }

    /// <summary>Price and reward are one transaction.</summary>
    bool PayWithKey(FlowContext context, IAdOfferModel model, AdOfferData offer)
    {
        // The balance is checked here again, since the check of the window lies before the answer.
        // An unknown currency or less than one key counts as not taken.
        if (!currencies.TryGet(offer.SkipCurrencyKey, out var keys) || !keys.IsEnough(SKIP_PRICE)) return false;
        var batch = new BatchCommand();
        batch.Add(new SkipAdOfferForCurrencyCommand(keys.Key, SKIP_PRICE));
        batch.Add(new GrantAdOfferRewardCommand(model));
        context.Execute(batch);
        // Sent after the batch, so a transaction that throws leaves no event of a used key.
        analytics.Send(new AdKeyUsedAnalyticsEvent(offer.CurrencyKey, keys.Key));
        return true;
    }
}

public sealed class OpenAdOfferRewardFlowRunner(StoreItemsModel items, GameData gameData) : IFlowRunner<OpenAdOfferRewardFlow>
{
    const int MAX_PURCHASES_COUNT = 3;

    public async Task Execute(FlowContext context, OpenAdOfferRewardFlow flow)
    {
        var offer = flow.AdOfferModel.GetOffer();
        // The last match in the order of the dictionary, if several drops of this offer are
        // queued; null if there is none.
        var queued = gameData.Drops.Dict.LastOrDefault(drop => drop.SourceName == DropSources.AdOffer && drop.SourceKey == offer.OfferKey);
        // Availability is checked before the cut, so sold-out items use up no place: of five found
        // with the first two unavailable, the other three are shown.
        List<string> purchases = [.. items.FindByCurrency(offer.CurrencyKey!, BigDouble.Zero).Where(static item => item.IsAvailable).Select(static item => item.Key).Take(MAX_PURCHASES_COUNT)];
        if (purchases.Count > 0 && queued is not null)
        {
            using (context.AllowFlowInterruption(this)) await NavigatorRoutes.PushAdOfferRewardWithPurchases(context.RootNavigator, purchases, flow.AdOfferModel, queued.Guid);
        }

        // Reached with or without the page, so the queue is opened even if the store has nothing
        // fitting to sell.
        await context.InitiateFlow(new DropOpeningFlow());
    }
}

public sealed class MineAdOfferFlowRunner(IAdvertising advertising, IAnalytics analytics, CurrenciesModel currencies) : IFlowRunner<MineAdOfferFlow>
{
    const string Source = "mine_world_offer";

    public async Task Execute(FlowContext context, MineAdOfferFlow flow)
    {
        if (!advertising.IsRewardedAvailable) Log.Error("Reward is not available!"); // the player is told by the attempt
        if (!await context.ShowFilm(new ShowRewardedAdFlow(new RvAnalyticData(Source, "currency", flow.CurrencyKey, false)))) return;

        // The whole number serves the analytics only; the drop below keeps the full BigDouble.
        var amount = AnalyticsNumbers.ToLong(flow.Amount);
        analytics.Send(new ShowRewardedAnalyticsEvent($"Mine_World_Offer_{flow.CurrencyKey}", AnalyticsNumbers.Text(amount)));
        // Only this event needs the currency model. The drop is queued even if the key is not
        // found.
        if (currencies.TryGet(flow.CurrencyKey, out var currency))
            analytics.Send(new TransactionEvent(TransactionEvent.NewId(), flow.CurrencyKey, amount, currency, "MineAdOffer", flow.CurrencyKey));
        context.Execute(new QueueDropCommand(Drop.BigDouble("currency", flow.CurrencyKey, flow.Amount), DropSourceType.InGame, Source, flow.CurrencyKey, false, ScreenType.General));
    }
}

static class Films
{
    /// <summary>The place stands still meanwhile, and goes on whatever happens.</summary>
    /// <returns>Whether he has watched to the end.</returns>
    public static async Task<bool> ShowFilm(this FlowContext context, ShowRewardedAdFlow film)
    {
        context.Execute(new PauseCommand());
        try
        {
            // The await has to stay inside the try: if the task were returned as it is, the
            // finally would resume the game while the film still runs.
            return await context.InitiateFlow(film, default(bool));
        }
        finally
        {
            context.Execute(new ResumeCommand());
        }
    }
}
