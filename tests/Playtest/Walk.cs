using System.Numerics;

namespace Grellix.Playtest;

/// <summary>Leads somebody along the walkable ground, as near to a place as the ground goes.</summary>
sealed class Walk(GameInWindow game, bool byKeys)
{
    const float StickReach = 130, Arrived = 3, CornerReached = 3;

    /// <summary>A key is pressed when the way goes so far into its direction, and released when it goes less than that.</summary>
    const float PressedFrom = 0.38f, ReleasedBelow = 0.25f;

    /// <summary>Who gets no farther so near to the place stands in front of it, as at a house.</summary>
    const float InFront = 17;

    /// <summary>Who is suddenly so much farther away has only now arrived from where he was, and begins anew.</summary>
    const float Jump = 20;

    const int StepsPerLook = 6, StepsUntilStuck = 60;

    static readonly Vector2 stick = new(540, 1450);

    readonly HashSet<KeyCode> held = [];
    readonly GroundPath path = new();
    bool isPressed;

    /// <summary>Whether the place was reached in time.</summary>
    public bool Lead(Transform walker, Func<Vector3> place, double seconds)
    {
        var (shortest, stepsSince) = (float.PositiveInfinity, 0);
        for (var i = 0; i < seconds * GameInWindow.StepsPerSecond && stepsSince < StepsUntilStuck; i++)
        {
            if (i % StepsPerLook == 0)
            {
                var way = NextWay(walker.Position, place(), out var left);
                Steer(way);
                if (way == default) return true;
                if (left < shortest - 0.5f || left > shortest + Jump) (shortest, stepsSince) = (left, 0);
            }

            game.Step();
            stepsSince++;
        }

        Steer(default);
        return Vector3.Distance(walker.Position, place()) < InFront;
    }

    /// <summary>The direction to go in, or none at the goal, and how far it is.</summary>
    Vector2 NextWay(Vector3 from, Vector3 to, out float left)
    {
        var hasPath = World.Default.Ground.Path(from, to, path);
        left = hasPath ? path.Length : Vector3.Distance(from, to);
        if (hasPath)
        {
            to = path.Corners[^1];
            foreach (var corner in path.Corners)
            {
                if (Flat(corner - from).Length() < CornerReached) continue;
                to = corner;
                break;
            }
        }

        var way = Flat(to - from);
        return way.Length() > Arrived ? Vector2.Normalize(way) : default;
    }

    static Vector2 Flat(Vector3 way) => new(way.X, way.Z);

    void Steer(Vector2 way)
    {
        if (byKeys)
        {
            Steer(KeyCode.Left, -way.X);
            Steer(KeyCode.Right, way.X);
            Steer(KeyCode.Down, -way.Y);
            Steer(KeyCode.Up, way.Y);
            return;
        }

        if (way != default && !isPressed)
        {
            game.Hand.MoveTo(stick);
            game.Hand.Press();
            game.Step();
            isPressed = true;
        }

        if (way != default) game.Hand.MoveTo(stick + new Vector2(way.X, -way.Y) * StickReach);
        else if (isPressed) game.Hand.Release();
    }

    void Steer(KeyCode key, float share)
    {
        if (share > PressedFrom && held.Add(key)) game.Hand.KeyDown(key);
        else if (share < ReleasedBelow && held.Remove(key)) game.Hand.KeyUp(key);
    }
}
