using System.Globalization;
using System.Text.RegularExpressions;

namespace Grellix.Domain;

/// <summary>What the player does so that a condition holds.</summary>
public enum DeedKind
{
    BuildingLevel,
    Quest,
    Reactor,
    Earnings,
    PlayerLevel,
    QuestCount,
    Catch,

    /// <summary>A ring is opened for its price. No condition asks for that.</summary>
    Ring,

    /// <summary>Nothing that he does: a feast, or the time.</summary>
    Unknown,
}

/// <param name="Kind">In what way.</param>
/// <param name="Key">Of the building, quest, reactor, zone level, unit or ring.</param>
/// <param name="Number">How many, or which level.</param>
public readonly record struct Deed(DeedKind Kind, string Key, int Number = 0);

/// <summary>Finds what a condition still waits for. All that tables ask for is something that the player does.</summary>
public sealed partial class Opener(AppSharedFormulaContext formulas, ReactorsModel reactors, LookupCollection<AchievementDef> achievements)
{
    readonly Dictionary<string, Term> parsed = [];

    /// <summary>The first part that doesn't hold, or nothing if all do.</summary>
    /// <param name="condition">All of it.</param>
    /// <param name="isTaken">Counts as done.</param>
    public Deed? FindFirst(string condition, Func<Deed, bool> isTaken)
    {
        if (!parsed.TryGetValue(condition, out var term)) parsed[condition] = term = Parse(condition);
        return FindFirst(term, isTaken);
    }

    Deed? FindFirst(Term term, Func<Deed, bool> isTaken)
    {
        if (term.Predicate.Calc(formulas)) return null;
        if (term.Parts.Count == 0) return isTaken(term.Deed) ? null : term.Deed;
        var first = default(Deed?);
        foreach (var part in term.Parts)
        {
            if (FindFirst(part, isTaken) is { } deed) first ??= deed; // of alternatives the first one
            else if (term.IsAnyEnough) return null;
        }

        return first;
    }

    Term Parse(string text)
    {
        text = text.Trim();
        while (text.StartsWith('(') && ClosingOf(text, 0) == text.Length - 1) text = text[1..^1].Trim();
        foreach (var word in (string[])[" OR ", " AND "])
            if (Split(text, word) is { Count: > 1 } parts) return new Term(new FormulaPredicate(text), parts.ConvertAll(Parse), default, IsAnyEnough: word == " OR ");
        return new Term(new FormulaPredicate(text), [], DeedOf(text), IsAnyEnough: false);
    }

    Deed DeedOf(string text)
    {
        if (achievements.TryGet(text, out var achievement)) return DeedOf($"{achievement.property} >= {achievement.value}");
        var number = Number().Match(text) is { Success: true } found ? int.Parse(found.Groups[1].Value, CultureInfo.InvariantCulture) : 1;
        if (text.StartsWith("CompletedQuestsCount", StringComparison.Ordinal)) return new(DeedKind.QuestCount, "", number);
        if (text.StartsWith("Level ", StringComparison.Ordinal)) return new(DeedKind.PlayerLevel, "", number);
        if (Name().Match(text) is not { Success: true } name) return new(DeedKind.Unknown, text);
        var key = name.Groups[1].Value;
        return name.Groups[2].Value switch
        {
            "Level" or "Built" => new(DeedKind.BuildingLevel, key, number),
            "Started" when reactors.TryGet(key, out _) => new(DeedKind.Reactor, key),
            "Started" or "Finished" => new(DeedKind.Quest, key),
            "Opened" => new(DeedKind.Earnings, key),
            _ => new(DeedKind.Catch, key),
        };
    }

    /// <summary>At a word between two parts, but not within brackets.</summary>
    static List<string> Split(string text, string word)
    {
        var (parts, begin) = (new List<string>(), 0);
        for (var i = 0; i < text.Length; i++)
        {
            if (text[i] == '(') i = ClosingOf(text, i);
            else if (string.CompareOrdinal(text, i, word, 0, word.Length) == 0)
            {
                parts.Add(text[begin..i]);
                begin = i + word.Length;
                i = begin - 1;
            }
        }

        parts.Add(text[begin..]);
        return parts;
    }

    static int ClosingOf(string text, int open)
    {
        for (var (i, depth) = (open, 0); i < text.Length; i++)
            if ((depth += text[i] == '(' ? 1 : text[i] == ')' ? -1 : 0) == 0) return i;
        return text.Length - 1;
    }

    [GeneratedRegex(@"^(\w+)_(Level|Built|Started|Finished|Opened|Caught_Again|Caught)\b")]
    private static partial Regex Name();

    [GeneratedRegex(@">=? *(\d+)")]
    private static partial Regex Number();

    /// <param name="Predicate">Whether it holds.</param>
    /// <param name="Parts">Of which it is made.</param>
    /// <param name="Deed">What brings it, if it is a single one.</param>
    /// <param name="IsAnyEnough">One of its parts will do.</param>
    sealed record Term(FormulaPredicate Predicate, List<Term> Parts, Deed Deed, bool IsAnyEnough);
}
