using System.Numerics;

namespace Grellix.Playtest;

/// <summary>Leads somebody along the walkable ground, as near to a place as the ground goes.</summary>
sealed class Walk(PlayedGame game, bool byKeys)
{
    const float StickReach = 130, Arrived = 1.5f, CornerReached = 2;

    /// <summary>A key is held when the way goes at least so far into its direction.</summary>
    const float KeyShare = 0.38f;

    /// <summary>Who gets no farther so near to the place stands in front of it, as at a house.</summary>
    const float InFront = 15;

    const int StepsPerLook = 6, StepsUntilStuck = 30;

    static readonly Vector2 stick = new(540, 1450);

    readonly HashSet<KeyCode> held = [];
    readonly GroundPath path = new();
    bool isPressed;

    /// <summary>Whether the place was reached in time.</summary>
    public bool Lead(Transform walker, Func<Vector3> place, double seconds)
    {
        var (last, stillSteps) = (walker.Position, 0);
        for (var i = 0; i < seconds * PlayedGame.StepsPerSecond && stillSteps < StepsUntilStuck; i++)
        {
            if (i % StepsPerLook == 0)
            {
                var way = NextWay(walker.Position, place());
                Steer(way);
                if (way == default) return true;
            }

            game.Step();
            stillSteps = Vector3.Distance(last, walker.Position) < 0.01f ? stillSteps + 1 : 0;
            last = walker.Position;
        }

        Steer(default);
        return Vector3.Distance(last, place()) < InFront;
    }

    /// <summary>The direction to go in, or none at the goal.</summary>
    Vector2 NextWay(Vector3 from, Vector3 to)
    {
        if (World.Default.Ground.Path(from, to, path))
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
            SetHeld(KeyCode.Left, way.X < -KeyShare);
            SetHeld(KeyCode.Right, way.X > KeyShare);
            SetHeld(KeyCode.Down, way.Y < -KeyShare);
            SetHeld(KeyCode.Up, way.Y > KeyShare);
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

    void SetHeld(KeyCode key, bool isHeld)
    {
        if (isHeld && held.Add(key)) game.Hand.KeyDown(key);
        else if (!isHeld && held.Remove(key)) game.Hand.KeyUp(key);
    }
}
