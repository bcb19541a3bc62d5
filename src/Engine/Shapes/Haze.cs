namespace Grellix.Engine.Shapes;

/// <summary>What is far away blends into this colour.</summary>
[OwnObject]
public sealed class Haze : Script
{
    public Color color = new(0.6f, 0.82f, 0.88f);

    /// <summary>The distance at which it begins, and the one at which it is as thick as it gets. What is nearer has stronger colours.</summary>
    public float from = 130, to = 340;

    /// <summary>From 0 to 1.</summary>
    public float thickness = 0.6f;

    /// <summary>How much stronger colours are near the eye. Without a bright haze behind them they would only be paler.</summary>
    public float Clearness => 0.3f * Math.Clamp(color.G * 2 - 1, 0, 0.5f);

    protected override void OnEnabled() => RenderWorld.Current.Hazes.Add(this);

    protected override void OnDisabled() => RenderWorld.Current.Hazes.Remove(this);
}
