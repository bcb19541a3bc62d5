namespace Grellix.Domain;

/// <summary>The daily missions feature: its enabling, length in days, task keys and milestone rewards.</summary>
[DDEObject]
public sealed class DailyMissionsDef
{
    [DDE("key")] public string key;
    [DDE("enabled", false)] public bool enabled;
    [DDE("ab_test_expression", null)] public FormulaPredicate? abTestExpression;
    [DDE("feature_unlock_expression", null)] public FormulaPredicate? featureUnlockExpression;
    [DDE("activate_feature_ui_on_startup", false)] public bool activateOnStartup;
    [DDE("unlockable_days", 0)] public int unlockableDays;
    [DDE("total_days", 0)] public int totalDays;
    /// <summary>For each day what its tasks have as their connector.</summary>
    [DDE("daily_mission_tasks_keys", DDE.Empty)] public List<string> dailyMissionTasksKeys;
    [DDE("milestone_rewards_store_items"), DDEExternalKey(typeof(StoreItemDef))] public List<string> milestoneRewardsStoreItems;
    [DDE("progress_for_milestone_normalized")] public List<float> progressForMilestonesNormalized;
    [DDE("progression_lootbox_icon_keys"), DDEAsset(ContentKind.Picture)] public List<string> lootBoxIconKeys;
    [DDE("progression_lootbox_open_icon_keys"), DDEAsset(ContentKind.Picture)] public List<string> lootBoxOpenIconKeys;
    [DDE("show_introduction", false)] public bool showIntroduction;
    /// <summary>The place of the HUD to which the introduction points.</summary>
    [DDE("feature_intro_button_name", "")] public string introButtonName;
    [DDE("intro_title_localiz_key", ""), DDEAsset(ContentKind.Text)] public string introTitleLocalizKey;
    [DDE("intro_desc_localiz_key", ""), DDEAsset(ContentKind.Text)] public string introDescLocalizKey;
}
