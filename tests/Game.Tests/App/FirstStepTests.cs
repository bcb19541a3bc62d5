namespace Grellix.Game.Tests;

/// <summary>Whoever comes back to his game isn't held up.</summary>
public class FirstStepTests
{
    /// <summary>Something was left over from last time.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)] // or he asks for something himself
    public void Nothing_shows_itself_before_the_player_has_walked(bool taps) => WholeGame.Play(
    [
        game =>
        {
            World.Default.System<CalmSystem>().AwaitSteps();
            World.Default.Execute(new QueueDropCommand(Drop.Int("upgrade", "bot_deliver", 1), DropSourceType.InGame, "test", "test", false, ScreenType.General));
            TestInterface.Turn(300);
            Assert.Null(ScreenLayers.Find("Collect"));

            if (taps) World.Default.System<CalmSystem>().Answer();
            else Input.KeyDown(KeyCode.D);
            TestInterface.Turn(150);
            Assert.Equal(taps, ScreenLayers.Find("Collect") is not null); // not while he steers
            Input.KeyUp(KeyCode.D);
            TestInterface.Turn(1000); // nor before his hunt is over
            Assert.NotNull(ScreenLayers.Find("Collect")); // and what isn't mere money stays until he has seen it
        },
    ], content: "", beginning: new Beginning());
}
