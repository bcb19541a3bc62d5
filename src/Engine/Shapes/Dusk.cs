namespace Grellix.Engine.Shapes;

/// <summary>While it is on, evening lies over the place. All that lives keeps its colours, and so do lamps, gold, sparks, trails and pictures.</summary>
public sealed class Dusk : Script
{
    /// <summary>What is left of all light.</summary>
    public Color color = new(0.4f, 0.45f, 0.75f);

    /// <summary>So long it takes to fall, and to go again.</summary>
    public float seconds = 1;

    protected override void OnEnabled() => RenderWorld.Current.Dusks.Add(this);

    protected override void OnDisabled() => RenderWorld.Current.Dusks.Remove(this);
}
