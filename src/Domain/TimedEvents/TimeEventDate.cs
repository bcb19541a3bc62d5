namespace Grellix.Domain;

/// <summary>Marks a date at which a run was finished. Its key is the text of that date.</summary>
public sealed class TimeEventDate(UdArgs args) : UdObject(args);
