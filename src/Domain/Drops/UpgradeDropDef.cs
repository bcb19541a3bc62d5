/*
 * Defines a drop that names an upgrade by its key and a number of levels.
 */
namespace Grellix.Domain;

/// <summary>Levels of an upgrade.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "upgrade")]
public sealed class UpgradeDropDef : DropDef
{
    [DDE("key"), DDEExternalKey(typeof(UpgradeDef))] public string key;
    [DDE("levels")] public int levels;
}
