/*
 * Lets a currency icon fly in each of three views and checks that it lands once, and at the right
 * point of the screen. The test pushes a page with a FlightWidget or a SwarmWidget, whose state
 * gives the view its start, its end and its readiness. Test and states share the static Flight:
 * the test sets IsReady to let the icon go, and NotifyDispose adds to Landed. Both values are kept
 * per thread, so a new thread begins with false and 0.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public class FlyingCurrencyTests
{
    [Theory]
    [InlineData(UiConstants.Views.World.DelayedCurrencyView, 1.1)]
    [InlineData(UiConstants.Views.World.AnimatedCurrencyView, 3)]
    [InlineData(UiConstants.Views.World.FastAnimatedCurrencyView, 2)]
    public void An_icon_lands_once_where_its_counter_is(string view, double most) => OwnThread.Run(() =>
    {
        using var app = new TestApp<GameData>(args => new GameData(args), typeof(UiConstants).Assembly);
        Assets.Open(Assets.HomeFolder);
        // The icon has to land although the time scale is paused.
        TimeScale.Pause("test");
        var screen = new TestInterface(app.App, app.Get);
        var isDelayed = view == UiConstants.Views.World.DelayedCurrencyView;
        Widget flight = isDelayed ? new FlightWidget(view) : new SwarmWidget(view);
        screen.Navigator.Push(new PageRoute(new RouteSettings("test"), _ => new UnpositionedStackWidget { Children = [flight] }));
        TestInterface.Turn();
        Assert.Equal(0, Flight.Landed);

        Flight.IsReady = true;
        // The limit is in seconds at 60 turns each: 1.1 gives 66 turns, 3 gives 180.
        TestInterface.Turn((int)(most * 60));
        Assert.Equal(1, Flight.Landed);
        var icon = ScreenLayers.Find("Icon")!.Value;
        // World y grows upwards and screen y downwards, so End (2, 4) lies two world units right
        // of 540 and four above 960.
        Assert.Equal(540 + Flight.End.X * Placing.UnitsPerWorld, icon.MidX, 1f);
        Assert.Equal(960 - Flight.End.Y * Placing.UnitsPerWorld, icon.MidY, 1f);
    });
}

static class Flight
{
    public static readonly Vector3 End = new(2, 4, 0);

    [field: ThreadStatic]
    public static bool IsReady { get; set; }

    [field: ThreadStatic]
    public static int Landed { get; set; }
}

sealed record FlightWidget(string View) : Widget;

sealed class FlightState : ViewState<FlightWidget>, IDelayedCurrencyState
{
    public override string View => Widget.View;

    public Vector3 StartPosition => new(-2, -3, 0);

    public Vector3 EndPosition => Flight.End;

    public string CurrencyKey => "Money";

    public bool IsPositionsReady => Flight.IsReady;

    public void NotifyDispose() => Flight.Landed++;
}

sealed record SwarmWidget(string View) : Widget;

sealed class SwarmState : ViewState<SwarmWidget>, IAnimatedCurrencyState
{
    public override string View => Widget.View;

    public int Index => 0;

    public Vector3 StartPosition => new(-2, -3, 0);

    public Vector3 EndPosition => Flight.End;

    public string CurrencyKey => "Money";

    public bool IsPositionsReady => Flight.IsReady;

    public void NotifyDispose() => Flight.Landed++;
}
