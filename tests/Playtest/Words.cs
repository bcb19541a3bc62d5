using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;

namespace Grellix.Playtest;

/// <summary>A form that a line of a script can have, such as "drag TARGET to TARGET for SECONDS". What stands in capitals is up to the line.</summary>
sealed partial class Words
{
    readonly Regex form;

    public Words(string form)
    {
        Form = form;
        this.form = new Regex($"^{Capitals().Replace(form, "(.+?)")}$", RegexOptions.CultureInvariant);
    }

    public string Form { get; }

    /// <summary>What the line puts in place of the capitals, or null if it has another form.</summary>
    public string[]? Match(string line) =>
        form.Match(line) is { Success: true } match ? [.. match.Groups.Values.Skip(1).Select(static group => group.Value)] : null;

    public static float Number(string text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : throw new PlaytestException($"'{text}' is no number");

    /// <summary>"540x960"</summary>
    public static Vector2 Size(string text) =>
        text.Split('x') is [var width, var height] ? new Vector2(Number(width), Number(height)) : throw new PlaytestException($"'{text}' is no size as 540x960");

    /// <summary>"+8h", also in days, minutes and seconds.</summary>
    public static TimeSpan Time(string text) => text[^1] switch
    {
        'd' => TimeSpan.FromDays(Number(text[..^1])),
        'h' => TimeSpan.FromHours(Number(text[..^1])),
        'm' => TimeSpan.FromMinutes(Number(text[..^1])),
        's' => TimeSpan.FromSeconds(Number(text[..^1])),
        _ => throw new PlaytestException($"'{text}' is no time as +8h"),
    };

    [GeneratedRegex("[A-Z]{2,}")]
    private static partial Regex Capitals();
}
