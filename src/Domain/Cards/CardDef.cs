namespace Grellix.Domain;

/// <summary>One card that levels an upgrade as shards are collected.</summary>
[DDEObject]
public sealed class CardDef
{
    [DDE("key")] public string key;
    [DDE("upgrade_key"), DDEExternalKey(typeof(UpgradeDef))] public string upgradeKey;
    [DDE("rarity", CardRarity.Common)] public CardRarity rarity;
    [DDE("required_level")] public int requiredLevel;
    [DDE("level_parts"), DDEFormula("n")] public FormulaBigDouble levelParts;
}

public enum CardRarity
{
    Common = 1,
    Rare = 2,
    Epic = 3,
    Legendary = 4,
}
