/*
 * Looks after the stages of events with several tracks, from their saved records to their payout.
 * Each stage has a free and a premium side. A side is first fixed into reward slots, then claimed,
 * and its drops are built, merged and queued as one box. Single claims and claims of everything
 * share Claim and Queue, so both mark and report alike. When a run begins, the stages are cleared
 * and pass and compass are taken away; when it ends, open rewards are claimed before the carriers
 * are removed.
 */
namespace Grellix.Domain;

/// <summary>Creates the saved spawns, stages and segments of events.</summary>
public readonly record struct InitialConfigureMultiprogressEventsCommand : ICommand;

/// <summary>Fixes what a reached stage pays, so that it is worth what it was worth then.</summary>
public readonly record struct PendingToClaimMultiprogressEventRewardCommand(string MultiprogessTimeEventKey, string ProgressModelKey, bool Free) : ICommand;

/// <summary>Claims one side of a stage while its event runs.</summary>
public readonly record struct CollectMultiprogressEventRewardCommand(string StageKey, bool Free) : ICommand;

/// <summary>Claims all that was reached, in one box.</summary>
public readonly record struct CollectAllMultiprogressRewardsCommand(string EventKey) : ICommand;

/// <summary>The player has bought the compass, and wants to follow it instead of the quest that he has chosen.</summary>
public readonly record struct FollowCompassCommand : ICommand;

/// <summary>All stages are unclaimed again. Pass and compass were for one run.</summary>
public readonly record struct ClearEventStagesCommand(string EventKey) : IEventStep;

/// <summary>What was reached and not yet claimed is given.</summary>
public readonly record struct ClaimEventStagesCommand(string EventKey) : IEventStep;

/// <summary>No ring holds anything any more. The carriers in the world lose their mark with it.</summary>
public readonly record struct RemoveEventCarriersCommand(string EventKey) : IEventStep;

public sealed class InitialConfigureMultiprogressEventsCommandHandler(
    LookupCollection<MultiprogressEventSpawnDef> spawns, LookupCollection<MultiprogressEventProgressDef> stages, LookupCollection<MultiprogressEventSegmentDef> segments,
    GameData gameData) : ICommandHandler<InitialConfigureMultiprogressEventsCommand>
{
    public void Execute(CommandContext context, InitialConfigureMultiprogressEventsCommand command)
    {
        // Existing records are kept. New ones need no starting values, so nobody asks here whether
        // a record was created.
        foreach (var (key, _) in spawns) gameData.MultiprogressEventSpawns.Lookup.GetOrCreate(key, out _);
        foreach (var (key, _) in stages) gameData.MultiprogressEventProgress.Lookup.GetOrCreate(key, out _);
        foreach (var (key, _) in segments) gameData.MultiprogressEventSegments.Lookup.GetOrCreate(key, out _);
    }
}

public sealed class MultiprogressRewardsHandler(
    TimedEventsModel events, MultiprogressEventProgressesModel progresses, UpgradesModel upgrades, IAnalytics analytics) :
    ICommandHandler<PendingToClaimMultiprogressEventRewardCommand>,
    ICommandHandler<CollectMultiprogressEventRewardCommand>,
    ICommandHandler<CollectAllMultiprogressRewardsCommand>,
    ICommandHandler<ClaimEventStagesCommand>
{
    public void Execute(CommandContext context, PendingToClaimMultiprogressEventRewardCommand command)
    {
        var timedEvent = events.Get(command.MultiprogessTimeEventKey);
        // Searches only the stages of the event's segment. A key from another segment finds
        // nothing, and nothing is fixed.
        if (progresses.GetProgressBySegment(timedEvent.MultiprogressSegment).Find(one => one.Key == command.ProgressModelKey) is { } stage) Fix(stage, command.Free);
    }

    public void Execute(CommandContext context, CollectMultiprogressEventRewardCommand command)
    {
        var stage = progresses.Get(command.StageKey);
        var timedEvent = events.Get(stage.Progression.EventKey);
        // After the run, or for a stage of another segment, nothing is paid and the stage isn't
        // marked.
        if (!timedEvent.IsActive || timedEvent.MultiprogressSegment != stage.Segment) return;
        List<DropDef> gathered = [];
        // The index is the stage's place within its segment, from zero, so analytics gets the same
        // number as when all are claimed at once.
        Claim(timedEvent, stage, progresses.GetProgressBySegment(stage.Segment).IndexOf(stage), command.Free, gathered);
        Queue(context, timedEvent, gathered);
    }

    public void Execute(CommandContext context, CollectAllMultiprogressRewardsCommand command)
    {
        var timedEvent = events.Get(command.EventKey);
        // The claim step is run for events of all types, and those without stages turn back here.
        if (timedEvent.Type != TimedEventType.Multiprogress) return;
        var (stages, gathered) = (progresses.GetProgressBySegment(timedEvent.MultiprogressSegment), new List<DropDef>());
        for (var i = 0; i < stages.Count; i++)
        {
            // Each side is asked on its own: a stage whose premium side can't be claimed still
            // pays its free side.
            Claim(timedEvent, stages[i], i, free: true, gathered);
            Claim(timedEvent, stages[i], i, free: false, gathered);
        }

        Queue(context, timedEvent, gathered);
    }

    public void Execute(CommandContext context, ClaimEventStagesCommand command) => context.Execute(new CollectAllMultiprogressRewardsCommand(command.EventKey));

    void Claim(TimedEventModel timedEvent, MultiprogressEventProgressModel stage, int index, bool free, List<DropDef> gathered)
    {
        if (!stage.CanClaim(free)) return;
        if (stage.MustFix(free)) Fix(stage, free); // reached in this very frame
        // Pays the fixed rewards, not the stage's present ones, so the side must have been fixed
        // by now.
        gathered.AddRange(stage.GetPendingDrops(free));
        stage.Claim(free);
        analytics.Send(new TimedEventReward(timedEvent.Key, stage.Key, index, free ? "Regular" : "Premium"));
    }

    /// <summary>What comes twice is one reward.</summary>
    static void Queue(CommandContext context, TimedEventModel timedEvent, List<DropDef> gathered)
    {
        // Nothing could be claimed, and an empty box must not be queued.
        if (gathered.Count == 0) return;
        List<Drop> drops = [];
        foreach (var def in gathered)
        {
            var drop = context.Execute(new BuildDropCommand(def), default(Drop));
            // Both the item and the kind of amount must match. Gold, gems and gold again give two
            // entries, with the gold merged in first place; gold of another amount type stays
            // apart.
            var same = drops.FindIndex(other => other.ItemKey == drop.ItemKey && other.AmountType == drop.AmountType);
            if (same < 0) drops.Add(drop);
            else drops[same] = Drop.MergedAmount(drops[same], drop);
        }

        context.Execute(new QueueDropCommand(Drop.LootBox("lootbox", timedEvent.Key, [.. drops]), DropSourceType.InGame, DropSources.Feasts, timedEvent.Key, true, ScreenType.General));
    }

    /// <summary>
    /// Gives one slot for each drop, in the same order. A drop that can't be fixed still takes up a
    /// slot.
    /// </summary>
    void Fix(MultiprogressEventProgressModel stage, bool free) => stage.SetPending(free, stage.GetDrops(free).ConvertAll(drop => Fix(stage, drop)));

    /// <summary>
    /// A currency keeps the amount that the stage gives at this moment, an upgrade its present
    /// delta and whether that is a percentage. The condition on the upgrade always holds and only
    /// gives it a name. Other drops give the empty slot.
    /// </summary>
    RewardSlot Fix(MultiprogressEventProgressModel stage, DropDef def) => def switch
    {
        CurrencyDropDef drop => new RewardSlot(RewardType.Currency, drop.currency, null, stage.AmountOf(drop), false),
        UpgradeDropDef drop when upgrades.Get(drop.key) is var upgrade => new RewardSlot(RewardType.Upgrade, drop.key, null, upgrade.UpgradeDeltaValue, upgrade.BoostIsPercent),
        _ => RewardSlot.Empty,
    };
}

public sealed class MultiprogressStepsHandler(
    TimedEventsModel events, TimedEventProgressionsModel tracks, MultiprogressEventProgressesModel progresses, MultiprogressEventSpawnsModel spawns, ItemsModel items) :
    ICommandHandler<ClearEventStagesCommand>,
    ICommandHandler<RemoveEventCarriersCommand>
{
    public void Execute(CommandContext context, ClearEventStagesCommand command)
    {
        var timedEvent = events.Get(command.EventKey);
        if (timedEvent is not { Type: TimedEventType.Multiprogress, Progression: { } track }) return;
        // Goes by track and not by segment. ChooseEventSegmentCommand has run before, so the event
        // may already have a new segment, and the stages of the old one would keep their claims.
        foreach (var stage in progresses.Values)
            if (stage.ProgressionKey == track)
                stage.Clear();
        if (tracks.Get(track).MultiprogressPremiumPassItem is { } pass) items.Remove(pass);
        // Both the spawn and its compass are optional, and an event without them loses only its
        // stages and pass.
        if (spawns.TryGet(timedEvent.MultiprogressSpawn, out var spawn) && spawn.CompassItem is { } compass) items.Remove(compass);
    }

    public void Execute(CommandContext context, RemoveEventCarriersCommand command)
    {
        // An event without a spawn has no carriers, so there is nothing to clear.
        if (spawns.TryGet(events.Get(command.EventKey).MultiprogressSpawn, out var spawn)) spawn.Clear();
    }
}

/// <summary>
/// Which quest is followed is known to FollowedQuest, so the handler only passes the wish on.
/// </summary>
public sealed class FollowCompassCommandHandler(FollowedQuest followed) : ICommandHandler<FollowCompassCommand>
{
    public void Execute(CommandContext context, FollowCompassCommand command) => followed.GiveBack();
}
