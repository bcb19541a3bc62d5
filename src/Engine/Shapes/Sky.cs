namespace Grellix.Engine.Shapes;

/// <summary>What is seen where there is nothing else.</summary>
[OwnObject]
public sealed class Sky : Script
{
    public Color color = new(0.56f, 0.82f, 0.86f);

    protected override void OnEnabled() => RenderWorld.Current.Skies.Add(this);

    protected override void OnDisabled() => RenderWorld.Current.Skies.Remove(this);
}
