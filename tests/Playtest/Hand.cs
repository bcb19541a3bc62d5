using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using Grellix.Engine.Desktop;
using Raylib_cs;

namespace Grellix.Playtest;

/// <summary>Uses mouse, keys and window as a player does, through the window system. Each call returns when all of it has arrived in the game.</summary>
sealed class Hand : IDisposable
{
    const double Patience = 10, SecondsToSendAgain = 0.5;
    const int MillisecondsBetweenLooks = 150;

    readonly GameWindow window;
    readonly Process tool;
    readonly string id;

    public Hand(GameWindow window)
    {
        this.window = window;
        tool = Process.Start(new ProcessStartInfo("xdotool", ["-"]) { RedirectStandardInput = true })!;
        using var search = Process.Start(new ProcessStartInfo("xdotool", ["search", "--sync", "--onlyvisible", "--pid", $"{Environment.ProcessId}"]) { RedirectStandardOutput = true })!;
        id = search.StandardOutput.ReadLine() ?? throw new PlaytestException("The window system doesn't know the game's window");
        Manage("xdotool", "windowfocus", id);
        Await(static () => Raylib.IsWindowFocused(), "the focus");
    }

    public void MoveTo(Vector2 point)
    {
        var pixel = Vector2.Round(ScreenLayers.ToPixels(point));
        MoveToPixel(InWindow(pixel));
    }

    public void Press()
    {
        Send("mousedown 1");
        Await(static () => Raylib.IsMouseButtonDown(MouseButton.Left), "a press");
    }

    public void Release()
    {
        Send("mouseup 1");
        Await(static () => !Raylib.IsMouseButtonDown(MouseButton.Left), "a release");
    }

    /// <summary>Presses and releases before the game looks again.</summary>
    public void Click()
    {
        Manage("xdotool", "click", "1");
        for (var look = 0; look < 2; look++)
        {
            Thread.Sleep(MillisecondsBetweenLooks);
            window.Poll();
        }
    }

    /// <summary>Turns the wheel by so many notches, upwards positive.</summary>
    public void Scroll(int notches)
    {
        Send($"click --repeat {Math.Abs(notches)} --delay 0 {(notches > 0 ? 4 : 5)}");
        AwaitAll();
    }

    public void KeyDown(KeyCode key)
    {
        Send($"keydown --delay 0 {NameOf(key)}");
        AwaitAll();
    }

    public void KeyUp(KeyCode key)
    {
        Send($"keyup --delay 0 {NameOf(key)}");
        AwaitAll();
    }

    public void Type(string text)
    {
        Send($"type --delay 0 {(text.Contains('"') ? $"'{text}'" : $"\"{text}\"")}");
        AwaitAll();
    }

    public void Resize(Vector2 size)
    {
        Manage("xdotool", "windowsize", id, $"{size.X}", $"{size.Y}");
        Await(() => Raylib.GetScreenWidth() == (int)size.X && Raylib.GetScreenHeight() == (int)size.Y, "the new size");
    }

    public void Minimise()
    {
        Manage("xdotool", "windowminimize", id);
        Await(static () => Raylib.IsWindowMinimized() && !Raylib.IsWindowFocused(), "being minimised");
    }

    public void Return()
    {
        Manage("xdotool", "windowactivate", id);
        Await(static () => !Raylib.IsWindowMinimized() && Raylib.IsWindowFocused(), "the return");
        AwaitAll(); // it may still fly to its place
    }

    public void Close()
    {
        Manage("wmctrl", "-i", "-c", id);
        Await(static () => Raylib.WindowShouldClose(), "the closing");
    }

    public void Dispose()
    {
        tool.StandardInput.Close();
        tool.WaitForExit();
        tool.Dispose();
    }

    /// <summary>While a window that has just opened or returned still flies to its place, the pointer misses it, and is sent again.</summary>
    void MoveToPixel(Vector2 pixel)
    {
        var command = string.Create(CultureInfo.InvariantCulture, $"mousemove --window {id} {pixel.X} {pixel.Y}");
        Send(command);
        var sent = Stopwatch.GetTimestamp();
        Await(() =>
        {
            if (Raylib.GetMousePosition() == pixel) return true;
            if (Stopwatch.GetElapsedTime(sent).TotalSeconds < SecondsToSendAgain) return false;
            Send(command);
            sent = Stopwatch.GetTimestamp();
            return false;
        }, "the pointer");
    }

    /// <summary>The window system keeps the order: when the pointer has moved, all that was sent before has arrived, too.</summary>
    void AwaitAll()
    {
        var place = InWindow(Raylib.GetMousePosition());
        MoveToPixel(place with { X = place.X > 1 ? place.X - 1 : 2 });
        MoveToPixel(place);
    }

    /// <summary>Beside the window the game doesn't see the pointer, nor in its outermost corners.</summary>
    static Vector2 InWindow(Vector2 pixel) => Vector2.Clamp(pixel, Vector2.One, new Vector2(Raylib.GetScreenWidth() - 2, Raylib.GetScreenHeight() - 2));

    void Await(Func<bool> hasArrived, string what)
    {
        var started = Stopwatch.GetTimestamp();
        while (!hasArrived())
        {
            if (Stopwatch.GetElapsedTime(started).TotalSeconds > Patience) throw new PlaytestException($"The game never saw {what}");
            window.Poll();
        }

        window.Poll(); // the wheel's movement stands until the next poll; a frame that follows mustn't read it again
    }

    void Send(string command) => tool.StandardInput.WriteLine(command);

    /// <summary>In a process of its own: the one that runs on keeps such commands back until the next.</summary>
    static void Manage(string program, params ReadOnlySpan<string> arguments)
    {
        using var process = Process.Start(program, arguments.ToArray());
        process.WaitForExit();
    }

    static string NameOf(KeyCode key) => key switch
    {
        >= KeyCode.A and <= KeyCode.Z => key.ToString().ToLowerInvariant(),
        >= KeyCode.Digit0 and <= KeyCode.Digit9 => $"{key - KeyCode.Digit0}",
        KeyCode.Enter => "Return",
        KeyCode.Space => "space",
        KeyCode.Backspace => "BackSpace",
        KeyCode.PageUp => "Prior",
        KeyCode.PageDown => "Next",
        KeyCode.Shift => "Shift_L",
        KeyCode.Control => "Control_L",
        KeyCode.Alt => "Alt_L",
        _ => $"{key}",
    };
}
