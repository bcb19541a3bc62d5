/*
 * Checks how pointer and key events handed to Input become the state of a frame once Frame.Turn
 * runs, and how screen layers claim them ahead of the game. The input tests queue events, turn a
 * frame and then read Input or what an Area has listed; the canvas test only resizes and needs no
 * frame. Area is a layer that draws nothing and records the pointers, keys and letters it is
 * given. Tests run through OwnThread, on a main thread of their own.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

public class InputTests
{
    readonly LifetimeController life = new();

    [Fact]
    public void A_press_and_its_release_between_two_frames_are_seen_one_after_the_other() => OwnThread.Run(() =>
    {
        Frame.Turn(0.02);
        Input.PointerDown(0, new Vector2(10, 20));
        Input.PointerMoved(0, new Vector2(15, 20));
        Input.PointerUp(0, new Vector2(15, 20));
        Input.PointerDown(0, new Vector2(30, 30));
        Input.KeyDown(KeyCode.Space);
        Input.KeyUp(KeyCode.Space);

        var phases = new List<string>();
        // A pointer shows one phase a frame, so the second press waits for the third frame. The
        // move to 15 gets no frame of its own but is folded into the release. The key counts as
        // pressed for one frame although it was already up again.
        for (var i = 0; i < 5; i++)
        {
            Frame.Turn(0.01);
            var pointers = string.Join(",", Input.Pointers.ToArray().Select(static pointer => $"{pointer.Phase} {pointer.Position.X}"));
            phases.Add($"{pointers}|{Input.IsPressed(KeyCode.Space)} {Input.IsHeld(KeyCode.Space)}");
        }

        Assert.Equal(["Pressed 10|True True", "Released 15|False False", "Pressed 30|False False", "Held 30|False False", "Held 30|False False"], phases);
    });

    [Fact]
    public void Who_takes_the_press_has_the_pointer_until_its_release() => OwnThread.Run(() =>
    {
        var below = new Area(new Vector2(0, 0), new Vector2(100, 100));
        var above = new Area(new Vector2(50, 0), new Vector2(100, 100));
        ScreenLayers.Add(above, 2, life.Lifetime);
        ScreenLayers.Add(below, 1, life.Lifetime);

        // x 70 lies in both areas and goes to the one with the higher order, 2; x 20 lies in below
        // alone, and (500, 500) in neither.
        Input.PointerDown(0, new Vector2(70, 50));
        Input.PointerDown(1, new Vector2(20, 50));
        Input.PointerDown(2, new Vector2(500, 500));
        Frame.Turn(0.01);
        // Position no longer matters after the press: pointer 0 moves onto below and pointer 1 is
        // released outside both, yet their first owners hear of it. Pointer 2 moves over above and
        // still gets no owner.
        Input.PointerMoved(0, new Vector2(20, 50));
        Input.PointerMoved(2, new Vector2(70, 50));
        Input.PointerUp(1, new Vector2(600, 600));
        Frame.Turn(0.01);

        Assert.Equal(["0 Pressed", "0 Moved"], above.Seen);
        Assert.Equal(["1 Pressed", "1 Released"], below.Seen);
        Assert.Null(Input.Pointers.ToArray().Single(static pointer => pointer.Number == 2).Owner);
        life.End();
    });

    [Fact]
    public void Keys_of_a_layer_that_takes_them_are_hidden_from_the_game() => OwnThread.Run(() =>
    {
        // An area from (0, 0) to (0, 0) takes no point, so only WantsKeys is at work here.
        var layer = new Area(default, default) { WantsKeys = true };
        ScreenLayers.Add(layer, 1, life.Lifetime);
        Input.KeyDown(KeyCode.D);
        Input.Typed("d");
        Frame.Turn(0.01);
        Assert.Equal(["D", "'d'"], layer.Seen);
        Assert.Equal(0, Input.Axis("Horizontal"));
        Assert.True(Input.IsAnythingPressed);

        life.End();
        Input.KeyDown(KeyCode.Up);
        Frame.Turn(0.01);
        // D has not been released. If both axes answer, they must share the length, about 0.707
        // each, since 1 and 1 would give 1.414.
        Assert.Equal(1, new Vector2(Input.Axis("Horizontal"), Input.Axis("Vertical")).Length(), 5);
    });

    [Theory]
    [InlineData(540, 960, 1080, 1920, 0.5)]
    [InlineData(1920, 1080, 3413.3, 1920, 0.5625)]
    [InlineData(540, 1200, 1080, 2400, 0.5)]
    public void The_canvas_grows_with_the_window_but_never_below_its_least_size(int width, int height, float canvasWidth, float canvasHeight, float scale) => OwnThread.Run(() =>
    {
        // The scale is the smaller of width / 1080 and height / 1920. For 1920 by 1080 that is
        // 0.5625, which makes the canvas 1920 / 0.5625 = 3413.3 wide.
        ScreenLayers.Resize(width, height);
        Assert.Equal(canvasWidth, ScreenLayers.Size.X, 0.1f);
        Assert.Equal(canvasHeight, ScreenLayers.Size.Y, 0.1f);
        Assert.Equal(scale, ScreenLayers.Scale, 0.001f);
        ScreenLayers.Resize(1080, 1920);
    });

    sealed class Area(Vector2 from, Vector2 to) : ScreenLayer
    {
        public List<string> Seen { get; } = [];

        public bool WantsKeys { get; init; }

        public override bool HasChanged => false;

        public override bool TakesKeys => WantsKeys;

        public override void Paint(Painter painter)
        {
        }

        /// <summary>
        /// Left and top edges belong to the area, right and bottom ones do not.
        /// </summary>
        public override bool Takes(Vector2 point) => point.X >= from.X && point.Y >= from.Y && point.X < to.X && point.Y < to.Y;

        public override void OnPointer(in Pointer pointer) => Seen.Add($"{pointer.Number} {pointer.Phase}");

        public override void OnKey(KeyCode key) => Seen.Add($"{key}");

        public override void OnText(char letter) => Seen.Add($"'{letter}'");
    }
}
