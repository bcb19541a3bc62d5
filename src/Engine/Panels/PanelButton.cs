using SkiaSharp;

namespace Grellix.Engine;

/// <summary>A button of the program's own panels. It sinks while it is pressed and acts if the pointer is still on it at the release.</summary>
sealed class PanelButton(string caption, PanelLook look, Action act)
{
    static readonly TextLook text = new() { Size = 42 };

    public string Caption { get; set; } = caption;

    public PanelLook Look { get; set; } = look;

    public TextLook TextLook { get; init; } = text;

    public SKRect Box { get; set; }

    public bool IsDown { get; private set; }

    public void Paint(Painter painter)
    {
        var inside = painter.Panel(Box, Look, IsDown ? 1 : 0);
        inside.Inflate(-14, 0);
        painter.Text(Caption, inside, TextLook);
    }

    /// <summary>Whether it looks different now.</summary>
    public bool OnPointer(in Pointer pointer)
    {
        var isOn = Box.Contains(pointer.Position.X, pointer.Position.Y);
        var wasDown = IsDown;
        if (pointer.Phase == PointerPhase.Pressed) IsHeld = isOn;
        IsDown = IsHeld && isOn && pointer.IsDown;
        if (pointer.IsDown) return wasDown != IsDown;

        var acts = IsHeld && isOn && pointer.Phase == PointerPhase.Released;
        IsHeld = false;
        if (acts) act();
        return true;
    }

    bool IsHeld { get; set; }
}
