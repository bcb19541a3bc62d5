/*
 * Defines a drop that names a timed card by its key.
 */
namespace Grellix.Domain;

/// <summary>A timed card.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "timed_card")]
public sealed class TimedCardDropDef : DropDef
{
    [DDE("key"), DDEExternalKey(typeof(TimedCardDef))] public string key;
}
