/*
 * Makes the records of currency packs and sells the packs. The sale first checks that the pack
 * exists, can be paid for and is ready again, and throws if not. Only then does it report, take
 * the price, start the delay and queue the reward as a drop.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new packs.</summary>
public readonly record struct InitialConfigureCurrencyPurchasesCommand : ICommand;

public sealed class InitialConfigureCurrencyPurchasesCommandHandler(GameData gameData, LookupCollection<CurrencyPurchaseDef> defs)
    : CreateRecordsHandler<InitialConfigureCurrencyPurchasesCommand, CurrencyPurchaseDef, CurrencyPurchaseData>(defs, gameData.CurrencyPurchases);

/// <summary>Pays for a pack of currency and queues it.</summary>
/// <param name="PurchaseKey">The pack.</param>
/// <param name="CategoryKey">Where it was bought, for reports.</param>
public readonly record struct CurrencyPurchaseAddDropCommand(string PurchaseKey, string? CategoryKey) : ICommand;

public sealed class CurrencyPurchaseAddDropCommandHandler(CurrencyPurchasesModel purchases, CurrenciesModel currencies, ITimeService time, IAnalytics analytics)
    : ICommandHandler<CurrencyPurchaseAddDropCommand>
{
    public void Execute(CommandContext context, CurrencyPurchaseAddDropCommand command)
    {
        if (!purchases.TryGet(command.PurchaseKey, out var pack)) throw new InvalidOperationException("Purchase not exists");
        var price = currencies.Get(pack.PriceCurrency);
        if (!price.IsEnough(pack.Price)) throw new InvalidOperationException("No currency");

        if (!pack.IsReady) throw new InvalidOperationException("Bought a moment ago");

        // Read once, as the reward can follow the player's income: the report and the drop must
        // name the same amount.
        var reward = pack.Reward;
        // A pack that gives nothing costs nothing: this leaves before anything is reported or
        // taken.
        if (reward == BigDouble.Zero) return;

        // Both reports carry this id, so that they can be matched: a price of 50 for 200 gives -50
        // and 200.
        var id = TransactionEvent.NewId();
        Report(price, -pack.Price);
        Report(pack.RewardCurrencyModel, reward);
        price.Data.RemoveAmount(pack.Price);
        // IsReady counts from here and stays false until the pack's delay is over.
        pack.Data.LastBought.Value = time.Now;
        context.Execute(new QueueDropCommand(Drop.BigDouble("currency", pack.RewardCurrency, reward), DropSourceType.Iap, DropSources.Purchase, pack.Key, false, ScreenType.General));
        context.RequestUserDataSave(); // it is paid for

        void Report(CurrencyModel currency, BigDouble change) =>
            analytics.Send(new TransactionEvent(id, command.CategoryKey, AnalyticsNumbers.ToLong(change), currency, "Purchase", pack.Key));
    }
}
