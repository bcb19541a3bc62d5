using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

public interface IDelayedCurrencyState : IViewState
{
    Vector3 StartPosition { get; }

    Vector3 EndPosition { get; }

    string CurrencyKey { get; }

    /// <summary>The icon waits out of sight until then.</summary>
    bool IsPositionsReady { get; }

    /// <summary>The icon has landed.</summary>
    void NotifyDispose();
}

public interface IAnimatedCurrencyState : IDelayedCurrencyState
{
    int Index { get; }
}

/// <summary>An icon that sets out as soon as it is known where from and where to.</summary>
public abstract class FlyingCurrencyView<TState> : AutoView<TState> where TState : class, IDelayedCurrencyState
{
    bool isWaiting;

    protected override void Activate()
    {
        base.Activate();
        isWaiting = true;
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        isWaiting = false;
        Tween.StopAll(Element, andBelow: true);
    }

    protected override void Update()
    {
        if (!HasState || !isWaiting || !State.IsPositionsReady) return;
        isWaiting = false;
        SetOut(State);
    }

    protected abstract void SetOut(TState state);
}

/// <summary>An icon that pops up near its goal, with others, and then flies there in a curve.</summary>
public sealed class AnimatedCurrencyView : FlyingCurrencyView<IAnimatedCurrencyState>
{
    public float flyUpDuration = 0.6f;
    public float spawnDuration = 0.25f;
    public float spawnDistance = 1.2f;

    /// <summary>From and to.</summary>
    public Vector2 particleSizeMinMax = new(0.8f, 1.2f);

    /// <summary>From and to, in degrees.</summary>
    public Vector2 rotationMinMax = new(-30, 30);

    /// <summary>Within the parent.</summary>
    public Vector3 startPos;

    Vector3 midPos;

    public void StartCenter() => startPos = Element.Position;

    public void StartRandomPos()
    {
        var reach = Chance.Number(1.5f, 2) / 2;
        startPos = new Vector3(Chance.Number(-reach, reach), Chance.Number(-reach, reach), 0);
    }

    protected override void Activate()
    {
        base.Activate();
        Element.Opacity = 0;
    }

    protected override void SetOut(IAnimatedCurrencyState state)
    {
        var icon = Element.children[0];
        var (rotation, size) = (Chance.Number(rotationMinMax.X, rotationMinMax.Y), Chance.Number(particleSizeMinMax.X, particleSizeMinMax.Y));
        Element.LocalPosition = startPos;
        Element.Opacity = 1;
        icon.Scale = Vector2.Zero;
        icon.Opacity = 0;

        var end = Element.Parent!.ToLocalPosition(state.EndPosition);
        var center = new Vector3(state.EndPosition.X, state.StartPosition.Y + 2, state.EndPosition.Z);
        var angle = Chance.Whole(0, 360) * MathF.PI / 180;
        midPos = center + new Vector3(-MathF.Sin(angle), MathF.Cos(angle), 0) * Chance.Number(0, spawnDistance);

        var delay = Chance.Number(0.2f, 0.6f);
        var stretch = Chance.Number(0.5f, 1.5f);
        var spawn = spawnDuration * stretch;
        Element.TurnTo(rotation, spawn).After(delay).Unscaled();
        icon.FadeTo(1, spawn).With(Curves.Linear).After(delay).Unscaled();
        Element.MoveTo(midPos, spawn).After(delay).Unscaled();
        icon.ScaleTo(new Vector2(size), spawn).After(delay).Unscaled().OnCompleted(() => Fly(state, center, end, flyUpDuration * stretch));
    }

    void Fly(IAnimatedCurrencyState state, Vector3 center, Vector3 end, float seconds)
    {
        // The icon leaves to the side on which it popped up.
        var side = Vector3.Dot(Maths.Direction(end - midPos), Maths.Direction(midPos - center)) <= 0 ? 1 : -1;
        var waypoint = (end - midPos) * 0.5f + new Vector3(Chance.Number(0.1f, 1) * 128 * side, 0, 0);
        Element.MoveLocalAlong(seconds, waypoint, end).With(Curves.InSine).After(Chance.Number(0.1f, 0.15f)).Unscaled().OnCompleted(state.NotifyDispose);
        Element.TurnTo(Element.Turn - 360, seconds).With(Curves.Linear).Loop(2, LoopKind.Incremental).Unscaled();
        Element.ScaleTo(Vector2.One, seconds).Unscaled();
    }
}

/// <summary>A handful of icons that flies in a single curve, along the edge of the screen: prey and prices are in the middle. They spread on their way, each as it likes, and land together.</summary>
public sealed class DelayedCurrencyView : FlyingCurrencyView<IDelayedCurrencyState>
{
    /// <summary>So far beside it.</summary>
    const int Nearest = 430, Farthest = 500;

    /// <summary>So far from the middle of the handful.</summary>
    const float Spread = 90;

    protected override void Activate()
    {
        base.Activate();
        Element.Scale = Vector2.Zero;
    }

    protected override void SetOut(IDelayedCurrencyState state)
    {
        Element.Position = state.StartPosition;
        var end = Element.Parent!.ToLocalPosition(state.EndPosition);
        var waypoint = (Element.LocalPosition + end) * 0.25f;
        waypoint.X = Chance.Whole(Nearest, Farthest) * (end.X < 0 ? -1 : 1);
        var seconds = Math.Min(Vector3.Distance(state.StartPosition, state.EndPosition) / 6, 1) * Chance.Number(0.7f, 1);
        Element.MoveLocalAlong(seconds, waypoint, end).With(Curves.InOutQuad).Unscaled().OnCompleted(state.NotifyDispose);
        Element.ScaleTo(Vector2.One, seconds).Unscaled();
        foreach (var icon in Element.children) icon.MoveLocalAlong(seconds, new Vector3(Chance.InDisc() * Spread, 0), default).Unscaled();
    }
}
