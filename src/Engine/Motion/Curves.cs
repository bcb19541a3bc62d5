/*
 * Turns a time from 0 to 1 into progress, and text from content files into functions that do so.
 * The Quad, Cubic, Circ and Back families rest on their In formula, which the Out and InOut forms
 * mirror. Parse looks for a plain name first, then for a Back name with an overshoot, then for
 * keys, which Through joins into one curve. Text that fits none of them ends in a FormatException.
 */
using System.Globalization;
using System.Reflection;

namespace Grellix.Engine;

/// <summary>How something goes from 0 to 1 while time does. It may go beyond on its way.</summary>
public delegate float Curve(float time);

/// <summary>One point of a curve, with the slopes at which the curve arrives and leaves.</summary>
public readonly record struct CurveKey(float Time, float Value, float In = 0, float Out = 0);

/// <summary>All curves. Content files write them by name, with a small letter: "outBack".</summary>
public static class Curves
{
    /// <summary>
    /// InBack is lowest at about time 0.42, where this gives about -0.1.
    /// </summary>
    const float Overshoot = 1.70158f; // a tenth

    /// <summary>
    /// A public method here that takes one float and returns a float gets a name by being declared.
    /// The Back overloads with an overshoot must stay out, as a second "inBack" would make
    /// ToDictionary throw.
    /// </summary>
    static readonly Dictionary<string, Curve> byName = typeof(Curves).GetMethods(BindingFlags.Public | BindingFlags.Static)
        .Where(static method => method.ReturnType == typeof(float) && method.GetParameters() is [{ ParameterType: var type }] && type == typeof(float))
        .ToDictionary(static method => char.ToLowerInvariant(method.Name[0]) + method.Name[1..], static method => method.CreateDelegate<Curve>());

    public static float Linear(float time) => time;

    /// <summary>Leaves and arrives softly.</summary>
    public static float Smooth(float time) => time * time * (3 - 2 * time);

    public static float InSine(float time) => 1 - MathF.Cos(time * (MathF.PI / 2));

    public static float OutSine(float time) => MathF.Sin(time * (MathF.PI / 2));

    public static float InOutSine(float time) => (1 - MathF.Cos(time * MathF.PI)) / 2;

    public static float InQuad(float time) => time * time;

    public static float OutQuad(float time) => 1 - InQuad(1 - time);

    public static float InOutQuad(float time) => Both(time, InQuad);

    public static float InCubic(float time) => time * time * time;

    public static float OutCubic(float time) => 1 - InCubic(1 - time);

    public static float InOutCubic(float time) => Both(time, InCubic);

    /// <summary>
    /// Max keeps the root from NaN when time leaves 0 to 1: at 1.1 it would be that of -0.21.
    /// </summary>
    public static float InCirc(float time) => 1 - MathF.Sqrt(MathF.Max(0, 1 - time * time));

    public static float OutCirc(float time) => 1 - InCirc(1 - time);

    public static float InOutCirc(float time) => Both(time, InCirc);

    public static float InBack(float time) => InBack(time, Overshoot);

    public static float OutBack(float time) => OutBack(time, Overshoot);

    public static float InOutBack(float time) => InOutBack(time, Overshoot);

    /// <param name="time">From 0 to 1.</param>
    /// <param name="overshoot">How far it draws back first. With 0 it is <see cref="InCubic"/>.</param>
    public static float InBack(float time, float overshoot) => time * time * ((overshoot + 1) * time - overshoot);

    public static float OutBack(float time, float overshoot) => 1 - InBack(1 - time, overshoot);

    public static float InOutBack(float time, float overshoot) =>
        time < 0.5f ? InBack(time * 2, overshoot) / 2 : 1 - InBack(2 - time * 2, overshoot) / 2;

    /// <summary>A curve through keys, which lie in order of their times. Before the first and after the last it keeps their values.</summary>
    public static Curve Through(params CurveKey[] keys) => time =>
    {
        var next = 0;
        while (next < keys.Length && keys[next].Time <= time) next++;
        if (next == 0) return keys[0].Value;
        if (next == keys.Length) return keys[^1].Value;

        var (from, to) = (keys[next - 1], keys[next]);
        // Above 0 even if keys share a time, as the search ends with from.Time <= time < to.Time.
        var span = to.Time - from.Time;
        var share = (time - from.Time) / span;
        var (square, rest) = (share * share, 1 - share);
        // Slopes are per unit of time, but share covers the whole stretch, hence the factor span.
        // Their part is 0 at both keys, so the curve meets the values. Out 2, In 0 and span 0.5
        // add 0.125 halfway.
        return from.Value + (to.Value - from.Value) * Smooth(share) + span * share * rest * (from.Out * rest - to.In * share);
    };

    /// <summary>Reads a name ("outBack", or "outBack 3" with its overshoot) or keys ("0 0; 0.2 1.1 0 0; 1 1": time, value and slopes).</summary>
    public static Curve Parse(string text)
    {
        if (byName.TryGetValue(text, out var curve)) return curve;

        var parts = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // "outBack 3" goes in here, while "0 1" is read as one key below. An unknown "fooBack 3"
        // leaves the switch and fails in ReadKey.
        if (parts is [var name, var number] && name.EndsWith("Back", StringComparison.Ordinal) && TryRead(number, out var overshoot))
        {
            switch (name)
            {
                case "inBack": return time => InBack(time, overshoot);
                case "outBack": return time => OutBack(time, overshoot);
                case "inOutBack": return time => InOutBack(time, overshoot);
            }
        }

        var keys = text.Split(';', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Select(ReadKey).ToArray();
        for (var i = 1; i < keys.Length; i++)
            if (keys[i].Time <= keys[i - 1].Time) throw new FormatException($"The keys of '{text}' aren't in the order of their times");
        return keys.Length > 0 ? Through(keys) : throw Misfit(text);

        CurveKey ReadKey(string key)
        {
            // Slopes that a key of two words leaves out stay 0: the curve is flat there.
            var numbers = new float[4];
            var words = key.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (words.Length is not (2 or 4)) throw Misfit(text);
            for (var i = 0; i < words.Length; i++)
                if (!TryRead(words[i], out numbers[i])) throw Misfit(text);
            return new CurveKey(numbers[0], numbers[1], numbers[2], numbers[3]);
        }
    }

    /// <summary>
    /// Finite numbers only: a NaN time would slip through the order check, as comparisons with it
    /// are false.
    /// </summary>
    static bool TryRead(string text, out float number) => float.TryParse(text, CultureInfo.InvariantCulture, out number) && float.IsFinite(number);

    static FormatException Misfit(string text) => new($"'{text}' is no curve: neither {string.Join(", ", byName.Keys)} nor keys like '0 0; 0.5 1.2; 1 1'");

    /// <summary>
    /// The curve at double speed and half height, then the same mirrored. With InQuad, 0.25 gives
    /// 0.125 and 0.75 gives 1 - 0.125 = 0.875.
    /// </summary>
    static float Both(float time, Curve curve) => time < 0.5f ? curve(time * 2) / 2 : 1 - curve(2 - time * 2) / 2;
}

sealed class CurveKind : ValueKind<Curve>
{
    public override Curve Read(string text) => Curves.Parse(text);
}
