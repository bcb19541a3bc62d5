using System.Globalization;
using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>The part of the window that nothing covers. On a computer that is all of it, unless a setting leaves out its edges, as for a television.</summary>
public static class ScreenSafeArea
{
    const string Preference = "SafeArea";

    /// <summary>What is left out, in canvas units.</summary>
    public static Sides Insets
    {
        get => ElementLayer.Covered;
        set
        {
            ElementLayer.Covered = value;
            Preferences.Set(Preference, string.Create(CultureInfo.InvariantCulture, $"{value.Left} {value.Top} {value.Right} {value.Bottom}"));
        }
    }

    /// <summary>Takes over the setting at the start.</summary>
    internal static void Init()
    {
        var numbers = Preferences.Get(Preference, "").Split(' ').Select(static part => float.TryParse(part, CultureInfo.InvariantCulture, out var number) ? number : 0).ToArray();
        ElementLayer.Covered = numbers is [var left, var top, var right, var bottom] ? new Sides(left, top, right, bottom) : default;
    }
}
