using System.Diagnostics.CodeAnalysis;

namespace Grellix.Framework;

/// <summary>Texts in the player's language. Who reads one hears of a change of the language.</summary>
public static class LocalizationService
{
    public const string LANG_KEY = "KEY";
    public const string LANG_EN = "EN";

    const string Preference = "Brightloom.Lang";

    /// <summary>The languages of machines, and the codes of their columns.</summary>
    static readonly Dictionary<string, string> languageCodes = new()
    {
        ["en"] = LANG_EN,
        ["ru"] = "RU",
        ["de"] = "DE",
        ["fr"] = "FR",
        ["ja"] = "JA",
        ["ko"] = "KO",
        ["es"] = "ES",
    };

    [ThreadStatic] static State? state;

    /// <summary>The languages to choose from. The settings go through them in this order.</summary>
    public static IReadOnlyList<string> Languages => Current.Languages;

    /// <summary>For each language its table of every page.</summary>
    public static IReadOnlyDictionary<string, LocalizationTable?[]> Tables => Current.Tables;

    public static string SelectedLang
    {
        get => Current.SelectedLang.Value;
        set
        {
            Preferences.Set(Preference, value);
            Fonts.Language = value.ToLowerInvariant();
            Current.SelectedLang.Value = value;
        }
    }

    public static string CurrentLanguage => SelectedLang;

    static State Current => state ??= new State();

    /// <param name="pages">All texts.</param>
    /// <param name="offersKeys">Whether the keys themselves can be chosen as a language.</param>
    public static void Configure(IEnumerable<LocalizationPage> pages, bool offersKeys = false)
    {
        var current = Current;
        current.Replacements.Clear();
        current.Search.Clear();
        current.Tables.Clear();

        var whole = pages.OrderBy(static page => page.Name, StringComparer.Ordinal).Where(static page =>
        {
            if (page.Tables.Any(static table => table.Lang == LANG_KEY)) return true;
            Log.Error($"The texts '{page.Name}' are left out: they have no column {LANG_KEY}");
            return false;
        }).ToArray();
        for (var i = 0; i < whole.Length; i++)
        {
            foreach (var table in whole[i].Tables)
            {
                if (!current.Tables.TryGetValue(table.Lang, out var tables)) current.Tables.Add(table.Lang, tables = new LocalizationTable?[whole.Length]);
                tables[i] = table;
                if (table.Lang != LANG_KEY) continue;
                for (var row = 0; row < table.Values.Length; row++) current.Search[table.Values[row]] = (i, row);
            }
        }

        current.Languages = [.. current.Tables.Keys.Where(lang => offersKeys || lang != LANG_KEY)];
        var wanted = SelectedLang.Length > 0 ? SelectedLang : GetDefaultSystemCode();
        SelectedLang = current.Languages.Contains(wanted) ? wanted : LANG_EN;
        ViewTexts.Localize = Localize;
    }

    /// <summary>The text of a key, else the English one, else the key itself.</summary>
    public static string Localize(ReadOnlySpan<char> key)
    {
        if (TryLocalize(key, SelectedLang, out var text) || TryLocalize(key, LANG_EN, out text)) return text;
        var missing = key.ToString();
        if (missing is not ("" or " ")) Log.Error($"Localization key '{missing}' not exists");
        return missing;
    }

    /// <summary>The same for places that may be reached before any texts are there.</summary>
    public static string Localize(string key, string otherwise) => TryLocalize(key, SelectedLang, out var text) || TryLocalize(key, LANG_EN, out text) ? text : otherwise;

    public static bool TryLocalize(ReadOnlySpan<char> key, string lang, [NotNullWhen(true)] out string? result)
    {
        if (Current.ReplacementsBySpan.TryGetValue(key, out var newKey)) key = newKey;
        return TryFind(key, lang, out result);
    }

    /// <summary>Whether the key has a text in this language.</summary>
    public static bool HasKey(string key, string lang) => TryFind(key, lang, out _);

    /// <summary>From now on the text of the new key is shown for the old one.</summary>
    public static void AddKeyReplacement(string oldKey, string newKey)
    {
        if (!Current.Replacements.TryAdd(oldKey, newKey)) Log.Error($"Localization key replacement for {oldKey} already exist");
        Current.Replacements[oldKey] = newKey;
    }

    public static string GetCodeBySystemLanguage(string language) => languageCodes.GetValueOrDefault(language, LANG_EN);

    public static string GetDefaultSystemCode() => GetCodeBySystemLanguage(Host.Language);

    static bool TryFind(ReadOnlySpan<char> key, string lang, [NotNullWhen(true)] out string? text)
    {
        text = null;
        if (!Current.Tables.TryGetValue(lang, out var tables) || !Current.SearchBySpan.TryGetValue(key, out var link)) return false;
        var (page, row) = link;
        if (tables[page] is { } table && row < table.Values.Length && table.Values[row].Length > 0) text = table.Values[row];
        return text is not null;
    }

    /// <summary>The texts of one thread. Keys are looked up as they stand in a text, without making strings of them.</summary>
    sealed class State
    {
        public readonly Dictionary<string, LocalizationTable?[]> Tables = [];
        public readonly Dictionary<string, (int Page, int Row)> Search = [];
        public readonly Dictionary<string, string> Replacements = [];
        public readonly Dictionary<string, (int Page, int Row)>.AlternateLookup<ReadOnlySpan<char>> SearchBySpan;
        public readonly Dictionary<string, string>.AlternateLookup<ReadOnlySpan<char>> ReplacementsBySpan;
        public readonly Atom<string> SelectedLang = new(Preferences.Get(Preference, ""));
        public IReadOnlyList<string> Languages = [];

        public State()
        {
            SearchBySpan = Search.GetAlternateLookup<ReadOnlySpan<char>>();
            ReplacementsBySpan = Replacements.GetAlternateLookup<ReadOnlySpan<char>>();
        }
    }
}
