/*
 * Checks how overlay routes open, answer and close, driving a real navigator through simulated
 * taps and Back. Tests run on a thread of their own and build the app, open the assets and then
 * create the interface, whose navigator starts with one page named "first". Pushing a route or
 * tapping shows its effect only after some turns, so a Turn stands between an action and the check
 * of it. Results are read from the task a route gives back and from the names left on the
 * navigator.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public class RouteTests
{
    /// <summary>
    /// Only the tap on Yes gives true. No, the × and Back all count as a refusal, so a quit
    /// question that is merely dismissed must not end the game.
    /// </summary>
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

        // The task is kept and not awaited, because the answer comes from the tap further down on
        // this same thread. Time is paused by now, so the dialog has to open and close without it.
        var asked = NavigatorRoutes.Alert(screen.Navigator, AlertDialogWidget.YesNo("QUIT_GAME"));
        TestInterface.Turn();
        Assert.NotNull(ScreenLayers.Find("Leave the game?"));
        // With PICTURES set to a folder, the open dialog is also saved there as a picture; the
        // checks are the same either way.
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, "quit.png"));
        if (way == "back") Assert.True(screen.Navigator.Back());
        else TestInterface.Tap(way);
        TestInterface.Turn(2);
        Assert.Equal(answer, asked.Done());
        TestInterface.Turn();
        Assert.Equal("first", screen.Navigator.Top.Name);
        Assert.Null(ScreenLayers.Find("Leave the game?"));
    });

    [Fact]
    public void All_texts_of_an_open_page_follow_the_language() => OwnThread.Run(() =>
    {
        using var app = new TestApp<GameData>(args => new GameData(args), typeof(UiConstants).Assembly);
        Assets.Open(Assets.HomeFolder);
        var screen = new TestInterface(app.App, app.Get);
        NavigatorRoutes.Alert(screen.Navigator, AlertDialogWidget.YesNo("QUIT_GAME")).Forget();
        TestInterface.Turn();
        // The dialog stays open through both rounds, so its texts have to change in place. EN
        // comes last, which leaves the language on the one whose texts the quit test looks for.
        foreach (var (language, texts) in new[] { ("DE", new[] { "Spiel verlassen?", "Ja", "Nein" }), ("EN", ["Leave the game?", "Yes", "No"]) })
        {
            LocalizationService.SelectedLang = language;
            TestInterface.Turn(1);
            Assert.All(texts, static text => Assert.NotNull(ScreenLayers.Find(text)));
        }
    });

    [Fact]
    public void A_page_that_can_t_be_made_closes_itself() => OwnThread.Run(() =>
    {
        using var app = new TestApp<GameData>(args => new GameData(args), typeof(UiConstants).Assembly);
        Assets.Open(Assets.HomeFolder);
        var screen = new TestInterface(app.App, app.Get);
        // UnknownWidget has no state, so building the page fails. The route must then leave the
        // navigator, with the count back at 1, and complete its task without an error, or whoever
        // waits for it would hang.
        var route = screen.Navigator.Push(new SlideDownOverlayRoute(UiConstants.Views.BlackOverlay, new RouteSettings("broken"), static _ => new UnknownWidget()));
        TestInterface.Turn();
        Assert.Equal((1, true), (screen.Navigator.Count, route.Closed.IsCompletedSuccessfully));
    });

    [Fact]
    public void Who_just_misses_a_button_at_the_edge_keeps_the_page() => OwnThread.Run(() =>
    {
        using var app = new TestApp<GameData>(args => new GameData(args), typeof(UiConstants).Assembly);
        Assets.Open(Assets.HomeFolder);
        var screen = new TestInterface(app.App, app.Get);
        screen.Navigator.Push(new SlideDownOverlayRoute(UiConstants.Views.BlackOverlay, new RouteSettings("page"), static route => new PopupWidget("POPUP") { OnClose = route.Close }) { ClosesOnBack = true });
        TestInterface.Turn(60);
        var close = ScreenLayers.Find("×")!.Value;
        // The tap lands 25 above the upper edge of the ×, outside the button but near it, and must
        // not count as a tap beside the page. The later one, 900 below the button, is far enough
        // away and closes it.
        TestInterface.Tap(new Vector2(close.MidX, close.Top - 25));
        TestInterface.Turn(60);
        Assert.Equal("page", screen.Navigator.Top.Name);
        TestInterface.Tap(new Vector2(close.MidX, close.Bottom + 900));
        TestInterface.Turn(60);
        Assert.Equal("first", screen.Navigator.Top.Name);
    });

    /// <summary>
    /// Each row holds the steps, the names of the routes left, how often OnClose runs and the
    /// result. CloseWindow and NewRootEmpty remove the page without asking it, so OnClose runs 0
    /// times and the result stays empty.
    /// </summary>
    public static readonly TheoryData<string, string, int, string> WaysOut = new()
    {
        { "×", "first", 1, "answer" },
        { "× ×", "first", 1, "answer" },
        { "back", "first", 1, "answer" },
        { "back back", "first", 1, "answer" },
        { "beside", "first", 1, "answer" },
        { "CloseWindow", "first", 0, "" },
        { "NewRootEmpty", "empty", 0, "" },
        { "covered", "first cover", 1, "answer" },
    };

    [Theory]
    [MemberData(nameof(WaysOut))]
    public void Pages_close_once_on_every_way_out(string way, string left, int actions, string answer) => OwnThread.Run(() =>
    {
        using var app = new TestApp<GameData>(args => new GameData(args), typeof(UiConstants).Assembly);
        Assets.Open(Assets.HomeFolder);
        TimeScale.Pause("test");
        var screen = new TestInterface(app.App, app.Get);
        foreach (var kind in new[] { "slide", "scale", "fade" })
        {
            var closed = 0;
            // Page replaces this empty action when the route builds its widget. The Turn after the
            // push must therefore come before the steps, since Leave gets the value that close has
            // at the call.
            Action close = () => { };
            Widget Page(PageRoute route) => new PopupWidget("POPUP")
            {
                OnClose = close = () =>
                {
                    closed++;
                    route.Close("answer");
                    Assert.NotNull(app.App.Navigator!.Top); // the method runs on to its end
                },
            };
            var settings = new RouteSettings(kind);
            PageRoute route = kind switch
            {
                "slide" => new SlideDownOverlayRoute(UiConstants.Views.BlackOverlay, settings, Page) { ClosesOnBack = true },
                "scale" => new ScaleOutOverlayRoute(UiConstants.Views.BlackOverlay, settings, Page) { ClosesOnBack = true },
                _ => new FadeRoute(settings, Page, 0.2f, 0.2f) { ClosesOnBack = true },
            };
            var result = screen.Navigator.Push<string>(route);
            TestInterface.Turn();

            foreach (var step in way.Split(' ')) Leave(step, hasShade: kind != "fade", close);
            TestInterface.Turn();
            // The kind stands on both sides so that a failure tells which of the three routes
            // broke. A page removed without an answer gives null, compared here as an empty
            // string.
            Assert.Equal((kind, answer), (kind, result.Done() ?? ""));
            Assert.Equal((kind, actions), (kind, closed));
            Assert.Equal(left, string.Join(' ', screen.Navigator.Routes.Select(static open => open.Name)));
            // Puts back a lone "first" page, whatever the steps left behind, so that the next kind
            // starts from the same navigator.
            screen.Navigator.NewRoot(new PageRoute(new RouteSettings("first"), static _ => new EmptyWidget()));
            TestInterface.Turn(2);
        }

        void Leave(string step, bool hasShade, Action close)
        {
            switch (step)
            {
                case "×":
                    if (ScreenLayers.Find("×") is not null) TestInterface.Tap("×"); // a second tap may come too late
                    break;
                // Slide and scale lay a shade around the page, and the tap near the upper edge
                // hits it. A fade has none, so for it "beside" falls through to the next case and
                // goes Back.
                case "beside" when hasShade:
                    TestInterface.Turn(16); // the second tap of two closes nothing
                    Input.PointerDown(0, new(540, 20));
                    Input.PointerUp(0, new(540, 20));
                    break;
                case "back" or "beside":
                    screen.Navigator.Back();
                    break;
                case "CloseWindow":
                    NavigatorRoutes.CloseWindow(screen.Navigator);
                    break;
                case "NewRootEmpty":
                    NavigatorRoutes.NewRootEmpty(screen.Navigator).Forget();
                    break;
                // The page closes itself while another lies on top. It has to vanish from beneath,
                // leaving "first cover", and not take the cover with it.
                case "covered":
                    screen.Navigator.Push(new PageRoute(new RouteSettings("cover"), static _ => new EmptyWidget()));
                    close();
                    break;
                default:
                    throw new ArgumentException(step);
            }
        }
    });
}

/// <summary>Nobody has written its state.</summary>
sealed record UnknownWidget : Widget;
