namespace Grellix.Sounds;

static class Workshops
{
    public static void Save()
    {
        // A light jumps to the next lamp.
        SoundFile.Save("WheelStep", 0, 0.12, time => 0.6 * Waves.Bubble(time, 1500, 900, 0.02) + 0.4 * Waves.Pat(time, 420));

        // Lightning strikes, and all is well.
        SoundFile.Save("Won", 0, 1.8, time =>
            0.8 * Waves.Bubble(time, 1400, 90, 0.16) + 0.7 * Waves.Pat(time - 0.1, 90)
            + new[] { "C5", "G5", "C6", "E6", "G6" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.2 - 0.07 * note.Index, Notes.Pitch(note.Item))) + 0.4 * Waves.Coin(time - 0.6, 2637));

        // A puff, and a tone that sinks.
        SoundFile.Save("Lost", 0, 1.2, time =>
            0.8 * Waves.Bubble(time, 300, 80, 0.2) + 0.7 * Waves.Shaker(time - 0.05) + 0.6 * Waves.Shaker(time - 0.12)
            + new[] { "E5", "D5", "A4" }.Index().Sum(note => 0.6 * Waves.Kalimba(time - 0.2 - 0.14 * note.Index, Notes.Pitch(note.Item))));

        // A part of the radio is found: a crackle, and a clear tone in it.
        SoundFile.Save("RadioPart", 0, 0.9, time =>
            Enumerable.Range(0, 5).Sum(i => 0.5 * Waves.Shaker(time - 0.03 * i)) + 0.8 * Waves.Kalimba(time - 0.12, Notes.Pitch("G5")) + 0.7 * Waves.Kalimba(time - 0.19, Notes.Pitch("D6")));

        // A medal is pinned on.
        SoundFile.Save("Medal", 0, 1.5, time =>
            0.5 * Waves.Pat(time, 260) + 0.9 * Waves.Coin(time - 0.06, 1568) + new[] { "G5", "C6", "E6" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.14 - 0.08 * note.Index, Notes.Pitch(note.Item))));
    }
}
