/*
 * Shows a view that has no template and operates it by the texts and controls made from its
 * declared variables and events. StallView supplies fixed values and passes each event to Hear of
 * its state, which notes it in Heard. The test taps through the controls and compares that list at
 * the end. StallState also holds a child of the same widget type, so that a nested view is
 * rendered too.
 */
namespace Grellix.Game.Tests;

public class FallbackTests
{
    [Fact]
    public void A_view_without_a_template_can_be_read_and_operated() => OwnThread.Run(() =>
    {
        using var app = new TestApp<GameData>(args => new GameData(args), typeof(UiConstants).Assembly);
        Assets.Open(Assets.HomeFolder);
        var screen = new TestInterface(app.App, app.Get);
        screen.Navigator.Push(new SlideDownOverlayRoute(UiConstants.Views.BlackOverlay, new RouteSettings("shop"), static _ => new StallWidget("ui/Stall View")));
        screen.Navigator.Push(new PageRoute(new RouteSettings("sign"), static _ => new StallWidget("ui/World/Stall View")));
        // The second page is pushed and popped before a frame is turned, which leaves the shop on
        // top for the taps.
        screen.Navigator.Pop();
        TestInterface.Turn();
        // A picture is written only if the variable PICTURES names a folder.
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, "fallback.png"));

        Assert.NotNull(ScreenLayers.Find("Collect"));
        // 65 seconds must be shown as minutes and seconds, 1:05.
        Assert.NotNull(ScreenLayers.Find("1:05"));
        TestInterface.Tap("Buy it");
        TestInterface.Tap("switched");
        TestInterface.Tap("volume_set");
        TestInterface.Tap("×");
        // The whole list is compared, so a tap that fires twice or in another order fails too.
        // Nothing operates "renamed", so no name appears.
        Assert.Equal(["buy", "switched True", "volume 0.5", "close"], StallState.Heard);
    });
}

sealed record StallWidget(string View) : Widget;

interface IStallState : IViewState
{
    WidgetState Inner { get; }

    void Hear(string what);
}

sealed class StallState : ViewState<StallWidget>, IStallState
{
    readonly ChildHolder child;

    /// <summary>
    /// The length check ends the nesting; without it each child would make a child of its own.
    /// </summary>
    public StallState() => child = Child(() => Widget.View.Length > 0 ? new StallWidget("") : null);

    /// <summary>
    /// Each thread has its own list, made at the first read. An initializer would fill it for one
    /// thread only.
    /// </summary>
    [field: ThreadStatic]
    public static List<string> Heard => field ??= [];

    public override string View => Widget.View;

    public WidgetState Inner => child.State;

    public void Hear(string what) => Heard.Add(what);
}

sealed class StallView : AutoView<IStallState>
{
    public ViewPanel childPanel = new();
    public ViewPanel buttons = new();

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("title_key", () => "Collect"),
        this.Variable("currency_key", () => "Money"),
        this.Variable("owner", () => "Grellix"),
        this.Variable("price", () => new BigDouble(1.25, 6)),
        this.Variable("count", () => 12),
        this.Variable("is_open", () => true),
        this.Variable("seconds_left", () => 65f),
        this.Variable("progress", () => 0.6f),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("buy_it", () => State.Hear("buy")),
        this.Event("switched", (bool on) => State.Hear($"switched {on}")),
        this.Event("volume_set", (float to) => State.Hear(FormattableString.Invariant($"volume {to}"))),
        this.Event("renamed", (string to) => State.Hear($"name {to}")),
        this.Event("close_clicked", () => State.Hear("close")),
    ];

    protected override void Render()
    {
        base.Render();
        // The child gets the state that StallState holds for it, after the view's own content has
        // been rendered.
        childPanel.Render(State.Inner);
    }
}
