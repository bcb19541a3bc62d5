using System.Numerics;

namespace Grellix.Engine;

public enum LoopKind
{
    /// <summary>From the beginning again.</summary>
    Restart,

    /// <summary>Forth and back; each way counts as a loop.</summary>
    Yoyo,

    /// <summary>On from where the last loop ended.</summary>
    Incremental,
}

/// <summary>What interface elements tell, so that their tweens end with them and can be found from above.</summary>
public interface ITweened
{
    bool IsAlive { get; }

    ITweened? Above { get; }
}

/// <summary>A value on its way to a goal. Runs from the next motion step on, on scaled time and with <see cref="Curves.OutQuad"/> if nothing is said.</summary>
/// <remarks>This is a handle: the tween behind it is used again after its end. Then the handle does nothing any more.</remarks>
public readonly partial struct Tween
{
    readonly TweenState? state;
    readonly int use;

    internal Tween(TweenState state)
    {
        this.state = state;
        use = state.Use;
    }

    TweenState? State => state is not null && state.Use == use ? state : null;

    /// <summary>Waiting for its delay or under way.</summary>
    public bool IsRunning => State is { IsRunning: true };

    /// <summary>Seconds of one loop, without the delay.</summary>
    public float Seconds => (float)(State?.Seconds ?? 0);

    public Tween With(Curve curve) => Set(curve, static (state, curve) => state.Curve = curve);

    public Tween After(float seconds) => Set(seconds, static (state, seconds) => state.Delay = seconds);

    /// <param name="times">How often it runs in all. Nothing means without end.</param>
    /// <param name="kind">How each loop follows the last one.</param>
    public Tween Loop(int? times = null, LoopKind kind = LoopKind.Restart) =>
        Set((times, kind), static (state, loops) => (state.Loops, state.LoopKind) = (loops.times ?? -1, loops.kind));

    /// <summary>Goes on while scaled time stands still.</summary>
    public Tween Unscaled() => Set(true, static (state, _) => state.RunOnUnscaledTime());

    /// <summary>Whom it belongs to: it ends with this one, and is found by it. Tweens of a property belong to its owner without being told.</summary>
    public Tween Of(object owner) => Set(owner, static (state, owner) => state.Owner = owner);

    /// <summary>Stops it when the lifetime ends.</summary>
    public Tween While(Lifetime lifetime) => Set(lifetime, static (state, lifetime) => state.Lifetime = lifetime);

    /// <summary>Can be restarted after its end, until it is stopped.</summary>
    public Tween Keep() => Set(true, static (state, _) => state.IsKept = true);

    public Tween OnUpdate(Action action) => Set(action, static (state, action) => state.Updated += action);

    public Tween OnCompleted(Action action) => Set(action, static (state, action) => state.Completed += action);

    /// <summary>Goes to its end at once. One without end stops where it is.</summary>
    public void Complete() => State?.Complete();

    /// <summary>Stops it where it is. It counts as not completed.</summary>
    public void Stop() => State?.End(false);

    /// <summary>Begins again, from the values at which it began the first time.</summary>
    public void Restart() => State?.Restart();

    /// <summary>Ends with the tween, and tells whether it was completed.</summary>
    public Completion<bool>.Awaiter GetAwaiter() => (State?.Ended ?? alreadyOver).GetAwaiter();

    /// <summary>As a task, to wait for several.</summary>
    public Task<bool> AsTask() => (State?.Ended ?? alreadyOver).Task;

    static readonly Completion<bool> alreadyOver = MakeOver();

    static Completion<bool> MakeOver()
    {
        var over = new Completion<bool>();
        over.TrySetResult(true);
        return over;
    }

    Tween Set<T>(T value, Action<TweenState, T> set)
    {
        if (State is { } one) set(one, value);
        return this;
    }
}

/// <summary>How tweens begin.</summary>
public readonly partial struct Tween
{
    /// <summary>A number that goes from one value to another, handed to the action in each frame.</summary>
    public static Tween Number(float from, float to, float seconds, Action<float> use) =>
        To(use, _ => from, static (use, value) => use(value), to, seconds);

    /// <summary>Any property of anything. The tween belongs to the target.</summary>
    public static Tween To<T>(T target, Func<T, float> get, Action<T, float> set, float goal, float seconds) where T : class =>
        Start(target, get, set, goal, seconds, static (from, goal, share) => from + (goal - from) * share);

    public static Tween To<T>(T target, Func<T, Vector2> get, Action<T, Vector2> set, Vector2 goal, float seconds) where T : class =>
        Start(target, get, set, goal, seconds, static (from, goal, share) => from + (goal - from) * share);

    public static Tween To<T>(T target, Func<T, Vector3> get, Action<T, Vector3> set, Vector3 goal, float seconds) where T : class =>
        Start(target, get, set, goal, seconds, static (from, goal, share) => from + (goal - from) * share);

    /// <summary>For colours, too.</summary>
    public static Tween To<T>(T target, Func<T, Vector4> get, Action<T, Vector4> set, Vector4 goal, float seconds) where T : class =>
        Start(target, get, set, goal, seconds, static (from, goal, share) => from + (goal - from) * share);

    /// <summary>Swings a property out and back to where it was.</summary>
    /// <param name="target">Whose property it is.</param>
    /// <param name="get">Reads it.</param>
    /// <param name="set">Writes it.</param>
    /// <param name="strength">The first and widest swing.</param>
    /// <param name="seconds">How long it takes to come to rest.</param>
    /// <param name="vibrato">How often it swings.</param>
    /// <param name="elasticity">How far it swings to the other side, from 0 to 1.</param>
    public static Tween Punch<T>(T target, Func<T, Vector3> get, Action<T, Vector3> set, Vector3 strength, float seconds, int vibrato = 10, float elasticity = 1) where T : class
    {
        var swings = Math.Max(2, vibrato + 1);
        return Start(target, get, set, default, seconds, (from, _, share) => from + strength * Swing(share, swings, elasticity));
    }

    /// <summary>Leads a property through points, at an even speed.</summary>
    public static Tween Along<T>(T target, Func<T, Vector3> get, Action<T, Vector3> set, float seconds, params ReadOnlySpan<Vector3> points) where T : class
    {
        Vector3[] all = [default, .. points];
        SmoothPath? path = null;
        return Start(target, get, set, default, seconds, (from, _, share) =>
        {
            if (path is null || all[0] != from)
            {
                all[0] = from;
                path = new SmoothPath(all);
            }

            return path.At(share);
        });
    }

    /// <summary>The general form: any kind of value.</summary>
    /// <param name="target">Whose property it is.</param>
    /// <param name="get">Reads it, once at the beginning.</param>
    /// <param name="set">Writes it in each frame.</param>
    /// <param name="goal">Its last value.</param>
    /// <param name="seconds">How long it takes.</param>
    /// <param name="between">The value at a share of the way from the first to the last one. The share may lie beyond 0 and 1.</param>
    public static Tween Start<T, TValue>(T target, Func<T, TValue> get, Action<T, TValue> set, TValue goal, float seconds, Func<TValue, TValue, float, TValue> between)
        where T : class => new(PropertyTween<T, TValue>.Take(target, get, set, goal, between).Start(seconds));

    /// <summary>Several tweens after and beside each other. It can be handled as one.</summary>
    public static Tween Sequence() => new(SequenceTween.Take().Start(0));

    /// <summary>In a sequence: plays the tween after all that it holds.</summary>
    public Tween Append(Tween tween)
    {
        AsSequence().Add(tween.State, isBeside: false);
        return this;
    }

    /// <summary>In a sequence: plays the tween together with the one that was appended last.</summary>
    public Tween Join(Tween tween)
    {
        AsSequence().Add(tween.State, isBeside: true);
        return this;
    }

    /// <summary>In a sequence: waits before what follows.</summary>
    public Tween Pause(float seconds)
    {
        AsSequence().AddPause(seconds);
        return this;
    }

    /// <summary>In a sequence: calls the action after all that it holds.</summary>
    public Tween Call(Action action)
    {
        AsSequence().AddCall(action);
        return this;
    }

    /// <summary>Stops all tweens of this owner, and those of all below it.</summary>
    public static void StopAll(object owner, bool andBelow = false) => TweenLoop.Current.EndAll(owner, andBelow, false);

    /// <summary>Brings all tweens of this owner to their end, and those of all below it.</summary>
    public static void CompleteAll(object owner, bool andBelow = false) => TweenLoop.Current.EndAll(owner, andBelow, true);

    public static bool IsAnyRunning(object owner, bool andBelow = false) => TweenLoop.Current.IsAnyRunning(owner, andBelow);

    SequenceTween AsSequence() => State switch
    {
        SequenceTween { HasBegun: false } sequence => sequence,
        SequenceTween => throw new InvalidOperationException("The sequence has already begun"),
        null => throw new InvalidOperationException("The sequence is over"),
        _ => throw new InvalidOperationException("Only a sequence takes other tweens"),
    };

    static float Swing(float share, int swings, float elasticity)
    {
        var place = Math.Clamp(share, 0, 1) * swings;
        var swing = Math.Min((int)place, swings - 1);
        return Maths.Blend(Peak(swing), Peak(swing + 1), Curves.Smooth(place - swing));

        float Peak(int number) => number == 0 || number == swings ? 0 : (1 - (number - 1f) / swings) * (number % 2 == 1 ? 1 : -elasticity);
    }
}
