using System.Numerics;

namespace Grellix.Game;

/// <summary>Steers by the on-screen stick. One that is held still goes on steering, and it overrides the keys.</summary>
public sealed class JoystickInputSystem(World world) : GameSystem
{
    readonly Filter steered = world.Filter.With<InputComponent>().Build();
    Vector3 direction;

    public bool IsSteering => direction.LengthSquared() >= 0.01f;

    public void OnJoystickMove(Vector2 offset)
    {
        direction = new Vector3(offset.X, 0, offset.Y);
        world.PublishNextFrame(new JoystickMoveEventData());
    }

    public void OnJoystickDrop()
    {
        direction = default;
        world.PublishNextFrame(new JoystickDropEventData());
    }

    public override void Update(float dt)
    {
        if (!IsSteering) return;
        foreach (var entity in steered) entity.Get<InputComponent>().input = direction;
    }
}
