/*
 * Keeps when a pack was last bought, from which CurrencyPurchaseModel counts the delay.
 */
namespace Grellix.Domain;

/// <summary>One pack of currency.</summary>
public sealed class CurrencyPurchaseData : UdObject
{
    public readonly UdValue<GameTime> LastBought;

    public CurrencyPurchaseData(UdArgs args) : base(args)
    {
        LastBought = Child("last_bought");
    }
}
