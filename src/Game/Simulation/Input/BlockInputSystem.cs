namespace Grellix.Game;

/// <summary>Silences the input while something else is shown. Blocks aren't counted: the first unblock lifts them all.</summary>
public sealed class BlockInputSystem(World world) : GameSystem
{
    readonly Filter steered = world.Filter.With<InputComponent>().Build();
    readonly Filter blocked = world.Filter.With<InputComponent>().With<BlockUserInputMarker>().Build();

    public void BlockInput()
    {
        foreach (var entity in steered) entity.Set<BlockUserInputMarker>();
    }

    public void UnblockInput()
    {
        foreach (var entity in steered) entity.Remove<BlockUserInputMarker>();
    }

    public override void Update(float dt)
    {
        foreach (var entity in blocked) entity.Get<InputComponent>().input = default;
    }
}
