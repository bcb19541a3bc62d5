/*
 * Holds tweens and calls with their start and end on one line of time, and moves a place along it.
 * Add, AddPause and AddCall lay out the line; then Apply, EndLoop and Rewind move the place
 * through GoTo, which plays forwards, and GoBack. Clean empties the object and puts it on a stack,
 * from which Take hands it out again.
 */
namespace Grellix.Engine;

/// <summary>Tweens, pauses and calls on one line of time. It may run forth and back.</summary>
sealed class SequenceTween : TweenState
{
    /// <summary>
    /// Lies before a start at 0: from place 0, GoTo would skip a call there as already made.
    /// </summary>
    const double BeforeAll = -1;

    [ThreadStatic] static Stack<SequenceTween>? unused;

    readonly List<Part> parts = [];
    double place = BeforeAll, lastStart;

    public static SequenceTween Take()
    {
        unused ??= new();
        return unused.Count > 0 ? unused.Pop() : new SequenceTween();
    }

    public override bool IsOwnerAlive => base.IsOwnerAlive && (parts.Count == 0 || parts.Exists(static part => part.Tween is not { IsOwnerAlive: false }));

    protected override Curve DefaultCurve => Curves.Linear;

    public void Add(TweenState? tween, bool isBeside)
    {
        if (tween is null) throw new InvalidOperationException("The tween is over");
        tween.JoinSequence();
        // After an appended tween of 2 seconds, a joined one of 3 also starts at 0, and the next
        // appended one at 3.
        if (!isBeside) lastStart = Seconds;
        parts.Add(new Part(lastStart, lastStart + tween.Length, tween, null));
        Seconds = Math.Max(Seconds, lastStart + tween.Length);
    }

    public void AddPause(double seconds) => Seconds += Math.Max(0, seconds);

    public void AddCall(Action call) => parts.Add(new Part(Seconds, Seconds, null, call));

    public override bool BelongsTo(object owner, bool orBelow)
    {
        if (base.BelongsTo(owner, orBelow)) return true;
        foreach (var part in parts)
            if (part.Tween is { } tween && tween.BelongsTo(owner, orBelow)) return true;
        return false;
    }

    protected override void Begin()
    {
    }

    protected override void Apply(float share)
    {
        // An incremental share of 2.25 means a quarter of the line; Clamp alone would hold it at
        // the end.
        var goal = LoopKind == LoopKind.Incremental && share > 1 ? share - MathF.Floor(share) : share;
        GoTo(Math.Clamp(goal, 0, 1) * Seconds);
    }

    protected override void EndLoop(bool wasBackwards)
    {
        GoTo(wasBackwards ? 0 : Seconds);
        if (LoopKind != LoopKind.Yoyo) GoBack();
    }

    protected override void Rewind()
    {
        base.Rewind();
        GoBack();
    }

    protected override void Clean()
    {
        foreach (var part in parts)
        {
            part.Tween?.Tell(false);
            part.Tween?.Release();
        }

        parts.Clear();
        place = BeforeAll;
        lastStart = 0;
        unused!.Push(this);
    }

    void GoTo(double goal)
    {
        if (goal < place)
        {
            GoBack(goal);
            return;
        }

        var last = place;
        place = goal;
        foreach (var (start, end, tween, call) in parts)
        {
            // A call right at the last place was made in the step that led there, so it isn't
            // repeated.
            if (start > goal || end < last || tween is null && start <= last) continue;
            // A tween that ended at or before the last place isn't told again.
            if (call is not null) call();
            else if (tween!.IsOwnerAlive && tween.Seek(goal - start) && end > last) tween.Tell(true);
        }
    }

    /// <summary>What came later gives its property back first.</summary>
    void GoBack(double goal = 0)
    {
        for (var i = parts.Count - 1; i >= 0; i--)
        {
            var (start, end, tween, _) = parts[i];
            // Calls and tweens that haven't begun have nothing to take back.
            if (start <= place && end >= goal && tween is { HasBegun: true, IsOwnerAlive: true }) tween.Seek(Math.Max(0, goal - start));
        }

        // Back at 0, calls at the very start become due again.
        place = goal > 0 ? goal : BeforeAll;
    }

    readonly record struct Part(double Start, double End, TweenState? Tween, Action? Call);
}
