/*
 * Hands out what a track has reached, and ties the creation of saved tracks and rewards to their
 * definitions. Collecting goes through the rewards in the order of their progress, builds the
 * drops of each, marks it as claimed and then sorts the drops: construction levels are queued at
 * once, one by one, the rest goes into a single loot box at the end. All currency parts are
 * reported under one transaction id, so that they can be told to belong together.
 */
namespace Grellix.Domain;

/// <summary>Claims all rewards that a track has reached.</summary>
public readonly record struct CollectAllProgressUpgradeRewardsCommand(string ProgressUpgradeKey) : ICommand;

/// <summary>Creates the saved tracks of rewards.</summary>
public readonly record struct InitialConfigureProgressUpgradesCommand : ICommand;

/// <summary>Creates the saved rewards of the tracks.</summary>
public readonly record struct InitialConfigureProgressUpgradeRewardsCommand : ICommand;

public sealed class CollectAllProgressUpgradeRewardsCommandHandler(ProgressUpgradesModel tracks, CurrenciesModel currencies, IAnalytics analytics)
    : ICommandHandler<CollectAllProgressUpgradeRewardsCommand>
{
    public void Execute(CommandContext context, CollectAllProgressUpgradeRewardsCommand command)
    {
        var track = tracks.Get(command.ProgressUpgradeKey);
        var (transaction, gathered) = (TransactionEvent.NewId(), new List<Drop>());
        foreach (var reward in track.Rewards)
        {
            // At an amount of 30, with rewards at 10, 20 and 50 and the first one claimed, only
            // the one at 20 passes.
            if (!track.CanClaim(reward)) continue;
            var drops = reward.drops.ConvertAll(def => context.Execute(new BuildDropCommand(def), default(Drop)));
            // From here on CanClaim is false for this reward, so running the command again doesn't
            // give it twice.
            track.Data.Claim(reward);
            foreach (var drop in drops)
            {
                // Levels of a construction have a screen of their own.
                if (drop.ItemTypeIs("construction_upgrade")) Queue(drop, reward.key);
                else gathered.Add(drop);
            }

            if (!string.IsNullOrEmpty(reward.upgradeKey)) context.Execute(new FreeUpgradeCommand(reward.upgradeKey));
            analytics.Send(new ProgressUpgradeAnalyticsEvent(reward.key));
        }

        // Two rewards with two ordinary drops each make one box of four, queued under the track's
        // key. If there were only construction levels, no empty box is queued.
        if (gathered.Count > 0) Queue(Drop.LootBox("lootbox", track.Key, [.. gathered]), track.Key);

        void Queue(Drop drop, string sourceKey)
        {
            // A box is taken apart here so that each currency in it is reported with its own
            // amount. Parts that are no currency are skipped in the report but are still queued
            // with the drop.
            foreach (var part in DropUtils.GetAllDrops(drop))
                if (currencies.TryGet(part.ItemKey, out var currency))
                    analytics.Send(new TransactionEvent(transaction, track.ConstructionKey, part.ReportedAmount(), currency, "CollectAllProgressUpgradeReward", track.ConstructionKey));
            context.Execute(new QueueDropCommand(drop, DropSourceType.InGame, DropSources.Tracks, sourceKey, false, ScreenType.General));
        }
    }
}

public sealed class InitialConfigureProgressUpgradesCommandHandler(LookupCollection<ProgressUpgradeDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureProgressUpgradesCommand, ProgressUpgradeDef, ProgressUpgradeData>(defs, gameData.ProgressUpgrades);

public sealed class InitialConfigureProgressUpgradeRewardsCommandHandler(LookupCollection<ProgressUpgradeRewardDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureProgressUpgradeRewardsCommand, ProgressUpgradeRewardDef, ProgressUpgradeRewardData>(defs, gameData.ProgressUpgradeRewards);
