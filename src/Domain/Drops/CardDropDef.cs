/*
 * Defines a reward of shards, whose number becomes the drop's integer amount.
 */
namespace Grellix.Domain;

/// <summary>Shards of a card.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "card")]
public sealed class CardDropDef : DropDef
{
    [DDE("key"), DDEExternalKey(typeof(CardDef))] public string key;
    [DDE("shards")] public int shards;
}
