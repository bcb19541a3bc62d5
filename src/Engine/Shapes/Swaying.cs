namespace Grellix.Engine.Shapes;

/// <summary>Solid shapes of its object and below bend in the wind, the more the higher they reach. They stand on the ground.</summary>
public sealed class Swaying : Script
{
    /// <summary>How far a point 10 units above the ground moves to each side.</summary>
    public float far = 0.9f;
}
