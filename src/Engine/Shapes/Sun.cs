namespace Grellix.Engine.Shapes;

/// <summary>The light of a place. It shines along its object's forward axis.</summary>
[OwnObject]
public sealed class Sun : Script
{
    /// <summary>Of what it shines on.</summary>
    public Color color = new(1.06f, 0.99f, 0.88f);

    /// <summary>Of what lies in the shade.</summary>
    public Color shade = new(0.56f, 0.55f, 0.78f);

    /// <summary>The light around the edges of all things.</summary>
    public Color rim = new(0.9f, 0.95f, 1, 0.25f);

    protected override void OnEnabled() => RenderWorld.Current.Suns.Add(this);

    protected override void OnDisabled() => RenderWorld.Current.Suns.Remove(this);
}
