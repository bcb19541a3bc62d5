using System.Numerics;

namespace Grellix.Game;

/// <summary>Steers by keys, unless a page covers the place. The on-screen stick can't be reached then, either.</summary>
public sealed class KeyboardInputSystem(World world) : GameSystem
{
    readonly Filter steered = world.Filter.With<InputComponent>().Build();

    public override void Update(float dt)
    {
        var direction = new Vector3(Input.Axis("Horizontal"), 0, Input.Axis("Vertical"));
        if (direction.LengthSquared() < 0.01f || App.Current.Navigator is { Count: > 1 }) return;
        foreach (var entity in steered) entity.Get<InputComponent>().input = direction;
    }
}
