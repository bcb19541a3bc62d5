/*
 * Checks the mine definitions in two passes and reports each finding against its row, so one bad
 * row doesn't hide the next. The first pass compares the mines' own columns. The second looks for
 * the texts that mines and the buildings of mines and farms need, and is left out when there are
 * no texts.
 */
namespace Grellix.Domain;

/// <summary>Mines whose numbers would mean something else than they say, or of which nothing can be said.</summary>
sealed class MinesRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var automatic = new Dictionary<string, string>();
        foreach (var def in tables.Def.Mines.Items)
        {
            var isTimed = def.productionTime > 0 || def.productionSpeed > 0 || !string.IsNullOrEmpty(def.investmentCurrency);
            if (isTimed && def.rateType != RateType.Seconds) tables.Report(def, "rate_type", $"{def.key}.rate_type: A mine with a time or an investment counts in 'Seconds'");
            // TryAdd comes last, so only automatic mines claim a currency. The first keeps it: if
            // a, b and c share one, b and c are reported, both naming a.
            if (def is { autoCollect: true, minesCurrencyKey: { } currency } && !automatic.TryAdd(currency, def.key))
                tables.Report(def, "auto_collect", $"{def.key}.auto_collect: '{currency}' has an automatic mine already, {automatic[currency]}");
        }

        var texts = tables.Share(static check => new CheckedTexts(check));
        if (texts.IsEmpty) return;
        foreach (var def in tables.Def.Mines.Items) Expect(def, $"Mines_{def.titleKey ?? def.key}"); // in the reminder that it is full
        // Distinct, so a shared building is reported once.
        foreach (var key in tables.Def.Mines.Items.Select(static mine => mine.constructionKey).Concat(tables.Def.UnitFarms.Items.Select(static farm => farm.constructionKey)).Distinct())
        {
            if (key is null || !tables.Def.Constructions.TryGet(key, out var building)) continue;
            Expect(building, $"CONSTRUCTION_{building.key}"); // above its popup
            // With initialLvl 1 and maxLvl 1 nothing is left to build, so the name suffices.
            if (building.maxLvl <= building.initialLvl) continue;
            Expect(building, $"CONSTRUCTION_USE_{building.key}"); // before it is built
            Expect(building, $"CONSTRUCTION_GAIN_{building.key}");
        }

        void Expect(object row, string text)
        {
            if (!texts.Has(text)) tables.Report(row, null, $"There is no text '{text}'");
        }
    }
}
