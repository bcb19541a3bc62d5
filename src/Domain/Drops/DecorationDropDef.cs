/*
 * Names the decoration that opening this reward unlocks.
 */
namespace Grellix.Domain;

/// <summary>A decoration.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "decor")]
public sealed class DecorationDropDef : DropDef
{
    [DDE("key"), DDEExternalKey(typeof(DecorationDef))] public string key;
}
