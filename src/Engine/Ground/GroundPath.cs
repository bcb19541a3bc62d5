using System.Numerics;

namespace Grellix.Engine;

public enum PathStatus
{
    None,
    Complete,

    /// <summary>The goal can't be reached. The path leads as near as one can get.</summary>
    Partial,
}

/// <summary>A way over the ground. Whoever asks often keeps one and has it filled again.</summary>
public sealed class GroundPath
{
    /// <summary>The bends, with both ends.</summary>
    public List<Vector3> Corners { get; } = [];

    public PathStatus Status { get; internal set; }

    public float Length
    {
        get
        {
            var length = 0f;
            for (var i = 1; i < Corners.Count; i++) length += Vector3.Distance(Corners[i - 1], Corners[i]);
            return length;
        }
    }

    /// <summary>Where one is after so much of it.</summary>
    public Vector3 At(float walked)
    {
        for (var i = 1; i < Corners.Count; i++)
        {
            var length = Vector3.Distance(Corners[i - 1], Corners[i]);
            if (walked < length) return Vector3.Lerp(Corners[i - 1], Corners[i], walked / length);
            walked -= length;
        }

        return Corners[^1];
    }

    public void Clear()
    {
        Corners.Clear();
        Status = PathStatus.None;
    }
}
