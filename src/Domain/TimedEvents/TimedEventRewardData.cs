namespace Grellix.Domain;

/// <summary>Marks a reward of an event as known or, on its track, as claimed.</summary>
public sealed class TimedEventRewardData(UdArgs args) : UdObject(args);
