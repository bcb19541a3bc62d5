/*
 * Opens the screen of plans and gives what a running plan owes. The first runner reports the
 * visit, notes that the plans were seen and pushes the screen. The second finds a running plan,
 * syncs it, asks again whether something is due, and only then executes gift and present as one
 * batch and starts DropOpeningFlow.
 */
namespace Grellix.Game;

/// <summary>Shows the plans.</summary>
/// <param name="Source">From where, for reports.</param>
public readonly record struct OpenSubscriptionFlow(string Source) : IFlow;

/// <summary>Gives what a running plan has promised: its gift, then a present each day.</summary>
public readonly record struct SubscriptionRewardFlow : IFlow;

public sealed class OpenSubscriptionFlowRunner(IPylonAnalytics analytics, GamePropertiesModel properties, NewButtons buttons) : IFlowRunner<OpenSubscriptionFlow>
{
    public async Task Execute(FlowContext context, OpenSubscriptionFlow flow)
    {
        analytics.ReportShopEntered(new ShopAnalyticsData(flow.Source, "subscription", ""));
        // Written on the first visit only; later ones execute no command for it.
        if (!properties.Get(GameProperties.Booleans.PlansSeen)) context.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.PlansSeen, true));
        buttons.Meet(context, HudButton.Plans);
        await NavigatorRoutes.PushSubscription(context.RootNavigator, flow.Source);
    }
}

public sealed class SubscriptionRewardFlowRunner(SubscriptionsModel plans) : IFlowRunner<SubscriptionRewardFlow>
{
    public Task Execute(FlowContext context, SubscriptionRewardFlow flow) =>
        plans.TryFind(static plan => plan.HasSubscription, out var plan) && IsDue(plan) ? Reward(context, plan) : Task.CompletedTask;

    /// <summary>
    /// An outstanding gift is enough, even if NeedToReward is false; once it is given, NeedToReward
    /// alone decides.
    /// </summary>
    static bool IsDue(SubscriptionModel plan) => !plan.RewardedInstantly || plan.NeedToReward;

    static Task Reward(FlowContext context, SubscriptionModel plan)
    {
        context.Execute(new SyncSubscriptionsCommand()); // the store knows whether it still runs, and whether the clock was put back
        // The sync may have ended the plan or changed what is due, so both questions are asked
        // again.
        if (!plan.HasSubscription || !IsDue(plan)) return Task.CompletedTask;

        var presents = new BatchCommand();
        if (!plan.RewardedInstantly) presents.Add(new RewardInstantlySubscriptionCommand(plan.Key));
        // Added in either case, so a new plan brings gift and first present together, in this
        // order.
        presents.Add(new UpdateSubscriptionRewardCommand(plan.Key));
        context.Execute(presents);
        return context.InitiateFlow(new DropOpeningFlow());
    }
}
