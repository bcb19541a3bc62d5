/*
 * Builds five sound effects out of the instruments in Waves and holds a piece of music as data.
 * Each effect is a function from seconds to loudness, handed to SoundFile.Save with a name and a
 * length. Instruments are layered by adding them up, and one starts later when its offset is taken
 * from the time, since all of them are silent before zero. Giant stands apart from this: it is a
 * table of note names in the partial class Music.
 */
namespace Grellix.Sounds;

static class Stars
{
    /// <summary>
    /// An offset must leave room for its tone before the length given to Save. In TakeOff the 50
    /// shakers start 0.045 s apart, the last at 2.205 s; their sine weight is 0 for the first and
    /// greatest at i = 25, after 1.125 s. The four notes follow at 1.3, 1.42, 1.54 and 1.66 s of
    /// 2.6.
    /// </summary>
    public static void Save()
    {
        // A capsule shakes, climbs and is gone.
        SoundFile.Save("TakeOff", 0, 2.6, time =>
            Enumerable.Range(0, 50).Sum(i => 0.22 * Math.Sin(Math.PI * i / 50) * Waves.Shaker(time - 0.045 * i)) + 0.6 * Waves.Bubble(time, 70, 620, 1.3)
            + new[] { "C5", "G5", "D6", "A6" }.Index().Sum(note => 0.45 * Waves.Kalimba(time - 1.3 - 0.12 * note.Index, Notes.Pitch(note.Item))));

        // It bounces twice.
        SoundFile.Save("Landing", 0, 0.9, time =>
            Waves.Pat(time, 70) + 0.7 * Waves.Bubble(time, 160, 420, 0.12) + 0.6 * Waves.Pat(time - 0.3, 90) + 0.5 * Waves.Bubble(time - 0.3, 200, 520, 0.09) + 0.3 * Waves.Pat(time - 0.48, 110));

        // Grown: three quick steps up.
        SoundFile.Save("PlanetLevel", 0, 0.9, time =>
            new[] { "E5", "A5", "E6" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.06 * note.Index, Notes.Pitch(note.Item))) + 0.4 * Waves.Bubble(time, 220, 700, 0.1));

        // A crate falls and cracks open.
        SoundFile.Save("Crate", 0, 1.2, time =>
            0.9 * Waves.Pat(time, 80) + 0.5 * Waves.Pat(time - 0.12, 240) + 0.4 * Waves.Pat(time - 0.17, 330)
            + new[] { "G5", "C6", "E6" }.Index().Sum(note => 0.7 * Waves.Kalimba(time - 0.3 - 0.06 * note.Index, Notes.Pitch(note.Item))));

        // A planet is won: the theme's first notes, with bells.
        SoundFile.Save("PlanetWon", 0, 3, time =>
            new[] { "C5", "E5", "G5", "C6", "G5", "C6", "E6" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.13 * note.Index, Notes.Pitch(note.Item)))
            + 0.45 * Waves.Coin(time - 0.8, 2093) + 0.35 * Waves.Coin(time - 1, 3136));
    }
}

static partial class Music
{
    /// <summary>Low, with short breaths: somebody large is there.</summary>
    public static readonly Section[] Giant =
    [
        new(Players.All,
            new("A2 A3 C4 E4 A4", "A4 - A4 C5 - A4 E5 -"),
            new("F2 A3 C4 F4 A4", "F4 - F4 A4 - F4 C5 -"),
            new("D3 A3 D4 F4 A4", "D5 - A4 D5 F5 - D5 -"),
            new("E2 B3 E4 G4 B4", "E5 - B4 E5 - G5 E5 B4"),
            new("A2 A3 C4 E4 A4", "A5 - E5 A5 - C5 E5 -"),
            new("G2 B3 D4 G4 B4", "G5 - D5 G5 - B4 D5 -"),
            new("F2 A3 C4 F4 A4", "F5 - E5 - D5 - C5 -"),
            new("E2 B3 E4 G4 B4", "B4 D5 E5 - G5 - E5 -")),
    ];
}
