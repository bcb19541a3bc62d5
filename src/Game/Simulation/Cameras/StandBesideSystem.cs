using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>
/// Whoever stops right before a building would hide what he has come for: the creature goes on by itself until it stands beside it or below it in the picture, whichever is nearer, and both are seen.
/// A tall house is seen above it. From the side of a wide one, as the rocket, the view would end before its other end. Any push ends that. Nobody is led back against his last push, nor a second time before he has gone away or the building has grown, nor away from those that he holds.
/// </summary>
public sealed class StandBesideSystem(World world) : GameSystem
{
    /// <summary>Who aims or changes keys stands for less.</summary>
    const float SecondsToStay = 0.4f;

    /// <summary>So fast: for the signs around it, it still stands.</summary>
    const float Pace = 13;

    /// <summary>Half of a building's depth, of the creature's body and of that with its arms, how high it reaches, and how far its arms lie before it: right behind a low house it would seem to stand on it.</summary>
    const float Wall = 7, Body = 7, Arms = 8, Head = 18, Feet = 7;

    /// <summary>What is lower, as a yard or a crater, may be covered.</summary>
    const float Yard = 3.5f;

    /// <summary>More of the building must not be hidden.</summary>
    const float MostHidden = 0.25f;

    /// <summary>Of what he stands before, a step back shows more.</summary>
    const float MostHiddenFoot = 0.1f;

    /// <summary>So far to its side it sees.</summary>
    const float View = 26;

    /// <summary>From farther away its card would close.</summary>
    const float Farthest = 23, StepBack = -22;

    const float Arrival = 0.5f, Tolerance = 2, LongestDetour = 1.5f;

    /// <summary>Farther to the back than that (a cosine) is against his push.</summary>
    const float Aside = -0.3f;

    /// <summary>Farther in one frame is no step, but another place.</summary>
    const float LongestStep = 5;

    /// <summary>From here he comes to the building anew.</summary>
    const float Away = 50;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().With<PositionComponent>().With<InputComponent>().Build();
    readonly Filter open = world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build();
    readonly Filter near = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly GroundPath path = new();
    readonly List<Renderer> parts = [];
    Vector3? goal;
    Vector3 last, push, ledAt;
    (Entity Building, int Level) looked, led;
    float stood;

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player)) return;
        ref var input = ref player.Get<InputComponent>().input;
        var (hero, own) = (player.Get<HeroComponent>(), player.Get<PositionComponent>().position);
        var isBrought = Vector3.Distance(last, own) > LongestStep + hero.model.MovementSpeed.ToFloatUnsafe() * dt; // by a door or a boat
        last = own;
        if (isBrought || Showing.IsViewAway) push = default;
        else if (input != default) push = Vector3.Normalize(input);
        if (isBrought || Vector3.Distance(own, ledAt) > Away) led = default;
        if (input != default || isBrought || Showing.IsViewAway || open.IsEmpty)
        {
            (goal, looked, stood) = (null, default, 0); // after a short step he may hide it
            return;
        }

        if ((stood += dt) >= SecondsToStay && open.TryFirst(out var building) && (building, building.Get<ConstructionComponent>().model.Lvl) is var look && look != looked)
        {
            if (building == looked.Building) push = default; // it has grown since
            looked = look;
            goal = look != led && FindPlace(building, own, hero.scale) is { } beside && !IsLosingPrey(player, beside) ? beside : null;
            if (goal is not null) (led, ledAt) = (look, own);
        }

        if (goal is not { } place) return;
        if (Vector3.Distance(own, place) < Arrival || !world.Ground.Path(own, place, path) || path.Length < Arrival) goal = null;
        else input = Maths.Direction((path.At(Arrival) - own) with { Y = 0 }) * (Pace * MathF.Min(hero.scale, 1) / hero.model.MovementSpeed.ToFloatUnsafe());
    }

    public override void Dispose() => (goal, looked, led, push, stood) = (null, default, default, default, 0);

    /// <summary>Somebody whom he holds would be out of his reach there.</summary>
    static bool IsLosingPrey(Entity player, Vector3 place)
    {
        if (!player.TryGet<HeroIsFishingMarker>(out var fishing)) return false;
        var reach = player.Get<HeroComponent>().model.CatchingRadius.ToFloatUnsafe();
        foreach (var rod in fishing.activeRods)
            if (Vector3.Distance(rod.Get<FishingRodComponent>().fishingTarget.Get<PositionComponent>().position, place) > reach) return true;
        return false;
    }

    /// <summary>As far from it as now, but to its left or right, or so far before it that only its foot is hidden.</summary>
    Vector3? FindPlace(Entity building, Vector3 own, float size)
    {
        var scale = building.TryGet<ScaleComponent>(out var scaled) ? scaled.scale : 1;
        var (middle, half, way) = (building.Get<ConstructionComponent>().position, Wall * scale, own - building.Get<ConstructionComponent>().position);
        var (west, east, foot) = FindWalls(building, half, Yard * scale);
        var top = building.TryGet<ConstructionVisualLevelComponent>(out var look) ? look.top : 0;
        var roof = MathF.Max(top / WorldViewUpdateSystem.HeightPerDistance, half);
        var hidden = HiddenShare(way, new(west, foot), new(east, roof), size);
        if (hidden < (way.Z < foot ? MostHiddenFoot : MostHidden)) return null;

        var (nearest, shortest) = ((Vector3?)null, float.MaxValue);
        if (hidden >= MostHidden && east - west + Arms * size < View * size)
        {
            TryBeside(west - Arms * size);
            TryBeside(east + Arms * size);
        }

        var below = new Vector3(Math.Clamp(way.X, west / 2, east / 2), 0, float.Lerp(foot, roof, MostHidden / 2) - Head * size / WorldViewUpdateSystem.HeightPerDistance);
        Try(below with { Z = MathF.Min(below.Z, StepBack * scale) }); // so one sees all of it, down to its door
        if (nearest is null) Try(below);
        return nearest;

        void TryBeside(float aside) => Try(new(aside, 0, -MathF.Sqrt(MathF.Max(way.LengthSquared() - aside * aside, 0))));

        void Try(Vector3 goal)
        {
            if (!world.Ground.Nearest(middle + goal, Tolerance * size, out var place) || !world.Ground.Path(own, place, path) || path.Status != PathStatus.Complete || path.Length >= shortest
                || path.Length > LongestDetour * Vector3.Distance(own, place) || IsAgainstPush(own) || Vector3.Distance(place, middle) > Farthest * MathF.Max(scale, 1) || IsNearerToAnother(building, place)) return;
            (nearest, shortest) = (place, path.Length);
        }
    }

    /// <summary>How far it reaches to both sides of its place, and towards the camera.</summary>
    (float West, float East, float Foot) FindWalls(Entity building, float half, float yard)
    {
        var place = building.Get<ConstructionComponent>().position;
        var (west, east, foot) = (-half, half, -half);
        parts.Clear();
        building.Get<SceneObjectComponent>().sceneObject.GetAllBelow(parts);
        foreach (var part in parts)
            if (part is not Particles && part.Bounds is { IsEmpty: false } box && box.Max.Y - place.Y > yard)
                (west, east, foot) = (MathF.Min(west, box.Min.X - place.X), MathF.Max(east, box.Max.X - place.X), MathF.Min(foot, box.Min.Z - place.Z));
        return (west, east, foot);
    }

    /// <summary>The way there may begin so although the place itself lies aside.</summary>
    bool IsAgainstPush(Vector3 own)
    {
        foreach (var corner in path.Corners)
            if (Vector3.Dot(corner - own, push) < Aside * Vector3.Distance(corner, own)) return true;
        return false;
    }

    bool IsNearerToAnother(Entity building, Vector3 place)
    {
        var distance = Vector3.DistanceSquared(building.Get<ConstructionComponent>().position, place);
        foreach (var other in near)
            if (other != building && Vector3.DistanceSquared(other.Get<ConstructionComponent>().position, place) < distance) return true;
        return false;
    }

    /// <summary>How much of what is behind the creature it hides, as the camera sees both.</summary>
    /// <param name="way">From the building to the creature.</param>
    /// <param name="low">The building's lower left corner in the picture, from its place.</param>
    /// <param name="high">And its upper right one.</param>
    /// <param name="size">Of the creature.</param>
    static float HiddenShare(Vector3 way, Vector2 low, Vector2 high, float size)
    {
        var isTall = high.Y * WorldViewUpdateSystem.HeightPerDistance >= Head;
        var tall = MathF.Min(way.Z + Head * size / WorldViewUpdateSystem.HeightPerDistance, high.Y) - MathF.Max(way.Z - (isTall ? 0 : Feet * size), low.Y);
        var wide = MathF.Min(way.X + Body * size, high.X) - MathF.Max(way.X - Body * size, low.X);
        return MathF.Max(tall, 0) * MathF.Max(wide, 0) / ((high.Y - low.Y) * MathF.Min(high.X - low.X, Body * size * 2));
    }
}
