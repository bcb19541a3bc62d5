namespace Grellix.Domain;

/// <summary>One perk that the level-up draw may offer.</summary>
[DDEObject]
public sealed class PerkDef
{
    [DDE("key")] public string key;
    /// <summary>Its frame, and how often it is drawn.</summary>
    [DDE("rarity", null)] public string? rarity;
    /// <summary>What kind of gain it is, for reports.</summary>
    [DDE("perk_type", null)] public string? perkType;
    [DDE("perk_description", null)] public string? perkDescription;
    /// <summary>How often among those of its rarity.</summary>
    [DDE("weight", 0)] public int weight;
    /// <summary>Offered only while this holds.</summary>
    [DDE("condition", null)] public FormulaPredicate? condition;
    /// <summary>Offered only there, and then nothing else is. None: wherever no perks have the place to themselves.</summary>
    [DDE("location", null), DDEExternalKey(typeof(LocationDef))] public string? location;
    /// <summary>What one gets: mostly a level of an upgrade of its own.</summary>
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
    /// <summary>What the card says.</summary>
    [DDE("localize_description_key", null), DDEAsset(ContentKind.Text)] public string? localizeDescriptionKey;
    /// <summary>And what stands above it.</summary>
    [DDE("localize_title_key", null), DDEAsset(ContentKind.Text)] public string? localizeTitleKey;
    /// <summary>Its picture. None: that of what it gives.</summary>
    [DDE("upgrade_image_key", null), DDEAsset(ContentKind.Picture)] public string? upgradeImageKey;
}
