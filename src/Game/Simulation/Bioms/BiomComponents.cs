namespace Grellix.Game;

[KeysOf(typeof(BiomDef))]
static class BiomKeys
{
    /// <summary>Under the ground the creature has other homes.</summary>
    public const string Caves = "caves_biom";
}

/// <summary>Changes its size with the biome.</summary>
public struct BiomScaleMarker;

/// <summary>Changes its looks with the biome.</summary>
public struct BiomHeroVisualMarker;

/// <summary>Is in this biome or not.</summary>
public struct BiomZoneTrackerComponent
{
    public BiomModel model;
}

/// <summary>Where a unit is at home, and how much that takes.</summary>
public struct BiomUnitComponent
{
    public BiomModel model;
    public float adaptation;

    /// <summary>What the player still lacks for it, from 0 to 1.</summary>
    public readonly float RelativeAdaptation => Math.Clamp(adaptation - model.AdaptationRatio, 0, 1);
}
