/*
 * Turns reward definitions and extra currencies into drops, queues them as a single lootbox and
 * starts the flow that opens the queue. TryQueue writes the lootbox in one batch with the command
 * that the caller may have given, and the transactions are reported only once that has succeeded.
 * OnCollectFinish hears false if there was nothing to give or the batch was refused, otherwise
 * true, even if the opening throws.
 */
namespace Grellix.Game;

public sealed class GeneralDropFlowRunner(IAnalytics analytics) : IFlowRunner<GeneralDropFlow>
{
    public async Task Execute(FlowContext context, GeneralDropFlow flow)
    {
        var drops = BuildDrops(context, flow.Drops, flow.ExtraCurrencies);
        if (drops.Count == 0 || !TryQueue(context, flow, drops))
        {
            flow.OnCollectFinish?.Invoke(false);
            return;
        }

        foreach (var drop in drops)
            analytics.Send(new IAPCurrencyTransactionEvent(flow.ShopKey, drop.ItemKey, drop.ReportedAmount(), $"currency {drop.ItemKey} transacted", flow.Key));
        try
        {
            await context.InitiateFlow(new DropOpeningFlow());
        }
        finally
        {
            flow.OnCollectFinish?.Invoke(true); // it is in the queue, whatever became of its page
        }
    }

    /// <summary>One for each currency, whatever it comes from.</summary>
    internal static List<Drop> BuildDrops(FlowContext context, IReadOnlyList<DropDef>? defs, IReadOnlyList<GeneralCurrency>? extraCurrencies)
    {
        List<Drop> drops = [.. (defs ?? []).Select(def => context.Execute(new BuildDropCommand(def), default(Drop)))];
        foreach (var (key, extra) in extraCurrencies ?? [])
        {
            var amount = extra;
            // A currency that is already in the list is taken out and added again with the sum: 50
            // from a definition and 20 extra become one drop of 70 at the end.
            if (drops.FindIndex(drop => drop.ItemTypeIs("currency") && drop.ItemKey == key) is >= 0 and var same)
            {
                amount += drops[same].AmountTypeIs(DropAmountType.Int) ? drops[same].IntAmount : drops[same].BigDoubleAmount;
                drops.RemoveAt(same);
            }

            drops.Add(Drop.BigDouble("currency", key, amount));
        }

        return drops;
    }

    /// <summary>False if what belongs to the reward was refused, as when it is claimed a second time.</summary>
    static bool TryQueue(FlowContext context, GeneralDropFlow flow, List<Drop> drops)
    {
        var batch = new BatchCommand();
        if (flow.CommitWith is { } own) batch.Add(own);
        batch.Add(new QueueDropCommand(
            Drop.LootBox("lootbox", flow.Key, [.. drops]), DropSourceType.InGame, DropSources.GeneralOf + flow.Key, flow.Key, flow.NewCollectScreen, flow.ScreenType));
        try
        {
            context.Execute(batch);
            return true;
        }
        catch (InvalidOperationException refusal)
        {
            // With a transaction still active the exception goes on to the caller, and
            // OnCollectFinish isn't called. Otherwise the refusal only becomes false.
            if (App.Current.UserDataService.Root.IsTransactionActive) throw; // half written
            Log.Warning($"The reward '{flow.Key}' isn't given: {refusal.Message}");
            return false;
        }
    }
}
