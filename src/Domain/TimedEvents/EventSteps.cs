/*
 * Carries out steps that EventRunCommandsHandler runs when an event begins or ends. Each gets just
 * the event's key, looks the event up, and leaves alone the parts that it doesn't have, such as a
 * track or a building. The steps work on the same saved records, so their order in the two lists
 * matters: a due prize is sent before the new run is activated, and rewards are claimed before the
 * deactivation, which removes their marks.
 */
namespace Grellix.Domain;

/// <summary>The last run's prize comes by letter before its rating is cleared.</summary>
public readonly record struct SendDueEventPrizeCommand(string EventKey) : IEventStep;

/// <summary>The stages of an event with several tracks are those of the player's segment, until its next run.</summary>
public readonly record struct ChooseEventSegmentCommand(string EventKey) : IEventStep;

/// <summary>The track begins anew, with nothing gathered and nothing claimed.</summary>
public readonly record struct ClearEventTrackCommand(string EventKey) : IEventStep;

/// <summary>So does the event's building, with its upgrades and what they cost.</summary>
public readonly record struct ClearEventConstructionCommand(string EventKey) : IEventStep;

/// <summary>From now on the event runs.</summary>
public readonly record struct ActivateEventCommand(string EventKey) : IEventStep;

/// <summary>What was reached and not yet claimed is given.</summary>
public readonly record struct ClaimEventTrackCommand(string EventKey) : IEventStep;

/// <summary>The event runs no longer, and this date has been.</summary>
public readonly record struct DeactivateEventCommand(string EventKey) : IEventStep;

/// <summary>What the heroes still carry of its currencies is lost.</summary>
public readonly record struct EmptyEventCargoCommand(string EventKey) : IEventStep;

public sealed class EventStepsHandler(
    TimedEventsModel events, TimedEventProgressionsModel tracks, TimedEventLeaderboardsModel leaderboards, CurrenciesModel currencies, ConstructionsModel constructions,
    UpgradesModel upgrades, HeroesModel heroes, MultiprogressEventProgressesModel progresses, GameData gameData, ITimeService time, IAnalytics analytics,
    LiveOpsAnalytics liveOps, PiggyBanksModel piggyBanks) :
    ICommandHandler<SendDueEventPrizeCommand>,
    ICommandHandler<ChooseEventSegmentCommand>,
    ICommandHandler<ClearEventTrackCommand>,
    ICommandHandler<ClearEventConstructionCommand>,
    ICommandHandler<ActivateEventCommand>,
    ICommandHandler<ClaimEventTrackCommand>,
    ICommandHandler<DeactivateEventCommand>,
    ICommandHandler<EmptyEventCargoCommand>
{
    public void Execute(CommandContext context, SendDueEventPrizeCommand command)
    {
        if (leaderboards.TryGet(events.Get(command.EventKey).Leaderboard, out var leaderboard) && leaderboard.RewardCanBeCollected)
            context.Execute(new SendMailEventLeaderboardRewardCommand(command.EventKey));
    }

    public void Execute(CommandContext context, ChooseEventSegmentCommand command)
    {
        // StartEventCommand has already turned back such an event without an open segment, so a
        // run started by it stores a real one. Events of other types keep what they have.
        if (events.Get(command.EventKey) is { Type: TimedEventType.Multiprogress } timedEvent) timedEvent.Data.MultiprogressSegment.Value = timedEvent.OpenSegment;
    }

    public void Execute(CommandContext context, ClearEventTrackCommand command)
    {
        if (events.Get(command.EventKey).Progression is not { } key) return;
        var track = tracks.Get(key);
        // All rewards are removed here, claimed or not, while the deactivation removes only the
        // claimed ones.
        foreach (var reward in track.Rewards) track.Data.Remove(reward);
        // Promises only ever grow within a run, so without this the income of the last run would
        // still count in the next.
        track.Data.Promised.Clear();
        currencies.Get(track.TargetCurrency).Data.Amount.Value = BigDouble.Zero;
    }

    public void Execute(CommandContext context, ClearEventConstructionCommand command)
    {
        if (events.Get(command.EventKey).Construction is not { } key) return;
        var construction = constructions.Get(key);
        construction.Data.Lvl.Value = construction.Def.initialLvl;
        // The level alone isn't enough: each upgrade of the building has its own state to reset.
        foreach (var upgrade in upgrades.GetUpgradesByConstruction(key)) context.Execute(new ResetUpgradeCommand(upgrade.Key, false));
        EmptyPurse(key);
    }

    public void Execute(CommandContext context, ActivateEventCommand command)
    {
        var timedEvent = events.Get(command.EventKey);
        var data = timedEvent.Data;
        (data.IsActive.Value, data.WasFinishedOnce.Value) = (true, false);
        // Stored before StartDate is read below, so that an event without a fixed date counts as
        // begun now.
        if (!timedEvent.HasFixedDate) data.StartDate.Value = time.Now;
        // EventsCalendar reckons from this begin. With a period of 28 days, the next date it finds
        // lies more than 14 days after it.
        data.LastStartedDate.Value = timedEvent.StartDate;
        if (timedEvent.Leaderboard is { } leaderboard) leaderboards.Get(leaderboard).Data.IsActive.Value = true;
        analytics.Send(new TimedEventStarted(timedEvent.Key, piggyBanks.Values.Find(static bank => bank.CanBeStarted)?.Key));
        liveOps.SendUserLiveOps();
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, ClaimEventTrackCommand command)
    {
        // The event is still active at this step. The claim command would turn back after
        // DeactivateEventCommand.
        if (events.Get(command.EventKey).Progression is { } track) context.Execute(new CollectAllEventProgressRewardsCommand(track));
    }

    public void Execute(CommandContext context, DeactivateEventCommand command)
    {
        var timedEvent = events.Get(command.EventKey);
        var data = timedEvent.Data;
        if (timedEvent.IsContextualEvent) gameData.ContextualEventsCompletedCount.Value++;
        // Having a rating above zero is one way to take part. Claimed rewards and taken stages are
        // added below.
        var tookPart = leaderboards.TryGet(timedEvent.Leaderboard, out var leaderboard) && leaderboard.IsActive && leaderboard.PlayerRating > BigDouble.Zero;
        if (timedEvent.Progression is { } key)
        {
            var (track, claimed) = (tracks.Get(key), 0);
            foreach (var reward in track.Rewards)
            {
                // What was reached has been claimed by ClaimEventTrackCommand before, so only
                // claimed rewards are left to remove and report.
                if (!track.IsClaimed(reward.key)) continue;
                track.Data.Remove(reward);
                analytics.Send(new TimedEventReward(timedEvent.Key, reward.key, ++claimed));
            }

            // Stages can still be asked, as they are cleared only when the next run begins.
            tookPart |= claimed > 0 || progresses.Values.Exists(stage => stage.ProgressionKey == key && stage.WasAnyTaken);
            // A normal event keeps its currency until ClearEventTrackCommand empties it at the
            // next begin.
            if (timedEvent.Type != TimedEventType.Normal) currencies.Get(track.TargetCurrency).Data.Amount.Value = BigDouble.Zero;
            if (timedEvent.Construction is { } construction) EmptyPurse(construction);
        }

        // An empty key with number 0 reports a run in which the player took no part.
        if (!tookPart) analytics.Send(new TimedEventReward(timedEvent.Key, "", 0));
        (data.IsActive.Value, data.WasFinishedOnce.Value) = (false, tookPart);
        // The run is entered under its begin, which ActivateEventCommand stored, and not under the
        // present time.
        data.UpdateFinishedDates(data.LastStartedDate.Value);
        (timedEvent.ShouldPopUp, timedEvent.PopupTriggeredOnce, timedEvent.PopupTriggeredAtEnd) = (false, false, false);
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, EmptyEventCargoCommand command)
    {
        var timedEvent = events.Get(command.EventKey);
        if (timedEvent.Progression is not { } track) return;
        // With a track currency A and upgrades that cost B and C, this is A, B, C. Without a
        // building it is only A.
        List<string> lost = [tracks.Get(track).TargetCurrency, .. timedEvent.Construction is { } construction ? PricesOf(construction) : []];
        // The deactivation empties purses only, so cargo must be taken from each hero as well.
        foreach (var hero in heroes.AllValues) context.Execute(new RemoveHeroCargoCurrenciesCommand(hero.Guid, lost));
    }

    /// <summary>
    /// Used at the begin and at the end of a run. It needs the key of a building, so callers check
    /// for one first.
    /// </summary>
    void EmptyPurse(string construction)
    {
        foreach (var currency in PricesOf(construction)) currencies.Get(currency).Data.Amount.Value = BigDouble.Zero;
    }

    /// <summary>What the upgrades of an event's building cost. The content check lets no other currency in.</summary>
    IEnumerable<string> PricesOf(string construction) => upgrades.GetUpgradesByConstruction(construction).SelectMany(static upgrade => upgrade.Price.Keys).Distinct();
}
