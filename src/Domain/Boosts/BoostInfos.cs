namespace Grellix.Domain;

/// <summary>Where the game's modifiers come from, and the filters that go by it.</summary>
public static class BoostInfos
{
    /// <summary>Begins the category of a building. The building's key follows.</summary>
    public const string CONSTRUCTION = "CONSTRUCTION_";

    /// <summary>What all buildings call their part.</summary>
    public const string LEVEL_BONUS = "BOOST_LEVEL_BONUS";

    /// <summary>The category of what works for a while.</summary>
    public const string Booster = "BOOSTER";

    /// <summary>The category of what a land does to whoever is there.</summary>
    public const string OfBiom = "BIOM";

    public static readonly Func<BoostInfo, bool> WithoutFreezeFilter = info => info.Tag is not BoostTagData { isFreeze: true };

    public static readonly Func<BoostInfo, bool> WithoutFreezeAndBiomFilter = info => info.Tag is not BoostTagData tag || tag is { isFreeze: false, zone: null };

    /// <summary>The targets that a modifier is meant for; none means all.</summary>
    public static readonly Func<BoostInfo, List<BoostTag>?> GetMatchTargets = info => (info.Tag as BoostTagData)?.matchedTags;

    public static BoostInfo Initial => new("INITIAL", "BOOST_INITIAL", null);

    public static BoostInfo TimedCard(string key) => new("TIMED_CARD", $"TIMED_CARD_NAME_{key}", null);

    public static BoostInfo Upgrade(
        string upgradeKey, string? constructionKey, string? subCategoryKey, List<BoostTag>? matchedTags, string? zone, string? upgradeCategoryKey,
        string? boostTagLocalizationKey, string? upgradeDisplayKey)
    {
        var category = "UPGRADE";
        if (upgradeCategoryKey is not null) category += $"_{upgradeCategoryKey}";
        else
        {
            if (constructionKey is not null) category += $"_{constructionKey}";
            if (subCategoryKey is not null && subCategoryKey != constructionKey) category += $"_{subCategoryKey}";
        }

        return new(category, $"UPGRADE_NAME_{upgradeDisplayKey ?? upgradeKey}", boostTagLocalizationKey)
        {
            Tag = new BoostTagData { matchedTags = matchedTags, zone = zone },
        };
    }

    public static BoostInfo Upgrade(string upgradeKey, UpgradeDef def) => Upgrade(
        upgradeKey, def.construction, def.subCategory, def.boostTargetTags, def.boostZone, def.upgradeCategoryKey, def.boostTagLocalizationKey, def.upgradeDisplayKey);

    public static BoostInfo Campfire(string key) => new("CAMPFIRE", $"CAMPFIRE_{key}", null);

    public static BoostInfo Construction(string key, List<BoostTag>? matchedTags = null) =>
        new($"{CONSTRUCTION}{key}", LEVEL_BONUS, null) { Tag = matchedTags is null ? null : new BoostTagData { matchedTags = matchedTags } };

    public static BoostInfo Freeze(string key) => new("FREEZE", $"FREEZE_{key}", null) { Tag = new BoostTagData { isFreeze = true } };

    public static BoostInfo Biom(string key) => new(OfBiom, $"BIOM_{key}", null) { Tag = new BoostTagData { zone = key } };

    /// <summary>All skins are shown as one source.</summary>
    public static BoostInfo Skin(string key) => new("SKIN", "BOOST_CATEGORY_SKIN_BONUS", null);

    public static BoostInfo TimedLimitedBooster(string key) => new(Booster, $"BOOSTER_TEXT_{key.ToUpperInvariant()}", null);

    public static BoostInfo Artefact(string artefactKey, List<BoostTag>? matchedTags) =>
        new("ARTEFACT", $"BOOST_ART_{artefactKey}", null) { Tag = new BoostTagData { matchedTags = matchedTags } };

    public sealed class BoostTagData
    {
        public bool isFreeze;

        /// <summary>The only zone in which the modifier counts.</summary>
        public string? zone;

        public List<BoostTag>? matchedTags;
    }
}

/// <summary>One line of a breakdown: what a modifier gives now, and what it will give next.</summary>
public record struct DetailBoostItem(string? key, string? parameter, BoostType type, BigDouble currentValue, BigDouble nextValue, BoostInfo info)
{
    public string? Tag { get; set; }
}
