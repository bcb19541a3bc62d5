namespace Grellix.Sounds;

static class Shower
{
    public static void Save()
    {
        // A light slides down the sky, and rings softly where it lands.
        SoundFile.Save("TwinkleFalls", 0, 1.6, time =>
            new[] { "E7", "C7", "A6", "G6", "E6" }.Index().Sum(note => 0.16 * Waves.Coin(time - 0.1 * note.Index, Notes.Pitch(note.Item)))
            + 0.55 * Waves.Kalimba(time - 0.55, Notes.Pitch("C6")) + 0.4 * Waves.Kalimba(time - 0.62, Notes.Pitch("G6")));

        // It bursts into sparks.
        SoundFile.Save("TwinkleCaught", 0, 1.3, time =>
            0.5 * Waves.Bubble(time, 300, 900, 0.07)
            + new[] { "G5", "C6", "E6", "G6", "C7" }.Index().Sum(note => 0.5 * Waves.Kalimba(time - 0.05 * note.Index, Notes.Pitch(note.Item)) + 0.14 * Waves.Coin(time - 0.05 * note.Index, Notes.Pitch(note.Item))));
    }
}
