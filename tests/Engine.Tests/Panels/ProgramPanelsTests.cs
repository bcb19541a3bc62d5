/*
 * Drives message boxes, timed panels, told lines and the debug console as a user would, with
 * pointer and keys, and checks what opens, closes and is answered. Tap, Drag and Press feed Input
 * and turn a frame after each step, since input takes effect when frames turn. A test asks or
 * shows something, acts, turns Frame once more and then reads the answer or ProgramPanels.Open.
 * The frames turned by the helpers also count as time, which matters where a test counts seconds.
 */
using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Tests;

public class ProgramPanelsTests
{
    [Fact]
    public void Panels_open_one_after_the_other_and_take_all_input() => OwnThread.Run(() =>
    {
        var quit = MessageBox.Ask("Quit?", "Really?", "Quit", "Stay");
        var told = MessageBox.Show("Note", "", "Fine");
        Assert.Equal("Quit?", ProgramPanels.Open!.Title);
        Assert.Null(ScreenLayers.Find("Fine"));

        // Neither a press that is released away from its button nor a tap beside the panel may
        // answer it.
        Tap("Stay", releaseAway: true);
        Tap(new Vector2(5, 5));
        Assert.Equal("Quit?", ProgramPanels.Open!.Title);

        Tap("Quit");
        Frame.Turn(0.1);
        Assert.True(quit.Result);
        Assert.Equal("Note", ProgramPanels.Open!.Title);

        // Escape gives false even on a box with a single button, whereas tapping that button gives
        // true.
        Press(KeyCode.Escape);
        Frame.Turn(0.1);
        Assert.False(told.Result);
        Assert.Null(ProgramPanels.Open);
        Assert.Null(ScreenLayers.Find("Fine"));
    });

    /// <summary>
    /// The urgent question covers a box that is already open. That box is not answered by this: it
    /// comes back once the question is done, and the one still waiting opens last.
    /// </summary>
    [Fact]
    public void An_urgent_question_comes_before_all_that_is_told() => OwnThread.Run(() =>
    {
        var told = MessageBox.Show("Not saved", "", "Fine");
        MessageBox.Show("Note", "", "Good").Forget();
        var quit = MessageBox.Ask("Quit?", "", "Quit", "Stay", isUrgent: true);
        Assert.Equal("Quit?", ProgramPanels.Open!.Title);

        Tap("Stay");
        Frame.Turn(0.1);
        Assert.Equal((true, false, "Not saved"), (quit.IsCompleted, told.IsCompleted, ProgramPanels.Open!.Title));
        Tap("Fine");
        Frame.Turn(0.1);
        Assert.Equal((true, "Note"), (told.Result, ProgramPanels.Open!.Title));
    });

    [Fact]
    public void A_timed_panel_closes_by_itself_while_the_world_is_paused() => OwnThread.Run(() =>
    {
        TimeScale.Pause("test");
        var advert = ProgramPanels.Show(new ProgramPanel("Advert") { Seconds = 3, No = "Skip" });
        Frame.Turn(0.1);
        Tap("Skip"); // the second tap on what has opened it
        // The tap took 0.03 seconds, so after these frames 0.1 + 0.03 + 2.4 = 2.53 of the 3
        // seconds have passed and the panel must still be open. The ten frames below bring it to
        // 3.53.
        for (var i = 0; i < 24; i++) Frame.Turn(0.1);
        Assert.False(advert.IsCompleted);
        for (var i = 0; i < 10; i++) Frame.Turn(0.1);
        Assert.Equal(PanelAnswer.TimeIsUp, advert.GetAwaiter().GetResult());
    });

    [Fact]
    public void Lines_go_by_themselves_but_wait_under_a_panel() => OwnThread.Run(() =>
    {
        ProgramPanels.Tell("Back again", "", 4);
        var question = MessageBox.Show("Note", "", "Fine");
        // Ten seconds pass under the box, far more than the line's four, but they do not count for
        // it. Its time runs once the box is gone: after 2 more seconds it is still there, after 4
        // it is not.
        for (var i = 0; i < 100; i++) Frame.Turn(0.1);
        Tap("Fine");
        Frame.Turn(2);
        Assert.True(question.IsCompleted);
        Assert.NotNull(ScreenLayers.Find("Back again"));
        Frame.Turn(2);
        Assert.Null(ScreenLayers.Find("Back again"));
    });

    [Fact]
    public void Answers_can_be_given_beforehand() => OwnThread.Run(() =>
    {
        // Null leaves the question to the user; an answer closes the panel without a tap.
        ProgramPanels.AnswerInAdvance = static panel => panel.Title == "Buy?" ? PanelAnswer.No : null;
        var bought = MessageBox.Ask("Buy?", "", "Yes", "No");
        Frame.Turn(0.1);
        Assert.False(bought.Result);
        Assert.Null(ProgramPanels.Open);
    });

    [Fact]
    public void The_debug_console_lists_finds_and_edits() => OwnThread.Run(() =>
    {
        DebugConsole.IsEnabled = true;
        using var life = new LifetimeController();
        using var other = new LifetimeController();
        var done = new List<string>();
        DebugConsole.AddButton(life.Lifetime, "Twin", () => done.Add("first"));
        DebugConsole.AddButton(other.Lifetime, "Twin", () => done.Add("second"));
        // So many buttons make the list long enough to be dragged.
        for (var i = 0; i < 200; i++) DebugConsole.AddButton(life.Lifetime, $"Button {i}", () => done.Add("other"));
        DebugConsole.AddButton(life.Lifetime, "Last", () => done.Add("last"));
        var speed = new DebugVariable<float>("Speed", 2);
        speed.Edited += value => done.Add($"speed {value}");
        DebugConsole.AddVariable(life.Lifetime, speed);

        Press(KeyCode.F1);
        Tap("Twin");
        // The button ends with its lifetime while the console is open, and the console has to keep
        // working.
        other.End();
        Tap("Last");
        // Edited must not be raised here, so "speed 3" is missing from the expected list.
        speed.SetSilently(3);
        Tap("Speed");
        Input.Typed("5");
        Press(KeyCode.Enter);
        // A drag that starts on the list must not press what lies under it, and after the second
        // F1 the tap must not reach the closed console.
        Drag(new Vector2(500, 1000), new Vector2(500, 800));
        Press(KeyCode.F1);
        Tap(new Vector2(500, 1000));
        Assert.Equal(["first", "last", "speed 5"], done);
    });

    // What is typed and pressed after F1 → what has been done.
    [Theory]
    [InlineData("1m coins|Enter|Enter", "Add Money 1M, Add Money 1M")]
    [InlineData("give me a 1000000 coins|Enter", "Add Money 1M")]
    [InlineData("skip the day|Enter", "+1 day")]
    [InlineData("more|Enter", "+1 day")]
    [InlineData("money|Enter|Right|Enter|Left|Enter", "Add Money 1K, Add Money 1M, Add Money 1K")]
    [InlineData("row 2|Enter", "Row 2")]
    [InlineData("clock|Enter", "+1 day")]
    [InlineData("day|F1|F1|Enter", "+1 day")]
    [InlineData("day|F1|F1|row 1|Enter", "Row 1")]
    [InlineData("nothing|Enter|Escape|day|Enter", "+1 day")]
    [InlineData("speed|Enter|7|Enter", "speed 7")]
    [InlineData("speed|Enter|11|Enter|Escape", "")]
    [InlineData("speed|Enter|NaN|Enter|Escape", "")]
    [InlineData("hidden|Enter", "")]
    public void The_debug_console_is_used_by_keys(string keys, string expected) => OwnThread.Run(() =>
    {
        DebugConsole.IsEnabled = true;
        using var life = new LifetimeController();
        var done = new List<string>();
        Add("Row 1", new(Family: "Row {0}"));
        Add("Row 2", new(Family: "Row {0}"));
        Add("Hidden", new(IsHidden: true));
        Add("Add Money 1K", new(AlsoKnownAs: "Coins"));
        Add("Add Money 1M", new(AlsoKnownAs: "Coins"));
        Add("+1 day", new("Clock and speed", AlsoKnownAs: "next day"));
        // NaN > 10 is false, so this check lets NaN pass; the row with NaN expects the console to
        // refuse it before.
        var speed = new DebugVariable<float>("Speed", 2) { Refuse = static value => value > 10 ? "too fast" : null };
        speed.Edited += value => done.Add($"speed {value}");
        DebugConsole.AddVariable(life.Lifetime, speed);

        Press(KeyCode.F1);
        foreach (var step in keys.Split('|'))
        {
            // Enum.TryParse also accepts numbers, so "7" would become a key code. The check of the
            // first character makes such a step typed text.
            if (Enum.TryParse<KeyCode>(step, out var key) && !char.IsDigit(step[0])) Press(key);
            else Input.Typed(step);
            Frame.Turn(0.01);
        }

        Assert.Equal(expected, string.Join(", ", done));

        void Add(string name, DebugPlace place) => DebugConsole.AddButton(life.Lifetime, name, () => done.Add(name), place);
    });

    /// <summary>
    /// Paints before it looks up the name, so that the place belongs to what is shown now. Only the
    /// place is used and not the pixels, so a tiny surface is enough. Throws if the name is not on
    /// the screen, which tells a missing button from one that does nothing.
    /// </summary>
    static void Tap(string name, bool releaseAway = false)
    {
        using var surface = SKSurface.Create(new SKImageInfo(10, 10));
        ScreenLayers.Paint(surface.Canvas);
        var place = ScreenLayers.Find(name) ?? throw new InvalidOperationException($"There is no '{name}' on the screen");
        var point = new Vector2(place.MidX, place.MidY);
        if (releaseAway) Drag(point, point + new Vector2(0, 400));
        else Tap(point);
    }

    static void Tap(Vector2 point) => Drag(point, point);

    /// <summary>
    /// Each step gets its own frame, so pressing, moving and releasing are seen one after the
    /// other. A drag takes 0.03 seconds in all.
    /// </summary>
    static void Drag(Vector2 from, Vector2 to)
    {
        Input.PointerDown(0, from);
        Frame.Turn(0.01);
        Input.PointerMoved(0, to);
        Frame.Turn(0.01);
        Input.PointerUp(0, to);
        Frame.Turn(0.01);
    }

    static void Press(KeyCode key)
    {
        Input.KeyDown(key);
        Frame.Turn(0.02);
        Input.KeyUp(key);
        Frame.Turn(0.01);
    }
}
