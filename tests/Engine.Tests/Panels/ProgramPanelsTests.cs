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

        Tap("Stay", releaseAway: true);
        Tap(new Vector2(5, 5));
        Assert.Equal("Quit?", ProgramPanels.Open!.Title);

        Tap("Quit");
        Frame.Turn(0.1);
        Assert.True(quit.Result);
        Assert.Equal("Note", ProgramPanels.Open!.Title);

        Press(KeyCode.Escape);
        Frame.Turn(0.1);
        Assert.False(told.Result);
        Assert.Null(ProgramPanels.Open);
        Assert.Null(ScreenLayers.Find("Fine"));
    });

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
        for (var i = 0; i < 200; i++) DebugConsole.AddButton(life.Lifetime, $"Button {i}", () => done.Add("other"));
        DebugConsole.AddButton(life.Lifetime, "Last", () => done.Add("last"));
        var speed = new DebugVariable<float>("Speed", 2);
        speed.Edited += value => done.Add($"speed {value}");
        DebugConsole.AddVariable(life.Lifetime, speed);

        Press(KeyCode.F1);
        Tap("Twin");
        other.End();
        Tap("Last");
        speed.SetSilently(3);
        Tap("Speed");
        Input.Typed("5");
        Press(KeyCode.Enter);
        Drag(new Vector2(500, 1000), new Vector2(500, 800));
        Press(KeyCode.F1);
        Tap(new Vector2(500, 1000));
        Assert.Equal(["first", "last", "speed 35"], done);
    });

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
