namespace Grellix.Sounds;

static class Wear
{
    public static void Save()
    {
        // A mussel spits out a bubble.
        SoundFile.Save("BoosterAppears", 0, 0.7, time =>
            0.5 * Waves.Pat(time, 170) + 0.8 * Waves.Bubble(time - 0.04, 240, 760, 0.13) + 0.4 * Waves.Bubble(time - 0.26, 620, 980, 0.06) + 0.3 * Waves.Bubble(time - 0.36, 760, 1180, 0.05));

        // It bursts over the creature, which is stronger at once.
        SoundFile.Save("BoosterStarts", 0, 1.5, time =>
            0.7 * Waves.Bubble(time, 700, 220, 0.05) + new[] { "C5", "G5", "C6", "E6", "G6" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.05 - 0.055 * note.Index, Notes.Pitch(note.Item))));

        // And no longer is.
        SoundFile.Save("BoosterEnds", 0, 1, time =>
            new[] { "G5", "E5", "C5" }.Index().Sum(note => 0.7 * Waves.Kalimba(time - 0.11 * note.Index, Notes.Pitch(note.Item))) + 0.4 * Waves.Bubble(time - 0.2, 420, 170, 0.12));

        // Cloth, and a look into the mirror.
        SoundFile.Save("Dressed", 0, 1.2, time =>
            0.8 * Waves.Shaker(time) + 0.8 * Waves.Shaker(time - 0.09) + new[] { "E5", "A5", "C6" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.18 - 0.07 * note.Index, Notes.Pitch(note.Item))));

        // One heap for another.
        SoundFile.Save("Swapped", 0, 1, time =>
            0.5 * Waves.Pat(time, 240) + 0.8 * Waves.Coin(time - 0.05, 1568) + 0.5 * Waves.Pat(time - 0.2, 300) + 0.8 * Waves.Coin(time - 0.25, 2093));

        // A card is worth more.
        SoundFile.Save("CardLevel", 0, 1.4, time =>
            0.6 * Waves.Bubble(time, 240, 900, 0.09) + new[] { "D5", "G5", "B5", "D6" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.07 - 0.07 * note.Index, Notes.Pitch(note.Item))) + 0.4 * Waves.Coin(time - 0.36, 2349));
    }
}
