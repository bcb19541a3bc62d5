using System.Numerics;

namespace Grellix.Domain;

/// <summary>Knows how cold it is anywhere on the ground.</summary>
public interface ITemperatureMapProvider
{
    /// <returns>Degrees. 0 is neutral, below it freezes.</returns>
    float GetTemperature(Vector3 position);
}

/// <summary>Neutral everywhere.</summary>
sealed class EvenTemperatureMap : ITemperatureMapProvider
{
    public float GetTemperature(Vector3 position) => 0;
}
