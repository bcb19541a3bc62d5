namespace Grellix.Engine;

/// <summary>How a panel or button is drawn: rounded, with a thick edge that is thicker below, on a soft shadow.</summary>
public sealed record PanelLook
{
    public Color Fill { get; init; } = InterfaceColors.Panel;

    public Color Edge { get; init; } = InterfaceColors.Ink;

    public float EdgeWidth { get; init; } = 5;

    /// <summary>How much thicker the lower edge is. A pressed button sinks by so much.</summary>
    public float Lip { get; init; } = 6;

    /// <summary>Radius of the corners. More than half the height makes a pill.</summary>
    public float Corner { get; init; } = 32;

    /// <summary>How much lighter the rim at the upper edge is.</summary>
    public float Rim { get; init; } = 0.1f;

    public Color Shadow { get; init; } = InterfaceColors.Shadow;

    public float ShadowDrop { get; init; } = 9;

    public float ShadowBlur { get; init; } = 5;

    public static readonly PanelLook Card = new() { Corner = 44, EdgeWidth = 6, ShadowDrop = 14, ShadowBlur = 12 };

    public static readonly PanelLook Pill = new() { Corner = 1000 };

    /// <summary>A groove in a panel: for bars and text fields.</summary>
    public static readonly PanelLook Groove = new()
    {
        Fill = InterfaceColors.Ink,
        EdgeWidth = 0,
        Lip = 0,
        Corner = 1000,
        Rim = 0,
        Shadow = Color.Clear,
    };

    public static PanelLook Button(Color color) => new() { Fill = color, Edge = color.Shaded(-0.28f), Lip = 8, Corner = 40, Rim = 0.22f };
}
