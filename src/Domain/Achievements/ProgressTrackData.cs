namespace Grellix.Domain;

/// <summary>Marks a progress track as reported.</summary>
public sealed class ProgressTrackData(UdArgs args) : UdObject(args);
