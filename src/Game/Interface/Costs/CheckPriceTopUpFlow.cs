namespace Grellix.Game;

/// <summary>Before a purchase: offers what would cover a price that is too high, otherwise buys. What he carries or what waits in a mine isn't sold: he is told so, or shown the way there.</summary>
/// <param name="ShopName">Where the player is, for the analytics. Mostly the key of what he buys.</param>
/// <param name="Prices">In the order in which they are looked at.</param>
/// <param name="BuyAction">Buys. It checks for itself whether the player can pay.</param>
/// <param name="MaxPurchasesCount">How much is offered at once.</param>
/// <param name="WaitForCollect">Whether the offer waits until its reward has been collected.</param>
/// <param name="AfterTopUpBuy">Hears once, after something was offered, whether the prices are covered now.</param>
/// <param name="AsksItself">What buys also asks whether he wants to pay Gems, or its page is the question. Otherwise he is asked here.</param>
/// <param name="SaysMissing">Its button is grey. If no pack is large enough, he hears what is missing and who brings it.</param>
public readonly record struct CheckPriceTopUpFlow(
    string ShopName,
    IReadOnlyDictionary<string, BigDouble> Prices,
    Action? BuyAction,
    int MaxPurchasesCount = 1,
    bool WaitForCollect = false,
    Action<bool>? AfterTopUpBuy = null,
    bool AsksItself = false,
    bool SaysMissing = false) : IFlow;

public sealed class CheckPriceTopUpFlowRunner(StoreItemsModel items, CurrenciesModel currencies, HeroesModel heroes, UpgradesModel upgrades, GuidanceModel guidance, Sources sources, QuestsModel quests, QuestGoalsModel goals, World world, IAnalytics analytics, IPylonAnalytics pylonAnalytics)
    : IFlowRunner<CheckPriceTopUpFlow>
{
    const string REASON = "TopUp";

    /// <summary>Whoever taps once more so soon after he has paid hasn't seen the new price, and asks for nothing.</summary>
    const double SecondsAfterPurchase = 0.5;

    double paidAt = double.NegativeInfinity;

    public async Task Execute(FlowContext context, CheckPriceTopUpFlow flow)
    {
        // What the player starts on the offer's page, or what buys, may run though this flow hasn't ended yet.
        using var interruption = context.AllowFlowInterruption(this);
        foreach (var (currency, amount) in flow.Prices.OrderBy(IsCarried)) // what he carries helps only if nothing else is missing
        {
            if (currencies.Get(currency).IsEnoughWithAutoCollect(amount)) continue;
            if (Clock.UnscaledTime < paidAt + SecondsAfterPurchase)
            {
                flow.AfterTopUpBuy?.Invoke(false);
                return;
            }

            if (IsCarried(new(currency, amount)))
            {
                await NavigatorRoutes.Alert(context.RootNavigator, AlertDialogWidget.Ok(UiConstants.Alert.IN_LOAD));
                flow.AfterTopUpBuy?.Invoke(false);
                return;
            }

            List<string> keys = [.. items.FindByCurrency(currency, amount).Where(static item => item.IsAvailable).Select(static item => item.Key)];
            if (flow.SaysMissing && keys.Count == 0 && currency == CurrencyKeys.HardCurrency)
            {
                await NavigatorRoutes.Alert(context.RootNavigator, AlertDialogWidget.Ok(UiConstants.Alert.GEMS).WithArgs(SayLacking(currency, amount)));
                flow.AfterTopUpBuy?.Invoke(false);
                return;
            }

            if (flow.SaysMissing && keys.Count == 0 && FindReward(currency, amount) is var (quest, reward))
            {
                var isClaimed = await NavigatorRoutes.Alert(context.RootNavigator, AlertDialogWidget.Message(UiConstants.Alert.IN_QUEST).WithArgs(SayLacking(currency, amount), reward)
                    .WithTwoButtons(new AlertDialogButtonWidget(UiConstants.Guidance.CLAIM, true), AlertDialogWidget.CancelBtn));
                if (isClaimed) world.Claim(quest);
                flow.AfterTopUpBuy?.Invoke(false);
                return;
            }

            var ready = FindInMine(currency, amount) ?? FindStall(currency);
            if ((ready ?? (flow.SaysMissing && keys.Count == 0 ? FindPrey(currency, amount) : null)) is { } step)
            {
                if ((ready is not null && context.RootNavigator.Count == 1) || await AsksForWay(context, step, currency, amount))
                {
                    QuestGuide.Follow(flow.Prices);
                    QuestGuide.LeadTo(step);
                }

                flow.AfterTopUpBuy?.Invoke(false);
                return;
            }

            if (keys.Count == 0) continue;
            await Offer(context, flow, currency, Choose(keys, flow.MaxPurchasesCount));
            return;
        }

        if (flow is { AsksItself: false, BuyAction: not null } && flow.Prices.TryGetValue(CurrencyKeys.HardCurrency, out var gems) && gems > BigDouble.Zero && currencies.Get(CurrencyKeys.HardCurrency).IsEnoughWithAutoCollect(gems)
            && !await NavigatorRoutes.PushPriceConfirmAndWait(context.RootNavigator, gems, NameOf(flow.ShopName))) return;
        if (flow.BuyAction is null) return;
        paidAt = Clock.UnscaledTime;
        flow.BuyAction();
    }

    bool IsCarried(KeyValuePair<string, BigDouble> price) => heroes.MissingOf(price.Value, price.Key, currencies.Get(price.Key).Amount) == BigDouble.Zero;

    /// <summary>Its name, and what the next level of an upgrade makes of it.</summary>
    string NameOf(string key)
    {
        var upgrade = upgrades.TryGet(key, out var found) ? found : null;
        var name = LocalizationService.Localize(upgrade?.UpgradeDisplayKey ?? key, "");
        return upgrade is null ? name : $"{name}\n{GainTexts.DescribeLevel(upgrade)}";
    }

    /// <summary>A quest that is done pays all that is missing, and he only has to take it.</summary>
    (string Quest, string Reward)? FindReward(string currency, BigDouble price)
    {
        foreach (var quest in quests.AllValues)
        {
            if (!goals.Get(quest.QuestKey).CanHandInAnywhere) continue;
            foreach (var reward in quest.DropRewards.Select(world.Describe))
                if (reward.Key == currency && reward.Amount >= price - currencies.Get(currency).Amount) return (quest.QuestKey, reward.Say());
        }

        return null;
    }

    /// <summary>The way to a mine that holds all that is missing, if he can go there.</summary>
    NextStep? FindInMine(string currency, BigDouble price) => IsInMine(currency, price) && FindPrey(currency, price) is { Kind: StepKind.Collect } step ? step : null;

    bool IsInMine(string currency, BigDouble price) => sources.MineOf(currency) is { } mine && sources.HeldBy(mine).Amount >= price - currencies.Get(currency).Amount;

    NextStep? FindStall(string currency) => guidance.StepTo(currency) is { Hint.Key: StepTexts.SWAP } step ? step : null;

    /// <summary>Whoever is led to somebody who brings it hears of no others.</summary>
    NextStep? FindPrey(string currency, BigDouble price) => guidance.Next is { Kind: StepKind.Earn, Place: not null } next && next.Currency == currency ? next : guidance.StepTo(currency, heroes.MissingOf(price, currency, currencies.Get(currency).Amount).ToDoubleUnsafe()) is { Place: not null } step ? step : null;

    /// <summary>On a page, or if it has yet to be caught, he hears what is missing, and stays where he is unless he wants to go.</summary>
    Task<bool> AsksForWay(FlowContext context, NextStep step, string currency, BigDouble price) => NavigatorRoutes.Alert(context.RootNavigator, AlertDialogWidget.Message(step.Hint.Key == StepTexts.SWAP ? UiConstants.Alert.AT_STALL : step.Kind == StepKind.Collect && IsInMine(currency, price) ? UiConstants.Alert.IN_MINE : IsBehind(step) ? UiConstants.Alert.FIRST : UiConstants.Alert.TO_EARN)
        .WithArgs(SayLacking(currency, price), IsBehind(step) ? StepWording.LineOf(step.Task) : LocalizationService.Localize(step.Place?.Key ?? step.About))
        .WithTwoButtons(new AlertDialogButtonWidget("QUEST_SHOW", true), AlertDialogWidget.CancelBtn));

    string SayLacking(string currency, BigDouble price) => Amounts.Say(BigString.ToString(Amounts.MissingOf(price, currency, currencies.Get(currency).Amount, heroes)), currency);

    /// <summary>What he can do now only opens the way to who brings it.</summary>
    static bool IsBehind(NextStep step) => step is { IsFirst: true, Task.Key: not null };

    async Task Offer(FlowContext context, CheckPriceTopUpFlow flow, string currency, List<string> keys)
    {
        analytics.Send(new CurrencyTopUpPurchasesAnalyticsEvent(currency, flow.ShopName, REASON, $"{REASON}_{flow.ShopName}"));
        pylonAnalytics.ReportShopEntered(new ShopAnalyticsData(REASON, flow.ShopName, ""));
        var isBought = false;
        try
        {
            var page = await NavigatorRoutes.PushPurchaseTopUp(context.RootNavigator, currency, keys, flow.WaitForCollect, isSold => isBought = isSold);
            await page.Closed;
            if (isBought) await context.InitiateFlow(new DropOpeningFlow());
        }
        finally
        {
            flow.AfterTopUpBuy?.Invoke(isBought && flow.Prices.All(price => currencies.Get(price.Key).IsEnoughWithAutoCollect(price.Value)));
        }
    }

    /// <summary>The smallest that are enough, and the largest.</summary>
    static List<string> Choose(List<string> keys, int most) => keys.Count > most && most > 1 ? [.. keys.Take(most - 1), keys[^1]] : [.. keys.Take(most)];
}
