using System.Numerics;

namespace Grellix.Engine;

public enum Axis
{
    X,
    Y,
    Z,
}

/// <summary>Tweens of the place, turn and scale of scene objects.</summary>
public static class TransformTweens
{
    public static Tween MoveTo(this Transform transform, Vector3 position, float seconds) =>
        Tween.To(transform, static one => one.Position, static (one, value) => one.Position = value, position, seconds);

    public static Tween MoveLocalTo(this Transform transform, Vector3 position, float seconds) =>
        Tween.To(transform, static one => one.LocalPosition, static (one, value) => one.LocalPosition = value, position, seconds);

    /// <summary>Moves along one axis and leaves the others to somebody else.</summary>
    public static Tween MoveAxisTo(this Transform transform, Axis axis, float value, float seconds) => axis switch
    {
        Axis.X => Tween.To(transform, static one => one.Position.X, static (one, value) => one.Position = one.Position with { X = value }, value, seconds),
        Axis.Y => Tween.To(transform, static one => one.Position.Y, static (one, value) => one.Position = one.Position with { Y = value }, value, seconds),
        _ => Tween.To(transform, static one => one.Position.Z, static (one, value) => one.Position = one.Position with { Z = value }, value, seconds),
    };

    public static Tween MoveLocalAxisTo(this Transform transform, Axis axis, float value, float seconds) => axis switch
    {
        Axis.X => Tween.To(transform, static one => one.LocalPosition.X, static (one, value) => one.LocalPosition = one.LocalPosition with { X = value }, value, seconds),
        Axis.Y => Tween.To(transform, static one => one.LocalPosition.Y, static (one, value) => one.LocalPosition = one.LocalPosition with { Y = value }, value, seconds),
        _ => Tween.To(transform, static one => one.LocalPosition.Z, static (one, value) => one.LocalPosition = one.LocalPosition with { Z = value }, value, seconds),
    };

    /// <summary>Follows a goal that may move, and reaches it at the end.</summary>
    public static Tween MoveTo(this Transform transform, Transform goal, float seconds) =>
        Tween.Start(transform, static one => one.Position, static (one, value) => one.Position = value, default, seconds, (from, _, share) => from + (goal.Position - from) * share);

    /// <summary>Flies to a place in one or more arcs.</summary>
    /// <param name="transform">What flies.</param>
    /// <param name="position">Where it lands, in the world.</param>
    /// <param name="height">How high each arc rises over the straight way.</param>
    /// <param name="count">How many arcs.</param>
    /// <param name="seconds">How long the whole flight takes.</param>
    public static Tween JumpTo(this Transform transform, Vector3 position, float height, int count, float seconds) =>
        Tween.Start(transform, static one => one.Position, static (one, value) => one.Position = value, position, seconds, (from, goal, share) =>
        {
            var arc = share >= 1 ? 0 : share * Math.Max(1, count) % 1;
            return from + (goal - from) * share + new Vector3(0, height * 4 * arc * (1 - arc), 0);
        });

    /// <summary>Moves smoothly through points of the world.</summary>
    public static Tween MoveAlong(this Transform transform, float seconds, params ReadOnlySpan<Vector3> points) =>
        Tween.Along(transform, static one => one.Position, static (one, value) => one.Position = value, seconds, points);

    public static Tween MoveLocalAlong(this Transform transform, float seconds, params ReadOnlySpan<Vector3> points) =>
        Tween.Along(transform, static one => one.LocalPosition, static (one, value) => one.LocalPosition = value, seconds, points);

    /// <summary>Turns the short way to a rotation of the world.</summary>
    public static Tween TurnTo(this Transform transform, Quaternion rotation, float seconds) =>
        Tween.Start(transform, static one => one.Rotation, static (one, value) => one.Rotation = value, rotation, seconds, Quaternion.Slerp);

    /// <summary>Turns by degrees about its own axes, also beyond a full circle.</summary>
    public static Tween TurnBy(this Transform transform, Vector3 degrees, float seconds) =>
        Tween.Start(transform, static one => one.LocalRotation, static (one, value) => one.LocalRotation = value, default, seconds, (from, _, share) => from * Turns.ToRotation(degrees * share));

    public static Tween ScaleTo(this Transform transform, Vector3 scale, float seconds) =>
        Tween.To(transform, static one => one.LocalScale, static (one, value) => one.LocalScale = value, scale, seconds);

    public static Tween ScaleTo(this Transform transform, float scale, float seconds) => transform.ScaleTo(new Vector3(scale), seconds);

    public static Tween PunchPosition(this Transform transform, Vector3 strength, float seconds, int vibrato = 10, float elasticity = 1) =>
        Tween.Punch(transform, static one => one.LocalPosition, static (one, value) => one.LocalPosition = value, strength, seconds, vibrato, elasticity);

    public static Tween PunchScale(this Transform transform, Vector3 strength, float seconds, int vibrato = 10, float elasticity = 1) =>
        Tween.Punch(transform, static one => one.LocalScale, static (one, value) => one.LocalScale = value, strength, seconds, vibrato, elasticity);
}
