/*
 * Defines an item reward, whose duration becomes the drop's integer amount.
 */
namespace Grellix.Domain;

/// <summary>An item.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "item")]
public sealed class ItemDropDef : DropDef
{
    [DDE("key"), DDEExternalKey(typeof(ItemDef))] public string key;
    [DDE("duration", 0)] public int duration;
}
