/*
 * Parses what templates write in braces and turns it into variables that can be read. ViewText
 * cuts a text into plain parts and expressions, while the value kinds read whole attributes into
 * Bound, ViewText or ViewExpression. An expression splits off its format when it is made, but
 * looks for names only in Bind, which tries a variable, then a junction, then a comparison, then a
 * formula. The formats at the end write a variable's number into a TextBuilder.
 */
using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>What stands in the braces of a template: a variable's name, comparisons of texts joined by AND and OR, or a formula; then perhaps a format.</summary>
public sealed class ViewExpression
{
    /// <summary>
    /// Made at first use and shared by the expressions. Names must be unique, as ToDictionary
    /// throws on a duplicate.
    /// </summary>
    static readonly Lazy<Dictionary<string, ViewFormat>> formats = new(static () => ContentClasses.MakeAll<ViewFormat>().ToDictionary(static format => format.Name));
    static readonly Lazy<ViewFormulas?> formulas = new(static () => ContentClasses.MakeAll<ViewFormulas>().FirstOrDefault());

    public ViewExpression(string text)
    {
        Text = text;
        // The last colon parts the format from the rest: "ratio:percent" leaves "ratio" in Text.
        // What follows a colon must be a known format, or the constructor throws.
        var colon = text.LastIndexOf(':');
        if (colon < 0) return;

        var format = text[(colon + 1)..].Trim();
        Format = formats.Value.GetValueOrDefault(format) ?? throw new FormatException($"There is no format '{format}'");
        Text = text[..colon].Trim();
    }

    public string Text { get; }

    public ViewFormat? Format { get; }

    /// <summary>Finds or makes the variable that this stands for.</summary>
    /// <exception cref="FormatException">The view has no such name.</exception>
    public ViewVariable Bind(IReadOnlyList<ViewVariable> variables)
    {
        // A variable's exact name comes first, so a name is never parsed as a comparison or
        // formula if the view has it. Joined must come before ReadComparison, which would take "
        // AND " and what follows as part of the wanted text.
        if (Find(variables, Text) is { } variable) return variable;
        if (Joined is { } joined) return new Junction(Text, joined.Parts.ConvertAll(part => part.Bind(variables)), joined.IsAny);
        if (ReadComparison() is var (name, wanted, isNot))
            return new Comparison(Find(variables, name) ?? throw new FormatException($"The view has no '{name}'"), wanted, isNot);
        return formulas.Value?.Compile(Text, variables) ?? throw new FormatException($"The view has no '{Text}'");
    }

    /// <summary>The names that a view must have for this.</summary>
    public IEnumerable<string> Names(Func<string, bool> isKnown)
    {
        // Keeps the order of Bind, so that the check asks for the names that binding will look up.
        // Without formulas the whole text counts as a name.
        if (isKnown(Text)) return [Text];
        if (Joined is { } joined) return joined.Parts.SelectMany(part => part.Names(isKnown));
        if (ReadComparison() is var (name, _, _)) return [name];
        return formulas.Value?.NamesIn(Text) ?? [Text];
    }

    /// <summary>Formulas know no texts, so what compares one is joined here. AND binds closer than OR.</summary>
    (List<ViewExpression> Parts, bool IsAny)? Joined
    {
        get
        {
            // Without a text comparison the whole text is left to the formulas, so "a AND b" isn't
            // split here.
            if (!Text.Contains(" is ", StringComparison.Ordinal)) return null;
            // Splitting at OR first is what makes AND bind closer: "a is x AND b is y OR c is z"
            // gives "a is x AND b is y" and "c is z", and the first splits again at AND when it is
            // bound.
            var isAny = Text.Contains(" OR ", StringComparison.Ordinal);
            var parts = Text.Split(isAny ? " OR " : " AND ");
            return parts.Length > 1 ? ([.. parts.Select(static part => new ViewExpression(part.Trim()))], isAny) : null;
        }
    }

    public override string ToString() => Format is null ? $"{{{Text}}}" : $"{{{Text}:{Format.Name}}}";

    internal static ViewVariable? Find(IReadOnlyList<ViewVariable> variables, string name)
    {
        for (var i = 0; i < variables.Count; i++)
            if (variables[i].Name == name)
                return variables[i];
        return null;
    }

    (string Name, string Wanted, bool IsNot)? ReadComparison()
    {
        // "mode is not idle" gives ("mode", "idle", true), and "mode is idle" the same with false.
        // Nothing before the " is " means no comparison.
        var place = Text.IndexOf(" is ", StringComparison.Ordinal);
        if (place <= 0) return null;
        var wanted = Text[(place + 4)..].Trim();
        return wanted.StartsWith("not ", StringComparison.Ordinal) ? (Text[..place].Trim(), wanted[4..].Trim(), true) : (Text[..place].Trim(), wanted, false);
    }

    sealed class Junction(string text, List<ViewVariable> parts, bool isAny) : ViewVariable(text)
    {
        /// <summary>
        /// The base class defines IsTrue and Number by each other, so this override also makes
        /// Number 1 or 0. Exists stops at the first true part and TrueForAll at the first false
        /// one; later parts aren't read then.
        /// </summary>
        public override bool IsTrue => isAny ? parts.Exists(static part => part.IsTrue) : parts.TrueForAll(static part => part.IsTrue);

        public override void Write(TextBuilder text) => text.Append(IsTrue ? "true" : "false");
    }

    sealed class Comparison(ViewVariable variable, string wanted, bool isNot) : ViewVariable(variable.Name)
    {
        readonly TextBuilder builder = new();

        public override bool IsTrue
        {
            get
            {
                builder.Clear();
                variable.Write(builder);
                // The match is exact, including case. With isNot the result turns round: equal
                // texts give true != true, which is false.
                return builder.Text.SequenceEqual(wanted) != isNot;
            }
        }

        public override void Write(TextBuilder text) => text.Append(IsTrue ? "true" : "false");
    }
}

/// <summary>An attribute that holds a value or, in braces, follows the view.</summary>
public readonly record struct Bound<T>(T Value, ViewExpression? Expression = null)
{
    public static implicit operator Bound<T>(T value) => new(value);
}

/// <summary>A text with values of the view in it: "{count} of {most}".</summary>
public sealed class ViewText
{
    public static readonly ViewText Empty = new("");

    public ViewText(string text)
    {
        var parts = new List<(string, ViewExpression?)>();
        for (var start = 0; start < text.Length;)
        {
            // "{count} of {most}" gives three parts: the brace at 0 closes at 6, so count is added
            // and start becomes 7; then " of " and most follow. An opening brace pairs with the
            // next closing one, so they can't nest.
            var open = text.IndexOf('{', start);
            var close = open < 0 ? -1 : text.IndexOf('}', open);
            if (open >= 0 && close < 0) throw new FormatException($"'{text}' lacks a closing brace");
            if (open != start) parts.Add((open < 0 ? text[start..] : text[start..open], null));
            if (open >= 0) parts.Add(("", new ViewExpression(text[(open + 1)..close].Trim())));
            start = open < 0 ? text.Length : close + 1;
        }

        Parts = [.. parts];
    }

    /// <summary>
    /// A part is either plain, with a null Value, or an expression, with an empty Text.
    /// </summary>
    public (string Text, ViewExpression? Value)[] Parts { get; }

    public bool IsEmpty => Parts.Length == 0;

    /// <summary>The whole text, if nothing of the view is in it.</summary>
    public string? Constant => Parts.Length == 0 ? "" : Parts is [{ Value: null, Text: var text }] ? text : null;

    public static implicit operator ViewText(string text) => new(text);

    public override string ToString() => string.Concat(Parts.Select(static part => part.Value?.ToString() ?? part.Text));
}

abstract class BoundKind<T> : ValueKind<Bound<T>>
{
    readonly ValueKind<T> inner = (ValueKind<T>)Values.For(typeof(T))!;

    /// <summary>
    /// With an expression, Value is only the default until someone who follows it stores what the
    /// view says.
    /// </summary>
    public override Bound<T> Read(string text) => text is ['{', .. var inside, '}'] ? new Bound<T>(default!, new ViewExpression(inside.Trim())) : inner.Read(text);

    public override bool IsLate(string text) => !text.StartsWith('{') && inner.IsLate(text);

    /// <summary>
    /// If either side follows the view, its Value may not be what is shown, so only two fixed
    /// values are blended as T.
    /// </summary>
    public override Bound<T> Blend(Bound<T> from, Bound<T> to, float share) =>
        from.Expression is null && to.Expression is null ? inner.Blend(from.Value, to.Value, share) : base.Blend(from, to, share);
}

sealed class BoundFlagKind : BoundKind<bool>;

sealed class BoundNumberKind : BoundKind<float>;

sealed class BoundColorKind : BoundKind<Color>;

sealed class ViewTextKind : ValueKind<ViewText>
{
    public override ViewText Read(string text) => new(text);
}

sealed class ViewExpressionKind : ValueKind<ViewExpression>
{
    /// <summary>
    /// The braces are optional here: "{count}" and "count" read alike.
    /// </summary>
    public override ViewExpression Read(string text) => new(text is ['{', .. var inside, '}'] ? inside.Trim() : text);
}

/// <summary>A share as whole parts of a hundred.</summary>
sealed class PercentFormat() : ViewFormat("percent")
{
    public override void Write(TextBuilder text, ViewVariable variable)
    {
        text.Append(FloatToPercentAdapter.Convert(variable.Number), "0");
        text.Append('%');
    }
}

/// <summary>A bonus as the factor that it makes: 0.25 is x1.25.</summary>
sealed class MultiplierFormat() : ViewFormat("multiplier")
{
    public override void Write(TextBuilder text, ViewVariable variable)
    {
        text.Append('x');
        // At most two decimals, without trailing zeros: 1.5 stays "1.5".
        text.Append(FloatToMultiplierAdapter.Convert(variable.Number, 100), "0.##");
    }
}

/// <summary>Seconds as a countdown: 0:42, 1:02:03, 2d 04h.</summary>
public sealed class TimeFormat() : ViewFormat("time")
{
    /// <summary>
    /// Rounding up keeps 0:01 on show until the time is really over, as 0.2 s counts as 1. The
    /// clamp turns negative times into 0 and keeps large ones within a long.
    /// </summary>
    public override void Write(TextBuilder text, ViewVariable variable) => Write(text, (long)Math.Ceiling(Math.Clamp(variable.Number, 0, 1e12f)));

    /// <summary>The same for a text that stands in the world.</summary>
    public static void Write(TextBuilder text, long seconds)
    {
        // Whole division drops what the smaller units show: 3723 seconds give 0 days, 1 hour and 2
        // minutes, and the last line adds 03, so 1:02:03.
        var (days, hours, minutes) = (seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60);
        // From a day on, minutes and seconds are left out: 187200 seconds show as 2d 04h.
        if (days > 0)
        {
            text.Append(days);
            text.Append("d ");
            text.Append(hours, "00");
            text.Append('h');
            return;
        }

        // Minutes are padded only behind hours, so 42 seconds show as 0:42.
        if (hours > 0)
        {
            text.Append(hours);
            text.Append(':');
            text.Append(minutes, "00");
        }
        else text.Append(minutes);
        text.Append(':');
        text.Append(seconds % 60, "00");
    }
}
