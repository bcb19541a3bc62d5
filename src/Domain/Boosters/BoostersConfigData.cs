namespace Grellix.Domain;

/// <summary>Marks a booster configuration as known.</summary>
public sealed class BoostersConfigData(UdArgs args) : UdObject(args);
