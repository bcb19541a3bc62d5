namespace Grellix.Domain;

/// <summary>Marks an exchanger as known.</summary>
public sealed class ExchangerData(UdArgs args) : UdObject(args);
