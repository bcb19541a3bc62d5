namespace Grellix.Domain;

/// <summary>Marks a blaster as known.</summary>
public sealed class BlasterData(UdArgs args) : UdObject(args);
