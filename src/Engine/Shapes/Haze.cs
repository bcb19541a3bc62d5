namespace Grellix.Engine.Shapes;

/// <summary>What is far away blends into this colour.</summary>
[OwnObject]
public sealed class Haze : Script
{
    public Color color = new(0.6f, 0.82f, 0.88f);

    /// <summary>The distance at which it begins, and the one at which it is as thick as it gets.</summary>
    public float from = 110, to = 380;

    /// <summary>From 0 to 1.</summary>
    public float thickness = 0.6f;

    protected override void OnEnabled() => RenderWorld.Current.Hazes.Add(this);

    protected override void OnDisabled() => RenderWorld.Current.Hazes.Remove(this);
}
