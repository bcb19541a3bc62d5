using System.Numerics;

namespace Grellix.Game.Tests;

public class SoundTests
{
    [Fact]
    public void Steps_are_as_loud_as_the_creature_is_fast_and_silent_without_sounds() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.Enter("scenes/Main");
        place.Wait(0.5);
        var steps = Scenes.Get<MovementSoundProvider>()!.Object.Get<AudioSource>()!;
        Assert.True(steps.IsPlaying);
        Assert.Equal(0, steps.volume);

        place.System<JoystickInputSystem>().OnJoystickMove(Vector2.UnitY);
        place.Wait(1);
        Assert.InRange(steps.volume, 0.05f, 0.3f);

        place.App.Execute(new SetBoolGamePropertyCommand(SoundGameProperties.Sound, false));
        place.Turn();
        Assert.Equal(0, steps.volume);
    });
}
