/*
 * Changes what the shop knows of the player: plans, gifts and purchase records. Plans and
 * purchases are altered in place, while gifts are taken one by one and leave as a single queued
 * loot box. The paying and nonpaying commands share one handler because both work on the same
 * purchase records.
 */
namespace Grellix.Domain;

/// <summary>Ends all plans. The store brings back those that are paid for.</summary>
public readonly record struct ClearSubscriptionCommand : ICommand;

/// <summary>All gifts that are ready in one box.</summary>
public readonly record struct CollectAllStoreGiftsCommand : ICommand;

public sealed class ClearSubscriptionCommandHandler(SubscriptionsModel plans) : ICommandHandler<ClearSubscriptionCommand>
{
    public void Execute(CommandContext context, ClearSubscriptionCommand command)
    {
        foreach (var plan in plans.Values) plan.HasSubscription = false;
    }
}

public sealed partial class CollectStoreGiftCommandHandler : ICommandHandler<CollectAllStoreGiftsCommand>
{
    public void Execute(CommandContext context, CollectAllStoreGiftsCommand command)
    {
        // Filling the array runs Take for each chosen gift at once, so all of them are taken
        // before the box is queued.
        Drop[] drops = [.. gifts.Values.FindAll(static gift => gift is { IsReady: true, IsAvailable: true }).Select(gift => Take(gift, null))];
        context.Execute(new QueueDropCommand(Drop.LootBox("lootbox", DropSources.Gift, drops), DropSourceType.InGame, DropSources.Gift, "all", false, ScreenType.General));
    }
}

/// <summary>Makes the player a paying one.</summary>
public readonly record struct SetUserPayingCommand : ICommand;

/// <summary>Forgets all purchases.</summary>
public readonly record struct SetUserNonpayingCommand : ICommand;

public sealed class SetPurchasesCountCommandHandler(UdPurchasesRepo repo) : ICommandHandler<SetUserPayingCommand>, ICommandHandler<SetUserNonpayingCommand>
{
    /// <summary>
    /// Each run adds one purchase under a debug key, so three runs count as three.
    /// </summary>
    public void Execute(CommandContext context, SetUserPayingCommand command) => repo.Lookup.GetOrCreate("debug_paying", out _).PurchasesCount.Value++;

    public void Execute(CommandContext context, SetUserNonpayingCommand command)
    {
        // Removes real purchase records along with the debug one.
        foreach (var key in repo.Lookup.Keys()) repo.Lookup.Remove(key);
    }
}
