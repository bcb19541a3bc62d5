namespace Grellix.Sounds;

static class Notes
{
    /// <summary>"A4" swings 440 times a second, "C5" is the C above it.</summary>
    public static double Pitch(string note)
    {
        var semitones = "C D EF G A B".IndexOf(note[0]) - 9 + 12 * (note[1] - '4');
        return 440 * Math.Pow(2, semitones / 12.0);
    }
}
