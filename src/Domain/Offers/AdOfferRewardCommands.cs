/*
 * Pays out ad offers and takes the price for skipping a film. The two commands are independent:
 * the skip only removes the currency, so the reward needs a GrantAdOfferRewardCommand of its own.
 * A check that fails logs an error and leaves the balance and the drop queue untouched.
 */
namespace Grellix.Domain;

/// <summary>Queues what an offer gives. The film was watched, or a Key has paid.</summary>
public readonly record struct GrantAdOfferRewardCommand(IAdOfferModel AdOfferModel) : ICommand;

/// <summary>Pays with Keys in place of a short film.</summary>
public readonly record struct SkipAdOfferForCurrencyCommand(string SkipCurrencyKey, BigDouble Price) : ICommand;

public sealed class AdOfferRewardCommandsHandler(CurrenciesModel currencies, IAnalytics analytics) : ICommandHandler<GrantAdOfferRewardCommand>, ICommandHandler<SkipAdOfferForCurrencyCommand>
{
    public void Execute(CommandContext context, GrantAdOfferRewardCommand command)
    {
        var offer = command.AdOfferModel.GetOffer();
        if (string.IsNullOrEmpty(offer.CurrencyKey))
        {
            Log.Error("Unknown offer currency");
            return;
        }

        // The lookup serves the analytics alone; the drop below is queued whether or not the
        // currency is found.
        if (currencies.TryGet(offer.CurrencyKey, out var currency))
            analytics.Send(new TransactionEvent(TransactionEvent.NewId(), DropSources.AdOffer, AnalyticsNumbers.ToLong(offer.Amount), currency, "GrantAdOffer", offer.OfferKey));
        // The currency is not added here: it travels as the single drop of a loot box through the
        // queue.
        var reward = Drop.LootBox("lootbox", "af_offer", [Drop.BigDouble("currency", offer.CurrencyKey, offer.Amount)]);
        context.Execute(new QueueDropCommand(reward, DropSourceType.Ads, DropSources.AdOffer, offer.OfferKey, false, ScreenType.General));
    }

    public void Execute(CommandContext context, SkipAdOfferForCurrencyCommand command)
    {
        var keys = currencies.Get(command.SkipCurrencyKey);
        // Both checks must pass before anything is taken: enough of the currency, and a currency
        // of the TreasureKey category.
        if (!keys.IsEnough(command.Price)) Log.Error($"No enough keys {keys.Key}");
        else if (keys.Category != CurrencyCategory.TreasureKey) Log.Error($"{keys.Key} is not key ad currency");
        else
        {
            // Spending is reported as a negative amount: a price of 3 goes out as -3.
            analytics.Send(new TransactionEvent(TransactionEvent.NewId(), keys.Key, -AnalyticsNumbers.ToLong(command.Price), keys, "SkipAdOffer", keys.Key));
            keys.Data.RemoveAmount(command.Price);
        }
    }
}
