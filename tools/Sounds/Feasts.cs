/*
 * Makes the feast's sounds and holds the notes of its music. The short effects are functions of
 * time that SoundFile samples, while Music.Play first mixes the Feast sections into stereo
 * samples. Feast copies bars from the arrays above it as the class is initialized, in the order of
 * the text, so those arrays must stay above it.
 */
namespace Grellix.Sounds;

static class Feasts
{
    public static void Save()
    {
        // Lanterns are lit one after the other, and somebody beats a drum.
        SoundFile.Save("FeastBegins", 0, 2.2, time =>
            0.8 * Waves.Pat(time, 110) + 0.6 * Waves.Pat(time - 0.3, 140) + 0.8 * Waves.Pat(time - 0.45, 110)
            + new[] { "C5", "D5", "E5", "G5", "A5", "C6", "E6" }.Index().Sum(note => 0.7 * Waves.Kalimba(time - 0.11 * note.Index, Notes.Pitch(note.Item)) + 0.16 * Waves.Coin(time - 0.11 * note.Index, Notes.Pitch(note.Item) * 2))
            + 0.5 * Waves.Kalimba(time - 0.95, Notes.Pitch("C6")) + 0.5 * Waves.Kalimba(time - 0.95, Notes.Pitch("G5")));

        // One step up.
        SoundFile.Save("NewPlace", 0, 0.9, time =>
            0.7 * Waves.Kalimba(time, Notes.Pitch("G5")) + 0.8 * Waves.Kalimba(time - 0.1, Notes.Pitch("C6")) + 0.3 * Waves.Coin(time - 0.12, 2093));

        // At 84 beats a minute Play adds no shaker, which needs more than 90. The 32 bars of eight
        // notes, 30 / 84 seconds each, last about 91 seconds.
        SoundFile.Save("MusicFeast", 0, Music.Play(beatsPerMinute: 84, Music.Feast, Waves.Pipe));
    }
}

static partial class Music
{
    /// <summary>The theme as one dances to it.</summary>
    static readonly Bar[] dance =
    [
        new("C3 G3 C4 E4 G4", "E5 - G5 E5 D5 - E5 -"),
        new("A2 A3 C4 E4 A4", "C5 - E5 C5 A4 - C5 -"),
        new("F2 A3 C4 F4 A4", "A4 - C5 E5 G5 - E5 -"),
        new("G2 B3 D4 G4 B4", "D5 - - B4 D5 - - -"),
    ];

    /// <summary>
    /// Play picks tones 1 to 4 of a chord and reads eight melody entries, so a bar with fewer of
    /// either would throw.
    /// </summary>
    static readonly Bar[] round =
    [
        new("E2 G3 B3 E4 G4", "G5 - E5 G5 B5 - G5 -"),
        new("A2 A3 C4 E4 A4", "A5 - E5 A5 C6 - A5 -"),
        new("D3 F3 A3 D4 F4", "F5 - A5 F5 D5 - F5 -"),
        new("G2 B3 D4 F4 G4", "G5 F5 D5 B4 D5 - - -"),
    ];

    /// <summary>
    /// Feast plays these without the bass, and only the bass uses a chord's first tone, so that
    /// tone is not heard here.
    /// </summary>
    static readonly Bar[] rest =
    [
        new("F2 A3 C4 E4 G4", "A5 - - - G5 - - -"),
        new("G2 A3 B3 D4 G4", "- - B4 - D5 - - -"),
        new("E2 G3 B3 D4 G4", "G5 - - - E5 - - -"),
        new("A2 G3 C4 E4 G4", "- - C5 - E5 - - -"),
        new("D3 F3 A3 C4 E4", "F5 - - E5 - - D5 -"),
        new("F2 A3 C4 E4 G4", "C5 - - A4 - - C5 -"),
        new("C3 G3 B3 D4 E4", "E5 - - - - - G4 -"),
        new("G2 A3 C4 D4 F4", "A4 - - - D5 - - -"),
    ];

    /// <summary>Below the lanterns: a dance, a breath, and the dance with everybody.</summary>
    public static readonly Section[] Feast =
    [
        new(Players.All & ~Players.Choir, [.. dance, .. round, .. dance, .. round]),
        new(Players.All & ~Players.Bass, rest),
        new(Players.All, [.. dance, .. round]),
    ];
}
