namespace Grellix.Domain;

/// <summary>One timed event: when it is on, how long it runs, its leaderboard, progression and pick-up spawns, and its views.</summary>
[DDEObject]
public sealed class TimedEventDef
{
    [DDE("key")] public string key;
    [DDE("type", TimedEventType.Normal)] public TimedEventType type;
    [DDE("enabled_expression")] public FormulaPredicate? enabledExpression;
    [DDE("sequential_event_condition", null)] public FormulaPredicate? sequentialEventCondition;
    [DDE("min_player_level_expression")] public FormulaBigDouble minPlayerLevel;
    [DDE("min_player_xp", 0)] public int minPlayerXp;
    [DDE("is_contextual_event", false)] public bool isContextualEvent;
    [DDE("construction", null), DDEExternalKey(typeof(ConstructionDef))] public string? construction;
    [DDE("leaderboard", null), DDEExternalKey(typeof(TimedEventLeaderboardDef))] public string? leaderboard;
    [DDE("progression", null), DDEExternalKey(typeof(TimedEventProgressionDef))] public string? progression;
    [DDE("multiprogress_spawn", null), DDEExternalKey(typeof(MultiprogressEventSpawnDef))] public string? multiprogressSpawn;
    [DDE("start_date", null)] public GameTime? startDate;
    [DDE("hours")] public float hours;
    [DDE("announce_hours")] public float announceHours;
    [DDE("active_property")] public string activeProperty;
    [DDE("old_passed_key", null)] public string? oldPassedKey;
    [DDE("button_ui", null), DDEAsset(ContentKind.View)] public string? customButtonUi;
    [DDE("menu_ui", null), DDEAsset(ContentKind.View)] public string? customMenuUi;
    [DDE("menu_header_tab_ui", null), DDEAsset(ContentKind.View)] public string? customMenuHeaderTabUi;
    [DDE("multiprogress_purchase_popup", null), DDEAsset(ContentKind.View)] public string? multiprogressPurchasePopup;
    [DDE("multiprogress_stage_big", null), DDEAsset(ContentKind.View)] public string? multiprogressStageBig;
    [DDE("multiprogress_stage_small", null), DDEAsset(ContentKind.View)] public string? multiprogressStageSmall;
    [DDE("multiprogress_currency_view", null), DDEAsset(ContentKind.View)] public string? multiprogressCurrencyView;
    [DDE("multiprogress_progress_view", null), DDEAsset(ContentKind.View)] public string? multiprogressProgressView;
    [DDE("message_key", null), DDEAsset(ContentKind.FocusText)] public string? messageKey;
    [DDE("leaderboard_tab_ui", null), DDEAsset(ContentKind.View)] public string? leaderboardTabUi;
    [DDE("effect_when_eat_unit", null), DDEAsset(ContentKind.Effect)] public string? effectWhenEatUnit;
    [DDE("info_popup_template", null), DDEAsset(ContentKind.View)] public string? infoPopupTemplate;
    [DDE("info_popup_show_delay", 0f)] public float infoPopupShowDelay;
}

public enum TimedEventType
{
    Normal = 0,
    Multiprogress = 1,
    GalaxySkirmora = 2,
}
