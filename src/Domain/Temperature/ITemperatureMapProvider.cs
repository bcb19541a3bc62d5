using System.Numerics;

namespace Grellix.Domain;

/// <summary>Knows how cold it is anywhere on the ground.</summary>
public interface ITemperatureMapProvider
{
    /// <returns>Degrees. 0 is neutral, below it freezes.</returns>
    float GetTemperature(Vector3 position);
}

/// <summary>The map of the content. Without one it is neutral everywhere.</summary>
sealed class ContentTemperatureMap : ITemperatureMapProvider
{
    readonly TemperatureMap? map = Assets.Has(AssetKind.Climates, TemperatureMap.Address) ? Assets.Load<TemperatureMap>(TemperatureMap.Address) : null;

    public float GetTemperature(Vector3 position) => map?.GetTemperature(position) ?? 0;
}
