namespace Grellix.Domain;

/// <summary>One perk that the level-up draw may offer.</summary>
[DDEObject]
public sealed class PerkDef
{
    [DDE("key")] public string key;
    [DDE("rarity", null)] public string? rarity;
    [DDE("perk_type", null)] public string? perkType;
    [DDE("perk_description", null)] public string? perkDescription;
    [DDE("weight", 0)] public int weight;
    [DDE("condition", null)] public FormulaPredicate? condition;
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
    [DDE("localize_description_key", null), DDEAsset(ContentKind.Text)] public string? localizeDescriptionKey;
    [DDE("localize_title_key", null), DDEAsset(ContentKind.Text)] public string? localizeTitleKey;
    [DDE("upgrade_image_key", null), DDEAsset(ContentKind.Picture)] public string? upgradeImageKey;
}
