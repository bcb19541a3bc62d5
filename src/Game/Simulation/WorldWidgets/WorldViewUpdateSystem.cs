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
}

/// <summary>Keeps signs over their things.</summary>
public sealed class WorldViewUpdateSystem(World world) : GameSystem
{
    /// <summary>So much of the screen's edges belongs to buttons and counters.</summary>
    const float Side = 150, Counters = 146, Top = 206, Bottom = 30;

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

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly Filter views = world.Filter.With<WorldViewComponent>().Build();

    public override void Update(float dt)
    {
        if (views.IsEmpty || Camera.Main is not { } camera) return;
        var head = players.TryFirst(out var player) ? camera.ToViewport(HeadOf(player)).Y : 0; // who stands behind a thing is seen below its sign
        foreach (var entity in views)
        {
            ref var view = ref entity.Get<WorldViewComponent>();
            var target = view.targetFunc();
            var isStanding = view.isSign && view.transform.pivot.Y > 0;
            if (view.isSign && !isStanding) target = SinkBelowPlayer(target);
            else if (view.sparesFace && !view.isSign) target = Vector3.Lerp(target, SpareFace(target, view.transform.Size.Y), ShareBeforeFace(target, view.transform.Size));
            var seen = camera.ToViewport(target);
            if (isStanding) seen.Y = seen.Z > 0 ? MathF.Max(seen.Y, head) : head;
            var size = view.canvas.Bounds.Size;
            var at = new Vector2(size.Width * (seen.X - 0.5f), size.Height * (0.5f - seen.Y)) + view.transform.Size * (new Vector2(0.5f) - view.transform.pivot);
            if (view.isSign && !Showing.IsViewAway) // else it would lie over what is shown
            {
                var room = MathF.Max((size.Width - view.transform.Size.X) / 2 - Side, 0);
                at.X = Math.Clamp(at.X, -room, room);
                var (top, bottom) = ((view.hasPriority ? Counters : Top) + (view.transform.Size.Y - size.Height) / 2, (size.Height - view.transform.Size.Y) / 2 - Bottom);
                at.Y = Math.Clamp(at.Y, top, MathF.Max(top, bottom));
            }

            if (at == view.transform.at) continue;
            view.transform.at = at;
            view.transform.ChangeLook();
        }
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
