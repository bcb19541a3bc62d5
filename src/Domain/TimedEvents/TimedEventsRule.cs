/*
 * Checks the event tables against each other and reports each offending row with its column,
 * without stopping at the first one. Check goes through tracks, upgrades, rewards, leaderboards
 * and dates in loops that don't depend on one another, so their order affects only the order of
 * the reports.
 */
namespace Grellix.Domain;

/// <summary>What a run clears belongs to its event alone, and what it gives costs nothing.</summary>
sealed class TimedEventsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var def = tables.Def;
        // The first track of a currency passes and each later one is reported, so three tracks on
        // one currency give two reports.
        foreach (var twins in def.TimedEventProgressions.Items.GroupBy(static track => track.targetCurrency))
            foreach (var track in twins.Skip(1))
                tables.Report(track, "target_currency", $"{track.key}.target_currency: {twins.First().key} counts '{track.targetCurrency}' already, and each event empties it when it begins");

        foreach (var upgrade in def.Upgrades.Items)
        {
            // The pattern demands a construction, or else an event without one would match an
            // upgrade without one, null being equal to null.
            if (!def.TimedEvents.Items.Exists(one => one.construction is { } construction && construction == upgrade.construction)) continue;
            // A key that is missing from the currencies is reported just like a currency that
            // belongs to no event.
            foreach (var key in upgrade.price.Keys)
                if (!def.Currencies.TryGet(key, out var currency) || !currency.isEvent)
                    tables.Report(upgrade, "price", $"{upgrade.key}.price: The event of {upgrade.construction} would empty the purse of '{key}'");
        }

        foreach (var reward in def.TimedEventRewards.Items)
            if (def.Upgrades.TryGet(reward.upgradeKey, out var upgrade) && upgrade.price.Count > 0)
                tables.Report(reward, "upgrade_key", $"{reward.key}.upgrade_key: {upgrade.key} has a price, so the player would pay for his reward");

        foreach (var board in def.TimedEventLeaderboards.Items)
            if (!(board.positionUpdateRate > 0))
                tables.Report(board, "position_update_rate", $"{board.key}.position_update_rate: The rivals grow every so many minutes, so it is above 0");

        foreach (var date in def.TimedEventDates.Items)
            if (!(date.everyDays > 0))
                tables.Report(date, "every_days", $"{date.key}.every_days: It comes again after so many days, so it is above 0");
    }
}
