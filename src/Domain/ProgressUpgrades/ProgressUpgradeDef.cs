/*
 * Describes a track by its building, its source of progress and its views; the rewards point to it
 * by key.
 */
namespace Grellix.Domain;

/// <summary>One progress-upgrade track of a construction.</summary>
[DDEObject]
public sealed class ProgressUpgradeDef
{
    [DDE("key")] public string key;
    /// <summary>The building whose popup shows it.</summary>
    [DDE("construction_key"), DDEExternalKey(typeof(ConstructionDef))] public string constructionKey;
    /// <summary>
    /// Without it the track advances by the sum of the building's upgrade levels: 3 and 4 make 7.
    /// </summary>
    [DDE("target_currency", null), DDEExternalKey(typeof(CurrencyDef))] public string? targetCurrency;
    [DDE("tab_progress_ui", null), DDEAsset(ContentKind.View)] public string? customMenuUi;
    [DDE("item_ui", null), DDEAsset(ContentKind.View)] public string? customItemUi;
    [DDE("item_ui_special", null), DDEAsset(ContentKind.View)] public string? customItemUiSpecial;
}
