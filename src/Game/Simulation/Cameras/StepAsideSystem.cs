using System.Numerics;

namespace Grellix.Game;

/// <summary>While something is shown, the player's creature neither stands before it nor half in the picture: it goes aside by itself.</summary>
public sealed class StepAsideSystem(World world) : GameSystem
{
    /// <summary>Half of what must be free, and how near before it the creature would cover it.</summary>
    const float Width = 13, Depth = 24;

    /// <summary>Half of what the view shows at a thing of usual size, how much more that is farther back, and how far the picture goes there.</summary>
    const float HalfView = 15, Widening = 0.16f, Back = 50;

    /// <summary>Half of the creature, fully grown.</summary>
    const float Body = 7.5f;

    /// <summary>A place on open ground may lie so far from the best one.</summary>
    const float Tolerance = 7;

    const float Arrival = 1.5f, LongestSeconds = 3;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().With<InputComponent>().Build();
    readonly GroundPath path = new();
    Vector3? goal;
    float seconds;

    /// <summary>For something that is shown from now on.</summary>
    /// <param name="thing">Its place.</param>
    /// <param name="scale">How much larger than usual it is.</param>
    public void MakeRoom(Vector3 thing, float scale = 1)
    {
        goal = null;
        if (!players.TryFirst(out var player)) return;
        var (own, width) = (player.Get<PositionComponent>().position, Width * MathF.Max(scale, 1));
        var (aside, behind) = (MathF.Abs(own.X - thing.X), own.Z - thing.Z);
        var edge = HalfView * MathF.Max(scale, 1) + Widening * behind;
        var isBefore = aside < width && behind <= 1 && behind >= -Depth;
        var isCut = MathF.Abs(aside - edge) < Body && behind > -Depth - Body && behind < Back;
        if (!isBefore && !isCut) return;

        seconds = LongestSeconds;
        var outside = edge + Body + Arrival;
        if (!GoToNearest(own, own with { X = thing.X - outside }, own with { X = thing.X + outside }) && isBefore)
            GoToNearest(own, own with { X = thing.X - width }, own with { X = thing.X + width }, own with { Z = thing.Z - Depth });
    }

    bool GoToNearest(Vector3 own, params ReadOnlySpan<Vector3> places)
    {
        var shortest = float.MaxValue;
        foreach (var place in places)
        {
            if (!world.Ground.Nearest(place, Tolerance, out var open) || !world.Ground.Path(own, open, path) || path.Status != PathStatus.Complete) continue;
            var way = Vector3.Distance(own, open) + Vector3.Distance(open, place); // one that is far from the best counts less
            if (way >= shortest) continue;
            (goal, shortest) = (open, way);
        }

        return goal is not null;
    }

    /// <summary>It isn't there yet.</summary>
    public bool IsGoing => goal is not null;

    /// <summary>It is shown itself, there.</summary>
    public void GoTo(Vector3 place) => (goal, seconds) = (place, LongestSeconds);

    public override void Update(float dt)
    {
        if (goal is not { } place || !players.TryFirst(out var player)) return;
        ref var input = ref player.Get<InputComponent>().input;
        var own = player.Get<PositionComponent>().position;
        var way = (place - own) with { Y = 0 };
        if (!Showing.IsViewAway || input != default || way.Length() < Arrival || (seconds -= dt) < 0) goal = null;
        else input = Vector3.Normalize(world.Ground.Path(own, place, path) && path.Length > Arrival ? (path.At(Arrival) - own) with { Y = 0 } : way); // round what stands between
    }

    public override void Dispose() => goal = null;
}
