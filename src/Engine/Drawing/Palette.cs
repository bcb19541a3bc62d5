namespace Grellix.Engine;

/// <summary>Colours by name, as the content files use them. A place may replace some while it is open.</summary>
public static class Palette
{
    [ThreadStatic] static Dictionary<string, Color>? colors;
    [ThreadStatic] static Dictionary<string, Color>? overrides;

    static Dictionary<string, Color> Colors => colors ??= [];

    static Dictionary<string, Color> Overrides => overrides ??= [];

    public static IEnumerable<string> Names => Colors.Keys;

    /// <summary>Adds or replaces a colour for all places.</summary>
    public static void Define(string name, Color color) => Colors[name] = color;

    /// <summary>Replaces a colour until <see cref="EndOverrides"/>.</summary>
    public static void Override(string name, Color color) => Overrides[name] = color;

    public static void EndOverrides() => Overrides.Clear();

    public static void Clear()
    {
        Colors.Clear();
        Overrides.Clear();
    }

    /// <summary>A name of the palette, "#rrggbb" or "#rrggbbaa".</summary>
    public static bool TryRead(string text, out Color color) =>
        Color.TryParse(text, out color) || Overrides.TryGetValue(text, out color) || Colors.TryGetValue(text, out color);
}
