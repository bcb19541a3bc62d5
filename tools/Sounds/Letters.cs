namespace Grellix.Sounds;

static class Letters
{
    public static void Save()
    {
        // A wax seal breaks, and paper is unfolded.
        SoundFile.Save("Letter", 0, 0.6, time =>
            0.6 * Waves.Pat(time, 520) + 0.4 * Waves.Bubble(time, 1300, 700, 0.02)
            + new[] { 0.12, 0.17, 0.24, 0.3, 0.41 }.Index().Sum(fold => (1.1 - 0.12 * fold.Index) * Waves.Shaker(time - fold.Item)));

        // A shell drops into a bottle.
        SoundFile.Save("Shell", 0, 0.8, time =>
            0.8 * Waves.Coin(time, 2349) + 0.45 * Waves.Coin(time - 0.11, 2794) + 0.25 * Waves.Coin(time - 0.18, 2637) + 0.35 * Waves.Pat(time, 700));

        // A bottle falls into the sea, and the sea closes over it.
        SoundFile.Save("Splash", 0, 1.1, time =>
            0.9 * Waves.Bubble(time, 420, 130, 0.12) + 0.8 * Waves.Pat(time, 170)
            + Enumerable.Range(0, 7).Sum(drop => (0.5 - 0.05 * drop) * Waves.Bubble(time - 0.14 - 0.07 * drop - 0.02 * (drop % 3), 420 + 90 * (drop * 5 % 7), 760 + 130 * (drop * 3 % 5), 0.05))
            + Enumerable.Range(0, 5).Sum(foam => 0.9 * Waves.Shaker(time - 0.03 - 0.05 * foam)));
    }
}
