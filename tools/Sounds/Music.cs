namespace Grellix.Sounds;

/// <summary>One bar of music.</summary>
/// <param name="Chord">Hummed and picked, the lowest note first.</param>
/// <param name="Melody">Eight notes of the same length, "-" for none.</param>
sealed record Bar(string Chord, string Melody)
{
    public string[] Tones { get; } = Chord.Split(' ');

    public string[] Song { get; } = Melody.Split(' ');
}

[Flags]
enum Players
{
    Melody = 1,
    Picking = 2,
    Bass = 4,
    Choir = 8,
    All = 15,
}

/// <summary>Some bars, and who plays in them. Who rests is heard anew when he comes back.</summary>
sealed record Section(Players Players, params Bar[] Bars);

/// <summary>Plays bars on a kalimba, a bass and a choir, so that the end leads back to the beginning.</summary>
static partial class Music
{
    public const int Rate = 32_000;

    const int NotesPerBar = 8;

    /// <summary>How long before its bar the choir begins to swell, or the chord before would cover the new one.</summary>
    const double Breath = 0.4;

    static readonly Bar[] theme =
    [
        new("C3 G3 B3 D4 E4", "E5 - - G5 - - D5 -"),
        new("A2 G3 B3 C4 E4", "C5 - - - E5 - - -"),
        new("F2 A3 C4 E4 G4", "A4 - C5 - E5 - G5 -"),
        new("G2 A3 B3 D4 E4", "D5 - - - - - - -"),
    ];

    static readonly Bar[] answer =
    [
        new("E2 G3 B3 D4 E4", "G5 - - E5 - - D5 -"),
        new("A2 G3 B3 C4 E4", "E5 - - - C5 - - -"),
        new("D3 F3 A3 C4 E4", "F5 - E5 - C5 - A4 -"),
        new("G2 A3 C4 D4 F4", "D5 - - - B4 - - -"),
    ];

    /// <summary>The theme once more, with small steps between its notes.</summary>
    static readonly Bar[] themeInSteps =
    [
        new("C3 G3 B3 D4 E4", "E5 - F5 G5 - E5 D5 -"),
        new("A2 G3 B3 C4 E4", "C5 - D5 - E5 - - -"),
        new("F2 A3 C4 E4 G4", "A4 - C5 D5 E5 - G5 A5"),
        new("G2 A3 B3 D4 E4", "D5 - - - - B4 D5 -"),
    ];

    static readonly Bar[] rise =
    [
        new("F2 A3 C4 E4 G4", "A5 - - G5 - - E5 -"),
        new("G2 A3 B3 D4 G4", "B4 - D5 - G5 - - -"),
        new("E2 G3 B3 D4 G4", "E5 - - - G5 - B5 -"),
        new("A2 G3 C4 E4 G4", "A5 - - G5 - E5 - -"),
    ];

    static readonly Bar[] home =
    [
        new("D3 F3 A3 C4 E4", "F5 - - E5 - - D5 -"),
        new("F2 A3 C4 E4 G4", "C5 - - - A4 - C5 -"),
        new("C3 G3 B3 D4 E4", "E5 - - - - - G4 -"),
        new("G2 A3 C4 D4 F4", "A4 - - - D5 - - -"),
    ];

    /// <summary>Another hill: the melody waits, climbs higher, and looks back.</summary>
    static readonly Bar[] elsewhere =
    [
        new("F2 A3 C4 E4 G4", "- - A5 - - G5 - -"),
        new("G2 A3 B3 D4 G4", "- - B4 - D5 - G5 -"),
        new("E2 G3 B3 D4 G4", "- - G5 - - E5 - -"),
        new("A2 G3 C4 E4 G4", "C5 - - - E5 - - -"),
        new("F2 A3 C4 E4 G4", "- - C6 - - A5 - -"),
        new("G2 A3 B3 D4 G4", "- - B5 - G5 - D5 -"),
        new("C3 G3 B3 D4 E4", "E5 - - - - - - -"),
        new("C3 G3 C4 E4 G4", "- - - - G4 - C5 -"),
        new("D3 F3 A3 C4 E4", "D5 - F5 - A5 - - -"),
        new("E2 G3 B3 D4 G4", "B5 - - G5 - - E5 -"),
        new("F2 A3 C4 E4 G4", "C5 - E5 - A5 - - -"),
        new("G2 A3 B3 D4 G4", "B5 - - - D5 - - -"),
        new("A2 G3 C4 E4 G4", "C6 - - B5 - - G5 -"),
        new("F2 A3 C4 E4 G4", "A5 - - - - - E5 -"),
        new("D3 F3 A3 C4 E4", "F5 - - E5 - - C5 -"),
        new("G2 A3 C4 D4 F4", "D5 - - - - - - -"),
    ];

    /// <summary>Four minutes: the theme alone, with a choir, left behind, and back with everybody.</summary>
    public static readonly Section[] Day =
    [
        new(Players.All & ~Players.Choir, [.. theme, .. answer, .. theme, .. home]),
        new(Players.All & ~Players.Picking, [.. themeInSteps, .. answer, .. rise, .. home]),
        new(Players.All & ~Players.Bass, elsewhere),
        new(Players.All, [.. theme, .. rise, .. themeInSteps, .. home]),
    ];

    public static readonly Section[] Race =
    [
        new(Players.All,
            new("C3 G3 C4 E4 G4", "E5 - G5 E5 - C5 D5 E5"),
            new("F2 A3 C4 F4 A4", "F5 - A5 F5 - C5 F5 -"),
            new("C3 G3 C4 E4 G4", "G5 - E5 G5 - C6 - G5"),
            new("G2 B3 D4 G4 B4", "D5 - B4 D5 - G5 - -"),
            new("A2 A3 C4 E4 A4", "E5 - A5 E5 - C5 E5 -"),
            new("F2 A3 C4 F4 A4", "A5 - F5 A5 - G5 F5 -"),
            new("D3 A3 D4 F4 A4", "F5 - D5 F5 A5 - F5 -"),
            new("G2 B3 D4 F4 G4", "G5 F5 D5 B4 - D5 - -")),
    ];

    /// <param name="beatsPerMinute">Two notes each.</param>
    /// <param name="sections">One after the other.</param>
    /// <param name="singer">Has the melody: the air at a time, for a pitch. None: the kalimba.</param>
    /// <returns>Samples for the left and the right ear in turn.</returns>
    public static double[] Play(double beatsPerMinute, Section[] sections, Func<double, double, double>? singer = null)
    {
        singer ??= Waves.Kalimba;
        var bars = sections.SelectMany(static section => section.Bars.Select(bar => (Bar: bar, section.Players))).ToArray();
        var note = 30 / beatsPerMinute;
        var isQuick = beatsPerMinute > 90;
        var length = (int)Math.Round(bars.Length * NotesPerBar * note * Rate);
        var (left, right) = (new double[length], new double[length]);

        for (var bar = 0; bar < bars.Length; bar++)
        {
            var start = bar * NotesPerBar * note;
            var (now, players) = bars[bar];
            var tones = now.Tones.Select(Notes.Pitch).ToArray();
            if (players.HasFlag(Players.Bass))
            {
                Add(start, 4, 0.55, 0.5, time => Waves.Bass(time, tones[0]));
                Add(start + 5 * note, 3, 0.3, 0.5, time => Waves.Bass(time, tones[0]));
            }

            for (var i = 1; i < tones.Length && players.HasFlag(Players.Choir); i++)
            {
                var pitch = tones[i];
                Add(start - Breath, NotesPerBar * note + 2, isQuick ? 0.16 : 0.3, 0.2 * i, time => Waves.Choir(time, pitch, NotesPerBar * note));
            }

            for (var i = 0; i < NotesPerBar; i++)
            {
                var picked = tones[1 + i * 3 % 4];
                if (players.HasFlag(Players.Picking)) Add(start + i * note, 2, i % 4 == 0 ? 0.34 : 0.22, i % 2 == 0 ? 0.25 : 0.75, time => Waves.Kalimba(time, picked));
                if (isQuick) Add(start + i * note, 0.2, i % 2 == 0 ? 0.5 : 1, 0.6, Waves.Shaker);
                if (now.Song[i] is "-") continue;
                var pitch = Notes.Pitch(now.Song[i]);
                Add(start + i * note, 3, 0.67, 0.45, time => singer(time, pitch));
            }
        }

        AddEchoes(left, right, (int)(3 * note * Rate));
        return [.. left.Zip(right, static (one, other) => (double[])[one, other]).SelectMany(static both => both)];

        // What sounds on after the end is heard at the beginning.
        void Add(double start, double seconds, double volume, double side, Func<double, double> wave)
        {
            var first = (int)(start * Rate) + length; // the first breath is drawn at the end
            var (toLeft, toRight) = (Math.Cos(side * Math.PI / 2) * volume, Math.Sin(side * Math.PI / 2) * volume);
            var count = (int)(seconds * Rate);
            for (var i = 0; i < count; i++)
            {
                var value = wave(i / (double)Rate) * Math.Min((count - i) / (0.05 * Rate), 1);
                left[(first + i) % length] += value * toLeft;
                right[(first + i) % length] += value * toRight;
            }
        }
    }

    /// <summary>Each ear hears a little later and softer what the other one has heard, and so on, like in a wide valley.</summary>
    static void AddEchoes(double[] left, double[] right, int delay)
    {
        const int Echoes = 4;
        const double Dullness = 0.22;
        var (fromLeft, fromRight) = ((double[])left.Clone(), (double[])right.Clone());
        for (var echo = 0; echo < Echoes; echo++)
        {
            (fromLeft, fromRight) = (Later(fromRight), Later(fromLeft));
            for (var i = 0; i < left.Length; i++)
            {
                left[i] += fromLeft[i];
                right[i] += fromRight[i];
            }
        }

        double[] Later(double[] heard)
        {
            var (later, dull) = (new double[heard.Length], 0.0);
            for (var i = 0; i < heard.Length * 2; i++) // the second round begins as the first one ended
            {
                dull += (heard[i % heard.Length] - dull) * Dullness;
                later[(i + delay) % heard.Length] = dull * 0.32;
            }

            return later;
        }
    }
}
