namespace Grellix.Framework;

/// <summary>Which purchases were granted, and how often.</summary>
public sealed class UdPurchasesRepo(UdArgs args) : UdRepo<UdPurchase>(args, static args => new UdPurchase(args));

public sealed class UdPurchase : UdObject
{
    public readonly UdValue<int> PurchasesCount;

    public UdPurchase(UdArgs args) : base(args) => PurchasesCount = Child("purchases_count");
}
