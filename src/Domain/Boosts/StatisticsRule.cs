/*
 * Reports rows that the statistics would list without a text. Check builds the text key of each
 * row, by a fixed prefix or by the BoostInfos entry of its kind, and hands it to Name, which looks
 * it up in the shared texts and reports the row if it is missing.
 */
namespace Grellix.Domain;

/// <summary>The statistics name every value, whose it is, and what it is made of.</summary>
sealed class StatisticsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var texts = tables.Share(static check => new CheckedTexts(check));
        // With no texts loaded every key would count as missing, so nothing is checked.
        if (texts.IsEmpty) return;

        var def = tables.Def;
        foreach (var hero in def.Heroes.Items) Name(hero, $"HERO_{hero.key}");
        foreach (var mine in def.Mines.Items) Name(mine, $"Mines_{mine.titleKey ?? mine.key}");
        foreach (var freeze in def.FreezeStates.Items) Name(freeze, $"FREEZE_{freeze.key}");

        foreach (var artefact in def.Artefacts.Items) Name(artefact, BoostInfos.Artefact(artefact.key, null).localizationKey);
        foreach (var upgrade in def.Upgrades.Items)
        {
            Name(upgrade, BoostInfos.Upgrade(upgrade.key, upgrade).localizationKey);
            if (upgrade.boostTargetTags is not { } kinds) continue;
            // One key per valid hero boost and kind: 3 boosts and 2 kinds give 6 lookups. A
            // boostTagLocalizationKey takes the place of the kind, so both kinds then ask for the
            // same key.
            foreach (var (_, parameter) in upgrade.heroUpgrade?.GetAllBoostsValid() ?? []) // what counts for some prey only has a row of its own
                foreach (var kind in kinds) Name(upgrade, $"STAT_{parameter}_{upgrade.boostTagLocalizationKey ?? kind.ToString()}");
        }

        foreach (var biom in def.Bioms.Items)
            if (biom.heroBoosts.Count > 0) Name(biom, BoostInfos.Biom(biom.key).localizationKey);
        foreach (var card in def.TimedCards.Items)
            if (card.heroUpgrade is not null) Name(card, BoostInfos.TimedCard(card.key).localizationKey);
        foreach (var booster in def.TimedLimitedBoosters.Items)
            if (booster is { heroBoosterDef: not null, effect: { } effect }) Name(booster, BoostInfos.TimedLimitedBooster(effect).localizationKey);

        void Name(object row, string? key)
        {
            if (!texts.Has(key)) tables.Report(row, null, $"There is no text '{key}', which the statistics show");
        }
    }
}
