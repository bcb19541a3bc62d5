using System.Runtime.CompilerServices;

namespace Grellix.Engine;

public enum TextAlign
{
    Left,
    Center,
    Right,
}

/// <summary>How a text is drawn. Keep the looks that you use: texts are cached by them.</summary>
public sealed record TextLook
{
    public float Size { get; init; } = 40;

    public Color Color { get; init; } = Color.White;

    /// <summary>Transparent for none.</summary>
    public Color Outline { get; init; } = InterfaceColors.Ink;

    /// <summary>Width of the outline and how far it drops below the letters, as parts of the size.</summary>
    public float OutlineWidth { get; init; } = 0.08f;

    public float Drop { get; init; } = 0.045f;

    public TextAlign Align { get; init; } = TextAlign.Center;

    /// <summary>From line to line, as a part of the size.</summary>
    public float LineHeight { get; init; } = 1.2f;

    /// <summary>Breaks lines where the room ends. Otherwise only at line feeds.</summary>
    public bool Wraps { get; init; }

    /// <summary>A text that is too large shrinks down to this part of its size before it is cut.</summary>
    public float LeastScale { get; init; } = 0.6f;

    /// <summary>Whether &lt;color=#ff6b6b&gt;…&lt;/color&gt; and &lt;sprite name="Coin"&gt; are colours and pictures.</summary>
    public bool HasMarkup { get; init; }

    public bool Equals(TextLook? other) => ReferenceEquals(this, other);

    public override int GetHashCode() => RuntimeHelpers.GetHashCode(this);
}
