namespace Grellix.Domain;

/// <summary>Marks a purchase for game currency as known.</summary>
public sealed class PurchaseForCurrencyData(UdArgs args) : UdObject(args);
