/*
 * Parses text into tests and checks them against a table of numbers, stopping at the first that
 * fails. A flag is a number, too: 0 or absent means off, anything else on. Parse refuses bad text
 * with a FormatException, so Holds meets only tests that are complete.
 */
using System.Globalization;

namespace Grellix.Engine;

/// <summary>What must hold of an animator's flags and numbers: "moving !catching mood=2". All of it, at once.</summary>
public sealed class FlagCondition
{
    readonly (string Name, char Sign, float Value)[] parts;

    FlagCondition((string, char, float)[] parts) => this.parts = parts;

    public static FlagCondition Parse(string text)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        return words.Length > 0 ? new FlagCondition(Array.ConvertAll(words, Read)) : throw new FormatException("An empty condition never says anything");

        static (string, char, float) Read(string word)
        {
            var sign = word.IndexOfAny(['=', '<', '>']);
            // "moving" becomes moving != 0 and "!moving" becomes moving = 0; the sign '!' stands
            // for not equal.
            if (sign < 0) return word[0] == '!' && word.Length > 1 ? (word[1..], '=', 0) : (word, '!', 0);
            // A sign at 0 has no name before it and is refused, as is "mood<=2", whose rest "=2"
            // is no number.
            return sign > 0 && float.TryParse(word.AsSpan(sign + 1), CultureInfo.InvariantCulture, out var value)
                ? (word[..sign], word[sign], value)
                : throw new FormatException($"'{word}' is no condition: neither 'flag', '!flag' nor 'number=2'");
        }
    }

    /// <summary>What it asks for.</summary>
    public IEnumerable<string> Names => parts.Select(static part => part.Name);

    internal bool Holds(Dictionary<string, float> values)
    {
        foreach (var (name, sign, value) in parts)
        {
            var has = values.GetValueOrDefault(name);
            if (!(sign switch { '=' => has == value, '<' => has < value, '>' => has > value, _ => has != value })) return false;
        }

        return true;
    }
}

sealed class FlagConditionKind : ValueKind<FlagCondition>
{
    public override FlagCondition Read(string text) => FlagCondition.Parse(text);
}
