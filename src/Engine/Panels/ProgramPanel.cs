using SkiaSharp;

namespace Grellix.Engine;

public enum PanelAnswer
{
    Yes,

    /// <summary>The refusing button, or Escape.</summary>
    No,

    /// <summary>The panel has closed by itself.</summary>
    TimeIsUp,
}

/// <summary>Paints what lives in a panel: its place, and the seconds since the panel opened.</summary>
public delegate void PanelPicture(Painter painter, SKRect place, float seconds);

/// <summary>A panel of the program itself, above pages and loading screen. It needs neither widgets nor content.</summary>
public sealed record ProgramPanel(string Title)
{
    public string Text { get; init; } = "";

    public string? Yes { get; init; }

    public string? No { get; init; }

    /// <summary>Who taps the button that stands out refuses.</summary>
    public bool IsNoAdvised { get; init; }

    /// <summary>After so many seconds the panel closes by itself, and a ring shows how long that takes. 0: it waits for an answer.</summary>
    public float Seconds { get; init; }

    /// <summary>It comes up under the pointer: a second press meant for what was there before doesn't answer it. What closes by itself does the same.</summary>
    public bool IgnoresSecondPress { get; init; }

    /// <summary>It opens before all others. One that is open waits behind it.</summary>
    public bool IsUrgent { get; init; }

    public PanelPicture? Picture { get; init; }

    public float PictureHeight { get; init; } = 620;
}
