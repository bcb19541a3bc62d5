namespace Grellix.Game.Tests;

public class PauseScreenTests
{
    /// <summary>The world comes back to its speed within 1.5 s at most, or at once for whoever closes the screen.</summary>
    [Theory]
    [InlineData(5, false)]
    [InlineData(0.5, false)]
    [InlineData(5, true)]
    public void The_world_is_slowed_as_long_as_the_screen_is_open(float seconds, bool closesEarly) => WholeGame.Play([game =>
    {
        var navigator = game.App.FlowContext.RootNavigator;
        _ = game.App.FlowContext.InitiateFlow(new OpenPauseScreenFlow(seconds, (int)ExecuteWhilePausedType.BlinkAttackZone));
        TestInterface.Turn(3);
        Assert.InRange(TimeScale.Value, 0, 0.11f);
        TestInterface.Turn((int)(Math.Min(seconds, 1.5) * 30));
        Assert.InRange(TimeScale.Value, 0.4f, 0.65f);

        if (closesEarly) navigator.Back();
        TestInterface.Turn(closesEarly ? 12 : 90);
        Assert.Equal((1, 1), (TimeScale.Value, navigator.Count));
    }]);
}
