using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>An element of the interface that stays over a point of the world. Its pivot stays there; it is anchored in the middle of its canvas.</summary>
public struct WorldViewComponent
{
    public Element transform;
    public Func<Vector3> targetFunc;
    public Element canvas;

    /// <summary>Is read: it keeps away from the edges of the screen, from what stands there, and from the player's creature.</summary>
    public bool isSign;

    /// <summary>What stands below the counters makes way for it.</summary>
    public bool hasPriority;

    /// <summary>Doesn't stand before the creature's face, but over its head, or at the feet of what is nearer.</summary>
    public bool sparesFace;

    /// <summary>How far aside a sign has made way, and how far it should. None before it is placed for the first time.</summary>
    public (Vector2 Now, Vector2 Goal)? aside;
}

/// <summary>Keeps signs over their things.</summary>
public sealed class WorldViewUpdateSystem(World world) : GameSystem
{
    /// <summary>So much of the screen's edges belongs to buttons and counters.</summary>
    const float Side = 150, Counters = 146, Top = 226, Bottom = 30;

    /// <summary>The same while the view is away, between the dark edges.</summary>
    const float FilmSide = 24, FilmTop = 264, FilmBottom = 284;

    /// <summary>Of the player's creature.</summary>
    const float PlayerHeight = 17, FaceBottom = 0.5f, FaceWidth = 13, BelowGround = -1.5f;

    /// <summary>Of the canvas.</summary>
    const float RoomAtFeet = 100;

    /// <summary>In units of the world.</summary>
    const float Fading = 3, BeforeThing = 10, BeforePlayer = 7;

    /// <summary>So much of the canvas is one unit across and one upwards, where the creature stands.</summary>
    static readonly Vector2 perUnit = new(18, 11);

    /// <summary>What stands one unit farther away is seen as high as what is so many units taller.</summary>
    const float HeightPerDistance = 1.33f;

    /// <summary>Of what is left, a sign goes so much aside in a second.</summary>
    const float AsideSpeed = 7;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly Filter views = world.Filter.With<WorldViewComponent>().Build();
    readonly SignRoom room = new(world);

    public override void Update(float dt)
    {
        if (views.IsEmpty || Camera.Main is not { } camera) return;
        var head = players.TryFirst(out var player) ? camera.ToViewport(HeadOf(player)).Y : 0; // who stands behind a thing is seen below its sign
        var isLooking = false;
        foreach (var entity in views)
        {
            ref var view = ref entity.Get<WorldViewComponent>();
            var target = view.targetFunc();
            var isStanding = view.isSign && view.transform.pivot.Y > 0;
            if (view.isSign && !isStanding) target = SinkBelowPlayer(target);
            else if (view.sparesFace && !view.isSign) target = Vector3.Lerp(target, SpareFace(target, view.transform.Size.Y), ShareBeforeFace(target, view.transform.Size));
            var seen = camera.ToViewport(target);
            if (isStanding) seen.Y = seen.Z > 0 ? MathF.Max(seen.Y, head) : head;
            var size = new Vector2(view.canvas.Bounds.Width, view.canvas.Bounds.Height);
            var at = new Vector2(size.X * (seen.X - 0.5f), size.Y * (0.5f - seen.Y)) + view.transform.Size * (new Vector2(0.5f) - view.transform.pivot);
            if (view.isSign && Showing.IsViewAway && IsInView(seen)) at = Keep(at, view.transform.Size, size, FilmSide, FilmTop, FilmBottom);
            else if (view.isSign && !Showing.IsViewAway) at = Keep(at, view.transform.Size, size, Side, view.hasPriority ? Counters : Top, Bottom); // else it would lie over what is shown
            if (isStanding && !Showing.IsViewAway)
            {
                if (!isLooking) room.Look(camera, size);
                isLooking = true;
                at = MakeWay(ref view, at, target, Vector2.Max((size - view.transform.Size) / 2 - new Vector2(Side, view.hasPriority ? Counters : Top), default), dt);
            }

            if (at == view.transform.at) continue;
            view.transform.at = at;
            view.transform.ChangeLook();
        }
    }

    /// <summary>What a sign would cover moves it aside.</summary>
    Vector2 MakeWay(ref WorldViewComponent view, Vector2 at, Vector3 thing, Vector2 most, float dt)
    {
        if (view.transform.Size.X < 1) return at; // nobody has laid it out yet
        var (now, goal) = view.aside ?? default;
        goal = room.FindWayAside(at, view.transform.Size, thing, most, goal);
        now = view.aside is null || Vector2.Distance(now, goal) < 1 ? goal : Vector2.Lerp(now, goal, MathF.Min(AsideSpeed * dt, 1));
        view.aside = (now, goal);
        return new Vector2(Math.Clamp(at.X + now.X, -most.X, most.X), MathF.Max(at.Y + now.Y, MathF.Min(at.Y, -most.Y)));
    }

    static bool IsInView(Vector3 seen) => seen is { Z: > 0, X: > 0 and < 1, Y: > 0 and < 1 };

    /// <summary>Within the canvas, so far from its edges.</summary>
    static Vector2 Keep(Vector2 at, Vector2 own, Vector2 canvas, float side, float above, float below)
    {
        var room = MathF.Max((canvas.X - own.X) / 2 - side, 0);
        var (top, bottom) = (above + (own.Y - canvas.Y) / 2, (canvas.Y - own.Y) / 2 - below);
        return new Vector2(Math.Clamp(at.X, -room, room), Math.Clamp(at.Y, top, MathF.Max(top, bottom)));
    }

    /// <summary>1 if a view that stands there covers the face. Around it this fades, so that nothing jumps.</summary>
    float ShareBeforeFace(Vector3 thing, Vector2 size)
    {
        if (!players.TryFirst(out var player)) return 0;
        var scale = player.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        var way = thing - player.Get<PositionComponent>().position;
        size /= perUnit;
        var aside = (FaceWidth * scale + size.X) / 2 - MathF.Abs(way.X);
        var above = way.Y + way.Z * HeightPerDistance + size.Y - FaceBottom * scale;
        return Math.Clamp(MathF.Min(aside, above) / Fading + 1, 0, 1);
    }

    /// <summary>Over the head, or at the feet of what stands before it, if there is room for it.</summary>
    Vector3 SpareFace(Vector3 thing, float height) =>
        height < RoomAtFeet && players.TryFirst(out var player) && thing.Z < player.Get<PositionComponent>().position.Z ? thing with { Y = BelowGround } : LiftOverPlayer(thing);

    /// <summary>A sign that hangs begins at the feet of the thing, or of who stands before it.</summary>
    Vector3 SinkBelowPlayer(Vector3 sign)
    {
        var front = sign.Z - BeforeThing;
        if (players.TryFirst(out var player)) front = MathF.Min(front, player.Get<PositionComponent>().position.Z - BeforePlayer);
        return sign with { Y = 0, Z = front };
    }

    static Vector3 HeadOf(Entity player) =>
        player.Get<PositionComponent>().position + Vector3.UnitY * (PlayerHeight * (player.TryGet<ScaleComponent>(out var own) ? own.scale : 1));

    /// <summary>Who stands behind a thing is seen below it.</summary>
    Vector3 LiftOverPlayer(Vector3 sign)
    {
        if (!players.TryFirst(out var player)) return sign;
        var head = HeadOf(player);
        return sign with { Y = MathF.Max(sign.Y, head.Y + (head.Z - sign.Z) * HeightPerDistance) };
    }
}
