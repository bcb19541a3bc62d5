/*
 * Checks the loaded minigame tables and reports each row that breaks a rule, changing none of
 * them. Check makes four separate passes: over the planets and their waves, the units of minigame
 * zones, the upgrades of planets, and two currencies. A report does not stop a pass, so one run
 * can name several rows.
 */
namespace Grellix.Domain;

/// <summary>Each wave of a planet has all that it needs, and nothing there weighs, teaches or is paid for.</summary>
sealed class MinigamesRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var def = tables.Def;
        foreach (var planet in def.Minigames.Items)
        {
            var waves = planet.spawners.Count;
            // The three lists run parallel to the spawners, one entry for each wave: 5 spawners
            // with 4 rests give one report.
            if (planet.waveDurationSeconds.Count != waves || planet.timeDelayBetweenWavesSeconds.Count != waves || planet.miniBossSpawners.Count != waves)
                tables.Report(planet, "spawners", $"{planet.key}: There are {waves} waves, so there are as many lengths, rests and mini-bosses");
            // A key without a zone is passed over here; only a zone whose unitKey differs from its
            // own key is reported.
            foreach (var key in planet.miniBossSpawners)
                if (def.UnitZones.TryGet(key, out var ring) && ring.unitKey != key)
                    tables.Report(planet, "mini_bosses", $"{planet.key}: The ring '{key}' needs the key of who lives in it, or he leaves no crate");
        }

        foreach (var ring in def.UnitZones.Items)
        {
            if (!ring.isMiniGameZone || !def.Units.TryGet(ring.unitKey, out var unit)) continue;
            if (!unit.ignoreInGps || unit.size > BigDouble.Zero || unit.exp > BigDouble.Zero)
                tables.Report(unit, "size", $"{unit.key}: It lives on a planet, where nobody sells or learns. So it has no size, no experience, and ignore_in_gps");
        }

        // The pattern wants exactly one entry, equal to MaxUpgradeLevel, so an empty maxLvl is
        // reported too.
        foreach (var upgrade in def.Upgrades.Items)
            if (MinigameModel.IsUpgradeKey(upgrade.key) && (upgrade.price.Count > 0 || upgrade.maxLvl is not [MinigameModel.MaxUpgradeLevel]))
                tables.Report(upgrade, "max_level", $"{upgrade.key}: Upgrades of planets are free and have {MinigameModel.MaxUpgradeLevel} levels");

        foreach (var key in new[] { CurrencyKeys.MinigameTicket, CurrencyKeys.MinigameReviveToken })
            if (def.Currencies.TryGet(key, out var currency) && !currency.isEvent)
                tables.Report(currency, "is_event", $"{key}: Without is_event the market would multiply it");
    }
}
