namespace Grellix.Sounds;

static class Quests
{
    public static void Save() =>
        // A little fanfare with a drum, and a shower of sparks.
        SoundFile.Save("QuestDone", 0, 1.7, time =>
            0.8 * Waves.Pat(time, 120) + 0.8 * Waves.Pat(time - 0.24, 150)
            + new[] { (0.0, "G4"), (0.12, "G4"), (0.24, "C5"), (0.38, "E5"), (0.52, "G5"), (0.52, "C6") }.Sum(note => 0.85 * Waves.Kalimba(time - note.Item1, Notes.Pitch(note.Item2)))
            + Enumerable.Range(0, 6).Sum(spark => 0.16 * Waves.Coin(time - 0.6 - 0.07 * spark, 2093 + 220 * (spark * 5 % 6))));
}
