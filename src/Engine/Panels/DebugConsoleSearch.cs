namespace Grellix.Engine;

/// <summary>Finds entries by some letters of their names, groups and other names, in any order.</summary>
static class DebugConsoleSearch
{
    const int Word = 3, Beginning = 2, Inside = 1;

    /// <summary>They say nothing about what is wanted.</summary>
    static readonly string[] fillers = ["a", "an", "the", "to", "of", "for", "me", "my", "some", "please"];

    /// <summary>Whoever types one of a row may mean any of it.</summary>
    static readonly string[][] synonyms =
    [
        ["add", "give", "get", "gain", "more", "+"],
        ["next", "skip"],
        ["start", "begin"],
        ["end", "stop"],
        ["complete", "finish", "do"],
        ["one", "1"],
    ];

    /// <summary>The best come first: those in which most of what was typed are whole words, or begin some. Of equal ones that of the fewest words, which says least else.</summary>
    public static IEnumerable<DebugEntry> Find(IEnumerable<DebugEntry> entries, string wanted)
    {
        var typed = wanted.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var telling = Array.FindAll(typed, static word => !fillers.Contains(word, StringComparer.OrdinalIgnoreCase));
        var words = Array.ConvertAll(telling.Length > 0 ? telling : typed, SpellingsOf);
        return entries.Select(entry => (Entry: entry, Rank: RankOf(entry, words))).Where(static found => found.Rank > 0)
            .OrderByDescending(static found => found.Rank).ThenBy(static found => found.Entry.Name.Count(static letter => letter == ' ')).Select(static found => found.Entry);
    }

    static string[] SpellingsOf(string word)
    {
        var digits = word.Replace(",", "", StringComparison.Ordinal);
        foreach (var (zeros, letter) in new[] { ("000000000000", 'T'), ("000000000", 'B'), ("000000", 'M'), ("000", 'K') })
            if (digits.Length > zeros.Length && digits.EndsWith(zeros, StringComparison.Ordinal)) return [word, digits[..^zeros.Length] + letter];
        return Array.Find(synonyms, row => row.Contains(word, StringComparer.OrdinalIgnoreCase)) ?? [word];
    }

    static int RankOf(DebugEntry entry, string[][] words)
    {
        var sum = 0;
        foreach (var spellings in words)
        {
            var rank = spellings.Max(word => 2 * RankOf(entry.Name, word) + 2 * RankOf(entry.Place.AlsoKnownAs, word) + RankOf(entry.Place.Group, word));
            if (rank == 0) return 0;
            sum += rank;
        }

        return sum;
    }

    static int RankOf(string? text, string word)
    {
        var best = 0;
        if (text is null) return best;
        for (var at = text.IndexOf(word, StringComparison.OrdinalIgnoreCase); at >= 0 && best < Word; at = text.IndexOf(word, at + 1, StringComparison.OrdinalIgnoreCase))
        {
            var (begins, ends) = (at == 0 || !char.IsLetterOrDigit(text[at - 1]), at + word.Length == text.Length || !char.IsLetterOrDigit(text[at + word.Length]) || !char.IsLetterOrDigit(word[^1]));
            best = Math.Max(best, begins && ends ? Word : begins ? Beginning : Inside);
        }

        return best;
    }
}
