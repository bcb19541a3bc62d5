// Makes all sounds of the game out of a few waves: dotnet run --project tools/Sounds
// The same code always makes the same files. They are committed, so a change shows.
using Grellix.Sounds;

// A bubble that closes round something small. There are thousands in an hour, so each ends on a note that fits the music.
foreach (var (variant, note) in new[] { "G5", "E5", "A5", "D5", "C6", "G4" }.Index())
{
    var pitch = Notes.Pitch(note);
    SoundFile.Save("PlayerCatch", variant, 0.24, time =>
        Waves.Bubble(time, pitch * 0.42, pitch, 0.075) + 0.3 * Waves.Bubble(time - 0.055, pitch, pitch * 2, 0.045));
}

// Coins that fall into a jar.
foreach (var variant in Enumerable.Range(0, 2))
    SoundFile.Save("Sell", variant, 0.75, time =>
        Waves.Coin(time, 1319) + 0.9 * Waves.Coin(time - 0.07, variant == 0 ? 1976 : 1760) + 0.6 * Waves.Coin(time - 0.15, 2637) + 0.35 * Waves.Coin(time - 0.24, 2349));

// A button: a soft knock.
SoundFile.Save("Button", 0, 0.09, time => Waves.Bubble(time, 820, 420, 0.03) + 0.3 * Waves.Bubble(time, 1900, 1200, 0.012));

// Bought: a chord that climbs.
SoundFile.Save("Buy", 0, 2, time =>
    new[] { "C5", "E5", "G5", "C6", "E6" }.Index().Sum(note => Waves.Kalimba(time - 0.075 * note.Index, Notes.Pitch(note.Item)) * (1 - 0.1 * note.Index))
    + 0.5 * Waves.Bubble(time, 180, 420, 0.12));

// A new level: up the scale, and a bell on top.
SoundFile.Save("LevelUp", 0, 2, time =>
    new[] { "G4", "C5", "E5", "G5", "C6" }.Index().Sum(note => Waves.Kalimba(time - 0.09 * note.Index, Notes.Pitch(note.Item)) * 0.9)
    + 0.55 * Waves.Coin(time - 0.45, 2093) + 0.35 * Waves.Coin(time - 0.6, 3136) + 0.5 * Waves.Bubble(time, 150, 500, 0.2));

// A card is turned over: a brush of air, then a bright tap.
SoundFile.Save("Card", 0, 0.7, time =>
    0.7 * Waves.Bubble(time, 240, 900, 0.09) + 0.6 * Waves.Kalimba(time - 0.07, Notes.Pitch("E6")) + 0.5 * Waves.Kalimba(time - 0.13, Notes.Pitch("G6")));

// A chest: it lands, rattles and springs open.
SoundFile.Save("Chest", 0, 2, time =>
    Waves.Bubble(time - 0.36, 190, 70, 0.14) + Enumerable.Range(0, 5).Sum(knock => 0.35 * Waves.Bubble(time - 0.54 - 0.05 * knock, 520, 300, 0.03))
    + new[] { "G5", "C6", "E6", "G6", "C7" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.78 - 0.05 * note.Index, Notes.Pitch(note.Item))));

// Collected: up into the bag.
SoundFile.Save("Collected", 0, 0.9, time =>
    0.6 * Waves.Bubble(time, 320, 900, 0.09) + new[] { "E5", "G5", "C6" }.Index().Sum(note => 0.8 * Waves.Kalimba(time - 0.04 - 0.06 * note.Index, Notes.Pitch(note.Item))));

// An icon arrives at its counter. There are many.
SoundFile.Save("IconLanded", 0, 0.2, time => 0.5 * Waves.Coin(time, 1760) + 0.4 * Waves.Bubble(time, 900, 1500, 0.02));

// Soft soles in the grass, two rounds of eight legs. Played without end, louder the faster somebody runs.
double[] steps = [0, 0.13, 0.21, 0.37, 0.5, 0.62, 0.74, 0.87];
SoundFile.Save("Steps", 0, 1, time => steps.Index().Sum(step => Waves.Pat(time - step.Item, 120 + 17 * (step.Index * 3 % 5)) * (step.Index % 3 == 0 ? 1 : 0.6)), loops: true);

Fights.Save();
Story.Save();
Wear.Save();
Missions.Save();
Forge.Save();
World.Save();
Stars.Save();

// Calm music for the day, and a quicker one for games within the game.
SoundFile.Save("Music", 0, Music.Play(beatsPerMinute: 64, Music.Day));
SoundFile.Save("Music", 1, Music.Play(beatsPerMinute: 112, Music.Race));
SoundFile.Save("Music", 2, Music.Play(beatsPerMinute: 124, Music.Giant));

// The later places know the same theme, each in its own way.
SoundFile.Save("MusicSteps", 0, Music.Play(beatsPerMinute: 66, Music.Steps, Waves.Pipe));
SoundFile.Save("MusicFrostcap", 0, Music.Play(beatsPerMinute: 58, Music.Frostcap, Waves.Ice));
SoundFile.Save("MusicUnderroot", 0, Music.Play(beatsPerMinute: 60, Music.Underroot, Waves.Wood));
SoundFile.Save("MusicLagoon", 0, Music.Play(beatsPerMinute: 68, Music.Lagoon, Waves.Strings));

Quests.Save();
Workshops.Save();
Offers.Save();
Letters.Save();
Feasts.Save();
Shower.Save();
