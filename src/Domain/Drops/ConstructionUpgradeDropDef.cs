/*
 * Defines a reward of construction levels, whose number becomes the drop's integer amount.
 */
namespace Grellix.Domain;

/// <summary>Levels of a construction.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "construction_upgrade")]
public sealed class ConstructionUpgradeDropDef : DropDef
{
    [DDE("key"), DDEExternalKey(typeof(ConstructionDef))] public string key;
    [DDE("levels")] public int levels;
}
