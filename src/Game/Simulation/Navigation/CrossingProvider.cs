using System.Numerics;

namespace Grellix.Game;

/// <summary>A bridge or a pier, from one bank to the other. Without it, who pushes against the water beside a bridge slides along the bank away from it.</summary>
public struct CrossingComponent
{
    public Vector3 start, end;

    /// <summary>From its middle line one can walk on without help.</summary>
    const float HalfWidth = 3.5f;

    /// <summary>So far along the bank, and before or behind it, one means this crossing.</summary>
    const float Reach = 45, Depth = 18;

    /// <summary>How much one must push towards the other bank: the cosine of 50 degrees.</summary>
    const float LeastLikeness = 0.64f;

    /// <summary>Farther from its middle line nobody is led back by more than that (a cosine): whoever pushes along the shore away from it doesn't mean it.</summary>
    const float Beside = 8, MostBack = -0.4f;

    /// <summary>On it, or right before it: perhaps before its closed gate.</summary>
    public readonly bool IsOn(Vector3 position) => IsBetween(position, Depth);

    /// <summary>Between its banks, or at one of their corners.</summary>
    public readonly bool IsOver(Vector3 position) => IsBetween(position, HalfWidth);

    /// <summary>With water on both sides.</summary>
    public readonly bool IsBetweenBanks(Vector3 position) => IsBetween(position, 0);

    /// <summary>The way along the bank to the crossing, for who pushes against the water near it, and the bank where it begins. On its middle line that is the push itself, so that no other crossing draws him back.</summary>
    public readonly bool TryLead(Vector3 position, Vector3 push, out Vector3 way, out Vector3 bank) =>
        TryLead(position, push, bank = start, end, out way) || TryLead(position, push, bank = end, start, out way);

    /// <param name="position">Any place.</param>
    /// <param name="before">So far before a bank still counts.</param>
    readonly bool IsBetween(Vector3 position, float before)
    {
        var across = end - start;
        var length = across.Length();
        across /= length;
        var along = Vector3.Dot(position - start, across);
        return along > -before && along < length + before && Vector3.Distance(position with { Y = 0 }, (start + across * along) with { Y = 0 }) < 2 * HalfWidth;
    }

    static bool TryLead(Vector3 position, Vector3 push, Vector3 from, Vector3 to, out Vector3 way)
    {
        var across = Vector3.Normalize(to - from);
        var ahead = Vector3.Dot(from - position, across);
        way = from - position - across * ahead;
        var aside = way.Length();
        if (Vector3.Dot(push, across) < LeastLikeness * push.Length() || MathF.Abs(ahead) > Depth || aside > Reach || aside > Beside && Vector3.Dot(push, way) < MostBack * push.Length() * aside) return false;
        way = aside < HalfWidth ? push : way * (push.Length() / aside);
        return true;
    }
}

public sealed class CrossingProvider : EntityProvider<CrossingComponent>;
