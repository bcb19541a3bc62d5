namespace Grellix.Game;

/// <summary>Lets developers see what an error in the world does.</summary>
public sealed class DebugSystem : GameSystem
{
    bool throws;

    public void ThrowExceptionOnNextUpdate() => throws = true;

    public override void Update(float dt)
    {
        if (!throws) return;
        throws = false;
        throw new InvalidOperationException("Debug Test Exception");
    }
}
