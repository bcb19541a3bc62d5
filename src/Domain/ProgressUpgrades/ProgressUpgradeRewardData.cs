namespace Grellix.Domain;

/// <summary>Marks a reward of a progress-upgrade track as known or, on its track, as claimed.</summary>
public sealed class ProgressUpgradeRewardData(UdArgs args) : UdObject(args);
