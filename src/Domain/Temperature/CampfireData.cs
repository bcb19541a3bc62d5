namespace Grellix.Domain;

/// <summary>Marks a campfire as known.</summary>
public sealed class CampfireData(UdArgs args) : UdObject(args);
