/*
 * Starts plans, matches them with the store and hands out their gifts. InitialSubscriptionsCommand
 * has to run first, so that the plans have records. After that SyncSubscriptionsCommand sets which
 * plans run, and the two reward commands build drops, report them, queue them and then write down
 * that they were given. Whether a present is due is told by SubscriptionModel.NeedToReward, from
 * the time that is saved here.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new plans.</summary>
public readonly record struct InitialSubscriptionsCommand : ICommand;

/// <summary>A plan begins. Committed with its purchase.</summary>
public readonly record struct ActivateSubscriptionCommand(string SubscriptionKey) : ICommand;

/// <summary>Asks the store which plans run. Days that lie in the future, because the clock was put back, count as today.</summary>
public readonly record struct SyncSubscriptionsCommand : ICommand;

/// <summary>Gives a plan's gift.</summary>
public readonly record struct RewardInstantlySubscriptionCommand(string SubscriptionKey) : ICommand;

/// <summary>Gives the present of the day.</summary>
public readonly record struct UpdateSubscriptionRewardCommand(string SubscriptionKey) : ICommand;

public sealed class InitialSubscriptionsCommandHandler(GameData gameData, LookupCollection<SubscriptionDef> defs, ITimeService time) : ICommandHandler<InitialSubscriptionsCommand>
{
    public void Execute(CommandContext context, InitialSubscriptionsCommand command)
    {
        foreach (var def in defs.Items)
        {
            var record = gameData.Subscriptions.Lookup.GetOrCreate(def.key, out var isNew);
            // A new record counts as rewarded today, so NeedToReward stays false until the day
            // changes. Older records keep their time, which makes the command repeatable.
            if (isNew) record.LastRewardTime.Value = time.Now;
        }
    }
}

public sealed class SubscriptionCommandsHandler(SubscriptionsModel plans, CurrenciesModel currencies, ITimeService time, IAnalytics analytics, IStore store) :
    ICommandHandler<ActivateSubscriptionCommand>,
    ICommandHandler<SyncSubscriptionsCommand>,
    ICommandHandler<RewardInstantlySubscriptionCommand>,
    ICommandHandler<UpdateSubscriptionRewardCommand>
{
    /// <summary>
    /// Only sets the flag; the gifts have their own commands. The next sync overwrites it with the
    /// store's answer.
    /// </summary>
    public void Execute(CommandContext context, ActivateSubscriptionCommand command) => plans.Get(command.SubscriptionKey).HasSubscription = true;

    public void Execute(CommandContext context, SyncSubscriptionsCommand command)
    {
        foreach (var plan in plans.Values)
        {
            // The store decides both ways: with 0 days left a running plan ends, with 1 it runs.
            plan.HasSubscription = store.DaysLeft(plan.Key) > 0;
            time.MendBegin(plan.Data.LastRewardTime);
        }
    }

    public void Execute(CommandContext context, RewardInstantlySubscriptionCommand command)
    {
        var plan = plans.Get(command.SubscriptionKey);
        // InstantDrop has already multiplied a currency amount by the counted days: an amount of
        // 5, with 40 days played and at most 30 counted, gives 150.
        var drop = context.Execute(new BuildDropCommand(plan.InstantDrop), default(Drop));
        Report(plan, TransactionEvent.NewId(), drop, "SubscriptionReward");
        context.Execute(new QueueDropCommand(drop, DropSourceType.Iap, "subscription_instant_reward", plan.Key, false, ScreenType.General));
        plan.Data.RewardedInstantly.Value = true;
    }

    public void Execute(CommandContext context, UpdateSubscriptionRewardCommand command)
    {
        var (plan, transactionId) = (plans.Get(command.SubscriptionKey), TransactionEvent.NewId());
        // Collected into an array because Select is lazy: the reports and the box have to get the
        // same drops, not build them twice.
        Drop[] drops = [.. plan.Drops.Select(def => context.Execute(new BuildDropCommand(def), default(Drop)))];
        // All drops of one present share the transaction id, so analytics can join them.
        foreach (var drop in drops) Report(plan, transactionId, drop, "UpdateSubscriptionReward");
        var box = Drop.LootBox("subscription_box", $"{plan.Key}_subscription_box", drops);
        context.Execute(new QueueDropCommand(box, DropSourceType.Iap, DropSources.DailyPresent, plan.Key, false, ScreenType.General));
        // Closes the day: NeedToReward compares whole days, so it holds again only once the day
        // number has grown.
        plan.Data.LastRewardTime.Value = time.Now;
    }

    void Report(SubscriptionModel plan, string transactionId, Drop drop, string reason)
    {
        // Drops that aren't a currency are left out of analytics; the player gets them all the
        // same.
        if (currencies.TryGet(drop.ItemKey, out var currency)) analytics.Send(new TransactionEvent(transactionId, plan.Key, drop.ReportedAmount(), currency, reason, plan.Key));
    }
}
