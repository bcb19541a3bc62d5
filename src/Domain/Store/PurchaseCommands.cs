/*
 * Turns a real-money purchase into queued rewards and a higher purchase count. The handler builds
 * the drops of the definition, puts the caller's extra drops after them, reports each one and
 * queues them together as one loot box. An unknown key throws before this handler changes
 * anything; PurchaseFlowRunner catches that and takes the receipt back.
 */
namespace Grellix.Domain;

/// <summary>Grants a purchase and counts it. Whoever has bought once is a paying player.</summary>
public readonly record struct PurchaseAddDropCommand(string PurchaseKey, IReadOnlyList<Drop>? ExtraDrops, bool NewCollectScreen) : ICommand;

public sealed class PurchaseAddDropCommandHandler(LookupCollection<PurchaseDef> purchases, UdPurchasesRepo repo, IAnalytics analytics) : ICommandHandler<PurchaseAddDropCommand>
{
    public void Execute(CommandContext context, PurchaseAddDropCommand command)
    {
        var key = command.PurchaseKey;
        if (!purchases.TryGet(key, out var def)) throw new InvalidOperationException("Purchase not exists");

        Drop[] drops = [.. def.drops.Select(part => context.Execute(new BuildDropCommand(part), default(Drop))), .. command.ExtraDrops ?? []];
        if (drops.Length > 0)
        {
            // Only the report depends on this: a key like "Starter_Offer" counts as "Special
            // Offer", in any casing.
            var shop = key.Contains("offer", StringComparison.OrdinalIgnoreCase) ? "Special Offer" : "Store";
            foreach (var drop in drops) analytics.Send(new IAPCurrencyTransactionEvent(shop, drop.ItemKey, drop.ReportedAmount(), "Purchase", key));
            context.Execute(new QueueDropCommand(Drop.LootBox(DropSources.Purchase, key, drops), DropSourceType.Iap, DropSources.Purchase, key, command.NewCollectScreen, ScreenType.General));
        }

        // Outside the check above, so a purchase without drops is counted and saved too.
        repo.Lookup.GetOrCreate(key, out _).PurchasesCount.Value++;
        context.RequestUserDataSave(); // it is paid for
    }
}
