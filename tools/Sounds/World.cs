namespace Grellix.Sounds;

static class World
{
    public static void Save()
    {
        // A door of logs sinks into the ground, and comes to rest.
        SoundFile.Save("Door", 0, 1.6, time =>
            Enumerable.Range(0, 11).Sum(i => 0.5 * Waves.Pat(time - 0.085 * i, 64 + 5 * (i * 3 % 4))) + 0.5 * Waves.Bubble(time, 130, 55, 0.5) + 0.9 * Waves.Pat(time - 1, 48));

        // Ice cracks below the feet: the cold has reached the next level.
        SoundFile.Save("IceCrack", 0, 0.9, time =>
            new[] { 0, 0.05, 0.08, 0.19, 0.24 }.Index().Sum(crack => 0.7 * Waves.Shaker(time - crack.Item) + 0.6 * Waves.Bubble(time - crack.Item, 2600 - 320 * crack.Index, 900, 0.012))
            + 0.35 * Waves.Coin(time - 0.25, 3136));

        // A gust: the first warning of the cold.
        SoundFile.Save("Wind", 0, 2.4, time =>
            Enumerable.Range(0, 60).Sum(i => 0.16 * Math.Sin(Math.PI * i / 60) * Waves.Shaker(time - 0.035 * i)) + 1.5 * Waves.Choir(time - 0.2, Notes.Pitch("E5"), 0.12) * Math.Max(0, 1 - time / 2.4));

        // Through the portal: something pulls, then all is elsewhere.
        SoundFile.Save("Portal", 0, 1.9, time =>
            0.7 * Waves.Bubble(time, 90, 900, 0.35) + 0.5 * Waves.Bubble(time - 0.3, 1400, 160, 0.3)
            + new[] { "D5", "A5", "E6", "B6" }.Index().Sum(note => 0.6 * Waves.Kalimba(time - 0.45 - 0.09 * note.Index, Notes.Pitch(note.Item))));

        // Fog lifts: a long breath, and light.
        SoundFile.Save("FogLifts", 0, 1.7, time =>
            Enumerable.Range(0, 24).Sum(i => 0.2 * Math.Sin(Math.PI * i / 24) * Waves.Shaker(time - 0.03 * i))
            + new[] { "G5", "B5", "D6" }.Index().Sum(note => 0.6 * Waves.Kalimba(time - 0.35 - 0.11 * note.Index, Notes.Pitch(note.Item))));
    }
}
