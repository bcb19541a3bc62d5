namespace Grellix.Domain;

/// <summary>Marks a level-up reward as known.</summary>
public sealed class LevelUpRewardData(UdArgs args) : UdObject(args);
