/*
 * Brings the player's history from an old game into GameData: times, advert statistics, reported
 * milestones, subscription rewards and tutorial progress. Each Execute asks OldEntries whether its
 * step is still open, reads the entry with its checks, writes the result and calls Note, which
 * keeps the step from being repeated. An entry that can't be read stays unnoted and is tried
 * again, except for play time and advert statistics, which are noted regardless.
 */
namespace Grellix.Domain;

/// <summary>When an old game was opened for the first time.</summary>
public readonly record struct FirstOpenTimeMigrationCommand : ICommand;

/// <summary>How long it was played.</summary>
public readonly record struct PlayTimeMigrationCommand : ICommand;

/// <summary>Which adverts were seen in it, and what they have earned.</summary>
public readonly record struct UserStatsMigrationCommand : ICommand;

/// <summary>Which advertising milestones it has reported.</summary>
public readonly record struct AdAchievementsMigrationCommand : ICommand;

/// <summary>Which steps of the player's way it has reported.</summary>
public readonly record struct ProgressTrackMigrationCommand : ICommand;

/// <summary>What its subscriptions have given.</summary>
public readonly record struct SubscriptionMigrationCommand : ICommand;

/// <summary>What was done in its tutorial.</summary>
public readonly record struct TutorialMigrationCommand : ICommand;

public sealed class ProfileMigrationCommandsHandler(OldEntries old, GameData gameData, ITimeService time, LookupCollection<AdAchievementDef> achievements, LookupCollection<ProgressTrackDef> tracks) :
    ICommandHandler<FirstOpenTimeMigrationCommand>,
    ICommandHandler<PlayTimeMigrationCommand>,
    ICommandHandler<UserStatsMigrationCommand>,
    ICommandHandler<AdAchievementsMigrationCommand>,
    ICommandHandler<ProgressTrackMigrationCommand>,
    ICommandHandler<SubscriptionMigrationCommand>,
    ICommandHandler<TutorialMigrationCommand>
{
    /// <summary>
    /// SENT_EVENTS is read by two commands, so the second needs its own mark or the first would
    /// shut it out. AD_STATISTICS is no entry but the name of a step that draws on several.
    /// </summary>
    const string SECOND_MARK = "_Migrated2", AD_STATISTICS = "Ad_Revenue", ADAPTER = "Adjust", ADJUST_ACHIEVEMENT = "Revenue_3_Adjust";

    public void Execute(CommandContext context, FirstOpenTimeMigrationCommand command)
    {
        if (!old.IsWaiting(MigrationConstants.FIRST_OPEN_TIME) || !old.TryReadTime(MigrationConstants.FIRST_OPEN_TIME, out var opened)) return;
        var first = gameData.UserStats.FirstOpenTime;
        // The earlier time wins, and default counts as not set. A time in the future, as from a
        // wrong clock, becomes now.
        if (first.Value == default || opened < first.Value) first.Value = time.InFuture(opened) ? time.Now : opened;
        old.Note(context, MigrationConstants.FIRST_OPEN_TIME);
    }

    public void Execute(CommandContext context, PlayTimeMigrationCommand command)
    {
        if (!old.IsWaiting(MigrationConstants.SECONDS_PLAYED)) return;
        // Only a longer time replaces the present one; 3725 seconds then give 62 full minutes.
        if (old.TryReadCountText(MigrationConstants.SECONDS_PLAYED, out var seconds) && seconds > gameData.Playtime.Seconds.Value)
        {
            gameData.Playtime.Seconds.Value = seconds;
            gameData.Playtime.Minutes.Value = seconds / 60;
        }

        if (gameData.UserStats.FirstOpenTime.Value == default) gameData.UserStats.FirstOpenTime.Value = time.Now; // else nobody would note it any more
        old.Note(context, MigrationConstants.SECONDS_PLAYED);
    }

    public void Execute(CommandContext context, UserStatsMigrationCommand command)
    {
        // No single entry can tell whether this is due, so any trace of an old game is enough.
        if (!old.AreThere || old.IsCarried(AD_STATISTICS)) return;
        var stats = gameData.UserStats;
        // The larger value is taken, not the sum: with 3 today and 2 + 4 from the old game it
        // becomes 6.
        stats.Revenue.Value = Math.Max(stats.Revenue.Value, Earned(MigrationConstants.REWARDED_REVENUE) + Earned(MigrationConstants.INTERSTITIAL_REVENUE));
        stats.ImpressionCount.Value = Math.Max(stats.ImpressionCount.Value, Seen(MigrationConstants.REWARDED_IMPRESSIONS) + Seen(MigrationConstants.INTERSTITIAL_IMPRESSIONS));
        old.Note(context, AD_STATISTICS);

        double Earned(string entry) => Preferences.Has(entry) && old.TryReadNumber(entry, out var revenue) ? revenue : 0;
        // Each count is capped at half of int.MaxValue, so that the sum of two can't overflow.
        int Seen(string entry) => Preferences.Has(entry) && old.TryReadCount(entry, out var count) ? Math.Min(count, int.MaxValue / 2) : 0;
    }

    public void Execute(CommandContext context, AdAchievementsMigrationCommand command)
    {
        for (var i = 0; i < MigrationConstants.AD_ACHIEVEMENTS.Length; i++)
        {
            var (key, entry) = (MigrationConstants.AD_ACHIEVEMENTS[i], MigrationConstants.AchievementOf(i));
            // The mark hangs on today's key, not on the numbered entry. Preferences.Has comes
            // first so that a missing entry causes no warning.
            if (!Preferences.Has(entry) || old.IsCarried(key) || !gameData.AdAchievements.Lookup.TryGetValue(key, out var achievement) || !old.TryReadCount(entry, out var sent)) continue;
            // Only exactly 1 means sent, and a flag that is already set stays set.
            achievement.WasSent.Value |= sent == 1;
            old.Note(context, key);
        }

        if (!old.IsWaiting(MigrationConstants.SENT_EVENTS) || !gameData.AdAchievements.Lookup.TryGetValue(ADJUST_ACHIEVEMENT, out var reported)) return;
        if (!old.TryReadText(MigrationConstants.SENT_EVENTS, out var events)) return;
        if (achievements.TryGet(ADJUST_ACHIEVEMENT, out var def) && def.adjustEventCode is { Length: > 0 } code) reported.WasSent.Value |= events.Contains(code, StringComparison.Ordinal);
        old.Note(context, MigrationConstants.SENT_EVENTS);
    }

    public void Execute(CommandContext context, ProgressTrackMigrationCommand command)
    {
        // An empty text is left unnoted, so codes that appear in it later are still picked up.
        if (!old.IsWaiting(MigrationConstants.SENT_EVENTS, SECOND_MARK) || !old.TryReadText(MigrationConstants.SENT_EVENTS, out var events) || events.Length == 0) return;
        var codes = events.Split(';').ToHashSet();
        foreach (var track in tracks.Items)
            if (track.adapters.TryGetValue(ADAPTER, out var code) && codes.Contains(code)) gameData.ProgressTracks.AddTraced(track.key);
        old.Note(context, MigrationConstants.SENT_EVENTS, SECOND_MARK);
    }

    public void Execute(CommandContext context, SubscriptionMigrationCommand command)
    {
        // Without records there is nothing to write to, so both entries are kept waiting until
        // there are some.
        if (gameData.Subscriptions.Lookup.Count == 0) return;
        if (old.IsWaiting(MigrationConstants.SUBSCRIPTION_FIRST_REWARD) && old.ReadJson<OldNumber>(MigrationConstants.SUBSCRIPTION_FIRST_REWARD) is { } first)
        {
            foreach (var subscription in gameData.Subscriptions.Lookup) subscription.RewardedInstantly.Value |= first.Value == 1;
            old.Note(context, MigrationConstants.SUBSCRIPTION_FIRST_REWARD);
        }

        if (!old.IsWaiting(MigrationConstants.SUBSCRIPTION_LAST_REWARD) || !old.TryReadNumberText(MigrationConstants.SUBSCRIPTION_LAST_REWARD, out var ticks)) return;
        // The limit is applied before the cast, since a huge double wouldn't fit into a long.
        var rewarded = OldEntries.ToMinute((long)Math.Min(ticks, time.Now.ToDateTime().Ticks)); // a moment in the future would keep the next one back
        foreach (var subscription in gameData.Subscriptions.Lookup)
            if (!subscription.IsActive.Value) subscription.LastRewardTime.Value = rewarded; // new records say "now"; a plan of today isn't paid twice
        old.Note(context, MigrationConstants.SUBSCRIPTION_LAST_REWARD);
    }

    public void Execute(CommandContext context, TutorialMigrationCommand command)
    {
        // The steps below add to counters, so running them twice would give 8 units instead of 4;
        // the note prevents that. A zero isn't noted and is asked for again.
        if (!old.IsWaiting(MigrationConstants.TUTORIAL) || !old.TryReadCount(MigrationConstants.TUTORIAL, out var played) || played == 0) return;
        context.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.UnitsCatched, 4));
        context.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.CargoSold, 1));
        context.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.UpgradesOpened, 1));
        old.Note(context, MigrationConstants.TUTORIAL);
    }

    /// <summary>
    /// The shape of the JSON for ReadJson. If the property is missing, Value is 0, which counts as
    /// not rewarded.
    /// </summary>
    sealed record OldNumber(int Value);
}
