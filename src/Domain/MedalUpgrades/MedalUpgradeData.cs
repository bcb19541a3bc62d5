namespace Grellix.Domain;

/// <summary>Marks a medal upgrade as known.</summary>
public sealed class MedalUpgradeData(UdArgs args) : UdObject(args);
