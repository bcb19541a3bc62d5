// Makes the game's sounds out of a few waves: dotnet run tools/sounds.cs
// A new sound is a new line at the end. The files in content/sounds are committed.
using System.Buffers.Binary;
using System.Runtime.CompilerServices;

const int Rate = 32_000;

// A bubble that closes round something small; each catch sounds a little different.
foreach (var (variant, pitch) in new[] { 1.0, 1.13, 0.9 }.Index())
    Save("PlayerCatch", variant, 0.2, time => Bubble(time, 300 * pitch, 760 * pitch, 0.075) + 0.4 * Bubble(time - 0.055, 620 * pitch, 1250 * pitch, 0.05));

// Coins that fall into a jar.
foreach (var variant in Enumerable.Range(0, 2))
    Save("Sell", variant, 0.75, time => Coin(time, 1319) + 0.9 * Coin(time - 0.07, variant == 0 ? 1976 : 1760) + 0.6 * Coin(time - 0.15, 2637) + 0.35 * Coin(time - 0.24, 2349));

// A button: a soft knock.
Save("Button", 0, 0.09, time => Bubble(time, 820, 420, 0.03) + 0.3 * Bubble(time, 1900, 1200, 0.012));

// A tone that rises from one pitch to another and dies away.
static double Bubble(double time, double from, double to, double seconds)
{
    if (time < 0) return 0;
    var share = Math.Min(time / seconds, 1);
    var turns = from * time + (to - from) * (share < 1 ? time * share / 2 : time - seconds / 2);
    return Math.Sin(turns * Math.Tau) * Attack(time, 0.004) * Math.Exp(-time / seconds * 1.6);
}

// Metal rings in tones that don't fit together.
static double Coin(double time, double pitch) => time < 0 ? 0 : 0.45 * Attack(time, 0.002) *
    (Math.Sin(pitch * time * Math.Tau) * Math.Exp(-time * 9) + 0.45 * Math.Sin(pitch * 2.76 * time * Math.Tau) * Math.Exp(-time * 22) + 0.25 * Math.Sin(pitch * 5.4 * time * Math.Tau) * Math.Exp(-time * 45));

static double Attack(double time, double seconds) => Math.Min(time / seconds, 1);

static void Save(string name, int variant, double seconds, Func<double, double> wave, [CallerFilePath] string here = "")
{
    var samples = Enumerable.Range(0, (int)(seconds * Rate)).Select(i => wave(i / (double)Rate) * Math.Min((seconds - i / (double)Rate) / 0.03, 1)).ToArray();
    var loudest = samples.Max(Math.Abs);
    var file = new byte[44 + samples.Length * 2];
    "RIFF"u8.CopyTo(file);
    BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(4), file.Length - 8);
    "WAVEfmt "u8.CopyTo(file.AsSpan(8));
    BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(16), 16);
    BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(20), 1); // plain samples
    BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(22), 1); // one channel
    BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(24), Rate);
    BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(28), Rate * 2);
    BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(32), 2);
    BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(34), 16);
    "data"u8.CopyTo(file.AsSpan(36));
    BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(40), samples.Length * 2);
    for (var i = 0; i < samples.Length; i++) BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(44 + i * 2), (short)(samples[i] / loudest * 30_000));

    var folder = Path.Combine(Path.GetDirectoryName(here)!, "..", "content", "sounds");
    Directory.CreateDirectory(folder);
    File.WriteAllBytes(Path.Combine(folder, variant == 0 ? $"{name}.wav" : $"{name}.{variant}.wav"), file);
}
