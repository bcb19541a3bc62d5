using System.Text.RegularExpressions;

namespace Grellix.Domain;

/// <summary>All keys that have a text.</summary>
sealed class CheckedTexts
{
    public CheckedTexts(ContentCheck check)
    {
        var pages = Assets.Find(AssetKind.Localizations.Label).Select(static address => (File: Assets.NameOf(AssetKind.Localizations, address), Page: Assets.Load<LocalizationPage>(address))).ToList();
        var languages = pages.SelectMany(static page => page.Page.Tables).Select(static table => table.Lang).Distinct().ToList();
        foreach (var (file, page) in pages)
        {
            var keys = page.Tables.First(static table => table.Lang == LocalizationService.LANG_KEY).Values;
            for (var row = 0; row < keys.Length; row++)
            {
                if (!Keys.Add(keys[row])) check.Report(file, row + 2, $"'{keys[row]}' has two texts");
                foreach (var language in languages)
                    if (page.Tables.FirstOrDefault(table => table.Lang == language)?.Values[row] is null or "")
                        check.Report(file, row + 2, $"'{keys[row]}' has no text in {language}");
            }
        }
    }

    public HashSet<string> Keys { get; } = [];
}

/// <summary>Every text that a view shows and every sound that its buttons make, and the names of all that the player meets.</summary>
sealed partial class TextsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        var keys = tables.Share(static check => new CheckedTexts(check)).Keys;
        if (keys.Count == 0) return;

        foreach (var address in Assets.Find(AssetKind.Interface.Label))
        {
            var lines = File.ReadAllLines(Assets.PathOf(AssetKind.Interface, address));
            for (var line = 0; line < lines.Length; line++)
            {
                foreach (Match sound in ButtonSound().Matches(lines[line]))
                    if (tables.Def.SoundEffects.Items is { Count: > 0 } sounds && !sounds.Exists(one => one.key == sound.Groups[1].Value))
                        tables.Report(Assets.NameOf(AssetKind.Interface, address), line + 1, $"There is no sound '{sound.Groups[1].Value}'");
                foreach (Match text in ShownText().Matches(lines[line]))
                    if (!keys.Contains(text.Groups[1].Value)) tables.Report(Assets.NameOf(AssetKind.Interface, address), line + 1, $"There is no text '{text.Groups[1].Value}'");
            }
        }

        foreach (var building in tables.Def.Constructions.Items)
            if (building.worldUiKey is not null) Name(building, building.key);
        foreach (var currency in tables.Def.Currencies.Items) Name(currency, currency.key);
        foreach (var unit in tables.Def.Units.Items) Name(unit, unit.key);

        void Name(object row, string key)
        {
            if (!keys.Contains(key)) tables.Report(row, null, $"{key}: There is no text with its name");
            if (!Assets.Has(AssetKind.Pictures, key)) tables.Report(row, null, $"{key}: There is no picture of it");
        }
    }

    [GeneratedRegex("""<Button\b[^>]*\bsound="([^"]+)["]""")]
    private static partial Regex ButtonSound();

    [GeneratedRegex("""<Text\b[^>]*\bkey="([^"{}]+)["]""")]
    private static partial Regex ShownText();
}
