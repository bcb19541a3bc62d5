/*
 * Plays scenes and checks what is heard in them: the volume of the steps against the joystick, and
 * the music track against the place where the hero stands. Both tests let time pass after each
 * change before they look, since volume and track follow with a delay.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public class SoundTests
{
    [Fact]
    public void Steps_are_as_loud_as_the_creature_is_fast() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.Enter("scenes/Main");
        place.Wait(0.5);
        var steps = Scenes.Get<MovementSoundProvider>()!.Object.Get<AudioSource>()!;
        Assert.True(steps.IsPlaying);
        Assert.Equal(0, steps.volume);

        place.System<JoystickInputSystem>().OnJoystickMove(Vector2.UnitY);
        place.Wait(1);
        Assert.InRange(steps.volume, 0.1f, 0.6f);
    });

    [Fact]
    public void Each_place_has_music_of_its_own_for_some_minutes() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.Enter("scenes/Main");
        place.Wait(1);
        var tracks = place.App.Get<LookupCollection<SoundTrackDef>>();
        var heard = new List<string>();
        foreach (var stop in (Vector3[])[new(0, 0, 0), new(133, 0, 0), new(0, 0, 0), new(205, 0, 0), new(430, 0, 60), new(-61, 0, -395)])
        {
            RoundWalk.Stand(stop);
            place.Wait(1);
            heard.Add(place.Music);
        }

        // Who walks to the nest, sells and goes back hears no change.
        RoundWalk.Stand(new(133, 0, 0));
        place.Wait(1);
        // Goes from 133 to 0 in strides of 7, which makes twenty stops of three turns each, so
        // that he comes home gradually and not in one jump.
        for (var x = 133; x >= 0; x -= 7)
        {
            RoundWalk.Stand(new(x, 0, 0));
            place.Turn(3);
        }

        place.Wait(8);
        // The track of the nest outlasts the first wait of 8, and must have given way after 10
        // more.
        Assert.Equal("MusicSteps", place.Music);
        place.Wait(10);
        Assert.Equal("Music", place.Music);

        place.Enter("scenes/Lagoon");
        place.Wait(1);
        heard.Add(place.Music);
        Assert.Equal(["Music", "MusicSteps", "Music", "MusicSteps", "MusicFrostcap", "MusicUnderroot", "MusicLagoon"], heard);
        foreach (var track in heard) Assert.InRange(SoundClip.Load(Path.Combine(Assets.HomeFolder, "sounds", $"{tracks.Get(track).audioFile}.ogg")).Length, 210, 300);
    });
}
