namespace Grellix.Domain;

/// <summary>One rarity entry of a card pack drop.</summary>
[DDEObject]
public sealed class CardDropVariant
{
    [DDE("rarity")] public CardRarity rarity;
    [DDE("count")] public FormulaBigDouble count;
}
