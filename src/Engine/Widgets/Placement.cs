namespace Grellix.Engine;

/// <summary>Where something stands in the room that it is given.</summary>
public enum Anchor
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
}

/// <summary>Where children stand along a row or column, or across it.</summary>
public enum Alignment
{
    Start,
    Center,
    End,

    /// <summary>Along: the first and the last at the ends. Across: as large as the room.</summary>
    Stretch,
}

/// <summary>Four distances: one number for all, two for across and along, or left, top, right, bottom.</summary>
public readonly record struct Sides(float Left, float Top, float Right, float Bottom)
{
    public float Width => Left + Right;

    public float Height => Top + Bottom;
}
