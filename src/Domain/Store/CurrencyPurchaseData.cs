namespace Grellix.Domain;

/// <summary>Marks a pack of currency as known.</summary>
public sealed class CurrencyPurchaseData(UdArgs args) : UdObject(args);
