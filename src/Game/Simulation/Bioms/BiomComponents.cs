namespace Grellix.Game;

/// <summary>Changes its size with the biome.</summary>
public struct BiomScaleMarker;

/// <summary>Changes its looks with the biome.</summary>
public struct BiomHeroVisualMarker;

/// <summary>Is in this biome or not.</summary>
public struct BiomZoneTrackerComponent
{
    public BiomModel model;
}
