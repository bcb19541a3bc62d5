namespace Grellix.Sounds;

static class Story
{
    public static void Save()
    {
        // Something brews in the jar. Without end: all its tones fit into the two seconds.
        SoundFile.Save("JarHum", 0, 2, time => 0.16 * Hum(time, 98) + 0.1 * Hum(time, 147) + 0.05 * (1 + Math.Sin(time * Math.Tau)) * Hum(time, 294), loops: true);

        // It trembles, glass on stone, and cracks.
        SoundFile.Save("JarCrack", 0, 1.5, time =>
            new[] { 0, 0.09, 0.2, 0.3, 0.8, 0.88, 0.97, 1.05, 1.13 }.Index().Sum(knock => 0.3 * Waves.Coin(time - knock.Item, 1150 + 90 * (knock.Index % 3)) + 0.3 * Waves.Pat(time - knock.Item, 260))
            + 0.5 * Waves.Pat(time - 1.22, 620) + 0.4 * Waves.Pat(time - 1.3, 780) + 0.5 * Waves.Pat(time - 1.38, 900));

        // A cork, a splash, and glass that rains down.
        SoundFile.Save("JarBurst", 0, 1.7, time =>
            0.9 * Waves.Bubble(time, 420, 90, 0.14) + 0.8 * Waves.Pat(time, 150) + 0.5 * Wind(time, 0.35)
            + Enumerable.Range(0, 14).Sum(i => 0.3 * Waves.Coin(time - 0.06 - i * i * 0.0065, 1700 + 370 * (i * 5 % 7)) * (1 - i * 0.05)));

        // It wakes: a small voice that goes up and comes down again.
        SoundFile.Save("Yawn", 0, 1.1, time => 0.5 * Voice(time));

        // The view is on its way.
        SoundFile.Save("Flight", 0, 1.3, time => 0.8 * Wind(time, 1.2));
    }

    static double Hum(double time, double pitch) => Math.Sin(pitch * time * Math.Tau);

    static double Wind(double time, double seconds) =>
        Enumerable.Range(0, 40).Sum(i => Waves.Shaker(time - i * seconds / 40) * Math.Sin(Math.PI * (i + 1) / 41));

    static double Voice(double time)
    {
        if (time is < 0 or > 1) return 0;
        var loud = Math.Sin(Math.PI * time);
        var turns = 330 * time - 150 / Math.PI * Math.Cos(Math.PI * time);
        return loud * (Math.Sin(turns * Math.Tau) + 0.35 * Math.Sin(2 * turns * Math.Tau) + 0.12 * Math.Sin(3 * turns * Math.Tau));
    }
}
