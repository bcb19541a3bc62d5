namespace Grellix.Game.Tests;

public class NotificationMessageTests
{
    const string Full = "MAINMENU_CARGO_FULL_MESSAGE", Ring = "ZONE_OPENED_ridge";

    [Fact]
    public void Messages_are_shown_one_after_the_other_and_none_waits_twice() => WholeGame.Play([static game =>
    {
        var (full, ring) = (LocalizationService.Localize(Full), LocalizationService.Localize(Ring));
        Say(Full, Full, Ring, Ring);
        Turn(2.3f);
        Assert.Equal((true, false), (IsShown(full), IsShown(ring)));
        Say(Full); // the one on the screen may come again
        Turn(2.6f);
        Assert.Equal((false, true), (IsShown(full), IsShown(ring)));
        Turn(2.6f);
        Assert.Equal((true, false), (IsShown(full), IsShown(ring)));
        Turn(2.6f);
        Assert.Equal((false, false), (IsShown(full), IsShown(ring)));
    }]);

    static void Say(params string[] keys)
    {
        foreach (var key in keys) World.Default.PublishNextFrame(new UINotificationMessageEventData(key));
    }

    static void Turn(float seconds)
    {
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(1 / 60d);
    }

    static bool IsShown(string text) => ScreenLayers.Find(text) is not null;
}
