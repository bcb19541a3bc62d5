using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Pays tasks of the card. Their Stamps fly to the counter above the chests.</summary>
sealed class MissionClaims(World world, CurrenciesModel currencies, IRectTransformRegistry counter)
{
    const float FlightSeconds = 0.9f, SecondsBetween = 0.12f;

    bool isClaiming;

    /// <param name="tasks">One after the other.</param>
    /// <param name="start">Where their Stamps set out.</param>
    public async Task Claim(IReadOnlyList<DailyMissionTasksModel> tasks, IRectTransformRegistry start)
    {
        if (isClaiming) return;
        isClaiming = true;
        try
        {
            foreach (var task in tasks)
            {
                if (task != tasks[0]) await Wait.Seconds(SecondsBetween);
                if (task.IsReadyToBeClaimed) await Claim(task, start);
            }
        }
        finally
        {
            isClaiming = false;
        }
    }

    internal static OfferSlot SlotOf(DailyMissionTasksModel task, int drop, CurrenciesModel currencies)
    {
        var slot = default(OfferSlot);
        if (drop < task.Def.drops.Count) task.Def.drops[drop].TryGetOfferSlot(currencies, ref slot);
        return slot;
    }

    /// <summary>The counter waits for the Stamps, which are the player's at once.</summary>
    async Task Claim(DailyMissionTasksModel task, IRectTransformRegistry start)
    {
        var stamps = SlotOf(task, 0, currencies);
        var flying = currencies.Get(stamps.key!).AddDelayedCurrency(stamps.amount);
        try
        {
            if (task.Def.drops.Count == 1) world.Execute(new ClaimDailyMissionTaskCommand(task));
            else await ClaimWithRewards(task);
        }
        finally
        {
            if (task.IsClaimed) Fly(task, flying, start);
            else flying.Dispose();
        }
    }

    /// <summary>No page lies over the card: he may be about to tap the next one.</summary>
    async Task ClaimWithRewards(DailyMissionTasksModel task)
    {
        var claim = new BatchCommand();
        claim.Add(new ClaimDailyMissionTaskCommand(task));
        await world.InitiateFlowOfTap(new GeneralDropFlow(
            $"task_{task.Id + 1}", $"daily_missions_list_{task.DayIndex + 1}_rewards", task.Def.drops[1..], newCollectScreen: false, ScreenType.NoScreen, null)
        { CommitWith = claim });
        if (task.IsClaimed) FlightHome.Start(world, currencies, from slot in (OfferSlot[])[SlotOf(task, 1, currencies), SlotOf(task, 2, currencies)] where slot.active select Drop.BigDouble("currency", slot.key!, slot.amount));
    }

    void Fly(DailyMissionTasksModel task, DelayedCurrencyVisualization stamps, IRectTransformRegistry from)
    {
        world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.Stamp);
        if (counter.RectTransform is { Layer: not null } goal && from.RectTransform is { Layer: not null } start)
            CurrencyFeedbackUI.ShowBetween(start, goal, FlightSeconds, stamps.Amount.RoundToIntUnsafe(), stamps.Key, stamps.Dispose, doneKey: task.Key);
        else stamps.Dispose(); // the page was closed meanwhile
    }
}
