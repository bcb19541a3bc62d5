/*
 * Groups rewards that are built together and opened one by one.
 */
namespace Grellix.Domain;

/// <summary>Several drops in one.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "lootbox")]
public sealed class LootboxDropDef : DropDef
{
    [DDE("key", "lootbox")] public string key;
    [DDE("drops")] public List<DropDef> drops;
}
