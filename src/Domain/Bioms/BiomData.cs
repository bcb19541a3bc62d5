namespace Grellix.Domain;

/// <summary>Marks a biome as known.</summary>
public sealed class BiomData(UdArgs args) : UdObject(args);
