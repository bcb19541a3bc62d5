using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Where the sign of a building has found room at its own plot.</summary>
public struct SignAtPlot
{
    /// <summary>From the plot to the middle of its upper edge. None: it stands over the creature, and dots lead down.</summary>
    public Vector2? way;

    /// <summary>Where the creature was when that was chosen, and how large the sign.</summary>
    public (Vector3 Player, Vector2 Size)? chosen;

    /// <summary>What is left of the way from its former place.</summary>
    public Vector2 slide;
}

public sealed partial class WorldViewUpdateSystem
{
    /// <summary>Half of the head, and its chin, which is seen from above.</summary>
    const float HeadWidth = 6.5f, ChinHeight = 2, ChinFront = -5;

    /// <summary>So far below the creature's feet a plot lies on the canvas if its sign belongs there. One at its side is seen below a sign over both.</summary>
    const float BelowFeet = 60;

    /// <summary>So far a step may bring the head behind a sign's edge before that makes way.</summary>
    const float HeadTolerance = 45;

    /// <summary>Who goes farther in the world has not only taken a step. A sign that grows by more than the second on the canvas says something else.</summary>
    const float Step = 12, Growth = 60;

    /// <summary>
    /// The sign of a building that lies below the creature's head stands at its plot if there is room: between the face and the building, beside it or below it.
    /// That is chosen when it opens, and again only if the creature has gone on or its face would be covered.
    /// </summary>
    /// <param name="view">Of the open sign.</param>
    /// <param name="above">Where it would stand over the creature.</param>
    /// <param name="thing">The place of its building.</param>
    Vector2 KeepToPlot(ref WorldViewComponent view, Vector2 above, Vector3 thing, Entity player, Camera camera, float dt)
    {
        if (view.transform.Size.X < 1 || !player.IsAlive) return above;
        var foot = new Vector2(0, view.transform.pivot.Y > 1 ? Pills : -(FindPart(view.transform, "Tail")?.Bounds.Height ?? 0)); // what hangs from it belongs to it, and the tail may be elsewhere
        var (place, plot, size) = (player.Get<PositionComponent>().position, ToCanvas(camera, thing with { Y = 0 }), view.transform.Size + foot);
        var (stand, half, upper) = (ToCanvas(camera, place), size / 2, new Vector2(0, size.Y / 2));
        var free = (From: stand - ScreenLayers.Size / 2 + new Vector2(Side, Top), To: stand + ScreenLayers.Size / 2 - new Vector2(Side, AboveStick)); // the view comes to rest with the creature in its middle
        var head = FindHead(player, camera);
        var isSame = view.plot.chosen is { } last && Vector3.Distance(last.Player, place) < Step && Vector2.Abs(last.Size - size) is { X: < Growth, Y: < Growth };
        var isNew = !isSame || (view.plot.way is { } way && SignRoom.Covers(Keep(plot + way + upper), half - new Vector2(HeadTolerance), head));
        if (isNew) view.plot.way = plot.Y < stand.Y + BelowFeet ? null : room.FindNear(size, thing, above + foot / 2, free, head, (at, half) => IsOverAny(buttons, at, half)) - upper - plot;
        if (isNew) view.plot.chosen = (place, size);
        var at = view.plot.way is { } kept ? Keep(plot + kept + upper) - foot / 2 : above;
        var slide = view.plot.slide * MathF.Max(1 - AsideSpeed * dt, 0);
        view.plot.slide = view.transform.at == OutOfSight ? default : isNew ? view.transform.at - at : slide.Length() < 1 ? default : slide;
        return at + view.plot.slide;

        Vector2 Keep(Vector2 middle) => Vector2.Clamp(middle, free.From + half, Vector2.Max(free.To - half, free.From + half));
    }

    static (Vector2 From, Vector2 To) FindHead(Entity player, Camera camera)
    {
        var (place, scale) = (player.Get<PositionComponent>().position, player.TryGet<ScaleComponent>(out var own) ? own.scale : 1);
        var (top, chin) = (ToCanvas(camera, HeadOf(player)), ToCanvas(camera, place + new Vector3(0, ChinHeight, ChinFront) * scale));
        var width = ToCanvas(camera, place + new Vector3(HeadWidth * scale, 0, 0)).X - ToCanvas(camera, place).X;
        return (top - new Vector2(width, 0), chin + new Vector2(width, 0));
    }

    /// <summary>A sign that stands beside its thing, or below it, has its tail on that side.</summary>
    /// <returns>Whether it does.</returns>
    static bool PointAside(Element tail, Element sign, Vector2 at, (Vector2 From, Vector2 To) box)
    {
        var (root, thing, width) = (FindRoot(tail, sign, at), (box.From + box.To) / 2, (tail.Parent?.Bounds.Width ?? 0) / 2);
        var (top, bottom) = (at.Y - sign.Size.Y / 2, root.Y + TailOverlap);
        var (aside, above) = (MathF.Abs(thing.X - root.X) - width, top - thing.Y);
        if (MathF.Max(aside, above) <= MathF.Max(thing.Y - bottom, 0)) return false;
        var side = aside > above ? MathF.Sign(thing.X - root.X) : 0;
        var from = side == 0 ? new Vector2(Math.Clamp(thing.X, root.X - width + TailRoom, root.X + width - TailRoom), top + RimOverlap)
            : new Vector2(root.X + side * (width - RimOverlap), Math.Clamp(thing.Y, top + TailRoom, MathF.Max(bottom - TailRoom, top + TailRoom)));
        var (place, turn) = (from - root - new Vector2(0, TailOverlap), side == 0 ? 180 : -90 * side);
        var isSame = (tail.at, tail.turn, tail.scale) == (place, turn, Vector2.One);
        (tail.at, tail.turn, tail.scale, tail.pivot) = (place, turn, Vector2.One, new Vector2(0.5f, 0));
        foreach (var dot in tail.children) dot.Opacity = 0;
        if (!isSame) tail.ChangeLook();
        return true;
    }
}
