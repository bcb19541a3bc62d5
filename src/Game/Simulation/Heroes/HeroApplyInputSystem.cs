using System.Numerics;

namespace Grellix.Game;

/// <summary>Turns the input into the velocity of the player's creature. At the water it leads along the bank: away from those who bite, to the nearest bridge, or to where the land goes on.</summary>
public sealed class HeroApplyInputSystem(World world, GentleSteeringSystem steering, ConstructionUiDynamicDataSystem signs) : GameSystem
{
    /// <summary>Before it the water counts as near.</summary>
    const float Ahead = 5;

    readonly Filter steered = world.Filter.With<InputComponent>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<InputComponent>().Build();
    readonly Filter crossings = world.Filter.With<CrossingComponent>().Build();
    readonly WayFromBiters wayFromBiters = new(world);
    readonly WayPast wayPast = new(world);
    readonly WayRound wayRound = new(world);
    readonly WayOver wayOver = new(world);

    public override void Update(float dt)
    {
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
        if (input == default) wayFromBiters.Forget();
        if (input == default || !player.TryGet<PositionComponent>(out var at)) return input;
        var place = at.position;
        var isAtGoal = steering.IsArriving || signs.IsChasing; // what he wants is before him, unless he has stood there for long
        if (wayPast.TryLead(place, input, step * input.Length(), isAtGoal, out var past)) return past;
        var isAtWater = world.Ground.Blocked(place, place + Vector3.Normalize(input) * Ahead);
        var (crossing, shortest, isOnCrossing) = (default(Vector3), float.MaxValue, false);
        foreach (var entity in crossings)
        {
            var one = entity.Get<CrossingComponent>();
            isOnCrossing |= one.IsOn(place);
            if (wayOver.TryLead(place, input, one, out var onward)) return onward;
            if (!isAtWater || !one.TryLead(place, input, out var way, out var bank) || Vector3.Distance(bank, place) is var distance && distance >= shortest || wayRound.IsShort(place, input, one)) continue;
            var isClosed = world.Ground.Blocked(place, place + Vector3.Normalize(way)); // by the post of a gate
            (crossing, shortest) = (isClosed ? Vector3.Normalize(bank - place) * input.Length() : way, distance);
        }

        var lead = isOnCrossing ? input : wayFromBiters.Lead(place, input, ref crossing);
        if (player.TryGet<NavMeshAgentComponent>(out var walker)) walker.agent.followsShores = !isOnCrossing && !isAtGoal && !wayFromBiters.IsNear;
        return crossing == default ? lead : crossing;
    }
}

/// <summary>Pushed at the rail of a bridge, the creature goes on to the bank to which it was running. Else the rail holds it, or a slanting one leads it back.</summary>
sealed class WayOver(World world)
{
    /// <summary>Who pushes more than that along the bridge (a cosine) says himself where he wants to go.</summary>
    const float AtRail = 0.4f;

    /// <summary>So far before the rail it turns.</summary>
    const float BeforeRail = 2;

    /// <summary>On the bridge that it is crossing. 0: on none.</summary>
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
        if (bridge != crossing.start) (bridge, onward) = (crossing.start, Vector3.Distance(place, crossing.start) < Vector3.Distance(place, crossing.end) ? across : -across);
        if (MathF.Abs(along) > AtRail) onward = across * MathF.Sign(along);
        else if (world.Ground.Blocked(place, place + Vector3.Normalize(input) * BeforeRail)) way = onward * input.Length();
        return way != default;
    }
}

/// <summary>Knows whether a house or a tree is before the creature, and no water: it slides round that by itself, and a bridge near it would only pull it back.</summary>
sealed class WayRound(World world)
{
    /// <summary>Behind the largest building there is open ground again, and the way there is at most so many times as long.</summary>
    const int First = 8, Farthest = 32, Step = 4;

    const float LongestDetour = 2;

    /// <summary>So far it is pushed on before it looks again.</summary>
    const float SameSpot = 2, SameWay = 0.98f;

    readonly GroundPath path = new();
    Vector3 place, ahead, bridge;
    bool isShort;

    /// <param name="from">Where it is.</param>
    /// <param name="input">Where it is steered.</param>
    /// <param name="crossing">Whoever has to go over it stands before its water.</param>
    public bool IsShort(Vector3 from, Vector3 input, in CrossingComponent crossing)
    {
        var way = Vector3.Normalize(input);
        if (Vector3.Distance(from, place) < SameSpot && Vector3.Dot(way, ahead) > SameWay && crossing.start == bridge) return isShort;
        (place, ahead, bridge, isShort) = (from, way, crossing.start, false);
        for (var far = First; far <= Farthest && !isShort; far += Step)
            isShort = world.Ground.Nearest(from + way * far, 0.5f, out var behind) && world.Ground.Path(from, behind, path) && path.Status == PathStatus.Complete && path.Length < far * LongestDetour && !LeadsOver(crossing);
        return isShort;
    }

    bool LeadsOver(in CrossingComponent crossing)
    {
        foreach (var corner in path.Corners)
            if (crossing.IsOver(corner)) return true;
        return false;
    }
}

/// <summary>
/// Pushed against the water or a wall beside those who bite, the creature goes along it away from them, as long as the push lasts. Else the edge
/// could hold it there, or lead it among them. Whoever steers at them gets there.
/// </summary>
sealed class WayFromBiters(World world)
{
    /// <summary>So near an edge holds or leads it.</summary>
    const float AtEdge = 3;

    /// <summary>So far before their red ring it turns.</summary>
    const float BeforeRing = 6;

    /// <summary>Whoever is farther in hunts or flees.</summary>
    const float Rim = 6;

    /// <summary>Whoever steers at them, and who still pushes the same way (cosines).</summary>
    const float Aimed = 0.7f, SameWay = 0.9f;

    readonly Filter biters = world.Filter.With<UnitComponent>().With<UnitAttackZoneVisibleMarker>().Without<UnitIsCatchedMarker>().Build();
    Vector3 push;

    /// <summary>The side on which it goes: 1 is left of the push, -1 right, 0 not chosen.</summary>
    float hand;

    /// <summary>They are near, and he doesn't steer at them.</summary>
    public bool IsNear { get; private set; }

    /// <summary>The push is over.</summary>
    public void Forget() => push = default;

    /// <param name="place">Where it is.</param>
    /// <param name="input">Where it is steered.</param>
    /// <param name="crossing">The way to a bridge near it, if there is one. It is dropped if it leads among them.</param>
    public Vector3 Lead(Vector3 place, Vector3 input, ref Vector3 crossing)
    {
        var ahead = Vector3.Normalize(input);
        var (danger, isAmongThem) = FindDanger(place, ahead);
        if (isAmongThem || Vector3.Dot(ahead, push) < SameWay) (push, hand) = (ahead, 0);
        IsNear = hand != 0 || danger != default;
        var beside = new Vector3(-ahead.Z, 0, ahead.X);
        var isAtEdge = IsNear && world.Ground.Blocked(place, place + ahead * AtEdge);
        var away = Vector3.Dot(danger, beside) > 0 ? -1 : 1;
        if (isAtEdge && hand == 0 && IsOpen(beside * away) && !(IsOpen(ahead - beside * away) && !IsOpen(ahead + beside * away))) hand = away; // else the water lies there, or he would be led back: past them he slides on by himself
        if (Vector3.Dot(crossing, beside) * hand < 0) crossing = default;
        return isAtEdge && hand != 0 ? beside * (hand * input.Length()) : input;

        bool IsOpen(Vector3 way) => !world.Ground.Blocked(place, place + Vector3.Normalize(way) * AtEdge);
    }

    /// <summary>The way to them, unless he steers there or is among them: whoever hunts or flees there finds his own way best.</summary>
    (Vector3 Way, bool IsAmongThem) FindDanger(Vector3 place, Vector3 ahead)
    {
        var danger = Vector3.Zero;
        foreach (var biter in biters)
        {
            var unit = biter.Get<UnitComponent>();
            var way = (unit.position - place) with { Y = 0 };
            if (way.Length() < unit.model.DetectionRadius - Rim) return (default, true);
            if (way.Length() < unit.model.DetectionRadius + BeforeRing) danger += Maths.Direction(way);
        }

        danger = Maths.Direction(danger);
        return (Vector3.Dot(danger, ahead) > Aimed ? default : danger, false);
    }
}
