/*
 * Pays out the reward track of an event. The promise command notes in the track's saved data the
 * highest income seen for each currency whose reward has a coefficient. The claim command goes
 * through the track in order, marks what it can claim, and gathers the drops into one box. It does
 * nothing unless the event is active, so at the end of a run it must come before the deactivation.
 */
namespace Grellix.Domain;

/// <summary>Claims all rewards that the track of a running event has reached.</summary>
public readonly record struct CollectAllEventProgressRewardsCommand(string ProgressKey) : ICommand;

/// <summary>The player sees what the track pays. From now on it pays no less, whatever he earns meanwhile.</summary>
public readonly record struct PromiseEventRewardsCommand(string ProgressKey) : ICommand;

/// <summary>At least one reward of an event was claimed.</summary>
public readonly record struct EventRewardsCollectedEventData;

public sealed class CollectAllEventProgressRewardsCommandHandler(TimedEventsModel events, TimedEventProgressionsModel tracks, MultiprogressEventProgressesModel stages, CurrenciesModel currencies, HeroSkinsModel skins, IAnalytics analytics)
    : ICommandHandler<CollectAllEventProgressRewardsCommand>, ICommandHandler<PromiseEventRewardsCommand>
{
    public void Execute(CommandContext context, PromiseEventRewardsCommand command)
    {
        var track = tracks.Get(command.ProgressKey);
        Promise(track.Rewards.SelectMany(static reward => reward.drops), static currency => currency.EarnedLately);
        // Stages are judged by the best pace, track rewards by recent earnings. Both write to the
        // same entry of a currency, so the higher one stays.
        Promise(stages.Values.Where(stage => stage.ProgressionKey == track.Key).SelectMany(static stage => stage.FreeDrops.Concat(stage.PremiumDrops)), static currency => currency.BestPace);

        void Promise(IEnumerable<DropDef> drops, Func<CurrencyModel, BigDouble> incomeOf)
        {
            // An entry only grows: after 50, an income of 40 changes nothing and 70 replaces it.
            foreach (var drop in drops.OfType<CurrencyDropDef>())
                if (drop.gpsCoefficient is not null && incomeOf(currencies.Get(drop.currency)) is var income && (!track.Data.Promised.TryGetValue(drop.currency, out var before) || income > before))
                    track.Data.Promised[drop.currency] = income;
        }
    }

    public void Execute(CommandContext context, CollectAllEventProgressRewardsCommand command)
    {
        var track = tracks.Get(command.ProgressKey);
        if (!events.Get(track.EventKey).IsActive) return;

        var (gathered, claimed) = (new List<Drop>(), false);
        for (var i = 0; i < track.Rewards.Count; i++)
        {
            var reward = track.Rewards[i];
            if (!track.CanClaim(reward)) continue;
            // Asked before the drops are built and queued, so it tells what the player had before
            // this claim.
            var hadCostume = reward.drops.Exists(def => def is HeroSkinDropDef own && skins.Get(own.heroSkin).IsUnlocked);
            foreach (var def in reward.drops)
            {
                if (def is HeroSkinDropDef wear && skins.Get(wear.heroSkin).IsUnlocked) continue; // from an earlier run
                var drop = def is CurrencyDropDef { gpsCoefficient: not null } money ? Drop.BigDouble("currency", money.currency, track.AmountOf(money)) : context.Execute(new BuildDropCommand(def), default(Drop));
                if (drop.ItemTypeIs("construction_upgrade")) Queue(drop, reward.key); // it has a screen of its own
                else gathered.Add(drop);
            }

            context.Execute(new UpgradeCommand(reward.upgradeKey ?? "", "", false));
            track.Data.Claim(reward, hadCostume);
            claimed = true;
            // The place in the track, from one. Rewards that are skipped count too.
            analytics.Send(new TimedEventReward(track.EventKey, reward.key, i + 1));
        }

        foreach (var drop in gathered)
            if (currencies.TryGet(drop.ItemKey, out var currency))
                analytics.Send(new TransactionEvent(TransactionEvent.NewId(), "event", drop.ReportedAmount(), currency, "EventReward", track.EventKey));
        // Nothing is gathered if all drops were owned costumes or construction upgrades. Then no
        // box is queued, but the rewards are claimed and the event below is still published.
        if (gathered.Count > 0) Queue(Drop.LootBox("lootbox", track.EventKey, [.. gathered]), track.EventKey);
        if (claimed) context.PublishEvent(default(EventRewardsCollectedEventData));

        void Queue(Drop drop, string sourceKey) => context.Execute(new QueueDropCommand(drop, DropSourceType.InGame, DropSources.Feasts, sourceKey, false, ScreenType.General));
    }
}
