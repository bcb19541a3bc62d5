namespace Grellix.Domain;

/// <summary>One quest: its goals, rewards, focus steps and quest unit.</summary>
[DDEObject]
public sealed class QuestDef
{
    [DDE("key")] public string key;
    /// <summary>Until it holds nobody hears of the quest.</summary>
    [DDE("enabled_condition", null)] public FormulaPredicate? enabledCondition;
    [DDE("ui_prio_in_new_quests_system", 999)] public int uiPriority;
    /// <summary>Neither the list nor the line at the top shows it.</summary>
    [DDE("exclude_in_new_quests_ui_window", false)] public bool excludeInNewUiWin;
    /// <summary>One short text is its title and its description.</summary>
    [DDE("use_short_description", false)] public bool useShortDescription;
    [DDE("location", "Main"), DDEExternalKey(typeof(LocationDef))] public string location;
    /// <summary>Who gives it. Without one it begins by itself.</summary>
    [DDE("construction_start", null), DDEExternalKey(typeof(ConstructionDef))] public string? constructionStart;
    /// <summary>Where it is handed in.</summary>
    [DDE("construction_finish", null), DDEExternalKey(typeof(ConstructionDef))] public string? constructionFinish;
    /// <summary>Or where something lies that is lifted then, as soon as the creature comes there.</summary>
    [DDE("lies_at_x", 0f)] public float liesAtX;
    [DDE("lies_at_z", 0f)] public float liesAtZ;
    /// <summary>It is made of others, and its giver shows how far they are.</summary>
    [DDE("is_main_quest", false)] public bool isMainQuest;
    [DDE("timeline_delay", 0f)] public float timelineDelay;
    /// <summary>Who sets out when it is done.</summary>
    [DDE("spawn_quest_unit_on_finish", ""), DDEAsset(ContentKind.WorldTemplate)] public string spawnQuestUnitOnFinish;
    /// <summary>Where it goes.</summary>
    [DDE("quest_unit_target_pos_x", 0f)] public float questUnitTargetPosX;
    [DDE("quest_unit_target_pos_z", 0f)] public float questUnitTargetPosZ;
    /// <summary>Metres a second.</summary>
    [DDE("quest_unit_speed", 0f)] public float questUnitSpeed;
    [DDE("visible_in_panel", false)] public bool visibleInPanel;
    /// <summary>What one gets.</summary>
    [DDE("drop_rewards", DDE.Empty)] public List<DropDef> dropRewards;
    /// <summary>What must be collected. What is left of it is paid at the end.</summary>
    [DDE("currency_goal", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, int> currencyGoal;
    /// <summary>Others that must be done.</summary>
    [DDE("quest_goal", DDE.Empty), DDEExternalKey(typeof(QuestDef))] public List<string> questGoal;
    /// <summary>The quest that it is a part of.</summary>
    [DDE("quest_goal_key", null), DDEExternalKey(typeof(QuestDef))] public string? questGoalKey;
    /// <summary>Which level a building must have.</summary>
    [DDE("construction_goal", DDE.Empty), DDEExternalKey(typeof(ConstructionDef))] public Dictionary<string, int> constructionGoal;
    [DDE("special_construction_icon_key", ""), DDEAsset(ContentKind.Picture)] public string specialConstructionIconKey;
    /// <summary>How far one must have adapted, in percent.</summary>
    [DDE("biom_goal", DDE.Empty), DDEExternalKey(typeof(BiomDef))] public Dictionary<string, int> biomGoal;
    /// <summary>How many levels all upgrades of a category must have together.</summary>
    [DDE("upgrade_category_goal", DDE.Empty), DDEExternalKey(typeof(UpgradeDef), Column = "sub_category")] public Dictionary<string, int> upgradeCategoryGoal;
    /// <summary>Levels of these buildings count among those upgrades, from the one named here on. To whoever buys them they are the same.</summary>
    [DDE("levels_count_from", DDE.Empty), DDEExternalKey(typeof(ConstructionDef))] public Dictionary<string, int> levelsCountFrom;
    /// <summary>Which level a place must have, counted in the old way.</summary>
    [DDE("location_level_goal", DDE.Empty), DDEExternalKey(typeof(LocationDef))] public Dictionary<string, int> locationLevelGoal;
    /// <summary>Until it holds the quest is seen, but can't be taken.</summary>
    [DDE("active_condition", null)] public FormulaPredicate? activePredicate;
    /// <summary>As soon as it holds the line at the top leads there before anything else, unless the player is beyond its building or has chosen another quest.</summary>
    [DDE("first_condition", null)] public FormulaPredicate? firstCondition;
    /// <summary>The view goes there when it begins.</summary>
    [DDE("focus_unit_on_start", null), DDEExternalKey(typeof(UnitDef))] public string? focusUnitOnStart;
    [DDE("focus_unit_finish", null), DDEExternalKey(typeof(UnitDef))] public string? focusUnitOnFinish;
    /// <summary>The view goes there when it begins.</summary>
    [DDE("focus_construction_on_start", null), DDEExternalKey(typeof(ConstructionDef))] public string? focusConstructionOnStart;
    /// <summary>What is said then.</summary>
    [DDE("focus_construction_on_start_message", null), DDEAsset(ContentKind.FocusText)] public string? focusConstructionOnStartMessage;
    /// <summary>The view goes there when it is done.</summary>
    [DDE("focus_construction_on_finish", null), DDEExternalKey(typeof(ConstructionDef))] public string? focusConstructionOnFinish;
    /// <summary>What is said then.</summary>
    [DDE("focus_construction_on_finish_message", null), DDEAsset(ContentKind.FocusText)] public string? focusConstructionOnFinishMessage;
    [DDE("quest_locked_ui", null), DDEAsset(ContentKind.View)] public string? questLockedUi;
    [DDE("quest_element_template", null), DDEAsset(ContentKind.View)] public string? questElementTemplate;
    /// <summary>It is also seen once it is done.</summary>
    [DDE("show_always", false)] public bool showAlways;
    /// <summary>Its giver's page shows it first, and large.</summary>
    [DDE("is_main_quest_at_quester", false)] public bool isMainQuestAtQuester;
    [DDE("show_message_on_unit_animation", false)] public bool showMessageOnUnitAnimation;
    [DDE("has_inactive_state", false)] public bool hasInactiveState;
    [DDE("hide_reward", false)] public bool hideReward;
    [DDE("notifiers_scale_factor", 1f)] public float notifiersScaleFactor;
    /// <summary>A short film raises its reward.</summary>
    [DDE("allow_rv", false)] public bool allowRv;
    /// <summary>What it pays then, instead of its usual amount.</summary>
    [DDE("rv_reward", 0)] public int rvReward;
    [DDE("goal_expression", null)] public FormulaBigDouble? goalMultiplierExpression;
    [DDE("reward_expression", null)] public FormulaBigDouble? dropRewardsMultiplierExpression;
    /// <summary>How many finished quests the first gate wants. Read from its own quest.</summary>
    [DDE("gate_unlock_required_quest_count", 0)] public int gateUnlockRequiredQuestCount;
}
