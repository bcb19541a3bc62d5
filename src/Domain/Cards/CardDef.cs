namespace Grellix.Domain;

/// <summary>One card that levels an upgrade as shards are collected.</summary>
[DDEObject]
public sealed class CardDef
{
    [DDE("key")] public string key;
    /// <summary>What its levels raise.</summary>
    [DDE("upgrade_key"), DDEExternalKey(typeof(UpgradeDef))] public string upgradeKey;
    /// <summary>How often packs hold it.</summary>
    [DDE("rarity", CardRarity.Common)] public CardRarity rarity;
    /// <summary>From this level of the player on packs can hold it.</summary>
    [DDE("required_level")] public int requiredLevel;
    /// <summary>How many parts the next level takes. "n" is the level that is there.</summary>
    [DDE("level_parts"), DDEFormula("n")] public FormulaBigDouble levelParts;
}

public enum CardRarity
{
    Common = 1,
    Rare = 2,
    Epic = 3,
    Legendary = 4,
}
