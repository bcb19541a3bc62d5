namespace Grellix.Sounds;

/// <summary>Small instruments: how far the air is moved at a time in seconds after the touch.</summary>
static class Waves
{
    /// <summary>A tone that rises from one pitch to another and dies away.</summary>
    public static double Bubble(double time, double from, double to, double seconds)
    {
        if (time < 0) return 0;
        var share = Math.Min(time / seconds, 1);
        var turns = from * time + (to - from) * (share < 1 ? time * share / 2 : time - seconds / 2);
        return Math.Sin(turns * Math.Tau) * Attack(time, 0.004) * Math.Exp(-time / seconds * 1.6);
    }

    /// <summary>Metal rings in tones that don't fit together.</summary>
    public static double Coin(double time, double pitch) => time < 0 ? 0 : 0.45 * Attack(time, 0.002) *
        (Tone(time, pitch) * Math.Exp(-time * 9) + 0.45 * Tone(time, pitch * 2.76) * Math.Exp(-time * 22) + 0.25 * Tone(time, pitch * 5.4) * Math.Exp(-time * 45));

    /// <summary>A plucked metal tongue over a wooden box.</summary>
    public static double Kalimba(double time, double pitch) => time < 0 ? 0 : 0.5 * Attack(time, 0.003) *
        (Tone(time, pitch) * Math.Exp(-time * 2.6) + 0.22 * Tone(time, pitch * 2.01) * Math.Exp(-time * 6) + 0.1 * Tone(time, pitch * 5.42) * Math.Exp(-time * 30));

    /// <summary>A wooden pipe, as if somebody played it on the next hill.</summary>
    public static double Pipe(double time, double pitch)
    {
        if (time < 0) return 0;
        var blown = pitch * (time - 0.0006 * Math.Cos(time * 31) * Math.Min(time, 1)); // it trembles the longer it lasts
        return 0.34 * Smooth(time / 0.09) * Math.Exp(-time * 1.3) * (Tone(blown, 1) + 0.3 * Tone(blown, 3) * Math.Exp(-time * 2) + 0.1 * Tone(blown, 5) * Math.Exp(-time * 4));
    }

    /// <summary>A bowl of ice that was touched with a spoon.</summary>
    public static double Ice(double time, double pitch) => time < 0 ? 0 : 0.42 * Attack(time, 0.006) *
        (Tone(time, pitch) * Math.Exp(-time * 1.5) + 0.3 * Tone(time, pitch * 2.004) * Math.Exp(-time * 2.4) + 0.16 * Tone(time, pitch * 4.1) * Math.Exp(-time * 5));

    /// <summary>A wooden bar over a hollow root.</summary>
    public static double Wood(double time, double pitch) => time < 0 ? 0 : 0.8 * Attack(time, 0.003) *
        (Tone(time, pitch) * Math.Exp(-time * 4.2) + 0.3 * Tone(time, pitch * 4) * Math.Exp(-time * 13) + 0.08 * Tone(time, pitch * 9.2) * Math.Exp(-time * 40));

    /// <summary>A string that is plucked on a raft in the evening.</summary>
    public static double Strings(double time, double pitch)
    {
        if (time < 0) return 0;
        var sum = 0.0;
        for (var part = 1; part <= 6; part++) sum += Tone(time, pitch * part) / part * Math.Exp(-time * (1.7 + 1.4 * part));
        return 0.5 * Attack(time, 0.003) * sum;
    }

    /// <summary>A deep string that is hardly heard and much missed.</summary>
    public static double Bass(double time, double pitch) => time < 0 ? 0 : 0.6 * Attack(time, 0.02) * Math.Exp(-time * 1.1) * (Tone(time, pitch) + 0.3 * Tone(time, pitch * 2) * Math.Exp(-time * 3));

    /// <summary>Several voices that hum nearly the same tone, swell and fade again.</summary>
    public static double Choir(double time, double pitch, double seconds)
    {
        const double Swell = 1.1, Fade = 1.9;
        if (time < 0 || time > seconds + Fade) return 0;
        var loud = Smooth(time / Swell) * Smooth((seconds + Fade - time) / Fade);
        return 0.1 * loud * (Tone(time, pitch * 0.997) + Tone(time, pitch) + Tone(time, pitch * 1.0035) + 0.25 * Tone(time, pitch * 2) + 0.1 * Tone(time, pitch * 3));
    }

    /// <summary>A sole on soft ground.</summary>
    public static double Pat(double time, double pitch) =>
        time < 0 ? 0 : Attack(time, 0.006) * (0.8 * Bubble(time, pitch * 1.5, pitch, 0.03) + 0.35 * Rustle(time) * Math.Exp(-time * 55));

    /// <summary>A little sand in a box.</summary>
    public static double Shaker(double time) => time < 0 ? 0 : 0.12 * Attack(time, 0.012) * Rustle(time) * Math.Exp(-time * 40);

    static double Tone(double time, double pitch) => Math.Sin(pitch * time * Math.Tau);

    static double Attack(double time, double seconds) => Math.Min(time / seconds, 1);

    static double Smooth(double share)
    {
        share = Math.Clamp(share, 0, 1);
        return share * share * (3 - 2 * share);
    }

    /// <summary>Noise that is the same each time: points by chance, with soft ways between them.</summary>
    static double Rustle(double time)
    {
        var place = time * 5200;
        var index = (int)place;
        return double.Lerp(Point(index), Point(index + 1), Smooth(place - index));

        static double Point(int index)
        {
            var mixed = (uint)index * 2654435761u;
            mixed = (mixed ^ (mixed >> 15)) * 2246822519u;
            return (mixed ^ (mixed >> 13)) / (double)uint.MaxValue * 2 - 1;
        }
    }
}
