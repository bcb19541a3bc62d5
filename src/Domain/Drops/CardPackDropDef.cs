namespace Grellix.Domain;

/// <summary>Cards drawn at random.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "card_pack")]
public sealed class CardPackDropDef : DropDef
{
    [DDE("key", "lootbox")] public string key;
    [DDE("drops", DDE.Empty)] public List<CardDropVariant> drops;
    [DDE("require_level", false)] public bool requireLevel;
    [DDE("any_location", false)] public bool anyLocation;
    /// <summary>The player has read how many there are. Else each card gets a little more.</summary>
    [DDE("is_exact", false)] public bool isExact;
}
