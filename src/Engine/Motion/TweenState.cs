/*
 * Runs one tween from start to end and frees its object for the next. Start puts it on the
 * thread's TweenLoop, whose Move turns the clock into a time for Seek; that finds the loop and the
 * share within it, calls Begin on the first pass, then Apply with the curve's value. End takes it
 * off the loop, tells callbacks and waiters, and calls Release unless the tween is kept or was
 * started again. Release resets the fields and calls Clean, with which PropertyTween returns
 * itself to its pool.
 */
namespace Grellix.Engine;

/// <summary>What stands behind a <see cref="Tween"/>. Its objects are used again.</summary>
abstract class TweenState
{
    // Sums of frame times miss their goal by a hair.
    const double Hair = 1e-6;

    Completion<bool>? ended;
    double startTime;
    bool isUnscaled;
    int loop;

    /// <summary>Rises with each end, so that old handles know that it isn't theirs any more.</summary>
    public int Use { get; private set; }

    public object? Owner;
    public Lifetime? Lifetime;
    public Curve? Curve;
    public double Seconds;
    public double Delay;
    public int Loops = 1;
    public LoopKind LoopKind;
    public Action? Updated, Completed;
    public bool IsKept, IsInSequence;

    /// <summary>Where it stands in the list of those that run, or -1.</summary>
    public int Place = -1;

    public bool IsRunning { get; private set; }

    public bool HasBegun { get; private set; }

    public Completion<bool> Ended => ended ??= new Completion<bool>();

    /// <summary>With its delay and all its loops.</summary>
    public double Length => Loops < 0 ? double.PositiveInfinity : Delay + Seconds * Loops;

    public virtual bool IsOwnerAlive => TweenOwner.IsAlive(Owner);

    protected virtual Curve DefaultCurve => Curves.OutQuad;

    static Clocks Clock => FrameLoop.Current.Clock;

    public TweenState Start(double seconds)
    {
        Seconds = Math.Max(0, seconds);
        Run();
        return this;
    }

    public void RunOnUnscaledTime()
    {
        // The two clocks can't be compared, so the start is taken anew from the one that Move will
        // now read.
        isUnscaled = true;
        startTime = Clock.UnscaledTime;
    }

    /// <summary>Does this frame's part. Tells whether it is still under way.</summary>
    public bool Move()
    {
        if (Lifetime is { IsEnded: true } || !IsOwnerAlive)
        {
            End(false);
            return false;
        }

        try
        {
            // A getter, setter or curve that throws ends this tween, and the loop goes on to the
            // next.
            if (!Seek((isUnscaled ? Clock.UnscaledTime : Clock.Time) - startTime)) return true;
            End(true);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"A tween of '{Owner}' failed");
            End(false);
        }

        return false;
    }

    /// <summary>Goes to a time since its start, delay included. Tells whether that is its end.</summary>
    public bool Seek(double time)
    {
        time -= Delay;
        if (time < 0)
        {
            // After a restart HasBegun stays set, so the delay shows the first value instead of
            // leaving the last one.
            if (!HasBegun) return false;
            time = 0;
        }

        if (!HasBegun)
        {
            HasBegun = true;
            Begin();
        }

        var length = Loops < 0 ? double.PositiveInfinity : Seconds * Loops;
        var isOver = time >= length - Hair;
        // With Seconds 2, Loops 3 and Yoyo, time 2.5 gives place 1.25, loop 1 and share 0.25,
        // turned to 0.75. At the end place is 3 but the loop stays 2, so the share is a full 1,
        // not the 0 of a fourth loop.
        var place = isOver ? Loops : Seconds > 0 ? time / Seconds : 0;
        var current = isOver ? Math.Max(0, Loops - 1) : (int)place;
        if (current != loop)
        {
            // Called once even when a long frame skips several loops, and not when seeking
            // backwards.
            if (current > loop) EndLoop(IsBackwards(loop));
            loop = current;
        }

        var share = (float)(place - current);
        if (IsBackwards(current)) share = 1 - share;
        var value = (Curve ?? DefaultCurve)(share);
        Apply(LoopKind == LoopKind.Incremental ? value + current : value);
        Updated?.Invoke();
        return isOver;

        bool IsBackwards(int number) => LoopKind == LoopKind.Yoyo && number % 2 == 1;
    }

    public void Complete()
    {
        if (!IsRunning) return;
        var isOver = false;
        try
        {
            // Far past the end, so the last value is applied. Endless tweens have no last value
            // and count as not completed.
            isOver = Loops >= 0 && Seek(double.MaxValue);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"A tween of '{Owner}' failed");
        }

        End(isOver);
    }

    public void End(bool isCompleted)
    {
        // A kept tween passes even when it has stopped, so that End(false) can still release it.
        if (IsInSequence || !IsRunning && !IsKept) return; // in a sequence it ends with that

        IsRunning = false;
        TweenLoop.Current.Remove(this);
        if (!isCompleted) IsKept = false;
        // A callback may restart this tween, or release it so that it is already in new hands.
        // Then it must not be released here, or the pool could hold it twice.
        var use = Use;
        Tell(isCompleted);
        if (!IsKept && !IsRunning && Use == use) Release();
    }

    /// <summary>Tells those who wait for its end.</summary>
    public void Tell(bool isCompleted)
    {
        // Taken out first: a callback that restarts the tween and asks for Ended gets a new
        // completion, not the one resolved below.
        var awaited = ended;
        ended = null;
        try
        {
            if (isCompleted) Completed?.Invoke();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "What follows a tween failed");
        }

        awaited?.TrySetResult(isCompleted);
    }

    public virtual bool BelongsTo(object owner, bool orBelow) => Owner is not null && TweenOwner.Belongs(Owner, owner, orBelow);

    public void JoinSequence()
    {
        if (IsInSequence) throw new InvalidOperationException("The tween is already in a sequence");
        if (HasBegun || !IsRunning) throw new InvalidOperationException("The tween has already begun");
        if (Loops < 0) throw new InvalidOperationException("A tween without end has no place in a sequence");
        TweenLoop.Current.Remove(this);
        IsInSequence = true;
    }

    public void Restart()
    {
        if (IsInSequence) throw new InvalidOperationException("A tween in a sequence restarts with it");
        // Begin isn't called again, so the tween runs from the value it first read, not from where
        // the property is now.
        if (HasBegun) Rewind();
        if (IsRunning) StartTime();
        else Run();
    }

    /// <summary>Leaves everything behind, to be used again.</summary>
    public void Release()
    {
        Use++;
        IsRunning = HasBegun = isUnscaled = IsKept = IsInSequence = false;
        Owner = null;
        Lifetime = null;
        Curve = null;
        Updated = Completed = null;
        Delay = Seconds = 0;
        Loops = 1;
        LoopKind = LoopKind.Restart;
        loop = 0;
        // Comes last, since Clean may put the object into a pool and it must be blank by then.
        Clean();
    }

    /// <summary>Takes its first values.</summary>
    protected abstract void Begin();

    protected abstract void Apply(float share);

    protected abstract void Clean();

    /// <summary>A loop is over, the next one begins.</summary>
    protected virtual void EndLoop(bool wasBackwards)
    {
    }

    protected virtual void Rewind() => loop = 0;

    void Run()
    {
        IsRunning = true;
        StartTime();
        TweenLoop.Current.Add(this);
    }

    void StartTime() => startTime = isUnscaled ? Clock.UnscaledTime : Clock.Time;
}

/// <summary>A tween of one property.</summary>
sealed class PropertyTween<T, TValue> : TweenState where T : class
{
    [ThreadStatic] static Stack<PropertyTween<T, TValue>>? unused;

    T target = null!;
    Func<T, TValue> get = null!;
    Action<T, TValue> set = null!;
    Func<TValue, TValue, float, TValue> between = null!;
    TValue from = default!, goal = default!;

    public static PropertyTween<T, TValue> Take(T target, Func<T, TValue> get, Action<T, TValue> set, TValue goal, Func<TValue, TValue, float, TValue> between)
    {
        unused ??= new();
        var tween = unused.Count > 0 ? unused.Pop() : new PropertyTween<T, TValue>();
        tween.Owner = tween.target = target;
        (tween.get, tween.set, tween.goal, tween.between) = (get, set, goal, between);
        return tween;
    }

    /// <summary>
    /// Read at the first move after the delay, not in Take, so the tween sets out from the value of
    /// that moment.
    /// </summary>
    protected override void Begin() => from = get(target);

    protected override void Apply(float share) => set(target, between(from, goal, share));

    protected override void Clean()
    {
        (target, get, set, between, from, goal) = (null!, null!, null!, null!, default!, default!);
        unused!.Push(this);
    }
}
