/*
 * Saves the parts of a card that are not yet spent; its level is read from its upgrade.
 */
namespace Grellix.Domain;

/// <summary>One card.</summary>
public sealed class CardData : UdObject
{
    public readonly UdValue<int> CurrentPartsCount;

    public CardData(UdArgs args) : base(args)
    {
        CurrentPartsCount = Child("parts");
    }
}
