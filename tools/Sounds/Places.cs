namespace Grellix.Sounds;

/// <summary>The theme as the later places know it. Each has a singer of its own; what follows the theme is the same everywhere.</summary>
static partial class Music
{
    /// <summary>Autumn on the Steps: it turns like a falling leaf.</summary>
    static readonly Bar[] leaves =
    [
        new("C3 G3 B3 D4 E4", "E5 F5 E5 G5 - - D5 -"),
        new("A2 G3 B3 C4 E4", "C5 - B4 C5 E5 - - -"),
        new("F2 A3 C4 E4 G4", "A4 - C5 - E5 D5 E5 G5"),
        new("G2 A3 B3 D4 E4", "D5 - - - C5 - B4 -"),
    ];

    /// <summary>Frostcap: few notes, high up, and long after each other.</summary>
    static readonly Bar[] frost =
    [
        new("C3 G3 B3 D4 E4", "E6 - - - G6 - - -"),
        new("A2 G3 B3 C4 E4", "- - C6 - - - E6 -"),
        new("F2 A3 C4 E4 G4", "A5 - - C6 - - E6 -"),
        new("G2 A3 B3 D4 E4", "D6 - - - - - - -"),
    ];

    /// <summary>Underroot: the same steps from a darker beginning.</summary>
    static readonly Bar[] roots =
    [
        new("A2 E3 G3 B3 C4", "C5 - - E5 - - B4 -"),
        new("F2 E3 A3 C4 E4", "A4 - - - C5 - - -"),
        new("D3 F3 A3 C4 E4", "F4 - A4 - C5 - E5 -"),
        new("E2 G3 B3 D4 E4", "B4 - - - - - G4 -"),
    ];

    /// <summary>The Lagoon rocks it.</summary>
    static readonly Bar[] waves =
    [
        new("C3 G3 B3 D4 E4", "E5 - G5 E5 - D5 - C5"),
        new("A2 G3 B3 C4 E4", "C5 - E5 C5 - - - -"),
        new("F2 A3 C4 E4 G4", "A4 - C5 E5 - G5 - E5"),
        new("G2 A3 B3 D4 E4", "D5 - - D5 - B4 - -"),
    ];

    public static Section[] Steps => WithTheme(leaves, Players.Choir);

    public static Section[] Frostcap => WithTheme(frost, Players.Bass);

    public static Section[] Underroot => WithTheme(roots, Players.Picking);

    public static Section[] Lagoon => WithTheme(waves, Players.Choir);

    /// <param name="own">The place's theme.</param>
    /// <param name="rare">Who plays in the last section only.</param>
    static Section[] WithTheme(Bar[] own, Players rare) =>
    [
        new(Players.All & ~rare & ~Players.Picking, [.. own, .. answer, .. own, .. home]),
        new(Players.All & ~rare, [.. own, .. rise, .. own, .. home]),
        new(Players.All & ~rare & ~Players.Bass, elsewhere),
        new(Players.All, [.. own, .. answer, .. own, .. rise]),
    ];
}
