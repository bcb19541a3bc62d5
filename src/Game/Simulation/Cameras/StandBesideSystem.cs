using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Whoever stops right before a building would hide what he has come for: the creature goes on by itself until it stands beside it, and both are seen.
/// A tall house is seen above it. Any push ends that, and at each stop it happens once at most. Nor does he leave those that he holds.
/// </summary>
public sealed class StandBesideSystem(World world) : GameSystem
{
    /// <summary>Who aims or changes keys stands for less.</summary>
    const float SecondsToStay = 0.4f;

    /// <summary>So fast: for the signs around it, it still stands.</summary>
    const float Pace = 13;

    /// <summary>Half of a building, of the creature's body and of that with its arms, how high it reaches, and how far its arms lie before it: right behind a low house it would seem to stand on it.</summary>
    const float Wall = 7, Body = 6.5f, Arms = 8, Head = 18, Feet = 7;

    /// <summary>More of the building must not be hidden.</summary>
    const float MostHidden = 0.25f;

    /// <summary>From farther away its card would close.</summary>
    const float Farthest = 23;

    const float Arrival = 0.5f, Tolerance = 2, LongestDetour = 1.5f;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().With<PositionComponent>().With<InputComponent>().Build();
    readonly Filter open = world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build();
    readonly Filter near = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly GroundPath path = new();
    Vector3? goal;
    Vector3 last;
    Entity looked;
    float stood;

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player)) return;
        ref var input = ref player.Get<InputComponent>().input;
        var (hero, own) = (player.Get<HeroComponent>(), player.Get<PositionComponent>().position);
        var isBrought = Vector3.Distance(last, own) > Arrival; // by a door or a boat
        last = own;
        if (input != default || isBrought) looked = default;
        if (input != default || isBrought || Showing.IsViewAway || open.IsEmpty)
        {
            (goal, stood) = (null, 0);
            return;
        }

        if ((stood += dt) >= SecondsToStay && open.TryFirst(out var building) && building != looked) (goal, looked) = (FindPlace(building, own, hero.scale) is { } beside && !IsLosingPrey(player, beside) ? beside : null, building);
        if (goal is not { } place) return;
        if (Vector3.Distance(own, place) < Arrival || !world.Ground.Path(own, place, path) || path.Length < Arrival) goal = null;
        else input = Maths.Direction((path.At(Arrival) - own) with { Y = 0 }) * (Pace * MathF.Min(hero.scale, 1) / hero.model.MovementSpeed.ToFloatUnsafe());
    }

    public override void Dispose() => (goal, looked, stood) = (null, default, 0);

    /// <summary>Somebody whom he holds would be out of his reach there.</summary>
    static bool IsLosingPrey(Entity player, Vector3 place)
    {
        if (!player.TryGet<HeroIsFishingMarker>(out var fishing)) return false;
        var reach = player.Get<HeroComponent>().model.CatchingRadius.ToFloatUnsafe();
        foreach (var rod in fishing.activeRods)
            if (Vector3.Distance(rod.Get<FishingRodComponent>().fishingTarget.Get<PositionComponent>().position, place) > reach) return true;
        return false;
    }

    /// <summary>As far from it as now, but to its left or right.</summary>
    Vector3? FindPlace(Entity building, Vector3 own, float size)
    {
        var scale = building.TryGet<ScaleComponent>(out var scaled) ? scaled.scale : 1;
        var (middle, half, way) = (building.Get<ConstructionComponent>().position, Wall * scale, own - building.Get<ConstructionComponent>().position);
        var top = building.TryGet<ConstructionVisualLevelComponent>(out var look) ? look.top : 0;
        if (HiddenShare(way, half, top, size) < MostHidden) return null;

        var aside = half + Arms * size;
        var before = MathF.Sqrt(MathF.Max(way.LengthSquared() - aside * aside, 0));
        var side = way.X < 0 ? -1 : 1;
        return Try(side) ?? Try(-side);

        Vector3? Try(int side) =>
            world.Ground.Nearest(middle + new Vector3(side * aside, 0, -before), Tolerance * size, out var place) && world.Ground.Path(own, place, path) && path.Status == PathStatus.Complete
            && path.Length < LongestDetour * Vector3.Distance(own, place) && Vector3.Distance(place, middle) < Farthest * MathF.Max(scale, 1) && !IsNearerToAnother(building, place) ? place : null;
    }

    bool IsNearerToAnother(Entity building, Vector3 place)
    {
        var distance = Vector3.DistanceSquared(building.Get<ConstructionComponent>().position, place);
        foreach (var other in near)
            if (other != building && Vector3.DistanceSquared(other.Get<ConstructionComponent>().position, place) < distance) return true;
        return false;
    }

    /// <summary>How much of a building is behind the creature, as the camera sees both.</summary>
    /// <param name="way">From the building to the creature.</param>
    /// <param name="half">Of its width.</param>
    /// <param name="top">How high the camera sees it.</param>
    /// <param name="size">Of the creature.</param>
    static float HiddenShare(Vector3 way, float half, float top, float size)
    {
        var (foot, roof) = (-half, MathF.Max(top / WorldViewUpdateSystem.HeightPerDistance, half));
        var high = MathF.Min(way.Z + Head * size / WorldViewUpdateSystem.HeightPerDistance, roof) - MathF.Max(way.Z - (top < Head ? Feet * size : 0), foot);
        var wide = MathF.Min(way.X + Body * size, half) - MathF.Max(way.X - Body * size, -half);
        return MathF.Max(high, 0) * MathF.Max(wide, 0) / ((roof - foot) * half * 2);
    }
}
