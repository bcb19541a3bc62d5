/*
 * Makes the sounds of the wheel and the tune that belongs to it. Save gives SoundFile a function
 * of time for each short sound, but finished samples for the tune, which Play mixes note by note
 * into one buffer. Horn and Crackle depend on nothing but their arguments, so effects and tune
 * share them and each run gives the same samples.
 */
namespace Grellix.Sounds;

/// <summary>The gramophone: its tune, and what one hears when the light runs over its prizes.</summary>
static class Offers
{
    /// <summary>
    /// SoundFile encodes finished music at Music.Rate, so a different rate here would change pitch
    /// and tempo.
    /// </summary>
    const int Rate = Music.Rate;

    /// <summary>The second of two notes comes late. That makes it swing.</summary>
    const double Swing = 0.64;

    /// <summary>A bar each: what the bass walks, the chord on two and four, and eight notes of melody.</summary>
    static readonly (string Walk, string Chord, string Song)[] tune =
    [
        ("C3 E3 G3 A3", "E4 G4 A4", "G5 - E5 - C5 D5 E5 -"),
        ("C3 E3 G3 E3", "E4 G4 A4", "- - A5 - G5 - E5 -"),
        ("D3 F3 A3 F3", "F4 A4 C5", "F5 - D5 - A4 B4 D5 -"),
        ("G2 B2 D3 B2", "F4 G4 B4", "- - B4 C5 D5 - G4 -"),
        ("C3 E3 G3 A3", "E4 G4 A4", "G5 - E5 - C5 D5 E5 -"),
        ("A2 C3 E3 G3", "C4 E4 G4", "- - C6 - A5 - G5 -"),
        ("D3 F3 A3 F3", "F4 A4 C5", "A5 G5 F5 - D5 - F5 -"),
        ("G2 A2 B2 D3", "F4 G4 B4", "E5 - D5 - B4 - - -"),
        ("F2 A2 C3 D3", "F4 A4 C5", "A5 - - A5 - A5 C6 -"),
        ("F2 G2 A2 B2", "F4 A4 C5", "A5 - F5 - - - - -"),
        ("C3 D3 E3 G3", "E4 G4 A4", "G5 - - G5 - G5 A5 -"),
        ("A2 C3 E3 C3", "C4 E4 G4", "G5 - E5 - - - - -"),
        ("D3 F3 A3 F3", "F4 A4 C5", "F5 E5 D5 - F5 - A5 -"),
        ("G2 B2 D3 F3", "F4 G4 B4", "G5 - F5 - D5 - B4 -"),
        ("C3 G3 E3 G3", "E4 G4 A4", "C5 - - E5 - G5 - C6"),
        ("C3 G2 A2 B2", "E4 G4 A4", "- - - - - - - -"),
    ];

    public static void Save()
    {
        // The needle drops, and the old record crackles.
        SoundFile.Save("WheelNeedle", 0, 1.1, time => 0.7 * Waves.Pat(time, 140) + Crackle(time) * Math.Max(1 - time, 0) * 2);

        // The light jumps: a small wooden block.
        SoundFile.Save("WheelKnock", 0, 0.16, time => 0.9 * Waves.Wood(time, 1180) * Math.Exp(-time * 18));

        // It stops: a chord of brass.
        SoundFile.Save("WheelWin", 0, 1.3, time => new[] { "C5", "E5", "G5", "A5" }.Index().Sum(note => 0.5 * Horn(time - 0.03 * note.Index, Notes.Pitch(note.Item), 0.55)) + 0.5 * Waves.Coin(time - 0.12, 2637));

        // At the rarest prize: a fanfare.
        SoundFile.Save("WheelJackpot", 0, 2.6, time =>
            new[] { (0.0, "G4", 0.12), (0.14, "G4", 0.12), (0.28, "G4", 0.12), (0.42, "C5", 0.4), (0.84, "E5", 0.16), (1.02, "G5", 1.1) }.Sum(note =>
                0.6 * Horn(time - note.Item1, Notes.Pitch(note.Item2), note.Item3) + 0.4 * Horn(time - note.Item1, Notes.Pitch(note.Item2) * 1.26, note.Item3))
            + Enumerable.Range(0, 12).Sum(i => 0.3 * Waves.Coin(time - 1.05 - 0.07 * i, 1760 + 290 * (i * 5 % 7))));

        // A new record: twelve notes up, one for each prize that is dealt.
        SoundFile.Save("WheelDeal", 0, 3.6, time =>
            new[] { "C5", "D5", "E5", "F5", "G5", "A5", "B5", "C6", "D6", "E6", "F6", "G6" }.Index().Sum(note => 0.7 * Waves.Kalimba(time - 0.25 * (note.Index + 1), Notes.Pitch(note.Item))));

        SoundFile.Save("MusicWheel", 0, Play(beatsPerMinute: 138));
    }

    /// <summary>
    /// Mixes the tune into a loop and returns it with left and right in turn, as the music overload
    /// of SoundFile.Save expects.
    /// </summary>
    static double[] Play(double beatsPerMinute)
    {
        var beat = 60 / beatsPerMinute;
        // Whole bars only, so the loop closes on the beat: 16 bars of 4 beats at 138 a minute are
        // about 27.8 seconds.
        var length = (int)(tune.Length * 4 * beat * Rate);
        var sum = new double[length];
        for (var bar = 0; bar < tune.Length; bar++)
        {
            var start = bar * 4 * beat;
            var (walk, chord, song) = tune[bar];
            foreach (var (step, note) in walk.Split(' ').Index()) Add(start + step * beat, 0.9, 0.75, time => Waves.Bass(time, Notes.Pitch(note)) * Math.Exp(-time * 2));
            foreach (var note in chord.Split(' '))
                for (var stroke = 1; stroke < 4; stroke += 2) Add(start + stroke * beat, 0.4, 0.22, time => Waves.Strings(time, Notes.Pitch(note)) * Math.Exp(-time * 7));
            // Strokes 2 and 6 fall on beats two and four and are the loudest; the late strokes
            // between the beats are the softest.
            for (var stroke = 0; stroke < 8; stroke++) Add(start + At(stroke) * beat, 0.12, stroke % 4 == 2 ? 0.9 : stroke % 2 == 0 ? 0.5 : 0.35, Waves.Shaker);
            // A "-" starts nothing and cuts nothing off: the note before it rings for its own
            // length.
            foreach (var (step, note) in song.Split(' ').Index())
                if (note != "-") Add(start + At(step) * beat, 0.7, 0.42, time => Horn(time, Notes.Pitch(note), 0.26));
        }

        // Both ears get the same value. The crackle is added last, so it follows the time in the
        // tune and not the notes.
        return [.. sum.Index().SelectMany(static one => (double[])[one.Item + 0.25 * Crackle(one.Index / (double)Rate), one.Item + 0.25 * Crackle(one.Index / (double)Rate)])];

        // Whole division finds the beat, and odd steps are late within it: step 3 gives 1 + 0.64 =
        // 1.64 beats.
        static double At(int step) => step / 2 + (step % 2 == 1 ? Swing : 0);

        void Add(double start, double seconds, double volume, Func<double, double> wave)
        {
            var (first, count) = ((int)(start * Rate), (int)(seconds * Rate));
            // The remainder carries what passes the end to the beginning: the last bass note lasts
            // 0.9 seconds but starts one beat, 0.43 seconds, before the end. The last 0.03 seconds
            // fade to zero, or a note cut off while sounding would click.
            for (var i = 0; i < count; i++) sum[(first + i) % length] += wave(i / (double)Rate) * volume * Math.Min((count - i) / (0.03 * Rate), 1);
        }
    }

    /// <summary>A muted trumpet in a brass horn: thin, and it trembles a little.</summary>
    static double Horn(double time, double pitch, double seconds)
    {
        // Silence before the start lets callers delay a note by subtracting from the time. The
        // note falls silent 0.15 seconds after the length asked for.
        if (time < 0 || time > seconds + 0.15) return 0;
        var loud = Math.Min(time / 0.025, 1) * Math.Min((seconds + 0.15 - time) / 0.15, 1);
        // The tremble shifts the time by at most 0.4 milliseconds and grows over the first third
        // of a second, so short notes stay nearly steady.
        var turns = pitch * (time - 0.0004 * Math.Cos(time * 36) * Math.Min(time * 3, 1)) * Math.Tau;
        return 0.3 * loud * (0.6 * Math.Sin(turns) + 0.5 * Math.Sin(2 * turns) + 0.42 * Math.Sin(3 * turns) + 0.2 * Math.Sin(4 * turns) + 0.12 * Math.Sin(5 * turns));
    }

    /// <summary>
    /// Cuts time into slots of 1/70 second and lets a hash of the slot's number decide whether it
    /// crackles and how loudly. Time must not be negative, as it becomes an unsigned number.
    /// </summary>
    static double Crackle(double time)
    {
        var place = (uint)(time * 70);
        // The products are meant to overflow and wrap; that spreads neighbouring slots over the
        // whole range.
        var mixed = (place * 2654435761u) ^ (place >> 3);
        mixed = (mixed ^ (mixed >> 15)) * 2246822519u;
        // The top byte is below 70 for roughly 27 in 100 slots, and the remainder makes a crackle
        // one to five times as loud. Slot 0 mixes to 0, so it crackles, at the lowest strength.
        return (mixed >> 24) < 70 ? 0.25 * Waves.Shaker(time - place / 70.0) * (1 + mixed % 5) : 0;
    }
}
