namespace Grellix.Game;

/// <summary>An animation has come to a point that others wait for: "step_left", for one.</summary>
public struct AnimationEventData
{
    public string animationKey;
    public Entity animatorEntity;
}
