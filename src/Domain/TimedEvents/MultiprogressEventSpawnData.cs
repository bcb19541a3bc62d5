namespace Grellix.Domain;

/// <summary>Marks a spawn of an event with several tracks as known.</summary>
public sealed class MultiprogressEventSpawnData(UdArgs args) : UdObject(args);
