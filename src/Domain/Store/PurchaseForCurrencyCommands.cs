/*
 * Sells reward boxes for a currency of the game and creates the records behind them. The buying
 * handler looks the purchase up, checks the balance, takes the price, queues the built drops as
 * one loot box, then reports and asks for a save. Its checks all come before the payment, so a
 * refusal leaves the balance as it was.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of what is newly for sale.</summary>
public readonly record struct InitialConfigurePurchasesForCurrencyCommand : ICommand;

public sealed class InitialConfigurePurchasesForCurrencyCommandHandler(GameData gameData, LookupCollection<PurchaseForCurrencyDef> defs)
    : CreateRecordsHandler<InitialConfigurePurchasesForCurrencyCommand, PurchaseForCurrencyDef, PurchaseForCurrencyData>(defs, gameData.PurchasesForCurrency);

/// <summary>Pays for rewards and queues them as one box.</summary>
/// <param name="PurchaseKey">What is bought.</param>
/// <param name="CategoryKey">Where, for reports.</param>
public readonly record struct PurchaseForCurrencyAddDropCommand(string PurchaseKey, string? CategoryKey) : ICommand;

public sealed class PurchaseForCurrencyAddDropCommandHandler(PurchasesForCurrencyModel purchases, CurrenciesModel currencies, IAnalytics analytics)
    : ICommandHandler<PurchaseForCurrencyAddDropCommand>
{
    public void Execute(CommandContext context, PurchaseForCurrencyAddDropCommand command)
    {
        if (!purchases.TryGet(command.PurchaseKey, out var purchase)) throw new InvalidOperationException("Purchase not exists");
        var price = currencies.Get(purchase.PriceCurrency);
        if (!price.IsEnough(purchase.Price)) throw new InvalidOperationException("No currency");
        // Comes after the balance check, so an item without drops still throws when the player is
        // short; otherwise it ends here, unpaid, unreported and without a save request.
        if (purchase.ExtraDrops is null or []) return; // nothing to pay for

        // Paid before the drops are built, so whatever reads the balance while building them sees
        // it already reduced.
        price.Data.RemoveAmount(purchase.Price);
        Drop[] drops = [.. purchase.ExtraDrops.Select(def => context.Execute(new BuildDropCommand(def), default(Drop)))];
        context.Execute(new QueueDropCommand(Drop.LootBox(DropSources.Purchase, purchase.Key, drops), DropSourceType.Iap, DropSources.Purchase, purchase.Key, false, ScreenType.General));
        analytics.Send(new BuyPurchaseForCurrencyAnalyticsEvent(purchase.Key, command.CategoryKey));
        context.RequestUserDataSave(); // it is paid for
    }
}
