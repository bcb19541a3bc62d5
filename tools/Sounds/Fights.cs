namespace Grellix.Sounds;

static class Fights
{
    public static void Save()
    {
        // Jaws snap: a dull clap, and two teeth.
        SoundFile.Save("Bite", 0, 0.22, time => 0.8 * Waves.Pat(time, 210) + 0.7 * Waves.Bubble(time, 900, 260, 0.04) + 0.5 * Waves.Bubble(time - 0.045, 640, 200, 0.04));

        // Something big leaves the hand.
        SoundFile.Save("Throw", 0, 0.35, time => 0.7 * Waves.Bubble(time, 210, 620, 0.16) + 0.8 * Waves.Shaker(time) + 0.5 * Waves.Shaker(time - 0.05));

        // It lands, and is soft.
        SoundFile.Save("Splat", 0, 0.3, time => Waves.Pat(time, 130) + 0.6 * Waves.Bubble(time - 0.02, 420, 150, 0.07) + 0.3 * Waves.Bubble(time - 0.09, 700, 980, 0.04));

        // A shell breaks.
        SoundFile.Save("Crack", 0, 0.4, time =>
            0.7 * Waves.Pat(time, 420) + 0.6 * Waves.Pat(time - 0.05, 610) + 0.35 * Waves.Coin(time - 0.03, 830) + 0.4 * Waves.Pat(time - 0.12, 500));

        // A little horn that is full of bubbles.
        SoundFile.Save("Horn", 0, 0.5, time =>
            0.45 * Waves.Choir(time + 0.9, Notes.Pitch("F4"), 0.2) + 0.6 * Waves.Bubble(time, 330, 370, 0.2) + 0.35 * Waves.Bubble(time - 0.1, 700, 1180, 0.06) + 0.3 * Waves.Bubble(time - 0.2, 820, 1400, 0.05));

        // A heart beats twice, loudly, and two notes call to run.
        SoundFile.Save("Alarm", 0, 0.9, time =>
            new[] { 0, 0.16, 0.45, 0.61 }.Sum(beat => 0.9 * Waves.Pat(time - beat, 95)) + new[] { "A5", "E5", "A5", "E5" }.Index().Sum(note => 0.6 * Waves.Kalimba(time - 0.16 * note.Index, Notes.Pitch(note.Item))));

        // Eyes open again: three soft tones that climb.
        SoundFile.Save("Wake", 0, 1.2, time =>
            new[] { "G4", "C5", "E5" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.14 * note.Index, Notes.Pitch(note.Item))) + 0.3 * Waves.Bubble(time, 160, 330, 0.2));
    }
}
