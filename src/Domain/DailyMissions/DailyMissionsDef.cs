namespace Grellix.Domain;

/// <summary>The daily missions feature: its enabling, length in days, task keys and milestone rewards.</summary>
[DDEObject]
public sealed class DailyMissionsDef
{
    [DDE("key")] public string key;
    /// <summary>Without it nobody sees them.</summary>
    [DDE("enabled", false)] public bool enabled;
    [DDE("ab_test_expression", null)] public FormulaPredicate? abTestExpression;
    /// <summary>They begin when this holds, and then go on whatever it says.</summary>
    [DDE("feature_unlock_expression", null)] public FormulaPredicate? featureUnlockExpression;
    [DDE("activate_feature_ui_on_startup", false)] public bool activateOnStartup;
    /// <summary>How many of them have tasks.</summary>
    [DDE("unlockable_days", 0)] public int unlockableDays;
    /// <summary>After so many they end, done or not.</summary>
    [DDE("total_days", 0)] public int totalDays;
    /// <summary>For each day what its tasks have as their connector.</summary>
    [DDE("daily_mission_tasks_keys", DDE.Empty)] public List<string> dailyMissionTasksKeys;
    /// <summary>The chests on the bar, in their order.</summary>
    [DDE("milestone_rewards_store_items"), DDEExternalKey(typeof(StoreItemDef))] public List<string> milestoneRewardsStoreItems;
    /// <summary>For each chest the share of all Stamps that opens it.</summary>
    [DDE("progress_for_milestone_normalized")] public List<float> progressForMilestonesNormalized;
    /// <summary>For each chest its picture.</summary>
    [DDE("progression_lootbox_icon_keys"), DDEAsset(ContentKind.Picture)] public List<string> lootBoxIconKeys;
    /// <summary>For each chest its picture once it is open.</summary>
    [DDE("progression_lootbox_open_icon_keys"), DDEAsset(ContentKind.Picture)] public List<string> lootBoxOpenIconKeys;
    /// <summary>The player is led to them when they begin.</summary>
    [DDE("show_introduction", false)] public bool showIntroduction;
    /// <summary>The place of the HUD to which the introduction points.</summary>
    [DDE("feature_intro_button_name", "")] public string introButtonName;
    /// <summary>And what stands above it.</summary>
    [DDE("intro_title_localiz_key", ""), DDEAsset(ContentKind.Text)] public string introTitleLocalizKey;
    /// <summary>What the introduction says.</summary>
    [DDE("intro_desc_localiz_key", ""), DDEAsset(ContentKind.Text)] public string introDescLocalizKey;
}
