namespace Grellix.Game;

/// <summary>Opens all queued rewards, the oldest first. What there is to see of one gets a page, on which the player collects it.</summary>
/// <param name="WithoutPages">Those with a page stay in the queue. Only the greeting comes nevertheless: it is the first thing of all.</param>
public readonly record struct DropOpeningFlow(bool WithoutPages = false) : IFlow;

public sealed class DropOpeningFlowRunner(
    World world, GameData gameData, CurrenciesModel currenciesModel, MinesModel mines, BlockInputSystem blockInputSystem, DropAnimationSystem dropAnimationSystem, RightMomentSystem moment)
    : IFlowRunner<DropOpeningFlow>
{
    const int MostAttempts = 3;

    /// <summary>By then nobody looks any more at whom he has caught.</summary>
    const double SecondsOfNews = 5;

    readonly Dictionary<string, int> attempts = [];
    bool isOpening;

    public async Task Execute(FlowContext context, DropOpeningFlow flow)
    {
        while (isOpening) await Wait.NextFrame(); // two runs would open the same reward on two pages
        if (gameData.Drops.IsEmpty) return;

        isOpening = true;
        try
        {
            while (FindNext(context.RootNavigator, flow.WithoutPages) is { } queued)
            {
                var guid = queued.Guid;
                attempts[guid] = attempts.GetValueOrDefault(guid) + 1;
                if (HasPage(queued)) await ShowPage(context.RootNavigator, queued);
                else Open(context, queued);
                if (!gameData.Drops.Contains(guid)) attempts.Remove(guid);
            }
        }
        finally
        {
            isOpening = false;
        }
    }

    /// <summary>One that was shown without being opened is shown again. If that doesn't help, something has failed, and it waits for the next start.</summary>
    UdDrop? FindNext(NavigatorState navigator, bool withoutPages)
    {
        var mayCover = moment.MayCover;
        var isFilmsRewardShown = NavigatorRoutes.IsAdOfferRewardOpen(navigator); // what is bought there opens above it
        return gameData.Drops.Dict
            .Where(queued => attempts.GetValueOrDefault(queued.Guid) < MostAttempts && !(withoutPages && !DropSources.IsGreeting(queued.SourceName) && HasPage(queued)) && (mayCover || queued.SourceName is not (DropSources.Buildings or DropSources.Quests) || !HasPage(queued)) && !(isFilmsRewardShown && queued.SourceName == DropSources.AdOffer))
            .MinBy(static queued => queued.Index);
    }

    void Open(FlowContext context, UdDrop queued)
    {
        if (IsSeenMoney(queued))
        {
            context.Execute(new OpenDropCommand(queued.Guid, WithoutScreen: true));
            moment.Rewarded();
            FlightHome.Start(world, currenciesModel, DropUtils.GetAllDrops(queued.Drop), Input.MousePosition);
            if (queued.SourceName == DropSources.Buildings) TellPresent(queued);
            return;
        }

        var (drop, present) = (queued.Drop, PresentOf(queued));
        context.Execute(new OpenDropCommand(queued.Guid));
        if (present is null) return;
        var amount = DropUtils.GetAllDrops(drop).Sum(static part => part.BigDoubleAmount.ToDoubleUnsafe());
        world.System<ConstructionUnitSaleSystem>().ShowGain(present, amount);
        if (queued.SourceKey is { } unit && Clock.Time <= queued.Since + SecondsOfNews) context.PublishEvent(new FirstCatchPaidEventData(unit, present.Key, amount));
    }

    /// <summary>Nobody expects that a building pays him something.</summary>
    void TellPresent(UdDrop queued)
    {
        var gains = DropUtils.GetAllDrops(queued.Drop).Select(static part => $"+{Amounts.Say(BigString.ToString(part.BigDoubleAmount), part.ItemKey!)}");
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.REWARD, $"{LocalizationService.Localize(queued.SourceKey ?? "")}: {string.Join(", ", gains)}"));
    }

    /// <summary>Money that he has just seen where he tapped for it flies to its counters from there. What he doesn't know yet is explained on a page. The steps of an offer keep theirs, which closes by itself: a second press mustn't buy the next one.</summary>
    bool IsSeenMoney(UdDrop queued) => (DropSources.IsSeen(queued.SourceName, App.Current.Navigator is { Count: > 1 }) || mines.TryGet(queued.SourceName, out _)) && (!queued.NewCollectScreen || queued.SourceName == DropSources.Feasts) && DropUtils.GetAllDrops(queued.Drop).TrueForAll(part =>
        part.ItemTypeIs("currency") && part.AmountTypeIs(DropAmountType.BigDouble) && currenciesModel.TryGet(part.ItemKey, out var currency)
        && currency.HasPlace() && (currency.Key == CurrencyKeys.HardCurrency || currency.TotalCollected > BigDouble.Zero));

    /// <summary>What there is for a first catch flies to its counter, while he hunts on.</summary>
    CurrencyModel? PresentOf(UdDrop queued)
    {
        if (queued.SourceName != DropSources.FirstCatch || DropUtils.GetAllDrops(queued.Drop) is not [var first, ..] all) return null;
        return all.TrueForAll(part => part.ItemTypeIs("currency") && part.ItemKey == first.ItemKey) && currenciesModel.TryGet(first.ItemKey, out var currency) ? currency : null;
    }

    internal bool IsInstant(UdDrop queued) =>
        queued.Drop.ItemTypeIs("currency") && currenciesModel.TryGet(queued.Drop.ItemKey, out var currency) && currency.IsInstantDrop;

    /// <summary>A box in which there are only empty boxes. A greeting is something.</summary>
    internal static bool IsEmpty(Drop drop) => drop.ItemTypeIs("lootbox") && !DropSources.IsGreeting(drop.ItemKey) && drop.AmountTypeIs(DropAmountType.LootBox) && Array.TrueForAll(drop.LootBoxDrops, IsEmpty);

    // The menu of a mission's reward is empty: one that had to be closed by hand couldn't be.
    bool HasPage(UdDrop queued) => !IsInstant(queued) && !IsEmpty(queued.Drop) && !IsSeenMoney(queued) && PresentOf(queued) is null && queued.ScreenType switch
    {
        ScreenType.NoScreen => false,
        ScreenType.DailyMissions => queued.OpensByItself,
        _ => true,
    };

    /// <summary>The page opens the reward. One that the player hasn't collected stays first in the queue.</summary>
    async Task ShowPage(NavigatorState navigator, UdDrop queued)
    {
        blockInputSystem.BlockInput();
        try
        {
            await (dropAnimationSystem.HasAnimation(queued.Drop.ItemKey)
                ? NavigatorRoutes.PushDropLootboxMenu(navigator, queued.Guid)
                : NavigatorRoutes.PushDropsMenu(navigator, queued.Guid, queued.ScreenType == ScreenType.DailyMissions));
            await Wait.NextFrame();
        }
        finally
        {
            blockInputSystem.UnblockInput();
        }
    }
}
