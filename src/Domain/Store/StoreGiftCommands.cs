namespace Grellix.Domain;

/// <summary>Creates the records of new gifts. Their first wait begins.</summary>
public readonly record struct InitialConfigureStoreGiftsCommand : ICommand;

public sealed class InitialConfigureStoreGiftsCommandHandler(GameData gameData, LookupCollection<StoreGiftDef> defs, ITimeService time)
    : ICommandHandler<InitialConfigureStoreGiftsCommand>
{
    public void Execute(CommandContext context, InitialConfigureStoreGiftsCommand command)
    {
        foreach (var (key, _) in defs)
        {
            var gift = gameData.Gifts.Lookup.GetOrCreate(key, out var isNew);
            if (isNew) gift.LastCollect.Value = time.Now;
        }
    }
}

/// <summary>Ends the wait for all gifts, so that whoever sees the shop for the first time finds them there.</summary>
public readonly record struct LayOutStoreGiftsCommand : ICommand;

public sealed class LayOutStoreGiftsCommandHandler(StoreGiftsModel gifts) : ICommandHandler<LayOutStoreGiftsCommand>
{
    public void Execute(CommandContext context, LayOutStoreGiftsCommand command)
    {
        foreach (var gift in gifts.Values) gift.Data.LastCollect.Value = default;
    }
}

/// <summary>Queues a gift that is ready, and lets the next wait begin.</summary>
/// <param name="GiftKey">The gift.</param>
/// <param name="ConstructionKey">The shop's name for reports.</param>
public readonly record struct CollectStoreGiftCommand(string GiftKey, string? ConstructionKey = "") : ICommand;

public sealed partial class CollectStoreGiftCommandHandler(StoreGiftsModel gifts, ITimeService time, IAnalytics analytics)
    : ICommandHandler<CollectStoreGiftCommand>
{
    public void Execute(CommandContext context, CollectStoreGiftCommand command)
    {
        if (!gifts.TryGet(command.GiftKey, out var gift))
        {
            Log.Error($"No gift with key {command.GiftKey}");
            return;
        }

        if (!gift.IsReady)
        {
            Log.Error($"Gift {command.GiftKey} is not ready");
            return;
        }

        context.Execute(new QueueDropCommand(Take(gift, command.ConstructionKey), DropSourceType.InGame, DropSources.Gift, gift.CurrencyKey, false, ScreenType.General));
        context.PublishEvent(default(OnStoreGiftCollectedEventData));
    }

    Drop Take(StoreGiftModel gift, string? shopName)
    {
        var drop = Drop.BigDouble("currency", gift.CurrencyKey, gift.Amount);
        analytics.Send(new TransactionEvent(TransactionEvent.NewId(), shopName, drop.ReportedAmount(), gift.CurrencyModel, "StoreGift", gift.CurrencyKey));
        gift.Data.LastCollect.Value = time.Now;
        return drop;
    }
}
