namespace Grellix.Engine;

/// <summary>A value between 0 and 1 that widgets move with. It goes on while the world is paused.</summary>
public interface IAnimation : IReactive<float>
{
    /// <summary>On its way back to 0, or there.</summary>
    bool IsReversed { get; }

    /// <summary>It has arrived at 1 and stays there.</summary>
    bool IsCompleted { get; }
}

/// <summary>Runs an animation to 1 and back, each way in its own time and curve.</summary>
public sealed class AnimationController(Lifetime lifetime, float seconds, float? reverseSeconds = null, Curve? curve = null, Curve? reverseCurve = null) : IAnimation
{
    readonly Atom<float> value = new(0);
    readonly Atom<bool> isReversed = new(false), isCompleted = new(false);
    LifetimeController? run;
    float share;

    public float Value => value.Value;

    public bool IsReversed => isReversed.Value;

    public bool IsCompleted => isCompleted.Value;

    /// <param name="then">Called when it has arrived, unless it is turned round before.</param>
    public void Forward(Action? then = null) => Run(false, then);

    public void Reverse(Action? then = null) => Run(true, then);

    /// <summary>Goes on or back to this value without motion.</summary>
    public void Jump(float to)
    {
        run?.End();
        share = to;
        Show();
    }

    void Run(bool back, Action? then)
    {
        run?.End();
        isReversed.Value = back;
        isCompleted.Value = false;
        var length = back ? reverseSeconds ?? seconds : seconds;
        if (length <= 0)
        {
            Jump(back ? 0 : 1);
            then?.Invoke();
            return;
        }

        var current = run = lifetime.CreateNested();
        Frame.On(FrameStep.Motion, current.Lifetime, () =>
        {
            share = Math.Clamp(share + (back ? -1 : 1) * Clock.UnscaledDeltaTime / length, 0, 1);
            var hasArrived = share == (back ? 0 : 1);
            if (hasArrived) current.End();
            Show();
            if (hasArrived) then?.Invoke();
        });
    }

    void Show()
    {
        var shape = isReversed.Value ? reverseCurve : curve;
        value.Value = shape is null ? share : shape(share);
        isCompleted.Value = share == 1 && !isReversed.Value;
    }
}

/// <summary>Follows another animation, bent by a curve each way.</summary>
public sealed class CurvedAnimation(IAnimation animation, Curve? curve, Curve? reverseCurve = null) : IAnimation
{
    public float Value => (animation.IsReversed ? reverseCurve : curve)?.Invoke(animation.Value) ?? animation.Value;

    public bool IsReversed => animation.IsReversed;

    public bool IsCompleted => animation.IsCompleted;
}
