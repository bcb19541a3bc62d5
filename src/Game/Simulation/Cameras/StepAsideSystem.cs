using System.Numerics;

namespace Grellix.Game;

/// <summary>While something is shown, the player's creature neither stands before it nor half in the picture: it goes aside by itself, and comes back with the view.</summary>
public sealed class StepAsideSystem(World world) : GameSystem
{
    /// <summary>Half of what must be free, and how near before it the creature would cover it.</summary>
    const float Width = 13, Depth = 24;

    /// <summary>Half of what the view shows at a thing of usual size, how much more that is farther back, and how far the picture goes there. A window that is wider than this one shows more to the sides.</summary>
    const float HalfView = 15, Widening = 0.16f, Back = 50, UsualWindow = 9 / 16f;

    /// <summary>Half of the creature, fully grown.</summary>
    const float Body = 7.5f;

    /// <summary>A place on open ground may lie so far from the best one.</summary>
    const float Tolerance = 7;

    const float Arrival = 1.5f, LongestSeconds = 3;

    /// <summary>If where it stood is built over by now, or farther away, it stays where it is.</summary>
    const float FarthestHome = 80;

    /// <summary>So far it goes to be seen whole, and in such steps it looks for a place. Farther away it would seem to run off, and hunt there.</summary>
    const float FarthestStage = 20, StageStep = 4;

    /// <summary>What stands on this ground, to the sides of the creature and before it, would hide it from a view that is near.</summary>
    const float BesideStage = 7, BeforeStage = 14, Gap = 1;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().With<InputComponent>().Build();
    readonly GroundPath path = new();
    Vector3? goal, home;
    float seconds;
    bool poses;

    /// <summary>For something that is shown from now on. With prey in its arms it stays.</summary>
    /// <param name="thing">Its place.</param>
    /// <param name="scale">How much larger than usual it is.</param>
    /// <param name="stage">Where the creature may stay in the picture.</param>
    public void MakeRoom(Vector3 thing, float scale = 1, Vector3? stage = null)
    {
        (goal, poses) = (null, false);
        if (!players.TryFirst(out var player) || player.Has<HeroIsFishingMarker>()) return;
        var (own, width) = (player.Get<PositionComponent>().position, Width * MathF.Max(scale, 1));
        var (aside, behind) = (MathF.Abs(own.X - thing.X), own.Z - thing.Z);
        var picture = RenderWorld.Current.PictureSize;
        var edge = (HalfView * MathF.Max(scale, 1) + Widening * behind) * picture.X / picture.Y / UsualWindow;
        var isBefore = aside < width && behind <= 1 && behind >= -Depth;
        var isCut = MathF.Abs(aside - edge) < Body && behind > -Depth - Body && behind < Back;
        if (!isBefore && !isCut) return;

        (seconds, home) = (LongestSeconds, home ?? own);
        if (stage is not null)
        {
            (goal, poses) = (stage, true);
            return;
        }

        var (inside, outside) = (edge - Body - Arrival, edge + Body + Arrival);
        var nearby = isBefore ? width : inside;
        if (inside >= width && GoToNearest(own, own with { X = thing.X - nearby }, own with { X = thing.X + nearby })) return; // there is room for both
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

    /// <summary>It stands there to be seen, and looks at the viewer.</summary>
    public bool IsPosing => poses && goal is null && Showing.IsViewAway;

    /// <summary>It is shown itself, there.</summary>
    /// <param name="place">Where it goes.</param>
    /// <param name="isAlone">Else it looks at what is shown with it.</param>
    public void GoTo(Vector3 place, bool isAlone)
    {
        (goal, seconds, poses) = (place, LongestSeconds, isAlone);
        if (players.TryFirst(out var player)) home ??= player.Get<PositionComponent>().position;
    }

    /// <summary>It doesn't go back to where it was before.</summary>
    public void Stay() => home = null;

    /// <summary>The nearest place where nothing stands between it and the eye.</summary>
    public Vector3 FindStage(Vector3 own)
    {
        for (var away = 0f; away <= FarthestStage; away += StageStep)
            for (var turn = 0; turn < 16; turn++)
            {
                var (side, back) = MathF.SinCos(MathF.PI + ((turn & 1) == 0 ? turn : -turn - 1) * MathF.PI / 16); // the nearer to the eye, the better
                var place = own + new Vector3(side, 0, back) * away;
                if (IsFree(place) && world.Ground.Path(own, place, path) && path.Status == PathStatus.Complete) return place;
                if (away == 0) break;
            }

        return own;
    }

    bool IsFree(Vector3 place)
    {
        for (var before = 0f; before <= BeforeStage; before += BeforeStage / 4)
            for (var side = -BesideStage; side <= BesideStage; side += BesideStage / 2)
                if (!world.Ground.Nearest(place + new Vector3(side, 0, -before), Gap, out _)) return false;
        return true;
    }

    public override void Update(float dt)
    {
        if (!Showing.IsViewAway && goal is not null) (goal, seconds) = (null, LongestSeconds);
        if ((goal ?? (Showing.IsViewAway ? null : home)) is not { } place || !players.TryFirst(out var player)) return;
        ref var input = ref player.Get<InputComponent>().input;
        var own = player.Get<PositionComponent>().position;
        var way = (place - own) with { Y = 0 };
        var isOpen = world.Ground.Path(own, place, path);
        if (input != default) (goal, home) = (null, null); // he goes where he likes
        else if (way.Length() < Arrival || (seconds -= dt) < 0 || goal is null && !(isOpen && path is { Status: PathStatus.Complete, Length: <= FarthestHome }))
        {
            if (goal is null) home = null;
            (goal, seconds) = (null, LongestSeconds);
        }
        else input = Vector3.Normalize(isOpen && path.Length > Arrival ? (path.At(Arrival) - own) with { Y = 0 } : way); // round what stands between
    }

    public override void Dispose() => (goal, home, poses) = (null, null, false);
}
