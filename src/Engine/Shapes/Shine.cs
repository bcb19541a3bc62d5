namespace Grellix.Engine.Shapes;

/// <summary>Solid shapes of its object and below shine by themselves, whatever light falls on them.</summary>
public sealed class Shine : Script
{
    public Color color = new(0.4f, 0.4f, 0.4f);

    protected override void OnEnabled()
    {
        foreach (var renderer in Object.GetAllBelow<Renderer>()) renderer.Material.Set("_Emission", color);
    }
}
