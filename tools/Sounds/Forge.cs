namespace Grellix.Sounds;

static class Forge
{
    public static void Save()
    {
        // A lot falls into the kettle. It boils, and begins to sing.
        SoundFile.Save("Kettle", 0, 2.2, time =>
            Enumerable.Range(0, 9).Sum(bubble => 0.45 * Waves.Bubble(time - 0.07 * bubble, 150 + 37 * (bubble * 5 % 7), 420 + 61 * (bubble * 3 % 5), 0.07))
            + 3 * (Waves.Choir(time - 0.35, Notes.Pitch("A5"), 0.3) + Waves.Choir(time - 0.6, Notes.Pitch("E6"), 0.2)));

        // It falls out, still warm.
        SoundFile.Save("Charm", 0, 1.8, time =>
            0.5 * Waves.Bubble(time, 300, 1000, 0.08) + 0.7 * Waves.Coin(time - 0.1, 1760) + 0.5 * Waves.Coin(time - 0.2, 2217)
            + new[] { "A4", "E5", "A5", "C6", "E6" }.Index().Sum(note => 0.7 * Waves.Kalimba(time - 0.12 - 0.08 * note.Index, Notes.Pitch(note.Item))));
    }
}
