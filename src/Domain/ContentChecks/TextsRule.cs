/*
 * Loads the localized texts into one lookup and checks that views and the rows that a player meets
 * have the texts, pictures and sounds they need. CheckedTexts reads the pages in its constructor,
 * reports gaps in the translations on the way, and afterwards only answers questions. TextsRule
 * asks it in Check for keys built from rows, and in CheckView for keys found in view files.
 * TextsOfAttribute just carries key patterns, which other code has to read by reflection.
 */
using System.Text.RegularExpressions;

namespace Grellix.Domain;

/// <summary>On a class of constants: each one has these texts, with the constant in place of {0}.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class TextsOfAttribute(params string[] keys) : Attribute
{
    public IReadOnlyList<string> Keys { get; } = keys;
}

/// <summary>All keys that have a text.</summary>
sealed partial class CheckedTexts
{
    readonly Dictionary<string, string[]> all = [];

    public CheckedTexts(ContentCheck check)
    {
        var pages = Assets.Find(AssetKind.Localizations.Label).Select(static address => (File: Assets.NameOf(AssetKind.Localizations, address), Page: Assets.Load<LocalizationPage>(address))).ToList();
        // Languages are gathered over all pages, so a language that one page has is expected in
        // the others. A page without it gets a report for each of its rows.
        var languages = pages.SelectMany(static page => page.Page.Tables).Select(static table => table.Lang).Distinct().Except([LocalizationService.LANG_KEY]).ToList();
        foreach (var (file, page) in pages)
        {
            if (page.Tables.FirstOrDefault(static table => table.Lang == LocalizationService.LANG_KEY)?.Values is not { } keys)
            {
                // Without the key column the rows of this page have no names, so it costs one
                // report and the other pages go on.
                check.Report(file, 1, $"There is no column {LocalizationService.LANG_KEY}");
                continue;
            }

            // The columns are parallel arrays: the text of keys[row] has the same index in each
            // language. A language column that is shorter than the key column would throw here.
            for (var row = 0; row < keys.Length; row++)
            {
                if (!all.TryAdd(keys[row], [.. languages.Select(TextIn).OfType<string>()])) check.Report(file, row + 2, $"'{keys[row]}' has two texts");
                // English is the measure for the placeholders. If its text is missing, this is
                // empty, and translations with placeholders are reported as well.
                var places = PlacesIn(LocalizationService.LANG_EN);
                foreach (var language in languages)
                {
                    if (TextIn(language) is null or "") check.Report(file, row + 2, $"'{keys[row]}' has no text in {language}");
                    else if (PlacesIn(language) != places) check.Report(file, row + 2, $"'{keys[row]}' has other values in {language} than in {LocalizationService.LANG_EN}");
                }

                string? TextIn(string language) => page.Tables.FirstOrDefault(table => table.Lang == language)?.Values[row];

                // Order and repeats don't count, since a translation may turn the sentence around:
                // '{1} of {0}, {1}' and '{0} {1}' both give '{0} {1}'.
                string PlacesIn(string language) => string.Join(' ', Place().Matches(TextIn(language) ?? "").Select(static place => place.Value).Distinct().Order());
            }
        }
    }

    public IEnumerable<string> Keys => all.Keys;

    /// <summary>There are no texts at all, so nothing can refer to one.</summary>
    public bool IsEmpty => all.Count == 0;

    public bool Has(string? key) => key is not null && all.ContainsKey(key);

    /// <summary>A text in all languages.</summary>
    public IReadOnlyList<string> Of(string key) => all.GetValueOrDefault(key) ?? [];

    /// <summary>
    /// One digit between braces and nothing else: {0} counts, while {10} and {0:N0} don't.
    /// </summary>
    [GeneratedRegex(@"\{\d\}")]
    private static partial Regex Place();
}

/// <summary>Every text and picture that a view shows and every sound that its buttons make, and the names of all that the player meets.</summary>
sealed partial class TextsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var texts = tables.Share(static check => new CheckedTexts(check));
        // Pictures and sounds go unchecked too as long as there are no texts.
        if (texts.IsEmpty) return;

        foreach (var address in Assets.Find(AssetKind.Interface.Label)) CheckView(address, tables, texts);
        foreach (var building in tables.Def.Constructions.Items)
            if (building.worldUiKey is not null) Name(building, building.key);
        foreach (var currency in tables.Def.Currencies.Items)
        {
            Name(currency, currency.key);
            foreach (var text in (string[])[$"CURRENCY_ABOUT_{currency.key}", .. currency.IsMoney ? [$"FOR_{currency.key}"] : Array.Empty<string>()])
                if (!texts.Has(text)) tables.Report(currency, null, $"{currency.key}: There is no text '{text}', which says what it is for");
        }

        foreach (var unit in tables.Def.Units.Items) Name(unit, unit.key);
        foreach (var modifier in tables.Def.Modifiers.Items) Name(modifier, modifier.key);
        foreach (var planet in tables.Def.Minigames.Items) Name(planet, planet.key);
        foreach (var upgrade in tables.Def.Upgrades.Items)
            if (upgrade is { construction: not null, hideInConstruction: false, upgradeDisplayKey: null }) Name(upgrade, upgrade.key);
        foreach (var zone in tables.Def.UnitZones.Items)
            if (zone is { activePredicate: not null, isMiniGameZone: false } && !zone.IsOfQuest(tables) && !texts.Has($"ZONE_OPENED_{zone.key}")) tables.Report(zone, "condition_expression", $"{zone.key}: There is no text 'ZONE_OPENED_{zone.key}'");
        foreach (var place in tables.Def.BoostersSpawns.Items)
            if (!texts.Has($"BOOSTER_WAITS_{place.key}")) tables.Report(place, null, $"{place.key}: There is no text 'BOOSTER_WAITS_{place.key}'");
        // Quests that start at the same construction share one title, so the first of them stands
        // for the group and gets the only report.
        foreach (var giver in tables.Def.Quests.Items.Where(static quest => quest.constructionStart is not null).DistinctBy(static quest => quest.constructionStart))
            if (!texts.Has($"{giver.constructionStart}_Title")) tables.Report(giver, "construction_start", $"There is no text '{giver.constructionStart}_Title' for the list of its quests");
        // The report goes to the quest that the goal names, not to the one that lists it. A goal
        // that has no picture and isn't the key of a quest passes without a report.
        foreach (var part in tables.Def.Quests.Items.SelectMany(static quest => quest.questGoal).Distinct())
            if (!Assets.Has(AssetKind.Pictures, part) && tables.Def.Quests.TryGet(part, out var quest)) tables.Report(quest, null, $"{part}: There is no picture of it, which the quest that it belongs to shows");
        foreach (var offer in tables.Def.ContextualOffers.Items)
            if (offer.buttonTemplate is not null && !texts.Has(offer.key)) tables.Report(offer, null, $"{offer.key}: There is no text with its name, which tells that it has come");
        // With the key A and the channel B the texts are NOTIFICATION_TITLE_A,
        // NOTIFICATION_BODY_A, NOTIFICATION_CHANNEL_NAME_B and NOTIFICATION_CHANNEL_DESC_B.
        // Reminders that share a channel each report its missing texts.
        foreach (var reminder in tables.Def.GameNotifications.Items)
            foreach (var text in (string[])[$"TITLE_{reminder.key}", $"BODY_{reminder.key}", $"CHANNEL_NAME_{reminder.channel}", $"CHANNEL_DESC_{reminder.channel}"])
                if (!texts.Has($"NOTIFICATION_{text}")) tables.Report(reminder, null, $"There is no text 'NOTIFICATION_{text}'");

        // Text and picture go by the same key, so one row can get two reports.
        void Name(object row, string key)
        {
            if (!texts.Has(key)) tables.Report(row, null, $"{key}: There is no text with its name");
            if (!Assets.Has(AssetKind.Pictures, key)) tables.Report(row, null, $"{key}: There is no picture of it");
        }
    }

    static void CheckView(string address, CheckedTables tables, CheckedTexts texts)
    {
        var lines = File.ReadAllLines(Assets.PathOf(AssetKind.Interface, address));
        // The patterns see one line at a time, so an attribute is checked only if it stands on the
        // same line as the name of its element.
        for (var line = 0; line < lines.Length; line++)
        {
            // An empty table of sounds turns this check off, or all buttons with a sound would be
            // reported.
            foreach (Match sound in ButtonSound().Matches(lines[line]))
                if (tables.Def.SoundEffects.Items is { Count: > 0 } sounds && !sounds.Exists(one => one.key == sound.Groups[1].Value))
                    tables.Report(Assets.NameOf(AssetKind.Interface, address), line + 1, $"There is no sound '{sound.Groups[1].Value}'");
            foreach (Match picture in ShownPicture().Matches(lines[line]))
                if (!Assets.Has(AssetKind.Pictures, picture.Groups[1].Value)) tables.Report(Assets.NameOf(AssetKind.Interface, address), line + 1, $"There is no picture '{picture.Groups[1].Value}'");
            foreach (Match text in ShownText().Matches(lines[line]))
                if (!texts.Has(text.Groups[1].Value)) tables.Report(Assets.NameOf(AssetKind.Interface, address), line + 1, $"There is no text '{text.Groups[1].Value}'");
        }
    }

    [GeneratedRegex("""<Button\b[^>]*\bsound="([^"]+)["]""")]
    private static partial Regex ButtonSound();

    /// <summary>
    /// A key with braces isn't a fixed name and can't be looked up, so the pattern passes over it:
    /// 'Gem' is taken, '{Icon}' isn't. ShownText does the same, but ButtonSound takes braces as
    /// part of the name.
    /// </summary>
    [GeneratedRegex("""<Picture\b[^>]*\bkey="([^"{}]+)["]""")]
    private static partial Regex ShownPicture();

    [GeneratedRegex("""<Text\b[^>]*\bkey="([^"{}]+)["]""")]
    private static partial Regex ShownText();
}
