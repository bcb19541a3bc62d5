/*
 * Holds the running tweens of a thread in one list and moves them once in the frame's motion step.
 * A tween remembers its index in Place, so Remove needs no search: it leaves a null there, and the
 * next Move squeezes the nulls out before it walks the list. Indices therefore hold still while
 * callbacks add or end tweens. TweenOwner answers whether an owner is alive and whether it belongs
 * to another one.
 */
namespace Grellix.Engine;

/// <summary>All tweens that run on one thread.</summary>
sealed class TweenLoop
{
    [ThreadStatic] static TweenLoop? current;

    readonly List<TweenState?> running = [];
    bool hasGaps;

    TweenLoop() => Frame.On(FrameStep.Motion, Lifetime.Eternal, Move);

    public static TweenLoop Current => current ??= new TweenLoop();

    public int Count => running.Count(static tween => tween is not null);

    public void Add(TweenState tween)
    {
        if (tween.Place >= 0) return;
        tween.Place = running.Count;
        running.Add(tween);
    }

    public void Remove(TweenState tween)
    {
        if (tween.Place < 0) return;
        running[tween.Place] = null;
        tween.Place = -1;
        hasGaps = true;
    }

    public void EndAll(object owner, bool andBelow, bool isCompleted)
    {
        // Fixed before the walk: tweens that a callback starts meanwhile land behind it and are
        // spared.
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            if (running[i] is not { } tween || !tween.BelongsTo(owner, andBelow)) continue;
            if (isCompleted) tween.Complete();
            else tween.End(false);
        }
    }

    public bool IsAnyRunning(object owner, bool andBelow)
    {
        foreach (var tween in running)
            if (tween is not null && tween.BelongsTo(owner, andBelow)) return true;
        return false;
    }

    void Move()
    {
        if (hasGaps) CloseGaps();
        var count = running.Count;
        for (var i = 0; i < count; i++) running[i]?.Move();
    }

    void CloseGaps()
    {
        hasGaps = false;
        running.RemoveAll(static tween => tween is null);
        // Places must match the new indices, or Remove would blank a different tween.
        for (var i = 0; i < running.Count; i++) running[i]!.Place = i;
    }
}

/// <summary>Who owns a tween: scene objects by any of their parts, interface elements, or any other object.</summary>
static class TweenOwner
{
    /// <summary>
    /// Null and plain objects count as alive, as they have no transform whose object could be gone.
    /// </summary>
    public static bool IsAlive(object? owner) =>
        owner is ITweened tweened ? tweened.IsAlive : TransformOf(owner) is not { Object.IsAlive: false };

    public static bool Belongs(object one, object owner, bool orBelow)
    {
        if (one == owner) return true;
        if (TransformOf(owner) is { } top) return TransformOf(one) is { } at && (at == top || orBelow && at.IsBelow(top));
        if (!orBelow) return false;
        for (var above = one as ITweened; above is not null; above = above.Above)
            if (above == owner) return true;
        return false;
    }

    static Transform? TransformOf(object? owner) => owner switch
    {
        Transform transform => transform,
        SceneObject one => one.Transform,
        Script { Object: { } one } => one.Transform,
        _ => null,
    };
}
