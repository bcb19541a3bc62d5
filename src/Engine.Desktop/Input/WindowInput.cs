/*
 * Turns the window's polled state into engine events, in the order focus, pause, mouse, keys. Poll
 * fetches fresh device state first, while Read only passes on what the last poll brought. Between
 * readings it keeps the mouse position, the button state and the held keys, so that moves, presses
 * and releases are found by comparison.
 */
using System.Numerics;
using Raylib_cs;
using static Raylib_cs.Raylib;

namespace Grellix.Engine.Desktop;

/// <summary>Hands what mouse, keys and window do to the engine.</summary>
public sealed class WindowInput
{
    readonly List<KeyboardKey> held = [];
    readonly ShortClicks shortClicks = new();
    Vector2 mouse;
    bool isMouseDown;

    public WindowInput()
    {
        SetExitKey(KeyboardKey.Null); // Escape is the game's back key
        Host.UseClipboard(new WindowClipboard());
    }

    /// <summary>Asks the devices, without drawing.</summary>
    public void Poll()
    {
        PollInputEvents();
        Read();
    }

    /// <summary>Hands on what the window's last poll has brought. The end of a drawn frame is one, too.</summary>
    public void Read()
    {
        WindowEvents.SetFocus(IsWindowFocused());
        WindowEvents.SetPaused(IsWindowMinimized());
        ReadMouse();
        ReadKeys();
    }

    void ReadMouse()
    {
        // Scales from window units to rendered pixels: 1600 rendered over 800 wide gives 2, so a
        // mouse at 100 counts as 200. A width of zero gives 1 rather than a division by zero.
        var density = GetScreenWidth() > 0 ? (float)GetRenderWidth() / GetScreenWidth() : 1;
        var position = ScreenLayers.ToCanvas(GetMousePosition() * density);
        if (position != mouse)
        {
            mouse = position;
            Input.MouseAt(position);
            if (isMouseDown) Input.PointerMoved(0, position);
        }

        var isDown = IsMouseButtonDown(MouseButton.Left);
        // Asked at each reading, whatever the button does, since a press seen here has to be taken
        // off the count of presses heard.
        var isMissed = shortClicks.HasMissed(isDown && !isMouseDown);
        if (isDown && !isMouseDown) Input.PointerDown(0, position);
        else if (!isDown && isMouseDown) Input.PointerUp(0, position);
        else if (isMissed && !isDown && IsWindowFocused() && IsCursorOnScreen())
        {
            // The whole click is replayed at the present position. The stored button state stays
            // up, so the next reading adds no second release.
            Input.PointerDown(0, position);
            Input.PointerUp(0, position);
        }

        isMouseDown = isDown;

        var wheel = GetMouseWheelMove();
        if (wheel != 0) Input.WheelTurned(wheel);
    }

    void ReadKeys()
    {
        // Backwards, so that removing a key doesn't shift those still to be visited.
        for (var i = held.Count - 1; i >= 0; i--)
        {
            var key = held[i];
            if (IsKeyPressedRepeat(key)) Input.KeyRepeated(CodeOf(key));
            if (IsKeyDown(key)) continue;
            Input.KeyUp(CodeOf(key));
            held.RemoveAt(i);
        }

        // Each call takes one key from raylib's queue, and Null means it is empty.
        for (var key = (KeyboardKey)GetKeyPressed(); key != KeyboardKey.Null; key = (KeyboardKey)GetKeyPressed())
        {
            Input.KeyDown(CodeOf(key));
            if (!held.Contains(key)) held.Add(key); // one that is up again already is released by the next reading
        }

        // Two chars are enough for any rune, as one above U+FFFF becomes a surrogate pair. Numbers
        // that are no valid rune are skipped.
        Span<char> letters = stackalloc char[2];
        for (var letter = GetCharPressed(); letter != 0; letter = GetCharPressed())
            if (System.Text.Rune.TryCreate(letter, out var rune))
                Input.Typed(letters[..rune.EncodeToUtf16(letters)]);
    }

    /// <summary>
    /// Ranges map by distance: C is 2 past A, so it becomes KeyCode.A + 2. This relies on KeyCode
    /// listing letters, digits and function keys in the same unbroken order.
    /// </summary>
    static KeyCode CodeOf(KeyboardKey key) => key switch
    {
        >= KeyboardKey.A and <= KeyboardKey.Z => KeyCode.A + (key - KeyboardKey.A),
        >= KeyboardKey.Zero and <= KeyboardKey.Nine => KeyCode.Digit0 + (key - KeyboardKey.Zero),
        >= KeyboardKey.F1 and <= KeyboardKey.F12 => KeyCode.F1 + (key - KeyboardKey.F1),
        KeyboardKey.Left => KeyCode.Left,
        KeyboardKey.Right => KeyCode.Right,
        KeyboardKey.Up => KeyCode.Up,
        KeyboardKey.Down => KeyCode.Down,
        KeyboardKey.Home => KeyCode.Home,
        KeyboardKey.End => KeyCode.End,
        KeyboardKey.PageUp => KeyCode.PageUp,
        KeyboardKey.PageDown => KeyCode.PageDown,
        KeyboardKey.Space => KeyCode.Space,
        KeyboardKey.Enter or KeyboardKey.KpEnter => KeyCode.Enter,
        KeyboardKey.Tab => KeyCode.Tab,
        KeyboardKey.Backspace => KeyCode.Backspace,
        KeyboardKey.Delete => KeyCode.Delete,
        KeyboardKey.Escape => KeyCode.Escape,
        KeyboardKey.LeftShift or KeyboardKey.RightShift => KeyCode.Shift,
        KeyboardKey.LeftControl or KeyboardKey.RightControl => KeyCode.Control,
        KeyboardKey.LeftAlt or KeyboardKey.RightAlt => KeyCode.Alt,
        KeyboardKey.LeftSuper or KeyboardKey.RightSuper => KeyCode.Command,
        _ => KeyCode.Other,
    };
}
