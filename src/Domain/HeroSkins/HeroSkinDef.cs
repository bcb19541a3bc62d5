namespace Grellix.Domain;

/// <summary>One skin for a hero slot: its templates, conditions, boosts and price.</summary>
[DDEObject]
public sealed class HeroSkinDef
{
    [DDE("key")] public string key;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    /// <summary>Whether it is a body or a trail.</summary>
    [DDE("type")] public HeroSkinType type;
    /// <summary>Its looks. The first one is usual.</summary>
    [DDE("template_variants"), DDEAsset(ContentKind.WorldTemplate)] public List<string> templateVariants;
    /// <summary>When each of its looks is shown, in the same order. The first that holds wins.</summary>
    [DDE("skin_conditions", DDE.Empty)] public List<FormulaPredicate> skinConditions;
    /// <summary>Who is made better by it. Without it: whoever wears it.</summary>
    [DDE("hero_key", null), DDEExternalKey(typeof(HeroDef))] public string? heroKey;
    /// <summary>What it makes better while it is worn.</summary>
    [DDE("hero", null), DDEFormula("n", IsShared = false)] public HeroBoostsDef? heroUpgrade;
    /// <summary>What it makes better from the day on which it is won, whatever is worn: with another skin the creature carries no less.</summary>
    [DDE("hero_for_good", null), DDEFormula("n", IsShared = false)] public HeroBoostsDef? lastingUpgrade;
    /// <summary>Worn from the beginning.</summary>
    [DDE("is_default", false)] public bool isDefault;
    [DDE("is_hidden", false)] public bool isHidden;
    /// <summary>It can be bought. Others are won.</summary>
    [DDE("purchasable", false)] public bool purchasable;
    /// <summary>It is put on when one gets it.</summary>
    [DDE("activate_on_get", true)] public bool activateOnGet;
    /// <summary>What it costs in the wardrobe.</summary>
    [DDE("price", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> price;
}

public enum HeroSkinType
{
    PlayerBody = 0,
    PlayerTrail = 1,
    CatcherBody = 2,
    DeliverBody = 3,
}

public static class HeroSkinTypeExtensions
{
    public static bool IsBody(this HeroSkinType type) => type is HeroSkinType.PlayerBody or HeroSkinType.CatcherBody or HeroSkinType.DeliverBody;

    public static bool IsTrail(this HeroSkinType type) => type == HeroSkinType.PlayerTrail;
}

/// <summary>Every hero has something to wear, at any time. What is bought can't be won: the second one would be lost.</summary>
sealed class DefaultSkinsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var heroes in tables.Def.Heroes.Items.GroupBy(static hero => hero.BodySkinType))
            if (!tables.Def.HeroSkins.Items.Exists(skin => skin.type == heroes.Key && skin.isDefault))
                tables.Report(heroes.First(), null, $"{heroes.First().key}: There is no default skin of the type {heroes.Key}");

        foreach (var skin in tables.Def.HeroSkins.Items)
            if (skin is { isDefault: true, conditionExpression: not null }) tables.Report(skin, "condition_expression", $"{skin.key}: A default skin is worn at any time");
        foreach (var prize in tables.Columns)
            if (prize.Record is HeroSkinDropDef drop && prize.Definition.Name == "hero_skin" && tables.Def.HeroSkins.TryGet(drop.heroSkin, out var won) && won.purchasable)
                tables.Report(prize, $"{drop.heroSkin} is for sale, too");
    }
}
