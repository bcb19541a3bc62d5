namespace Grellix.Game.Tests;

public class RouteTests
{
    [Theory]
    [InlineData("Yes", true)]
    [InlineData("No", false)]
    [InlineData("×", false)]
    [InlineData("back", false)]
    public void The_quit_question_is_answered(string way, bool answer) => OwnThread.Run(() =>
    {
        using var app = new TestApp<GameData>(args => new GameData(args), typeof(UiConstants).Assembly);
        Assets.Open(Assets.HomeFolder);
        TimeScale.Pause("test");
        var screen = new TestInterface(app.App, app.Get);

        var asked = NavigatorRoutes.Alert(screen.Navigator, AlertDialogWidget.YesNo("QUIT_GAME"));
        TestInterface.Turn();
        Assert.NotNull(ScreenLayers.Find("Leave the game?"));
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, "quit.png"));
        if (way == "back") Assert.True(screen.Navigator.Back());
        else TestInterface.Tap(way);
        TestInterface.Turn(2);
        Assert.Equal(answer, asked.Done());
        TestInterface.Turn();
        Assert.Equal("first", screen.Navigator.Top.Name);
        Assert.Null(ScreenLayers.Find("Leave the game?"));
    });
}
