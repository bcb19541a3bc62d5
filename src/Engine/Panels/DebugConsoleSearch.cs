namespace Grellix.Engine;

/// <summary>Finds entries by some letters of their names, groups and other names, in any order.</summary>
static class DebugConsoleSearch
{
    const int Word = 3, Beginning = 2, Inside = 1;

    /// <summary>The best come first: those in which most of what was typed are whole words, or begin some.</summary>
    public static IEnumerable<DebugEntry> Find(IEnumerable<DebugEntry> entries, string wanted)
    {
        var words = wanted.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return entries.Select(entry => (Entry: entry, Rank: RankOf(entry, words))).Where(static found => found.Rank > 0).OrderByDescending(static found => found.Rank).Select(static found => found.Entry);
    }

    static int RankOf(DebugEntry entry, string[] words)
    {
        var sum = 0;
        foreach (var word in words)
        {
            var rank = Math.Max(2 * RankOf(entry.Name, word), Math.Max(2 * RankOf(entry.Place.AlsoKnownAs, word), RankOf(entry.Place.Group, word)));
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
            var (begins, ends) = (at == 0 || !char.IsLetterOrDigit(text[at - 1]), at + word.Length == text.Length || !char.IsLetterOrDigit(text[at + word.Length]));
            best = Math.Max(best, begins && ends ? Word : begins ? Beginning : Inside);
        }

        return best;
    }
}
