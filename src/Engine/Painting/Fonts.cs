using System.Text;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>Finds a face for every character: the game's own rounded ones first, then whatever font of the system has it.</summary>
public static class Fonts
{
    // The first that is installed leads; the others step in for what it lacks, as for Cyrillic.
    static readonly string[] families =
    [
        "Quicksand", "Comfortaa", "Nunito", "Varela Round", "SF Pro Rounded", "Arial Rounded MT Bold", "Segoe UI", "Noto Sans", "DejaVu Sans",
    ];

    /// <summary>What a published game has brought along, so that it looks the same everywhere.</summary>
    static readonly Lazy<List<SKTypeface>> brought = new(static () =>
    {
        var folder = Path.Combine(AppContext.BaseDirectory, "fonts");
        return Directory.Exists(folder) ? [.. Directory.EnumerateFiles(folder, "*.ttf").Select(static file => SKTypeface.FromFile(file))] : [];
    });

    [ThreadStatic] static State? state;

    static State Current => state ??= new State();

    /// <summary>Chinese, Japanese and Korean write some signs alike but draw them apart: the player's language decides.</summary>
    public static string Language
    {
        get => Current.Language;
        set
        {
            if (Current.Language == value) return;
            Current.Language = value;
            Current.FaceOf.Clear();
        }
    }

    internal static FontFace Face(byte index) => Current.Faces[index];

    internal static byte FaceFor(Rune rune)
    {
        var current = Current;
        if (current.FaceOf.TryGetValue(rune.Value, out var known)) return known;
        return current.FaceOf[rune.Value] = Find(current, rune.Value);
    }

    static byte Find(State current, int codepoint)
    {
        for (byte i = 0; i < current.OwnCount; i++)
            if (current.Faces[i].Has(codepoint))
                return i;

        var found = SKFontManager.Default.MatchCharacter(null, SKFontStyle.Bold, [current.Language], codepoint);
        if (found is null) return 0; // its box for missing glyphs says so

        for (var i = current.OwnCount; i < current.Faces.Count; i++)
            if (current.Faces[i].Typeface.FamilyName == found.FamilyName && current.Faces[i].Has(codepoint))
                return (byte)i;
        if (current.Faces.Count == TextGlyph.Picture) return 0;
        current.Faces.Add(new FontFace(found));
        return (byte)(current.Faces.Count - 1);
    }

    sealed class State
    {
        public readonly List<FontFace> Faces = [];
        public readonly Dictionary<int, byte> FaceOf = [];
        public readonly int OwnCount;
        public string Language = "en";

        public State()
        {
            foreach (var family in families)
            {
                if (Faces.Count == 2) break;
                var face = brought.Value.Find(IsOf) ?? SKFontManager.Default.MatchFamily(family, SKFontStyle.Bold);
                if (face is not null && IsOf(face)) Faces.Add(new FontFace(face, embolden: family is "Quicksand" or "Comfortaa"));

                bool IsOf(SKTypeface face) => face.FamilyName.StartsWith(family, StringComparison.OrdinalIgnoreCase);
            }

            if (Faces.Count == 0 && SKTypeface.FromFamilyName(null, SKFontStyle.Bold) is { GlyphCount: > 0 } any) Faces.Add(new FontFace(any));
            if (Faces.Count == 0) Faces.Add(new FontFace(DotFont.Make()));
            OwnCount = Faces.Count;
        }
    }
}
