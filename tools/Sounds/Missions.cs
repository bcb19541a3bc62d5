namespace Grellix.Sounds;

static class Missions
{
    public static void Save()
    {
        // Something on the card is done.
        SoundFile.Save("TaskDone", 0, 1, time =>
            new[] { "G5", "C6", "E6" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.08 * note.Index, Notes.Pitch(note.Item))));

        // The stamp comes down, and the card is glad of it.
        SoundFile.Save("Stamp", 0, 0.9, time =>
            Waves.Pat(time, 120) + 0.8 * Waves.Pat(time - 0.015, 190) + 0.5 * Waves.Bubble(time - 0.1, 420, 900, 0.05) + 0.6 * Waves.Kalimba(time - 0.14, Notes.Pitch("G5")));

        // A new medal.
        SoundFile.Save("RankUp", 0, 2, time =>
            new[] { "C5", "G5", "E5", "C6", "G5", "E6" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.1 * note.Index, Notes.Pitch(note.Item))) + 0.5 * Waves.Coin(time - 0.62, 2637));
    }
}
