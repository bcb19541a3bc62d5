using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Turns the input into the velocity of the player's creature. Before something that is closed the first of these holds: what it is led past
/// (<see cref="WayPast"/>), the bridge that it is on (<see cref="WayOver"/>), a bridge near it, a shore that lies across its way and stops it. Else it slides.
/// </summary>
public sealed class HeroApplyInputSystem(World world, GentleSteeringSystem steering, ConstructionUiDynamicDataSystem signs) : GameSystem
{
    /// <summary>Before it the water counts as near.</summary>
    const float Ahead = 6, LargestTree = 4;

    /// <summary>So far before the water it turns to a bridge near it: whoever stops on the beach has it before him.</summary>
    const float BeforeBridge = 12;

    /// <summary>So wide are the crowns of willows: from one side one doesn't see over them.</summary>
    const float WidestCrown = 9.5f;

    /// <summary>A shore that lies across the way by more than that (the cosine of 85 degrees) stops it. Along any other it slides.</summary>
    const float Slant = 0.09f;

    const float AtEdge = 0.1f, Beside = 3;

    /// <summary>So much away from the water one walks along a shore that isn't quite straight.</summary>
    const float Inland = 0.3f;

    /// <summary>With the same push (a cosine) it isn't drawn again to a bridge before which a rock stood: else it would run to and fro there.</summary>
    const float SamePush = 0.9f;

    readonly Filter steered = world.Filter.With<InputComponent>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<InputComponent>().Build();
    readonly Filter houses = world.Filter.With<ConstructionComponent>().Build();
    readonly Filter crossings = world.Filter.With<CrossingComponent>().Build();
    readonly WayPast wayPast = new(world);
    readonly WayOver wayOver = new(world);

    (Vector3 Bridge, Vector3 Push) rock;

    /// <summary>It has run straight against the sea, or the rock around a cave, and stands there.</summary>
    public bool IsAtShore { get; private set; }

    public override void Update(float dt)
    {
        IsAtShore = false;
        if (!steered.TryFirst(out var first)) return;
        var input = first.Get<InputComponent>().input; // all have the same
        foreach (var player in players)
            if (player.Get<InputComponent>().active)
            {
                var speed = player.Get<HeroComponent>().model.MovementSpeed.ToFloatUnsafe();
                player.Set(new VelocityComponent { velocity = Lead(player, input, speed * dt) * speed });
            }
    }

    Vector3 Lead(Entity player, Vector3 input, float step)
    {
        if (input == default) rock = default;
        if (input == default || !player.TryGet<PositionComponent>(out var at)) return input;
        var place = at.position;
        if (wayPast.TryLead(place, input, step * input.Length(), steering.IsArriving || signs.IsChasing, out var past)) return past;
        var isBeforeEdge = world.Ground.IsThere && world.Ground.Blocked(place, place + Vector3.Normalize(input) * BeforeBridge);
        var isAtEdge = isBeforeEdge && world.Ground.Blocked(place, place + Vector3.Normalize(input) * Ahead);
        var (bridge, shortest, isOnBridge) = (default(Vector3), float.MaxValue, false);
        foreach (var entity in crossings)
        {
            var one = entity.Get<CrossingComponent>();
            isOnBridge |= one.IsOn(place);
            if (wayOver.TryLead(place, input, one, out var onward)) return onward;
            if (!isBeforeEdge || IsBehindRock(one, input) || !one.TryLead(place, input, out var way, out var bank) || Vector3.Distance(bank, place) is var distance && distance >= shortest || wayPast.IsOpenBehind(place, input, one)) continue;
            if (way != input && IsClosed(way)) // by the post of a gate
            {
                way = Vector3.Normalize(bank - place);
                if (IsClosed(way)) way -= Vector3.Normalize(input) * Inland;
                if (IsClosed(way))
                {
                    rock = (one.start, Vector3.Normalize(input));
                    continue;
                }

                way = Vector3.Normalize(way) * input.Length();
            }

            (bridge, shortest) = (way, distance);
        }

        if (bridge != default) return bridge;
        IsAtShore = isAtEdge && !isOnBridge && IsHeadOn(place, Vector3.Normalize(input)) && IsWater(place + Vector3.Normalize(input) * Ahead) && !wayPast.IsOpenBehind(place, input);
        return IsAtShore ? default : input;

        bool IsClosed(Vector3 way) => world.Ground.Blocked(place, place + Vector3.Normalize(way));
    }

    bool IsBehindRock(in CrossingComponent bridge, Vector3 input) => bridge.start == rock.Bridge && Vector3.Dot(Vector3.Normalize(input), rock.Push) > SamePush;

    /// <summary>Behind a tree or a house there may be no way on either, but one slides along them.</summary>
    bool IsWater(Vector3 point)
    {
        if (world.Ground.Nearest(point, LargestTree, out _) || world.Ground.IsBelowRound(point, WidestCrown)) return false;
        foreach (var house in houses)
            if (house.Get<ConstructionComponent>() is var building && Vector3.Distance(building.position, point) < building.model.Radius) return false;
        return true;
    }

    /// <summary>Neither of the ways beside the one ahead is open.</summary>
    bool IsHeadOn(Vector3 place, Vector3 ahead)
    {
        var aside = new Vector3(-ahead.Z, 0, ahead.X) * MathF.Sqrt(1 - Slant * Slant);
        return IsClosed(ahead * AtEdge) && IsClosed((ahead * Slant + aside) * Beside) && IsClosed((ahead * Slant - aside) * Beside);

        bool IsClosed(Vector3 way) => world.Ground.Blocked(place, place + way);
    }
}

/// <summary>Pushed at the rail of a bridge, the creature goes on to the bank to which it was running. Else the rail holds it, or a slanting one leads it back.</summary>
sealed class WayOver(World world)
{
    /// <summary>Who pushes more than that along the bridge (a cosine) says himself where he wants to go.</summary>
    const float AtRail = 0.4f;

    /// <summary>So far before the rail it turns.</summary>
    const float BeforeRail = 2;

    /// <summary>Where it was running on the bridge. 0: it hasn't yet.</summary>
    Vector3 onward;

    Vector3 bridge;

    public bool TryLead(Vector3 place, Vector3 input, in CrossingComponent crossing, out Vector3 way)
    {
        way = default;
        if (!crossing.IsBetweenBanks(place))
        {
            if (bridge == crossing.start) onward = bridge = default;
            return false;
        }

        var across = Maths.Direction(crossing.end - crossing.start);
        var along = Vector3.Dot(Vector3.Normalize(input), across);
        if (bridge != crossing.start) (bridge, onward) = (crossing.start, default);
        if (MathF.Abs(along) > AtRail) onward = across * MathF.Sign(along);
        else if (world.Ground.Blocked(place, place + Vector3.Normalize(input) * BeforeRail)) way = onward * input.Length();
        return way != default;
    }
}
