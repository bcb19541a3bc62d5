/*
 * Builds a new BatchCommand on each call and hands it back without executing it. The sequence of
 * the Add calls carries meaning, since later steps work on what earlier ones have written.
 */
namespace Grellix.Domain;

/// <summary>Everything that comes from older games, in one transaction.</summary>
public static class MigrationCommands
{
    /// <summary>Helpers need the levels of upgrades, quests that of the player, and rewards all of them.</summary>
    public static BatchCommand Batch()
    {
        var batch = new BatchCommand { Name = "MigrationBatchCommand" };
        batch.Add(new FirstOpenTimeMigrationCommand());
        batch.Add(new UpgradesMigrationCommand());
        batch.Add(new ConstructionMigrationCommand());
        batch.Add(new CurrenciesMigrationCommand());
        batch.Add(new LevelMigrationCommand());
        batch.Add(new NewLevelMigrationCommand());
        batch.Add(new PositionMigrationCommand());
        batch.Add(new MinesMigrationCommand());
        batch.Add(new QuestsMigrationCommand());
        batch.Add(new FtueQuestsMigrationCommand());
        batch.Add(new GatesMigrationCommand());
        batch.Add(new HealthMigrationCommand());
        batch.Add(new BotsMigrationCommand());
        batch.Add(new ConstructionDropMigrationCommand());
        batch.Add(new TutorialMigrationCommand());
        batch.Add(new AdAchievementsMigrationCommand());
        batch.Add(new UserStatsMigrationCommand());
        // Reads the same SENT_EVENTS entry as the AdAchievements step, but under a mark of its
        // own, so neither keeps the other from running.
        batch.Add(new ProgressTrackMigrationCommand());
        batch.Add(new SubscriptionMigrationCommand());
        batch.Add(new HeroSkinMigrationCommand());
        // Stays behind currencies and upgrades: it skips currency drops, which the balances have
        // brought, and runs UpgradeCommand on the levels that are there by then.
        batch.Add(new EventMigrationCommand());
        return batch;
    }
}
