namespace Grellix.Domain;

/// <summary>Marks a player segment of an event with several tracks as known.</summary>
public sealed class MultiprogressEventSegmentData(UdArgs args) : UdObject(args);
