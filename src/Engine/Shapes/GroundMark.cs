namespace Grellix.Engine.Shapes;

/// <summary>A flat shape that more than the eye asks for: the ground lists it as long as it is there.</summary>
public abstract class GroundMark : FlatShape
{
    Ground? ground;

    /// <summary>Else it is only seen. Asked once, when it is switched on.</summary>
    private protected abstract bool IsListed { get; }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (!IsListed) return;
        ground = World.Default.Ground;
        ground.Add(this);
    }

    protected override void OnDisabled()
    {
        ground?.Remove(this);
        ground = null;
        base.OnDisabled();
    }
}
