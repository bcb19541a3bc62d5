/*
 * Takes FeatureIntroductionFlow to its end in two settings. The first test starts the flow in a
 * bare app, with a button to fly to or with null, and follows the picture after a single tap. The
 * second plays a whole game in which one key alone has to lead from the introduction to the
 * missions. Time passes in turns that the tests call for, so every assertion belongs to a moment
 * counted from the last input.
 */
using Grellix.Engine.Templates;

namespace Grellix.Game.Tests;

public class FeatureIntroductionTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void After_one_tap_the_picture_flies_to_its_button_and_the_page_ends(bool hasButton) => OwnThread.Run(() =>
    {
        using var log = new LogCapture();
        using var app = new TestApp<GameData>(args => new GameData(args), typeof(UiConstants).Assembly);
        Assets.Open(Assets.HomeFolder);
        var screen = new TestInterface(app.App, app.Get);
        screen.Show<AlertDialogState>(AlertDialogWidget.YesNo("QUIT_GAME"));
        var button = hasButton ? Find(screen.Layer.Root, "×") : null;

        var closed = app.App.FlowContext.InitiateFlow(new FeatureIntroductionFlow("star", "upgrades", "SIGN_MAXED", button));
        TestInterface.Turn();
        TestInterface.Tap("continue");
        Assert.Null(ScreenLayers.Find("Top level"));
        // After 38 turns the picture has to be at the button while the flow is still running; 20
        // more let it end. A longer or shorter flight moves both moments.
        TestInterface.Turn(38);
        if (hasButton) Assert.Equal(button!.Position, Find(screen.Layer.Root, "featureImageTransform")!.Position, static (one, other) => System.Numerics.Vector3.Distance(one, other) < 0.01f);
        Assert.False(closed.IsCompleted);
        TestInterface.Turn(20);
        closed.Done();
        // Without a button the flow still ends, but leaves one message in the log.
        Assert.Equal(hasButton ? 0 : 1, log.Messages.Count());
    });

    [Theory]
    [InlineData(KeyCode.Escape)]
    [InlineData(KeyCode.W)]
    public void Who_steers_by_keys_needs_no_mouse_to_go_on(KeyCode key) => WholeGame.Play(
        [
            game =>
            {
                var navigator = game.App.FlowContext.RootNavigator;
                TestInterface.OpenTab(game, TaskTab.Missions);
                TestInterface.Await("continue");
                Press();
                Assert.Equal("feature_introduction_screen", navigator.Top.Name);
                TestInterface.Turn(120);
                Press();
                TestInterface.Turn(100);
                Assert.Equal("daily_missions_screen", navigator.Top.Name);

                // Holds the key for two turns, so that frames pass both with the key down and
                // after its release.
                void Press()
                {
                    Engine.Input.KeyDown(key);
                    TestInterface.Turn(2);
                    Engine.Input.KeyUp(key);
                    TestInterface.Turn(2);
                }
            },
        ],
        content: "", beginning: new Beginning().With("upgrades", 11));

    /// <summary>In any template.</summary>
    static Element? Find(Element among, string name) => among.name == name ? among : among.children.Select(child => Find(child, name)).FirstOrDefault(static found => found is not null);
}
